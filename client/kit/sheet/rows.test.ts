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

const put = (column: number, text: string, how: 'type' | 'paste') => {
  const sheet = new SheetRows(columns)
  if (how === 'type') sheet.type({ row: 0, column }, text)
  else sheet.write({ row: 0, column }, [[text]])
  return [sheet.values()[0]![column], !!sheet.problem(0, column)]
}

test.each([
  [check, 'I', 'I', false],
  [check, 'i', 'I', false],
  [check, 'x', 'x', true],
  [id, '007', '007', false],
  [id, '2.0261E+11', '2.0261E+11', true],
  [id, '=1+1', '=1+1', false],
  [gender, ' male ', 'Male', false],
  [gender, 'Unsaid', 'Unsaid', false],
  [dob, '29/02/2012', '2012-02-29', false],
  [dob, '29/02/2013', '29/02/2013', true],
  [year, '2012', '2012', false],
  [year, '2012-13', '2012-13', true],
  [starts, '9:30', '09:30', false],
  [starts, '25:00', '25:00', true],
  [marks, '7.50', 7.5, false],
  [marks, 'absent', 'absent', true],
])('column %i given %j holds %j, marked: %j', (column, text, cell, marked) => {
  expect(put(column!, text, 'paste')).toEqual([cell, marked])
})

test('only what somebody types computes', () => {
  expect(put(marks!, '=1+1', 'type')).toEqual([2, false])
  expect(put(marks!, '=1/0', 'type')).toEqual(['#ERROR', true])
  expect(put(id!, '=1+1', 'paste')).toEqual(['=1+1', false])
  const sheet = new SheetRows(columns)
  sheet.load([['', '=SUM(G1:G9)']], [['', '=SUM(G1:G9)']])
  expect([sheet.text(0, id!), sheet.problem(0, id!)]).toEqual(['=SUM(G1:G9)', undefined])
})

test('pasting adds rows, and what one column can’t read stays there and costs no other cell', () => {
  const sheet = new SheetRows(columns)
  sheet.write({ row: 0, column: 0 }, readCells('x\tS1\tMale\r\nU\t"S""2\nb"\tFemale\r\n'))
  expect(sheet.values().map(row => row.slice(0, 3))).toEqual([
    ['x', 'S1', 'Male'],
    ['U', 'S"2\nb', 'Female'],
  ])
  expect([...sheet.problems.value]).toEqual([[1, expect.stringMatching(/^Check: “x” is none of I, U/)]])
  sheet.write({ row: 1, column: marks! }, [['5', 'too far']])
  expect(sheet.leftOut.value).toMatch(/no column/)
  sheet.undo()
  sheet.undo()
  expect(sheet.values()).toEqual([columns.map(() => '')])
  sheet.redo()
  expect(sheet.rows).toHaveLength(2)
})

test('where one date has the month first, no other is guessed', () => {
  const sheet = new SheetRows(columns)
  sheet.write({ row: 0, column: dob! }, [['03/15/2012'], ['03/04/2012'], ['05/05/2012']])
  expect(sheet.values().map(row => row[dob!])).toEqual(['03/15/2012', '03/04/2012', '2012-05-05'])
  expect([...sheet.problems.value.keys()]).toEqual([1, 2])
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

const brought = () => {
  const sheet = new SheetRows(['Id', 'Name', 'Marks'], [], [0])
  const rows = [
    ['1', 'Asha', 8],
    ['2', 'Ben', 6],
  ]
  sheet.load(rows, rows)
  return sheet
}

test('of what the service holds, only touched rows go back to it, each in its place, and say what was emptied', () => {
  const sheet = brought()
  expect(sheet.said()).toEqual([[], []])
  sheet.write({ row: 1, column: 2 }, [[''], ['7']])
  expect(sheet.said()).toEqual([[], ['2', 'Ben', null], ['', '', '7']])
  sheet.undo()
  expect(sheet.said()).toEqual([[], []])
})

test('rows that come back in another order, or others in their place, keep nothing of whoever stood there', () => {
  const sheet = brought()
  sheet.write({ row: 0, column: 0 }, [
    ['2', 'Ben'],
    ['3', 'Chitra'],
  ])
  expect(sheet.values()).toEqual([
    ['2', 'Ben', 6],
    ['3', 'Chitra', ''],
  ])
  expect(sheet.said()).toEqual([[], ['3', 'Chitra', '']])
  sheet.write({ row: 1, column: 2 }, [['5']])
  sheet.write({ row: 1, column: 0 }, [['4', 'Dev']])
  expect(sheet.values()[1]).toEqual(['4', 'Dev', ''])
  // One cell alone is corrected.
  sheet.write({ row: 1, column: 2 }, [['5']])
  sheet.write({ row: 1, column: 0 }, [['5']])
  expect(sheet.said()[1]).toEqual(['5', 'Dev', '5'])
})

test('a lesson that is changed or emptied is still the one that was brought, though others have its time', () => {
  const sheet = new SheetRows(['Class', 'Monday', 'Tuesday'], [], [0], [1, 2])
  const [maths, hindi, french] = ['5 Maths Maths', '6 Hindi Art', '6 French Art'].map(row => row.split(' '))
  const rows = [maths!, hindi!, french!]
  sheet.load(rows, rows)
  sheet.write({ row: 1, column: 2 }, [['']])
  expect(sheet.said()).toEqual([[], ['6', 'Hindi', null], []])
  sheet.undo()
  sheet.write({ row: 0, column: 0 }, [french!, ['5', 'Maths', ''], hindi!])
  expect(sheet.said()).toEqual([[], ['5', 'Maths', null], []])
  expect(sheet.was[1]).toEqual(maths)
})

test('what was emptied still is when the rows come back from the device', () => {
  const [sheet, later] = [brought(), brought()]
  sheet.write({ row: 1, column: 2 }, [['']])
  later.load(
    sheet.rows.map(row => row.cells),
    sheet.was,
  )
  expect(later.said()).toEqual([[], ['2', 'Ben', null]])
})

test('where nobody changes the names, pasted marks go to whom they name', () => {
  const who = ['Student', 'text', { fixed: true }] as const
  const marks = new SheetRows([who, 'Marks'], [['Asha'], ['Ben'], ['Chitra']])
  marks.write({ row: 0, column: 0 }, [
    ['Ben', '6'],
    ['asha', '8'],
    ['Dev', '9'],
  ])
  expect(marks.values().map(row => row[1])).toEqual(['8', '6', ''])
  expect(marks.leftOut.value).toBe('There is no row for “Dev”')
  marks.write({ row: 1, column: 1 }, [['7'], ['5']])
  expect(marks.values().map(row => row[1])).toEqual(['8', '7', '5'])
})

test('what the service has taken goes and isn’t sent again, also when it is brought back', () => {
  const sheet = brought()
  sheet.write({ row: 0, column: 2 }, [['9'], ['5'], ['4']])
  sheet.keepOnly(new Map([[2, 'No']]))
  expect([sheet.values(), sheet.refused]).toEqual([[['2', 'Ben', '5']], [{ row: 1, text: 'No' }]])
  sheet.undo()
  expect(sheet.said()).toEqual([[], ['2', 'Ben', '5'], []])
})

test('formulas are sent as values, and keep their meaning when rows come and go', () => {
  const sheet = new SheetRows(
    ['Name', 'Marks', 'Of 100'],
    [
      ['Asha', 8, { formula: '=B1*10' }],
      ['Ben', 6, { formula: '=B2*10' }],
    ],
  )
  sheet.insert(1)
  sheet.write({ row: 1, column: 1 }, [['7']])
  expect(sheet.values().map(row => row[2])).toEqual(['80', '', '60'])
  sheet.remove(0)
  expect(sheet.values().map(row => row[2])).toEqual(['', '60'])
  sheet.sort(1, true)
  expect(sheet.values().map(row => row[1])).toEqual(['7', 6])
  sheet.type({ row: 0, column: 2 }, '=B1*A2')
  expect(sheet.firstProblem).toBe('Row 1, Of 100: “Ben” is not a number.')
  sheet.remove(0, 2)
  expect(sheet.values()).toEqual([['', '', '']])
})
