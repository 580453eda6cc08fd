/*
 * Drives a sheet's rows from outside: texts go in by typing, pasting or loading, and come out as
 * values, problems, notes and rows that are news to the service. Small builders make a sheet with
 * the columns that a group of tests needs. Every call to them gives a new sheet, so no test leans
 * on what another did, while the steps within a test build on each other and must keep their
 * order. The readers of clipboard text and of dates are also tested on their own.
 */
import { expect, test } from 'vitest'
import { readCells, writeCells } from './clipboard.ts'
import type { SheetColumn } from './columns.ts'
import { openDateIn, withDates } from './pasting.ts'
import { SheetRows } from './rows.ts'
import { heldIn, newsIn } from './sending.ts'

const columns = [
  ['Check', ['I', 'U']],
  'Student\nID',
  ['Gender', ['Male', 'Female'], { lenient: true }],
  ['DOB', 'day'],
  ['Year', 'year'],
  ['Starts', 'time'],
  ['Marks', 'number'],
] as const
/**
 * The indexes 0 to 6, in the order of the list above. A column that is put in or moved there has
 * to be put in or moved here too.
 */
const [check, id, gender, dob, year, starts, marks] = columns.keys()

/**
 * A sheet made without rows still has one empty row, so row 0 can be typed into at once.
 */
const put = (column: number, text: string, how: 'type' | 'paste') => {
  const sheet = new SheetRows(columns)
  if (how === 'type') sheet.type({ row: 0, column }, text)
  else sheet.paste({ row: 0, column }, [[text]])
  // An unreadable cell gives its text as its value, so the value alone can't show that reading
  // failed. The problem has to be asked for as well.
  return [sheet.values()[0]![column], !!sheet.problem(0, column)]
}

// What a column can't read is kept letter for letter and marked: 29/02/2013 is no day, as 2013 has
// no 29 February. A lenient list takes “Unsaid” unmarked, where a strict one marks “x”.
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
  // The result 2 goes through the column's own reading as the text “2”, which is why it ends as a
  // number here.
  expect(put(marks!, '=1+1', 'type')).toEqual([2, false])
  expect(put(marks!, '=1/0', 'type')).toEqual(['#ERROR', true])
  expect(put(id!, '=1+1', 'paste')).toEqual(['=1+1', false])
  const sheet = new SheetRows(columns)
  // Loading takes strings over as they are, without looking for formulas, so a stored text that
  // begins with “=” stays text.
  sheet.load([['', '=SUM(G1:G9)']], [['', '=SUM(G1:G9)']])
  expect([sheet.text(0, id!), sheet.problem(0, id!)]).toEqual(['=SUM(G1:G9)', undefined])
})

test('pasting adds rows, and what one column can’t read stays there and costs no other cell', () => {
  const sheet = new SheetRows(columns)
  // The quoted cell holds a doubled quote and a line break and is still one cell, so these are two
  // rows and not three. The sheet starts with one and grows by the second.
  sheet.paste({ row: 0, column: 0 }, readCells('x\tS1\tMale\r\nU\t"S""2\nb"\tFemale\r\n'))
  expect(sheet.values().map(row => row.slice(0, 3))).toEqual([
    ['x', 'S1', 'Male'],
    ['U', 'S"2\nb', 'Female'],
  ])
  // Problems count rows from 1, and the “U” in the second row gets none.
  expect([...sheet.problems.value]).toEqual([[1, expect.stringMatching(/^Check: “x” is none of I, U/)]])
  // A paste is a single step, so one undo takes back the cells and the added row together.
  sheet.undo()
  expect(sheet.values()).toEqual([columns.map(() => '')])
  sheet.redo()
  expect(sheet.rows).toHaveLength(2)
})

// 15/7 can only have the day first and so settles 9/7 beside it. 6/6 reads the same both ways and
// 2026-07-20 is written in another order, so these two leave 9/7 open.
test.each([
  ['9/7/2026 6/6/2026', '9/7/2026', ['2026-09-07', '2026-06-06']],
  ['03/15/2026 03/04/2026', '03/04/2026', ['2026-03-15', '2026-03-04']],
  ['9/7/2026 15/7/2026', undefined, ['2026-07-09', '2026-07-15']],
  ['2026-07-20 9/7/2026', '9/7/2026', ['2026-07-20', '2026-09-07']],
  ['1-Mar-26 03/15/2026', undefined, ['2026-03-01', '2026-03-15']],
])('of the dates %j a person is asked about %j, and all are read as they say', (texts, open, days) => {
  const sheet = new SheetRows([['DOJ', 'day']])
  const lines = texts.split(' ').map(text => [text])
  expect(openDateIn(sheet.columns, lines)).toBe(open)
  // The last argument stands for the person's answer. Where something is open it is true and puts
  // the month first: 9/7/2026 becomes 2026-09-07.
  sheet.paste({ row: 0, column: 0 }, withDates(sheet.columns, lines, !!open))
  expect(sheet.values().flat()).toEqual(days)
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
  // Writing has to quote whatever reading would otherwise take apart, such as a line break within
  // a cell or a cell that is a lone quote.
  expect(readCells(writeCells(cells))).toEqual(cells)
})

const brought = () => {
  const sheet = new SheetRows(['Id', 'Name', 'Marks'], [], { key: [0], apart: [] })
  const rows = [
    ['1', 'Asha', 8],
    ['2', 'Ben', 6],
  ]
  // The second argument is what the service holds. As it equals the cells, nothing is news at
  // first.
  sheet.load(rows, rows)
  return sheet
}

test('of what the service holds, only touched rows go back to it, and say what somebody emptied', () => {
  const sheet = brought()
  expect(newsIn(sheet)).toEqual([[], []])
  sheet.paste({ row: 1, column: 2 }, [[''], ['7']])
  // Ben's mark was 6 and is now empty, which is sent as null. The “7” falls below the last row and
  // makes a new one, whose blanks are plain empty strings because nothing was held there.
  expect(newsIn(sheet)).toEqual([[], ['2', 'Ben', null], ['', '', '7']])
  sheet.undo()
  expect(newsIn(sheet)[1]).toEqual([])
})

const ofStudents = (...people: string[]) => {
  const sheet = new SheetRows(['Id', 'Student\nName', 'Religion'], [], { key: [0], apart: [] })
  const rows = people.map(person => person.split('|'))
  if (rows.length) sheet.load(rows, rows)
  return sheet
}
const shown = (sheet: SheetRows) => sheet.values().map(row => row.join('|'))
const [asha, ben, chitra] = ['1|Asha|Hindu', '2|Ben|Christian', '3|Chitra|Jain']

// In the lines, a space parts the rows and “-” is an empty cell. A first line that equals the
// column's title, in whatever case, is dropped, but “Faith” counts as a cell and pushes everybody
// one row down. Pasted ids look for their own rows instead: 3 and 1 are found, 4 and 5 are added.
test.each([
  ['a column', 2, 'Sikh Parsi Jain', ['1|Asha|Sikh', '2|Ben|Parsi', '3|Chitra|Jain'], []],
  ['one under its own title', 2, 'religion Sikh Parsi Jain', ['1|Asha|Sikh', '2|Ben|Parsi', '3|Chitra|Jain'], []],
  [
    'one with an empty cell at its end',
    2,
    'Sikh Parsi Jain -',
    ['1|Asha|Sikh', '2|Ben|Parsi', '3|Chitra|Jain'],
    ['Religion: 4 lines beside 3 rows.'],
  ],
  [
    'one with a title of its own',
    2,
    'Faith Sikh Parsi Jain',
    ['1|Asha|Faith', '2|Ben|Sikh', '3|Chitra|Parsi', '||Jain'],
    ['Religion: 4 lines beside 3 rows.'],
  ],
  ['one that is too short', 2, 'Sikh -', ['1|Asha|Sikh', '2|Ben|', chitra], ['Religion: 2 lines beside 3 rows.']],
  ['ids, with what is new', 0, '3 1 4 5', [asha, ben, chitra, '4||', '5||'], []],
])('%s is pasted cell by cell, and says where it is longer or shorter', (_, column, lines, rows, notes) => {
  const sheet = ofStudents(asha!, ben!, chitra!)
  const texts = lines.split(' ').map(text => [text.replace('-', '')])
  sheet.paste({ row: 0, column }, texts)
  expect([shown(sheet), sheet.notes]).toEqual([rows, notes])
  sheet.undo()
  // The notes are kept in the same stand as the rows, so undo takes them back too.
  expect([shown(sheet), sheet.notes]).toEqual([[asha, ben, chitra], []])
})

test('a list that comes back in another order is about whom each row names, and empties what it has emptied', () => {
  const sheet = ofStudents(asha!, ben!, chitra!)
  const paste = (row: number, ...lines: string[]) =>
    sheet.paste(
      { row, column: 0 },
      lines.map(line => line.split('|')),
    )
  paste(0, chitra!, asha!, ben!)
  expect(newsIn(sheet).flat()).toEqual([])
  expect(sheet.notes).toEqual([])
  // The heading matches although the column's title has a line break where this has a space.
  // Chitra's line is whole, so its empty end empties her cell.
  paste(0, 'Id|Student Name|Religion', '3|Chitra|', '1|Asha|Sikh', '4|Dev|Parsi')
  expect(newsIn(sheet)).toEqual([['1', 'Asha', 'Sikh'], [], ['3', 'Chitra', null], ['4', 'Dev', 'Parsi']])
  // What the service held stays with the row through every change: Asha's is still Hindu after
  // Sikh was pasted. Dev's row is new and has nothing.
  expect(heldIn(sheet).map(held => held[2])).toEqual(['Hindu', 'Christian', 'Jain', undefined])
  // A row that is added leaves empty what it doesn't say, and empties nothing.
  paste(4, '2||Jain')
  // The cursor is below the last of four rows, so the line becomes a fifth, though Ben's row has
  // the id 2.
  expect([newsIn(sheet)[4], heldIn(sheet)[4]]).toEqual([['2', '', 'Jain'], []])
})

test('new rows that are pasted over loaded ones go behind what is entered already, and over nothing but what the cursor is on', () => {
  const sheet = ofStudents(asha!, ben!)
  const paste = (row: number, column: number, ...lines: string[]) =>
    sheet.paste(
      { row, column },
      lines.map(line => line.split('|')),
    )
  paste(0, 0, '4|Dev|Parsi', '5|Eve|Jain')
  // The cursor is on Ben, whom the service holds, so 6 and 7 go to the end and leave him alone,
  // while 1 finds Asha's row.
  paste(1, 0, '6|Fay|Sikh', '1|Asha|Jain', '7|Gul|Sikh')
  expect(shown(sheet)).toEqual(['1|Asha|Jain', ben, '4|Dev|Parsi', '5|Eve|Jain', '6|Fay|Sikh', '7|Gul|Sikh'])
  // Row 2 is Dev's, which was only entered here. With the cursor on it, the new line replaces it.
  paste(2, 0, '3|Chitra|Hindu')
  expect(shown(sheet)[2]).toBe('3|Chitra|Hindu')
})

test('in a class’s list a pasted name finds its child, and who is new gets a row', () => {
  const sheet = new SheetRows(['Id', ['Name', 'text', { whose: 'name' }], 'Roll No'], [], { key: [0], apart: [] })
  const rows = ['1|Asha Rao|', '2|Ben Das|7'].map(row => row.split('|'))
  sheet.load(rows, rows)
  sheet.paste({ row: 0, column: 1 }, [
    ['Das, Ben', '8'],
    ['Dev Sen', '9'],
  ])
  // “Das, Ben” is found as Ben Das, and the cell takes the spelling that was pasted. Asha's row,
  // where the cursor was, is untouched.
  expect(shown(sheet)).toEqual(['1|Asha Rao|', '2|Das, Ben|8', '|Dev Sen|9'])
  // Another one's id is none of hers.
  sheet.paste({ row: 0, column: 0 }, [['4']])
  expect(shown(sheet).slice(2)).toEqual(['|Dev Sen|9', '4||'])
})

test('a lesson that is changed or emptied is still the one that was brought, though others have its time', () => {
  // Two rows share the key 6 and also have Art on Tuesday, so neither of these is enough to tell
  // them apart.
  const sheet = new SheetRows(['Class', 'Monday', 'Tuesday'], [], { key: [0], apart: [1, 2] })
  const [maths, hindi, french] = ['5 Maths Maths', '6 Hindi Art', '6 French Art'].map(row => row.split(' '))
  const rows = [maths!, hindi!, french!]
  sheet.load(rows, rows)
  sheet.type({ row: 1, column: 2 }, '')
  expect(newsIn(sheet)).toEqual([[], ['6', 'Hindi', null], []])
  sheet.undo()
  // The lines for French and Hindi equal their rows and find them. The changed one is left with
  // the row of class 5, and only that is news.
  sheet.paste({ row: 0, column: 0 }, [french!, ['5', 'Maths', 'Art'], hindi!])
  expect(newsIn(sheet)).toEqual([['5', 'Maths', 'Art'], [], []])
})

test('what was emptied still is when the rows come back from the device', () => {
  const [sheet, later] = [brought(), brought()]
  sheet.type({ row: 1, column: 2 }, '')
  // Cells and held values have to come back together: an empty cell beside a held 6 is what makes
  // the null.
  later.load(
    sheet.rows.map(row => row.cells),
    heldIn(sheet),
  )
  expect(newsIn(later)).toEqual([[], ['2', 'Ben', null]])
})

/**
 * The three columns that say whose a row is are fixed. That closes the sheet: a paste can't add
 * rows, and only Marks can change.
 */
const register = (...people: string[]) => {
  const who = ['Id', 'Roll No', 'Name'].map(
    (title): SheetColumn => [title, 'text', { fixed: true, whose: title === 'Name' ? 'name' : 'number' }],
  )
  return new SheetRows(
    [...who, ['Marks', 'number']],
    people.map(person => [...person.split('|'), 0]),
  )
}
/**
 * Two children have the same name, so a name without a number can't settle which of them is meant.
 */
const school = ['S1|1|Asha Rao', 'S2|2|Benjamin Das', 'S3|3|Chitra Kumari Iyer', 'S4|4|Asha Rao']
const noRow = (line: string) => `There is no row for “${line}”.`

// Number and name must agree: “2” beside Chitra's name gets no row, while “03” with “Chitra Iyer”
// does. A second line for the same child is turned away and the first mark stays. With marks alone
// only the order counts, so an empty line keeps its place, and the 7 after it reaches the fourth
// child.
test.each([
  [
    'in another order, with zeros and a sum',
    1,
    ['Roll No|Name|Marks', '03|Chitra Iyer|7', '01|RAO, ASHA|8', '', '2|Ben Das|6', '|Average|7'],
    [8, 6, 7, 0],
    ['Marks: 3 lines for 4 students.', noRow('Average 7')],
  ],
  [
    'with a number beside another child’s name',
    1,
    ['2|Chitra Kumari Iyer|7', '3|Zoya|5', '1|Asha Rao|8', '4|Asha Rao|9'],
    [8, 0, 0, 9],
    ['Marks: 2 lines for 4 students.', noRow('2 Chitra Kumari Iyer 7'), noRow('3 Zoya 5')],
  ],
  [
    'of names alone, where two have one',
    2,
    ['Asha Rao|8', 'benjamin das|6'],
    [0, 6, 0, 0],
    ['Marks: 1 line for 4 students.', noRow('Asha Rao 8')],
  ],
  ['that names a child twice', 1, ['1||8', '1||9'], [8, 0, 0, 0], ['Marks: 1 line for 4 students.', noRow('1 9')]],
  [
    'of names without marks',
    2,
    ['Asha', 'Ben'],
    [0, 0, 0, 0],
    ['What was pasted belongs to columns that can’t be changed here.', noRow('Asha'), noRow('Ben')],
  ],
  ['of marks alone, with somebody absent', 3, ['Marks', '5', 'AB', '', '7'], [5, 'AB', '', 7], []],
  ['of marks without the absent one', 3, ['5', '6', '7'], [5, 6, 7, 0], ['Marks: 3 lines for 4 students.']],
  [
    'of marks under another title',
    3,
    ['English', '5', '6', '7', '8'],
    ['English', 5, 6, 7],
    ['Marks: 5 lines for 4 students.', noRow('8')],
  ],
])('a register %s gives each child the own marks, or says that it can’t', (_, column, lines, marks, notes) => {
  const sheet = register(...school)
  sheet.paste(
    { row: 0, column },
    lines.map(line => line.split('|')),
  )
  expect(sheet.values().map(row => row[3])).toEqual(marks)
  expect(sheet.notes).toEqual(notes)
})

test('the marks of another day list who was there then, and keep what was entered', () => {
  const sheet = register('S1|1|Asha Rao', 'S2|2|Ben Das', 'S3|3|Chitra Iyer')
  const ids = () => sheet.values().map(row => row[0])
  sheet.enlist([['S2'], ['S3'], ['S4']])
  expect([ids(), sheet.unsaved]).toEqual([['S2', 'S3', 'S4'], false])
  sheet.type({ row: 0, column: 3 }, '7')
  // S2 stays although not listed, because typing made a new row that isn't among the saved ones.
  // S4 was never touched and goes.
  sheet.enlist([['S1'], ['S3']])
  expect([ids(), sheet.values()[0]![3], sheet.unsaved]).toEqual([['S2', 'S3', 'S1'], 7, true])
})

test('what changes while the rows are on their way is still to be saved', () => {
  const sheet = register(...school)
  sheet.type({ row: 0, column: 3 }, '7')
  // Each change puts a new array in place of the old, so this one stays as it was when sent.
  // Whether something is unsaved is judged by comparing the arrays themselves.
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
  // The map counts rows from 1, so Ben's is refused. The others are noted as held in their origin,
  // which the earlier stands share, and so undo can't make them news again.
  sheet.taken(left)
  const copy = [sheet.rows.map(row => row.cells), heldIn(sheet)] as const
  sheet.keepOnly(left)
  expect([sheet.values(), sheet.refused]).toEqual([[['2', 'Ben', '5']], [{ row: 1, text: 'No' }]])
  sheet.undo()
  expect(newsIn(sheet)).toEqual([[], ['2', 'Ben', '5'], [], []])
  sheet.load(...copy)
  expect(newsIn(sheet)).toEqual([[], ['2', 'Ben', '5'], [], []])
  // Ben's 6 is still what the service holds, as his 5 was refused. In the added row null marks
  // what was never said, and the blank row has nothing at all.
  expect(copy[1]).toEqual([['1', 'Asha', '9'], ['2', 'Ben', 6], [null, null, '4'], []])
})

test('formulas are sent as values, and keep their meaning when rows come and go', () => {
  const sheet = new SheetRows(
    ['Name', 'Marks', 'Of 100'],
    [
      ['Asha', 8, { formula: '=B1*10' }],
      ['Ben', 6, { formula: '=B2*10' }],
    ],
  )
  // Ben moves to the third row and his formula follows as =B3*10, so it still gives 60.
  sheet.insert(1)
  sheet.type({ row: 1, column: 1 }, '7')
  expect(sheet.values().map(row => row[2])).toEqual(['80', '', '60'])
  sheet.remove(0)
  expect(sheet.values().map(row => row[2])).toEqual(['', '60'])
  // Sorting puts results in place of formulas, so Ben's 60 is plain text from here on.
  sheet.sort(1, true)
  expect(sheet.values().map(row => row[1])).toEqual(['7', 6])
  sheet.type({ row: 0, column: 2 }, '=B1*A2')
  expect(sheet.firstProblem).toBe('Row 1, Of 100: “Ben” is not a number.')
  // A sheet is never without rows: when all are taken out, one empty row comes in.
  sheet.remove(0, 2)
  expect(sheet.values()).toEqual([['', '', '']])
})
