/*
 * Checks the reading of pasted cells and sheets: `readCell` on single cells, with one table of
 * what it understands and one of what it refuses, then `readSheet` on rows that bear on each
 * other. The kind of column decides: "12/06/2024" stands as a code, while "09/10/2026" is refused
 * as a mark.
 */
import { expect, test } from 'vitest'
import { readCell, type SheetColumn } from './columns.ts'
import type { GivenCell } from './load.ts'
import { readSheet } from './reading.ts'

// A blank cell reads as `undefined` and an emptied one as `null`, and the two must stay apart.
// `toEqual` overlooks properties that are `undefined`, but not a `null`.
test.each<[SheetColumn, GivenCell, string | null | undefined]>([
  ['Name', ' =SUM(A1) ', '=SUM(A1)'],
  ['Name', '', undefined],
  ['Name', null, null],
  [['Joined', 'day'], '15-Mar-26', '2026-03-15'],
  [['Joined', 'day'], '15\u00a0Mar\u00a02026', '2026-03-15'],
  [['Elective', ['False', 'True']], true, 'True'],
  [['Status', ['Active', 'Inactive']], 'INACTIVE', 'Inactive'],
  [['Check', ['Update', 'Insert']], 'i', 'Insert'],
  [['Role', ['Teacher', 'Class-Teacher']], 'class teacher', 'Class-Teacher'],
  [['Type', ['Main', 'Extra'], { lenient: true }], 'Club', 'Club'],
  [['Charge', 'amount'], '₹ 1,200/-', '1200'],
  [['Seats', 'number'], '1,000', '1000'],
  [['Share', 'percent'], '40 %', '40'],
  [['From', 'time'], '4:05 pm', '16:05'],
  [['From', 'time'], '12:30 AM', '00:30'],
  [['Mobile', 'phone'], '98480 22338, 98490 11111', '98480 22338, 98490 11111'],
  [['Marks', 'mark'], '8/10', '8/10'],
  [['Admission No', 'code'], '12/06/2024', '12/06/2024'],
])('column %j reads %j as %j', (column, cell, value) => expect(readCell(column, cell)).toEqual({ value }))

test.each<[SheetColumn, string, string]>([
  ['Student Id', '2.0261E+11', 'shortened'],
  ['Name', '#N/A', 'no value'],
  ['Name', '######', 'no value'],
  [['Joined', 'day'], '1826-03-15', '1900 to 2099'],
  [['Joined', 'day'], '46096', 'not a date'],
  [['Year', 'year'], '2026-27', 'not a year'],
  [['Charge', 'amount'], '1200 or so', 'not an amount'],
  [['Seats', 'number'], '2,5', 'not a number'],
  [['From', 'time'], '9.3', 'not a time'],
  [['From', 'time'], '13:00 PM', 'not a time'],
  [['Mobile', 'phone'], 'Ravi', 'not a telephone number'],
  [['Mail', 'mail'], '98480 22338', 'not a mail address'],
  [['Include', ['Include', 'Exclude']], 'Absent', 'none of'],
  [['Marks', 'mark'], '08-Oct', 'made a date of it'],
  [['Marks', 'mark'], '09/10/2026', 'made a date of it'],
  [['Admission No', 'code'], 'Mar-24', 'made a date of it'],
])('column %j can’t read %j, and says why', (column, cell, why) => {
  // A part of the message is enough, so the wording around it may change.
  expect(readCell(column, cell).unreadable).toContain(why)
})

/**
 * The order of the columns gives the cells their places: the fourth is Joined, the fifth Left.
 */
const shape = {
  columns: { action: ['Check', ['I']], id: 'Id', name: 'Name', day: ['Joined', 'day'], left: ['Left', 'day'] },
  key: ['id'],
  needs: ['id'],
} as const

test('a sheet names both rows about one person, also where one can’t be read, and takes a repetition once', () => {
  // Row 3 is empty and listed nowhere, but still counts. Rows 4 and 5 are typed differently and
  // read alike, "i" as "I" and both days as 2026-03-15, so only the later one is refused.
  const { sound, refused, passed } = readSheet(shape, [
    ['I', 's1', 'Anna'],
    ['I', 'S 1', 'Ben', 'soon'],
    [],
    ['I', 'S2', 'Chitra', '15/03/2026'],
    ['i', 'S2', 'Chitra', '15-Mar-26'],
    ['', 'S3', 'Dev'],
    ['I', '', 'Ela'],
    ['x', 'S4', 'Fay'],
  ])
  // The lines also carry `problems`, which `toMatchObject` lets pass.
  expect(sound).toMatchObject([{ row: 4, given: { action: 'I', id: 'S2', name: 'Chitra', day: '2026-03-15' } }])
  expect(passed).toEqual([6])
  expect(refused).toEqual([
    { row: 1, text: 'Another row is about s1 too. Only one of them can be right.' },
    { row: 2, text: expect.stringMatching(/^Joined: “soon” is not a date.* Another row is about S 1 too/) },
    { row: 5, text: expect.stringMatching(/^It repeats another row/) },
    { row: 7, text: 'Id is missing.' },
    { row: 8, text: 'Check: “x” is none of I.' },
  ])
})
