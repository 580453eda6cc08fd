import type { Classyear, subTObj, termTObj } from '../../contract/classes/classyear.ts'
import { dayAt } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import type { ReportSection, ResultJob } from '../../contract/results/job.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { type GridRow, maximaAt, type Remark, type TermGrid } from '../../contract/results/resultSheets.ts'
import { groupBy, rounded } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { Refused, wrong } from '../core/rights/access.ts'
import type { Acting } from '../core/rights/writer.ts'
import {
  assessed,
  type Course,
  courseIn,
  coursesOf,
  examined,
  headOf,
  inWords,
  type Outcome,
  spanning,
} from './gradebook.ts'
import { gradeOf, scale } from './grades.ts'
import { numberOf } from './scores.ts'
import { neighboursOf } from './sections.ts'

type Writing = (percent: number, outcome: Outcome) => [mark: string | number, max: number]

/** The kinds of marks that a report can show, by their letters. */
const writings = new Map<string, Writing>([
  ['A', (_, { mark, max }) => [rounded(mark), max]],
  ['G', (_, outcome) => [inWords(outcome), 0]],
  ['P', percent => [percent, 100]],
  ['C', (percent, { grade }) => [(scale.find(each => each.grade === grade) ?? gradeOf(percent)).points, 10]],
])

/** A section of a report with its codes looked up. */
interface Plan {
  title: string
  columns: { term: termTObj; heading: string | undefined; letter: string; write: Writing }[]
  subjects: subTObj[]
}

const partsOf = (list = '') => list.split(',').map(part => part.trim())

/** The entries that a list of codes names, in its order. */
function named<T>(list: string | undefined, entries: readonly T[] = [], codeOf: (entry: T) => string, what: string) {
  return partsOf(list)
    .filter(Boolean)
    .map(code => {
      const entry = entries.find(each => codeOf(each).toUpperCase() === code.toUpperCase())
      if (!entry) throw wrong(`The class has no ${what} ${code}. It has ${entries.map(codeOf).join(', ')}.`)
      return entry
    })
}

const isMarked = (course: Course) => course.tests.some(test => test.typeOfMark !== 'Grade')

/**
 * The subjects that a section names. Where it names none, those with grades stand apart from those with marks: only the first
 * table is totalled, and one grade among its marks would leave it without.
 */
function subjectsOf({ subjectOrder }: ReportSection, aClass: Classyear, courses: Course[]): subTObj[][] {
  const chosen = named(subjectOrder, aClass.subList, each => each.subId, 'subject')
  if (new Set(chosen).size < chosen.length) throw wrong('A section names a subject twice.')
  if (chosen.length) return [chosen]
  const marked = new Set(courses.filter(isMarked).map(course => course.subId))
  const parts = groupBy(assessed(aClass, courses).subjects, ({ subId }) => marked.has(subId), [true])
  return [...parts.values()].filter(subjects => subjects.length)
}

function plansOf(section: ReportSection, aClass: Classyear, all: Course[]): Plan[] {
  const terms = named(section.termOrder, aClass.termList, term => term.termId, 'term')
  const courses = all.filter(course => terms.some(term => term.termId === course.termId))
  const headings = partsOf(section.termDesc)
  if (headings.length > terms.length && headings.at(-1))
    throw wrong('A section has more column descriptions than terms.')
  const letters = partsOf(section.typeOfMarks?.toUpperCase() ?? 'A')
  if (letters.length > 1 && letters.length !== terms.length)
    throw wrong('Give one kind of marks for a section, or one for each of its terms.')

  const parts = subjectsOf(section, aClass, courses)
  const hasMarks = (term: termTObj, subjects: subTObj[]) =>
    subjects.some(({ subId }) => courseIn(courses, term.termId, subId))
  const columns = terms.map((term, place) => {
    const letter = letters[place] ?? letters[0]!
    const write = writings.get(letter)
    if (!write) throw wrong(`${letter} is no kind of marks. There are ${[...writings.keys()].join(', ')}.`)
    if (!hasMarks(term, parts.flat())) throw wrong(`No marks of ${term.termId} are final yet in these subjects.`)
    return { term, heading: headings[place], letter, write }
  })
  return parts.map((subjects, place) => ({
    title: place ? 'Grades' : (section.desc ?? ''),
    columns: columns.filter(({ term }) => hasMarks(term, subjects)),
    subjects,
  }))
}

const remarksIn = (outcome: Outcome | undefined): Remark[] =>
  (outcome?.taken ?? []).flatMap(({ test: { _id, subId, subject, termId, teacherName }, row }) =>
    row.stdRemarks ? [{ id: _id, subId, subject, termId, teacherName, remark: row.stdRemarks }] : [],
  )

/** A mark alone doesn't tell how good it is: where all of a column are out of the same, its heading says so. */
function headingOf({ desc }: termTObj, rows: GridRow[], column: number) {
  const [max, ...others] = maximaAt(rows, column)
  return max && !others.length ? `${desc}<br><small>out of ${max}</small>` : desc
}

function gridOf(stdId: string, { title, columns, subjects }: Plan, courses: Course[]): TermGrid {
  const data = subjects.flatMap(({ subId, subject: name, elective }): GridRow[] => {
    const alike = courses.filter(course => course.subId === subId)
    const own = alike.filter(course => course.outcomes.has(stdId))
    const outcomes = columns.map(({ term }) => courseIn(own, term.termId, subId)?.outcomes.get(stdId))
    const subject = alike[0]?.subject ?? name
    if (elective && !outcomes.some(each => each?.grade)) return []
    const cells = outcomes.map((outcome, place) =>
      outcome?.percent === undefined
        ? ([inWords(outcome), 0] as const)
        : columns[place]!.write(outcome.percent, outcome),
    )
    return [
      {
        mark: [subject, ...cells.map(([mark]) => mark)],
        max: [subject, ...cells.map(([, max]) => max)],
        remark: outcomes.flatMap(remarksIn),
      },
    ]
  })
  return {
    section: title,
    term: columns.map(({ term }) => term.termId),
    termdesc: columns.map(({ term, heading }, place) => heading || headingOf(term, data, place + 1)),
    kinds: columns.map(column => column.letter),
    data,
  }
}

type Job = Omit<ResultJob, 'ctype' | 'cclass'>

/**
 * What a job orders, of the marks as they are. A section that names no terms has those that have final marks today, also when
 * the report is made again. Who changes the section has all marks on either card, and keeps that of the class before.
 */
function contentOf(store: Records, aClass: Classyear, { id, c1desc, c1pdf, c1section = [] }: Job) {
  const courses = coursesOf(store, aClass)
  const all = [courses, ...neighboursOf(store, aClass).map(other => coursesOf(store, other))].flat()
  const holders = id ? loadedFrom(store, { classId: aClass._id, _id: id }).map(numberOf) : []
  const scope = assessed(aClass, courses)
  if (!scope.terms.length || !scope.subjects.length) throw wrong('No marks of this class are final yet.')
  const allTerms = scope.terms.map(term => term.termId).join()
  const sections = (c1section.length ? c1section : [{}]).map((section: ReportSection) => ({
    ...section,
    termOrder: section.termOrder ?? allTerms,
  }))
  const plans = sections.flatMap(section => plansOf(section, aClass, courses))
  const terms = [...new Set(plans.flatMap(plan => plan.columns.map(column => column.term)))]
  const subjects = [...new Set(plans.flatMap(plan => plan.subjects))]
  const reported = courses.filter(course => terms.some(term => term.termId === course.termId))
  return {
    ...spanning({ terms, subjects }),
    status: 'PrepLoad',
    description: c1desc,
    descriptionLong: c1desc,
    c1section: sections,
    ...(c1pdf && { pdfreference: c1pdf }),
    loadMarks: examined(aClass, reported, holders).map(
      ({ studentID = '', studentName = '', admissionNo = '', rollNo = '' }) => ({
        studentID,
        stdName: studentName,
        stdANo: admissionNo,
        stdRNo: rollNo,
        resultData: plans.map(plan => gridOf(studentID, plan, all)),
      }),
    ),
  } as const
}

/** Makes a report, or that of this id anew. Families tell the reports of a class apart by their names. */
export function prepareReport(acting: Acting, aClass: Classyear, job: Job, at = new Date()) {
  const { store } = acting
  const { id, c1desc } = job
  const reports = store.find(MarkSheets, { classId: aClass._id, status: 'PrepLoad' })
  if (id && !reports.some(each => each._id === id)) throw new Refused()
  if (reports.some(each => each._id !== id && isSameId(each.description, c1desc)))
    throw wrong(`The class has a report “${c1desc}”. Open that to correct it, or give this one another name.`)
  return store.put(MarkSheets, {
    _id: id,
    ...headOf(acting, aClass, at),
    observationDate: dayAt(at),
    ...contentOf(store, aClass, job),
  })
}

/** The same report of the marks as they are now: some may have been corrected, or become final, since it was prepared. */
export function renewed(store: Records, aClass: Classyear, report: ClassResults) {
  const { _id: id, description: c1desc, pdfreference: c1pdf, c1section } = report
  // An old one doesn't say what it was made of.
  if (!c1section) return report
  const content = contentOf(store, aClass, { id, c1desc, c1pdf, c1section })
  return store.put(MarkSheets, { ...report, ...content, lastUpdateDt: new Date() })
}

export const loadedFrom = (store: Records, { classId, _id: reference }: Pick<ClassResults, 'classId' | '_id'>) =>
  store.find(ResultSheets, { classId, reference })
