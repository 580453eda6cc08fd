import type { Classyear } from '../../contract/classes/classyear.ts'
import { subjectNames } from '../../contract/classes/names.ts'
import { presentOr } from '../../contract/classes/stays.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { bystanders, isIncluded } from '../../contract/results/marks.ts'
import type { ClassResults, StudentMarks } from '../../contract/results/records.ts'
import { exempted, noMark } from '../../contract/results/resultSheets.ts'
import { groupBy, share, sum } from '../../contract/sums.ts'
import type { Records } from '../core/records/records.ts'
import { type Acting, writerOf } from '../core/rights/writer.ts'
import { gradeOf } from './grades.ts'
import { movedOn, neighboursOf } from './sections.ts'

/** A student's line in one test. */
interface Taken {
  test: ClassResults
  row: StudentMarks
}

/** What a student has reached in one subject and term. */
export interface Outcome {
  taken: Taken[]
  /** Those of them whose marks count, and what these add up to. */
  counted: Taken[]
  mark: number
  max: number
  percent: number | undefined
  grade: string | undefined
}

/** The final tests of one subject in one term, by their dates, and each student's outcome by the student's number. */
export interface Course {
  termId: string
  subId: string
  /** As the class calls it now. Each test bears the name of its own day. */
  subject: string
  tests: ClassResults[]
  outcomes: Map<string, Outcome>
}

/** The students of a class, and of those who have left it the ones whose marks count here, or who are named. */
export const examined = (aClass: Classyear, courses: Course[], named: readonly string[] = []) =>
  presentOr(
    aClass,
    ({ studentID = '' }) => named.includes(studentID) || courses.some(course => course.outcomes.has(studentID)),
  )

/** What stands for an outcome that has no figure. */
export const inWords = (outcome: Outcome | undefined) => (outcome ? (outcome.grade ?? exempted) : noMark)

/**
 * A grade that the teacher typed holds where all these tests bear it, and where no mark counts the last one does. Otherwise
 * only the marks can sum up the tests, by the scale.
 */
export function gradeFor(taken: Taken[], percent: number | undefined) {
  const typed = taken.filter(({ row }) => isIncluded(row)).map(({ row }) => row.markGrade)
  if (percent === undefined) return typed.findLast(Boolean)
  return (new Set(typed).size === 1 && typed[0]) || gradeOf(percent).grade
}

function outcomeOf(taken: Taken[]): Outcome {
  const counted = taken.filter(each => isIncluded(each.row) && each.test.typeOfMark !== 'Grade')
  const mark = sum(counted, ({ row }) => row.mark)
  const max = sum(counted, ({ test }) => test.maxMarks)
  const percent = share(mark, max)
  return { taken, counted, mark, max, percent, grade: gradeFor(taken, percent) }
}

const takenIn = (aClass: Classyear, subId: string, tests: readonly ClassResults[]) => {
  const isBystander = bystanders(aClass, subId)
  return tests
    .flatMap(test => test.stdMarks.map(row => ({ test, row })))
    .filter(({ test, row }) => !isBystander(test, row))
}

/** All that is final in a class. Summaries, reports and analyses are made from this. */
export function coursesOf(store: Records, aClass: Classyear): Course[] {
  const placeOf = ({ subId }: ClassResults) => aClass.subList?.findIndex(each => each.subId === subId) ?? 0
  const finalsOf = ({ _id: classId }: Classyear) =>
    store
      .find(MarkSheets, { classId, status: 'Final' })
      .sort((one, other) => placeOf(one) - placeOf(other) || one.observationDate.localeCompare(other.observationDate))
  const keyOf = ({ termId, subId }: ClassResults) => JSON.stringify([termId, subId])
  const neighbours = neighboursOf(store, aClass).map(other => ({
    other,
    tests: groupBy(finalsOf(other), keyOf),
    gone: movedOn(aClass, other),
    come: movedOn(other, aClass),
  }))
  const names = subjectNames(aClass.subList)
  return [...groupBy(finalsOf(aClass), keyOf)].map(([key, tests]) => {
    const { termId, subId } = tests[0]!
    // A class that has no marks of its own there has no place for those of others.
    const alike = neighbours.filter(each => each.tests.has(key))
    const stayed = takenIn(aClass, subId, tests).filter(({ row }) => !alike.some(({ gone }) => gone.has(row.stdId)))
    const brought = alike.flatMap(({ other, tests, come }) =>
      takenIn(other, subId, tests.get(key)!).filter(({ row }) => come.has(row.stdId)),
    )
    const byStudent = [...groupBy([...brought, ...stayed], each => each.row.stdId)]
    const subject = names.get(subId) || tests.at(-1)!.subject
    const outcomes = new Map(byStudent.map(([stdId, own]) => [stdId, outcomeOf(own)]))
    return { termId, subId, subject, tests, outcomes }
  })
}

/** The tests of the class for which a mark stands: all of them, where it was earned in the class before. */
export const standsFor = ({ test }: Taken, { tests }: Course) => (tests.includes(test) ? [test] : tests)

export const courseIn = (courses: readonly Course[], termId: string, subId: string) =>
  courses.find(each => each.termId === termId && each.subId === subId)

/** The terms and subjects of a class that have final marks, in the order of the class's lists. */
export const assessed = ({ termList = [], subList = [] }: Classyear, courses: readonly Course[]) => ({
  terms: termList.filter(({ termId }) => courses.some(each => each.termId === termId)),
  subjects: subList.filter(({ subId }) => courses.some(each => each.subId === subId)),
})

/** The fields that say which class a sheet is of, and who has made it when. */
export function headOf(acting: Acting, aClass: Classyear, at: Date) {
  const { user, name, employee } = writerOf(acting)
  return {
    schoolId: aClass.schoolID!,
    classId: aClass._id,
    class1: aClass.class1,
    ...(aClass.section && { section: aClass.section }),
    currYear: aClass.year ?? aClass._id.split('-')[1]!,
    ...(employee && { teacherId: employee.key }),
    teacherName: name,
    creationId: user._id,
    lastUpdateDt: at,
  }
}

/** The same fields, copied from another sheet of the class. */
export const sameHead = (
  { schoolId, classId, class1, section, currYear, teacherId, teacherName, creationId }: ClassResults,
  lastUpdateDt: Date,
) => ({ schoolId, classId, class1, section, currYear, teacherId, teacherName, creationId, lastUpdateDt })

/** How a sheet that spans several terms and subjects names them. The filters of the list find a code among others. */
export const spanning = ({ terms, subjects }: ReturnType<typeof assessed>) => ({
  termId: terms.map(each => each.termId).join(', '),
  termIdA: terms.map(each => each.termId),
  termDesc: terms.map(each => each.desc).join(', '),
  subId: subjects.map(each => each.subId).join(', '),
  subIdA: subjects.map(each => each.subId),
  subject: 'All Subjects',
  subjectA: subjects.map(subjectCalled),
  subjectCategory: 'All',
  maxMarks: 100,
  stdMarks: [],
})
