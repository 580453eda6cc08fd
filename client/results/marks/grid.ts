import type { RollLine } from '../../../contract/classes/classyear.ts'
import { compare } from '../../../contract/query.ts'
import { marksProblem, outOf100 } from '../../../contract/results/marks.ts'
import type { StudentMarks } from '../../../contract/results/records.ts'
import type { ColumnRules, SheetColumn } from '../../../contract/sheets/columns.ts'
import type { SheetChanges } from '../../../contract/sheets/load.ts'
import { toast } from '../../core/work/notices.ts'
import type { SheetRows } from '../../kit/sheet/rows.ts'

/** The grid in which the marks of a test are typed or pasted. */

export const identityColumns: SheetColumn[] = [
  ['Student Id', 'text', { fixed: true, whose: 'number', width: 100 }],
  ['Student\nAdmin no', 'text', { fixed: true, whose: 'number', width: 100 }],
  ['Student\nRoll No', 'text', { fixed: true, whose: 'number', width: 90 }],
  ['Student Name', 'text', { fixed: true, whose: 'name', width: 150 }],
]

export const twoDecimals: ColumnRules = { decimals: 2 }

export const gridColumns = (counting: SheetColumn): SheetColumn[] => [
  ...identityColumns,
  ['Marks', 'number', { ...twoDecimals, width: 90 }],
  ['Grade', 'text', { width: 90 }],
  counting,
  ['Remarks', 'text', { width: 260 }],
]

/** As in the register, from which a column of marks is pasted: 9 before 10. Those without a number come last. */
const byRoll = ({ rollNo: one = '' }: RollLine, { rollNo: other = '' }: RollLine) =>
  one && other ? compare(one, other) : Number(!one) - Number(!other)

export const blankRows = (students: readonly RollLine[]) =>
  students
    .toSorted(byRoll)
    .map(each => [each.studentID, each.admissionNo, each.rollNo, each.studentName, 0, '', 'Include', ''])

export const identityCells = (row: StudentMarks) => [row.stdId, row.stdANo, row.stdRNo, row.stdName]

export const storedRows = (rows: readonly StudentMarks[]) =>
  rows.map(row => [...identityCells(row), row.mark, row.markGrade, row.stdInEx, row.stdRemarks])

/** What is changed of a line, and what it says where nobody has said anything. */
const told = [
  ['Marks', ''],
  ['Grade', ''],
  ['Include/Exclude', 'Include'],
  ['Remarks', ''],
] as const

/** What stands otherwise in the marks of a test than before. */
export const changesIn = (before: readonly StudentMarks[], after: readonly StudentMarks[]): SheetChanges['changes'] =>
  storedRows(after).flatMap((row, place) => {
    const [was] = storedRows(before.filter(each => each.stdId === after[place]!.stdId))
    return told.flatMap(([column, unsaid], at) => {
      const [old = unsaid, now = unsaid] = [was?.[at + 4], row[at + 4]]
      if (String(old) === String(now)) return []
      return { column, about: after[place]!.stdName, before: was ? old : '', after: now }
    })
  })

/** Who has joined since the test is offered a row, and counts once something is entered in it. */
export const joinedSince = (rows: readonly StudentMarks[], students: readonly RollLine[]) =>
  blankRows(students.filter(each => !rows.some(row => row.stdId === each.studentID))).map(row =>
    row.with(4, '').with(6, ''),
  )

/** What the form says of the test. */
interface Test {
  typeOfMark?: unknown
  maxMarks?: unknown
}

/**
 * What the grid holds now. A mark is needed only from who counts, and not beside a grade in a test of grades. Of whom
 * nothing is said, there is no line.
 */
export const marksIn = (grid: SheetRows, { typeOfMark, maxMarks }: Test) =>
  grid.values().flatMap(([stdId, stdANo, stdRNo, stdName, typed = '', markGrade, counts, stdRemarks]) => {
    if ([typed, markGrade, counts, stdRemarks].every(said => said === '')) return []
    const stdInEx = counts || 'Include'
    const needsNone = (typeOfMark === 'Grade' && markGrade) || stdInEx !== 'Include'
    const mark = typed === '' && needsNone ? 0 : typed
    const who = { stdId: String(stdId), stdANo, stdRNo, stdName: String(stdName) }
    return { ...who, mark, mark100: outOf100(Number(mark), Number(maxMarks)), markGrade, stdInEx, stdRemarks }
  })

/** The first thing that is wrong with the maximum or the grid, under the field of the form that it belongs to. */
export function gridProblem(grid: SheetRows, test: Test, students: readonly string[]) {
  const maxMarks = Number(test.maxMarks)
  const problem = marksProblem(marksIn(grid, test), maxMarks, students) ?? grid.firstProblem
  return problem ? { [maxMarks > 0 ? 'stdMarks' : 'maxMarks']: problem } : undefined
}

export const sayDraft = () =>
  toast.info(
    'You are saving as Draft you will need to change the state to Final once you are sure everything is entered correctly',
    'Info',
  )

export const failed = 'Some problem with Data entered or System '
