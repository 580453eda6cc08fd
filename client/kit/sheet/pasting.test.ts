/*
 * Pastes headings into sheets without rows and looks at which title, if any, is reported as
 * standing in another's column. Both ways count: a shifted heading must be caught, and a sheet's
 * own titles must pass.
 */
import { expect, test } from 'vitest'
import { namingIn, sheetKeys, sheetOf } from '../../../contract/sheets/sheets.ts'
import { misplacedTitle } from './pasting.ts'
import { SheetRows } from './rows.ts'

const sheet = (dtype: string) => new SheetRows(Object.values(sheetOf(dtype)!.columns), [], namingIn(sheetOf(dtype)!))

test.each([
  ['0', 'Employee ID|Employee Name|Mobile No', 'Employee Name'],
  ['1', 'Student ID|Student Name|Mobile No', 'Student Name'],
  ['1', 'Student ID|Admission No|Name|Gender', 'Name'],
  ['3', 'Class|Section|Year|Student ID|Student Name|Roll No', 'Student Name'],
  ['23', 'Student ID|Roll No', 'Roll No'],
  ['1', 'S1|Student Name|Ravi', undefined],
  ['1', 'Student ID', undefined],
  ['23', 'ID|Pupil|Roll', undefined],
])('a list for sheet %s that is headed %j has %j in another’s column', (dtype, heading, title) => {
  // The paste starts at column 1, so the first title lands in the sheet's second column and each
  // later one follows from there.
  expect(misplacedTitle(sheet(dtype), { row: 0, column: 1 }, [heading.split('|')])?.title).toBe(title)
})

test.each(sheetKeys)('sheet %s takes a list under its own titles', dtype => {
  const { columns } = sheet(dtype)
  const lines = [columns.map(({ title }) => title)]
  expect(misplacedTitle(sheet(dtype), { row: 0, column: 0 }, lines)).toBeUndefined()
})
