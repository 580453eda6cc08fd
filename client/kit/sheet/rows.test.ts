import { expect, test } from 'vitest'
import { today } from '../../../contract/days.ts'
import { readCells, writeCells } from './clipboard.ts'
import type { SheetColumn } from './columns.ts'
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
  else sheet.paste({ row: 0, column }, [[text]])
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
  sheet.paste({ row: 0, column: 0 }, readCells('x\tS1\tMale\r\nU\t"S""2\nb"\tFemale\r\n'))
  expect(sheet.values().map(row => row.slice(0, 3))).toEqual([
    ['x', 'S1', 'Male'],
    ['U', 'S"2\nb', 'Female'],
  ])
  expect([...sheet.problems.value]).toEqual([[1, expect.stringMatching(/^Check: “x” is none of I, U/)]])
  sheet.paste({ row: 1, column: marks! }, [['5', 'too far']])
  expect(sheet.leftOut).toEqual([expect.stringContaining('no column for “too far”')])
  sheet.undo()
  sheet.undo()
  expect(sheet.values()).toEqual([columns.map(() => '')])
  sheet.redo()
  expect(sheet.rows).toHaveLength(2)
})

test('where one date has the month first, no other is guessed', () => {
  const sheet = new SheetRows(columns)
  sheet.paste({ row: 0, column: dob! }, [['03/15/2012'], ['03/04/2012'], ['05/05/2012']])
  expect(sheet.values().map(row => row[dob!])).toEqual(['03/15/2012', '03/04/2012', '2012-05-05'])
  expect([...sheet.problems.value.keys()]).toEqual([1, 2])
})

const joined = (texts: string[], held: string[] = []) => {
  const sheet = new SheetRows(['Id', ['DOJ', 'day']], [], { key: [0], apart: [], person: 0 })
  const rows = held.map((day, at) => [`${at + 1}`, day])
  if (held.length) sheet.load(rows, rows)
  const lines = texts.map(text => [text])
  const open = sheet.openDate({ row: 0, column: 1 }, lines)
  sheet.paste({ row: 0, column: 1 }, lines, !!open)
  return [sheet.values().map(row => row[1]), open]
}

test.each([
  ['as they are on record, with the month first', ['9/7/2026', '6/1/2026'], ['2026-09-07', '2026-06-01'], []],
  ['the same, and one corrected', ['9/7/2026', '6/2/2026'], ['2026-09-07', '2026-06-01'], [undefined, '6/2/2026']],
  [
    'as they are on record, with the day first',
    ['7/9/2026', '1/7/2026'],
    ['2026-09-07', '2026-06-01'],
    [undefined, '2026-07-01'],
  ],
])('dates %s, are no corrections', (_, texts, held, others) => {
  expect(joined(texts, held)).toEqual([held.map((day, at) => others[at] ?? day), undefined])
})

test.each([
  [['9/7/2026', '6/6/2026'], '9/7/2026', ['2026-09-07', '2026-06-06']],
  [['09/07/2026'], undefined, ['2026-07-09']],
  [['9/7/2026', '15/7/2026'], undefined, ['2026-07-09', '2026-07-15']],
])('of the dates %j a person is asked about %j', (texts, open, days) => {
  expect(joined(texts)).toEqual([days, open])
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
  ['5" pipe\t"quoted, with\nline"', [['5" pipe', 'quoted, with\nline']]],
  [
    '1\t"\tx\r\n2\ty\t"\r\n3\t"5 ft\t6 ft"',
    [
      ['1', '"', 'x'],
      ['2', 'y', '"'],
      ['3', '"5 ft', '6 ft"'],
    ],
  ],
  ['', [['']]],
])('%j is read as cells', (text, cells) => {
  expect(readCells(text)).toEqual(cells)
  expect(readCells(writeCells(cells))).toEqual(cells)
})

const brought = () => {
  const sheet = new SheetRows(['Id', 'Name', 'Marks'], [], { key: [0], apart: [], person: 0 })
  const rows = [
    ['1', 'Asha', 8],
    ['2', 'Ben', 6],
  ]
  sheet.load(rows, rows)
  return sheet
}

test('of what the service holds, only touched rows go back to it, and say what somebody emptied', () => {
  const sheet = brought()
  expect(sheet.said()).toEqual([[], []])
  sheet.paste({ row: 1, column: 2 }, [[''], ['7']])
  expect(sheet.said()).toEqual([[], [], ['', '', '7']])
  sheet.clear({ row: 1, column: 2, height: 1, width: 1 })
  expect(sheet.said()[1]).toEqual(['2', 'Ben', null])
  sheet.undo()
  expect(sheet.said()[1]).toEqual([])
})

test('a pasted list is about whom it names: each comes with the own cells, and nobody gets another’s', () => {
  const sheet = new SheetRows(['Id', 'Name', 'Marks', 'Stop'], [], { key: [0], apart: [], person: 0 })
  const rows = ['1|Asha|8|A', '2|Ben|6|B', '3|Chitra|7|C', '4|Dev|5|D'].map(row => row.split('|'))
  const shown = () => sheet.values().map(row => row.join('|'))
  sheet.load(rows, rows)
  sheet.paste({ row: 0, column: 0 }, [['3'], ['1'], ['2'], ['4']])
  expect(shown()).toEqual(['3|Chitra|7|C', '1|Asha|8|A', '2|Ben|6|B', '4|Dev|5|D'])
  expect(sheet.said().flat()).toEqual([])
  sheet.paste({ row: 0, column: 0 }, [
    ['Id', 'Name'],
    ['2', '', '9'],
    ['', ''],
    ['5', 'Ela', '4'],
  ])
  expect(shown()).toEqual(['2|Ben|9|B', '|||', '5|Ela|4|', '4|Dev|5|D', '1|Asha|8|A', '3|Chitra|7|C'])
  expect(sheet.said()).toEqual([['2', 'Ben', '9', 'B'], [], ['5', 'Ela', '4', ''], [], [], []])
  // What somebody types corrects the row that stands there.
  sheet.type({ row: 0, column: 0 }, '6')
  expect([sheet.said()[0], sheet.was[0]]).toEqual([['6', 'Ben', '9', 'B'], rows[1]])
})

const ofStudents = ['Student\nID', 'Student\nName', ['DOB', 'day'], ['Mobile\nNo', 'phone'], 'Relation1\nName'] as const
const asha = ['S1', 'Asha', '2016-02-01', '98450 00001', 'Mohan']
const ben = ['S2', 'Ben', '2016-03-13', '98450 00002', 'Peter']

test.each([
  ['with headings of the school’s own', ['Student ID', 'Pupil', 'Date of Birth', 'Mobile', 'Father'], []],
  ['with headings that nobody knows', ['Regn', 'Pupil', 'Date of Birth', 'Mobile', 'Father'], []],
  ['with headings, and a blank line between two classes', ['Student ID', 'Name', 'Birthday', 'Phone', 'Father'], ['']],
  ['of which some have a heading, and the first none', [undefined, undefined, 'Date of Birth', 'Mobile', 'Father'], []],
])('columns pasted one by one, %s, give everybody the own birthday and number', (_, headings, between) => {
  const sheet = new SheetRows(ofStudents, [], { key: [0], apart: [], person: 0 })
  for (const [column, heading] of headings.entries()) {
    const lines = [...(heading ? [heading] : []), asha[column]!, ...between, ben[column]!]
    sheet.paste(
      { row: 0, column },
      lines.map(line => [line]),
    )
  }
  expect(sheet.values()).toEqual(expect.arrayContaining([asha, ben]))
})

test('a heading is left out beside an action that was filled in for all rows', () => {
  const sheet = new SheetRows([['Check', ['I']], 'Id', 'Name'], [], { key: [1], apart: [], person: 1 })
  sheet.paste({ row: 0, column: 0 }, [['I'], ['I'], ['I']])
  sheet.paste({ row: 0, column: 1 }, [['Id'], ['S1'], ['S2']])
  sheet.paste({ row: 0, column: 2 }, [['Name'], ['Asha'], ['Ben']])
  expect(sheet.values()).toEqual([
    ['I', 'S1', 'Asha'],
    ['I', 'S2', 'Ben'],
    ['I', '', ''],
  ])
})

test.each([
  ['Roll', ['7', '8']],
  ['Date of birth', ['2016-02-01', '2016-03-13']],
])('a column headed %j goes beside the rows that were brought', (heading, below) => {
  const sheet = new SheetRows(['Id', 'Roll No', ['DOB', 'day']], [], { key: [0], apart: [], person: 0 })
  const rows = [
    ['1', '5', ''],
    ['2', '6', ''],
  ]
  sheet.load(rows, rows)
  const column = heading === 'Roll' ? 1 : 2
  sheet.paste({ row: 0, column }, [[heading], ...below.map(line => [line])])
  expect(sheet.values().map(row => row[column])).toEqual(below)
})

test('what is still being entered keeps its cells when better ids are pasted beside them', () => {
  const sheet = new SheetRows(['Check', 'Id', 'Name'], [], { key: [1], apart: [], person: 1 })
  sheet.type({ row: 0, column: 0 }, 'I')
  sheet.paste({ row: 0, column: 1 }, [
    ['1', 'Asha'],
    ['2', 'Ben'],
  ])
  sheet.paste({ row: 0, column: 1 }, [['01'], ['02']])
  expect(sheet.values()).toEqual([
    ['I', '01', 'Asha'],
    ['', '02', 'Ben'],
  ])
  // Another list in its place brings nothing of the first one along.
  sheet.paste({ row: 0, column: 0 }, [['I', '7', '']])
  expect(sheet.values()[0]).toEqual(['I', '7', ''])
})

test('a column of sections is about the rows beside it, though one of them is the only one of its section', () => {
  const sheet = new SheetRows(['Section', 'Id'], [], { key: [0, 1], apart: [], person: 1 })
  const rows = ['A|1', 'A|2', 'B|3'].map(row => row.split('|'))
  sheet.load(rows, rows)
  sheet.paste({ row: 0, column: 0 }, [['B'], ['A'], ['C']])
  expect(sheet.values()).toEqual([
    ['B', '1'],
    ['A', '2'],
    ['C', '3'],
  ])
  expect(sheet.was).toEqual(rows)
})

test('a lesson that is changed or emptied is still the one that was brought, though others have its time', () => {
  const sheet = new SheetRows(['Class', 'Monday', 'Tuesday'], [], { key: [0], apart: [1, 2], person: undefined })
  const [maths, hindi, french] = ['5 Maths Maths', '6 Hindi Art', '6 French Art'].map(row => row.split(' '))
  const rows = [maths!, hindi!, french!]
  sheet.load(rows, rows)
  sheet.type({ row: 1, column: 2 }, '')
  expect(sheet.said()).toEqual([[], ['6', 'Hindi', null], []])
  sheet.undo()
  sheet.paste({ row: 0, column: 0 }, [french!, ['5', 'Maths', 'Art'], hindi!])
  expect(sheet.said()).toEqual([[], ['5', 'Maths', 'Art'], []])
  expect(sheet.was[1]).toEqual(maths)
})

test('a row that is taken out or emptied is told of until the rest is loaded: the service still has it', () => {
  const sheet = brought()
  sheet.type({ row: 0, column: 2 }, '9')
  expect(sheet.takenOut).toBe(0)
  sheet.remove(1)
  expect([sheet.takenOut, sheet.said()]).toEqual([1, [['1', 'Asha', '9']]])
  sheet.undo()
  sheet.clear({ row: 1, column: 0, height: 1, width: 3 })
  expect(sheet.takenOut).toBe(1)
  sheet.keepOnly(new Map([[1, 'No']]))
  expect([sheet.takenOut, sheet.unsaved]).toEqual([0, true])
})

test('what was emptied still is when the rows come back from the device', () => {
  const [sheet, later] = [brought(), brought()]
  sheet.type({ row: 1, column: 2 }, '')
  later.load(
    sheet.rows.map(row => row.cells),
    sheet.was,
  )
  expect(later.said()).toEqual([[], ['2', 'Ben', null]])
})

const register = (...people: string[]) => {
  const who = ['Id', 'Roll No', 'Name'].map(
    (title): SheetColumn => [title, 'text', { fixed: true, whose: title === 'Name' ? 'name' : 'number' }],
  )
  return new SheetRows(
    [...who, ['Marks', 'number']],
    people.map(person => [...person.split('|'), 0]),
  )
}
const school = ['S1|1|Asha Rao', 'S2|2|Benjamin Das', 'S3|3|Chitra Kumari Iyer', 'S4|4|Asha Rao']

test.each([
  [
    'with headings, names written a little otherwise, zeros and a sum',
    1,
    ['Roll No|Name|Marks', '03|Chitra Iyer|7', '01|ASHA RAO|8', '', '2|Ben Das|6', '|Average|7'],
    [8, 6, 7, 0],
    1,
  ],
  [
    'in which a number is beside another child’s name',
    1,
    ['2|Chitra Kumari Iyer|7', '3|Zoya|5', '1|Asha Rao|8'],
    [8, 0, 0, 0],
    2,
  ],
  [
    'that numbers children otherwise, and shortens their names',
    1,
    ['2|Chitra K|7', '3|Ben I|5', '1|Asha R|8'],
    [8, 0, 0, 0],
    2,
  ],
  ['of names alone, where two have one', 2, ['Asha Rao|8', 'benjamin das|6'], [0, 6, 0, 0], 1],
  ['that names a child twice', 1, ['1||8', '1||9'], [8, 0, 0, 0], 1],
  ['that begins too far to the left', 0, ['x|2', 'y|3'], [0, 0, 0, 0], 2],
  ['of marks alone, which follows the rows', 3, ['Marks', '5', 'AB', '', '7', '9'], [5, 'AB', '', 7], 1],
  ['of marks under the name of the subject', 3, ['English', '5', '6', '7', '8'], [5, 6, 7, 8], 0],
  ['of marks that begins with somebody absent and ends with a sum', 3, ['AB', '6', '7', '8', '21'], ['AB', 6, 7, 8], 1],
])('a register %s gives each child the own marks, and says who got none', (_, column, lines, marks, left) => {
  const sheet = register(...school)
  sheet.paste(
    { row: 0, column },
    lines.map(line => line.split('|')),
  )
  expect(sheet.values().map(row => row[3])).toEqual(marks)
  expect(sheet.leftOut).toHaveLength(left)
  sheet.type({ row: 3, column: 3 }, '1')
  expect(sheet.leftOut).toHaveLength(left)
  sheet.forgetLeftOut()
  expect(sheet.leftOut).toEqual([])
})

test('the marks of another day list who was there then, and keep what was entered', () => {
  const sheet = register('S1|1|Asha Rao', 'S2|2|Ben Das', 'S3|3|Chitra Iyer')
  const ids = () => sheet.values().map(row => row[0])
  sheet.enlist([['S2'], ['S3'], ['S4']])
  expect([ids(), sheet.unsaved]).toEqual([['S2', 'S3', 'S4'], false])
  sheet.type({ row: 0, column: 3 }, '7')
  sheet.enlist([['S1'], ['S3']])
  expect([ids(), sheet.values()[0]![3], sheet.unsaved]).toEqual([['S2', 'S3', 'S1'], 7, true])
})

test('what changes while the rows are on their way is still to be saved', () => {
  const sheet = register(...school)
  sheet.type({ row: 0, column: 3 }, '7')
  const sent = sheet.rows
  sheet.type({ row: 1, column: 3 }, '3')
  sheet.saved(sent)
  expect(sheet.unsaved).toBe(true)
  sheet.saved()
  expect(sheet.unsaved).toBe(false)
})

test('what the service has taken goes and isn’t sent again, also when it is brought back', () => {
  const sheet = brought()
  sheet.paste({ row: 0, column: 2 }, [['9'], ['5'], ['4']])
  sheet.insert(3)
  const left = new Map([[2, 'No']])
  sheet.taken(left)
  const copy = [sheet.rows.map(row => row.cells), sheet.was] as const
  sheet.keepOnly(left)
  expect([sheet.values(), sheet.refused]).toEqual([[['2', 'Ben', '5']], [{ row: 1, text: 'No' }]])
  sheet.undo()
  expect(sheet.said()).toEqual([[], ['2', 'Ben', '5'], [], []])
  sheet.load(...copy)
  expect(sheet.said()).toEqual([[], ['2', 'Ben', '5'], [], []])
  expect(copy[1]).toEqual([['1', 'Asha', '9'], ['2', 'Ben', 6], [null, null, '4'], []])
})

test('a kept row whose empty day meant today is about that day tomorrow, too', () => {
  const sheet = new SheetRows(['Student', ['Day', 'day', { today: true }], 'Height'])
  sheet.paste({ row: 0, column: 0 }, [
    ['S1', '', '120'],
    ['S2', '2026-03-15', '130'],
  ])
  sheet.date()
  sheet.taken(new Map())
  expect(sheet.was).toEqual([
    ['S1', today(), '120'],
    ['S2', '2026-03-15', '130'],
  ])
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
  sheet.type({ row: 1, column: 1 }, '7')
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
