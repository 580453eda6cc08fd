/*
 * Keeps two kinds of reckoned sheets in step with a class's final ones: a `Summary` for each
 * subject in a term and one `FinalSummary` for the year. `consolidate` passes the class and its
 * neighbours to `summarise`, which builds the contents anew from the courses, compares them with
 * what is stored, writes the differences and removes what has no counterpart. `daily` starts the
 * same path without a user. For the year, `finalSummaryOf` sets the subject lines of each student
 * beside an overall figure and a rank.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft } from '../../contract/classes/stays.ts'
import { dayAt } from '../../contract/days.ts'
import { studentCalled, subjectCalled } from '../../contract/people/names.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import type { ClassResults, StudentMarks } from '../../contract/results/records.ts'
import { noMark } from '../../contract/results/resultSheets.ts'
import { groupBy, rounded, sum } from '../../contract/sums.ts'
import { eachForItself } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import type { Acting } from '../core/rights/writer.ts'
import {
  assessed,
  type Course,
  courseIn,
  coursesOf,
  examined,
  gradeFor,
  headOf,
  inWords,
  type Outcome,
  sameHead,
  spanning,
} from './gradebook.ts'
import { gradeOf } from './grades.ts'
import { figureOf, figuresOf, rankOf, rollOf, type Score, scoresIn } from './ranking.ts'
import { neighboursOf } from './sections.ts'

/** What a summary says, without whose it is and when it was made. */
type Content = Omit<ClassResults, '_id' | 'observationDate' | keyof ReturnType<typeof headOf>>

/**
 * Lays the content over the stored sheet: if that changes nothing, it is said already. Head and
 * date are not in the content, so a new date alone is no reason to write.
 */
const says = (sheet: ClassResults, content: Content) => isDeepStrictEqual(sheet, { ...sheet, ...content })

/** What the summaries take from a class. */
export const reckoned = ['termList', 'subList', 'studentList', 'status', 'validEnDt', 'year'] as const

/** Brings the summaries of a class up to date with its final sheets, and those of the classes that share its students. */
export function consolidate(acting: Acting, aClass: Classyear, at = new Date()) {
  for (const each of [aClass, ...neighboursOf(acting.store, aClass)]) summarise(acting, each, at)
}

/** Writes only the summaries that say something else now. */
function summarise(acting: Acting, aClass: Classyear, at: Date) {
  const { store } = acting
  const courses = coursesOf(store, aClass)
  // A summary is known by its term and subject, as in "HALF MAT"; the year has one sheet, so its
  // status is enough.
  const keyOf = ({ status, termId, subId }: Content) => (status === 'Summary' ? `${termId} ${subId}` : status)
  const stored = store.find(MarkSheets, { classId: aClass._id, status: { $in: ['Summary', 'FinalSummary'] } })
  // Begins with everything stored and loses whatever the new contents claim; the rest is removed
  // at the end.
  const outdated = new Map(stored.map(sheet => [keyOf(sheet), sheet]))

  for (const content of [
    ...courses.map(course => summaryOf(aClass, course)),
    ...finalSummaryOf(store, aClass, courses),
  ]) {
    const before = outdated.get(keyOf(content))
    // This comes before the check for changes, or an unchanged summary would be left in the map
    // and removed.
    outdated.delete(keyOf(content))
    if (before && says(before, content)) continue
    // What is reckoned at night is signed by nobody, and goes on under the name that it has.
    const head = acting.asker.userId ? headOf(acting, aClass, at) : sameHead(before ?? courses[0]!.tests.at(-1)!, at)
    // The old id is kept, so a reference to the summary stays good after a change.
    store.put(MarkSheets, { _id: before?._id, ...head, observationDate: dayAt(at), ...content })
  }
  for (const { _id } of outdated.values()) store.remove(MarkSheets, _id)
}

/** Days of leaving and the end of a year come without a change to the class, and its ranks follow them. */
export function daily(store: Records) {
  eachForItself(store, store.find(MarkSheets, { status: 'FinalSummary' }), ({ classId }) => {
    const aClass = store.get(Classes, classId)
    if (aClass?.status && aClass.studentList?.some(hasLeft))
      consolidate({ store, asker: { userId: undefined, role: undefined } }, aClass)
  })
}

// A subject in a term

function summaryOf({ termList }: Classyear, { termId, subId, subject, tests, outcomes }: Course): Content {
  const { termDesc, subjectCategory } = tests.at(-1)!
  // A term that is no longer in the class's list weighs 0, but its summary is still written.
  const weight = termList?.find(each => each.termId === termId)?.contribution ?? 0
  return {
    status: 'Summary',
    termId,
    termDesc,
    termIdC: weight,
    subId,
    subject,
    subjectCategory,
    description: 'Summary',
    descriptionLong: `${subjectCalled({ subject, subId })} in ${termDesc}`,
    descriptionA: tests.map(test => test.description),
    maxMarks: sum(tests, test => test.maxMarks),
    maxMarksA: tests.map(test => test.maxMarks),
    stdMarks: [...outcomes.values()].map(outcome => summaryRow(tests, outcome, weight)),
  }
}

function summaryRow(tests: ClassResults[], outcome: Outcome, weight: number): StudentMarks {
  const { taken, counted, mark, percent, grade } = outcome
  const { stdId, stdANo, stdRNo, stdName } = taken.at(-1)!.row
  // A test that was written in the class before has its column here by its name.
  const inColumns = tests.map(test => counted.find(each => each.test.description === test.description))
  // A 0 in the lists can also stand for a test that does not count for this student; `avg` tells
  // how many do. `final` is left out without a percentage, where `mark100` says 0. At 70 per cent
  // and a weight of 30 the contribution is 21. Keys without a value are left out, since the strict
  // comparison in `says` tells a missing key from an undefined one.
  return {
    stdId,
    stdName,
    mark: rounded(mark),
    mark100: percent ?? 0,
    markA: inColumns.map(each => each?.row.mark ?? 0),
    maxmarkA: inColumns.map(each => each?.test.maxMarks ?? 0),
    mark100A: inColumns.map(each => each?.row.mark100 ?? 0),
    avg: counted.length,
    ...(stdANo && { stdANo }),
    ...(stdRNo && { stdRNo }),
    ...(grade && { grade }),
    ...(percent !== undefined && {
      final: percent,
      contribution: rounded((percent * weight) / 100),
      contributionPercent: weight,
    }),
  }
}

// The year

function linesOf(stdId: string, own: Score[], courses: Course[], { terms, subjects }: ReturnType<typeof assessed>) {
  return subjects.map(({ subId, subject }) => {
    // A term without a course in this subject gives undefined but keeps its place, so that the
    // cells still match the columns of the header.
    const outcomes = terms.map(({ termId }) => courseIn(courses, termId, subId)?.outcomes.get(stdId))
    const final = figureOf(own.filter(score => score.subId === subId))
    const taken = outcomes.flatMap(each => each?.taken ?? [])
    const grade = gradeFor(taken, final) ?? inWords(outcomes.findLast(each => each))
    const cells = [subject, ...outcomes.map(each => each?.percent ?? inWords(each)), final ?? noMark, grade]
    // Without a test taken, the line is missing from the student's own table but still fills its
    // column in the class table.
    return { final, grade, cells, isTaken: taken.length > 0 }
  })
}

function finalSummaryOf(store: Records, aClass: Classyear, courses: Course[]): Content[] {
  const scope = assessed(aClass, courses)
  // With nothing returned, `summarise` removes a final summary stored earlier.
  if (!scope.terms.length || !scope.subjects.length) return []
  const scores = scoresIn(aClass, courses)
  const [byStudent, figures] = [groupBy(scores, score => score.student), figuresOf(scores, rollOf(store, aClass))]
  // Those without a rank are sorted after the last one: with 12 figures they count as 13. The
  // class table below takes its lines by place, so the order must not change after this.
  const years = examined(aClass, courses)
    .map(student => {
      const number = student.studentID!
      const own = byStudent.get(number) ?? []
      return {
        student,
        lines: linesOf(number, own, courses, scope),
        overall: figureOf(own),
        rank: rankOf(number, figures),
      }
    })
    .sort((one, other) => (one.rank ?? figures.size + 1) - (other.rank ?? figures.size + 1))
  const header = ['Subject', ...scope.terms.map(term => `${term.desc}<br>(${term.contribution}%)`), 'Final', 'Grade']

  const m2 = years.map(({ student, lines, overall, rank }) => ({
    studentName: studentCalled(student),
    studentID: student.studentID!,
    stdANo: student.admissionNo ?? '',
    stdRNo: student.rollNo ?? '',
    final: overall === undefined ? 'No marks' : `${overall}% (${gradeOf(overall).grade})`,
    ...(rank && { rank }),
    header,
    rows: lines.filter(line => line.isTaken).map(line => line.cells),
  }))
  const m1 = {
    header: ['Rank', 'Student', ...scope.subjects.map(each => each.subject), 'Final'],
    data: m2.map(({ rank = noMark, studentName, final }, place) => [
      rank,
      studentName,
      ...years[place]!.lines.map(line => line.final ?? line.grade),
      final,
    ]),
  }
  const descriptionLong = 'All terms by their contributions'
  return [
    { status: 'FinalSummary', ...spanning(scope), description: 'Final Summary', descriptionLong, othMarks: { m1, m2 } },
  ]
}
