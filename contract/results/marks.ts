import { share } from '../sums.ts'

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
    if (!waiting.delete(stdId)) return 'Unneccessary rows in the Marks, delete all blank rows for processing'
    if (typeof mark !== 'number')
      return `Marks must be a number (${stdName}). Choose “Exclude” for whoever missed the test`
    if (mark < 0) return `Marks cannot be below 0 (${stdName})`
  }
  return rows.length ? undefined : 'There are no students to give marks to'
}
