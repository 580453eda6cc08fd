import { expect, test } from 'vitest'
import { readCells, writeCells } from './clipboard.ts'
import { SheetRows } from './rows.ts'

const columns = [
  ['Check', ['I', 'U']],
  'Student\nID',
  ['Gender', ['Male', 'Female'], { lenient: true }],
  ['DOB', 'day'],
  ['Year', 'year'],
  ['Starts', 'time'],
  ['Marks', 'number'],
] as const
const [check, id, gender, dob, year, starts, marks] = columns.keys()

const typed = (column: number, text: string) => {
  const sheet = new SheetRows(columns)
  sheet.write({ row: 0, column }, [[text]])
  return [sheet.rows[0]![column], !!sheet.problem(0, column)]
}

test.each([
  [check, 'I', 'I', false],
  [check, 'i', '', true],
  [id, '007', '007', false],
  [gender, 'M', 'M', true],
  [gender, ' Male ', 'Male', false],
  [dob, '2012-02-29', '2012-02-29', false],
  [dob, '2013-02-29', '', true],
  [dob, '29/02/2012', '', true],
  [year, '2012', '2012', false],
  [year, '2012-02-29', '', true],
  [starts, '09:30', '09:30', false],
  [starts, '25:00', '25:00', true],
  [marks, '7.50', 7.5, false],
  [marks, 'absent', 'absent', true],
  [marks, '=1/0', '=1/0', true],
])('column %i given %j holds %j, marked: %j', (column, text, cell, marked) => {
  expect(typed(column!, text)).toEqual([cell, marked])
})

test('pasting adds rows, and what one column refuses costs no other cell', () => {
  const sheet = new SheetRows(columns)
  sheet.write({ row: 0, column: 0 }, readCells('i\tS1\tMale\r\nU\t"S""2\nb"\tFemale\r\n'))
  expect(sheet.rows.map(row => row.slice(0, 3))).toEqual([
    ['', 'S1', 'Male'],
    ['U', 'S"2\nb', 'Female'],
  ])
  expect(sheet.problem(0, 0)).toMatch(/“i” is none of I, U/)
  sheet.write({ row: 1, column: marks! }, [['5', 'too far']])
  expect(sheet.problem(1, marks!)).toMatch(/no column/)
  sheet.undo()
  sheet.undo()
  expect(sheet.values()).toEqual([columns.map(() => '')])
  sheet.redo()
  expect(sheet.rows).toHaveLength(2)
})

test.each([
  [
    'a\tb\nc\td',
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
  ],
  [
    'a\t\n\tb\r\n',
    [
      ['a', ''],
      ['', 'b'],
    ],
  ],
  ['5" pipe\t"quoted, with\ttab"', [['5" pipe', 'quoted, with\ttab']]],
  ['', [['']]],
])('%j is read as cells', (text, cells) => {
  expect(readCells(text)).toEqual(cells)
  expect(readCells(writeCells(cells))).toEqual(cells)
})

test('of what the service holds, only touched rows go back to it, each in its place', () => {
  const sheet = new SheetRows(['Name', 'Marks'])
  sheet.bring([
    ['Asha', 8],
    ['Ben', 6],
  ])
  expect(sheet.touched()).toEqual([[], []])
  sheet.write({ row: 1, column: 1 }, [['7'], ['']])
  sheet.write({ row: 2, column: 0 }, [['Chitra']])
  sheet.sort(0, true)
  expect(sheet.touched()).toEqual([['Chitra', ''], ['Ben', '7'], []])
  sheet.bring([['Asha', 8]])
  sheet.write({ row: 0, column: 1 }, [['9']])
  sheet.touched()
  sheet.undo()
  expect(sheet.touched()).toEqual([['Asha', 8]])
})

test('formulas are sent as values, and keep their meaning when rows come and go', () => {
  const sheet = new SheetRows(
    ['Name', 'Marks', 'Of 100'],
    [
      ['Asha', 8, '=B1*10'],
      ['Ben', 6, '=B2*10'],
    ],
  )
  sheet.insert(1)
  sheet.write({ row: 1, column: 1 }, [['7']])
  expect(sheet.values().map(row => row[2])).toEqual([80, '', 60])
  sheet.remove(0)
  expect(sheet.values().map(row => row[2])).toEqual(['', 60])
  sheet.sort(1, true)
  expect(sheet.values().map(row => row[1])).toEqual(['7', 6])
  sheet.write({ row: 0, column: 2 }, [['=B1*A2']])
  expect(() => sheet.values()).toThrow('Row 1, Of 100: “Ben” is not a number')
  sheet.remove(0, 2)
  expect(sheet.values()).toEqual([['', '', '']])
})
