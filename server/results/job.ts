import type { Classyear, subTObj, termTObj } from '../../contract/classes/classyear.ts'
import { dayAt } from '../../contract/days.ts'
import type { ReportSection, ResultJob } from '../../contract/results/job.ts'
import { MarkSheets, ResultSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { type GridRow, maximaAt, type Remark, type TermGrid } from '../../contract/results/resultSheets.ts'
import { groupBy, rounded } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'
import type { Acting } from '../core/rights/writer.ts'
import {
  assessed,
  type Course,
  courseIn,
  coursesOf,
  examined,
  headOf,
  inWords,
  isOn,
  type Outcome,
  spanning,
} from './gradebook.ts'
import { gradeOf, scale } from './grades.ts'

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

/** The entries that a list of codes names, in its order; nothing where it names none. */
function named<T>(list: string | undefined, entries: readonly T[], codeOf: (entry: T) => string, what: string) {
  const found = partsOf(list)
    .filter(Boolean)
    .map(code => {
      const entry = entries.find(each => codeOf(each).toUpperCase() === code.toUpperCase())
      if (!entry) throw wrong(`The class has no ${what} ${code}. It has ${entries.map(codeOf).join(', ')}.`)
      return entry
    })
  return found.length ? found : undefined
}

function planOf(section: ReportSection, aClass: Classyear, courses: Course[]): Plan {
  const all = assessed(aClass, courses)
  const terms = named(section.termOrder, aClass.termList ?? [], term => term.termId, 'term') ?? all.terms
  const subjects = named(section.subjectOrder, aClass.subList ?? [], each => each.subId, 'subject') ?? all.subjects
  if (new Set(subjects).size < subjects.length) throw wrong('A section names a subject twice.')
  const headings = partsOf(section.termDesc)
  if (headings.length > terms.length && headings.at(-1))
    throw wrong('A section has more column descriptions than terms.')
  const letters = partsOf(section.typeOfMarks?.toUpperCase() ?? 'A')
  if (letters.length > 1 && letters.length !== terms.length)
    throw wrong('Give one kind of marks for a section, or one for each of its terms.')

  const columns = terms.map((term, place) => {
    const letter = letters[place] ?? letters[0]!
    const write = writings.get(letter)
    if (!write) throw wrong(`${letter} is no kind of marks. There are ${[...writings.keys()].join(', ')}.`)
    if (!subjects.some(({ subId }) => courseIn(courses, term.termId, subId)))
      throw wrong(`No marks of ${term.termId} are final yet in these subjects.`)
    return { term, heading: headings[place], letter, write }
  })
  return { title: section.desc ?? '', columns, subjects }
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
    const own = courses.filter(course => course.subId === subId)
    const outcomes = columns.map(({ term }) => courseIn(own, term.termId, subId)?.outcomes.get(stdId))
    const subject = own[0]?.subject ?? name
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

/** For a job that names none. Only the first section is totalled, and one grade among its marks would leave it without. */
function usualSections(aClass: Classyear, courses: Course[]): ReportSection[] {
  const isMarked = (course: Course) => course.tests.some(test => test.typeOfMark !== 'Grade')
  const marked = new Set(courses.filter(isMarked).map(course => course.subId))
  const parts = groupBy(courses, course => marked.has(course.subId), [true])
  return [...parts].flatMap(([inMarks, own]) => {
    const { terms, subjects } = assessed(aClass, own)
    if (!subjects.length) return []
    const [termOrder, subjectOrder] = [terms.map(each => each.termId).join(), subjects.map(each => each.subId).join()]
    return { desc: inMarks ? '' : 'Grades', termOrder, subjectOrder }
  })
}

type Job = Omit<ResultJob, 'ctype' | 'cclass'>

/** What a job orders, of the marks as they are. What a section leaves open is taken from the class: all that has final marks. */
function contentOf(aClass: Classyear, { c1desc, c1pdf, c1section = [] }: Job, all: Course[]) {
  const scope = assessed(aClass, all)
  if (!scope.terms.length || !scope.subjects.length) throw wrong('No marks of this class are final yet.')
  const plans = (c1section.length ? c1section : usualSections(aClass, all)).map(section => planOf(section, aClass, all))
  const terms = [...new Set(plans.flatMap(plan => plan.columns.map(column => column.term)))]
  const subjects = [...new Set(plans.flatMap(plan => plan.subjects))]
  const reported = all.filter(course => terms.some(term => term.termId === course.termId))
  return {
    ...spanning({ terms, subjects }),
    status: 'PrepLoad',
    description: c1desc,
    descriptionLong: c1desc,
    c1section,
    ...(c1pdf && { pdfreference: c1pdf }),
    loadMarks: examined(aClass, reported).map(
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

export function prepareReport(acting: Acting, aClass: Classyear, job: Job, at = new Date()) {
  const { store } = acting
  const content = contentOf(aClass, job, coursesOf(store, aClass))
  const known = { classId: aClass._id, status: 'PrepLoad', description: job.c1desc } as const
  // Schools call every term's report “Report Card”. Only one on the same terms is that report anew.
  const before = store.find(MarkSheets, known).find(each => isOn(each.termIdA, content.termIdA))
  return store.put(MarkSheets, {
    _id: before?._id,
    ...headOf(acting, aClass, at),
    observationDate: dayAt(at),
    ...content,
  })
}

/** The same report of the marks as they are now: some may have been corrected, or become final, since it was prepared. */
export function renewed(store: Records, aClass: Classyear, report: ClassResults, at = new Date()) {
  const { description: c1desc, pdfreference: c1pdf, c1section, termIdA = [] } = report
  // An old one doesn't say what it was made of.
  if (!c1section) return report
  const courses = coursesOf(store, aClass).filter(course => termIdA.includes(course.termId))
  const content = contentOf(aClass, { c1desc, c1pdf, c1section }, courses)
  if (!isOn(content.termIdA, termIdA)) throw wrong('A term of this report has no final marks any more.')
  return store.put(MarkSheets, { ...report, ...content, lastUpdateDt: at })
}

/** The students' sheets know the report that they came from by its description and terms. */
export const loadedFrom = (store: Records, { classId, description, termIdA }: ClassResults) =>
  store.find(ResultSheets, { classId, resType: description }).filter(
    ({ loadMarks }) =>
      loadMarks &&
      isOn(
        loadMarks.flatMap(grid => grid.term ?? []),
        termIdA,
      ),
  )
