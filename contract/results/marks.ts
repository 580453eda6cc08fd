import type { Classyear } from '../classes/classyear.ts'
import { takersOf } from '../classes/electives.ts'
import { wasThereOn } from '../classes/stays.ts'
import { share } from '../sums.ts'
import type { ClassResults, StudentMarks } from './records.ts'

/** A line as it stands in the grid, where a mark can be any text. */
interface Entered {
  stdId: string
  stdName: string
  mark: number | string
}

export const outOf100 = (mark: number, maxMarks: number) => share(mark, maxMarks) ?? 0

/** The first thing that is wrong with the marks of a test. `students` are the numbers of those who can have a line. */
export function marksProblem(rows: readonly Entered[], maxMarks: number, students: readonly string[]) {
  if (!(maxMarks > 0)) return 'Max Mark not entered'
  const waiting = new Set(students)
  for (const { stdId, stdName, mark } of rows) {
    if (Number(mark) > maxMarks) return `Marks cannot be greater than Max Marks${stdName && ` (${stdName})`}`
    if (!waiting.delete(stdId)) return 'Unnecessary rows in the Marks, delete all blank rows for processing'
    if (typeof mark !== 'number')
      return `Marks must be a number (${stdName}). Choose “Exclude” for whoever missed the test`
    if (mark < 0) return `Marks cannot be below 0 (${stdName})`
  }
  return rows.length ? undefined : 'There are no students to give marks to'
}

export const isIncluded = ({ stdInEx = 'Include' }: StudentMarks) => stdInEx === 'Include'

type Lists = Pick<Classyear, 'subList' | 'studentList'>
type Test = Pick<ClassResults, 'subId' | 'observationDate' | 'typeOfMark'>

/**
 * The grid lists the whole class, with 0 to begin with. That is no mark of somebody who had chosen other electives, or who
 * wasn't in the class, on the day of the test.
 */
export function bystanders(aClass: Lists, subId: string) {
  const takes = takersOf(aClass, subId)
  const lines = new Map(aClass.studentList?.map(line => [line.studentID, line]))
  return ({ observationDate }: Test, row: StudentMarks) => {
    const line = row.mark || row.markGrade ? undefined : lines.get(row.stdId)
    return !!line && (!takes(line, observationDate) || (isIncluded(row) && !wasThereOn(observationDate, line)))
  }
}

/** Of whom a test says nothing but what every row begins with, though they count. */
export function unmarkedIn(aClass: Lists, test: Test, rows: readonly StudentMarks[]) {
  const isBystander = bystanders(aClass, test.subId)
  const has = test.typeOfMark === 'Grade' ? 'markGrade' : 'mark'
  return rows.filter(row => isIncluded(row) && !row[has] && !isBystander(test, row))
}
