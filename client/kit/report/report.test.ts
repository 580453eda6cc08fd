// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { csv } from '../save.ts'
import { type Column, ReportRows } from './report.ts'

/**
 * The ids come in falling order, so that sorting upwards has to move them. `born` is a date, a day
 * as text and a text that is no day; `seen` is a date, null and absent.
 */
const rows = [
  {
    id: 'B10',
    name: 'Asha',
    born: new Date('2012-03-01'),
    seen: new Date(2026, 0, 5, 9, 30),
    marks: 7.25,
    subjects: '',
  },
  { id: 'B9', name: 'நிலா', born: '2012-02-29', seen: null, marks: 12.5, subjects: '<b>Art</b> &amp; craft<br>Music' },
  { id: 'B2', name: undefined, born: 'soon', marks: -3, subjects: '<p>Art</p>' },
]
type Row = (typeof rows)[number]
const columns: Column<Row>[] = [
  ['Id', 'id'],
  ['Name', 'name'],
  ['Born\nYYYY-MM-DD', 'born', { as: 'day' }],
  ['Seen', 'seen', { as: 'moment' }],
  ['Marks', 'marks'],
  ['Subjects', 'subjects', { as: 'markup' }],
  ['Passed', row => row.marks > 5, { as: 'tick' }],
  ['Open', undefined, { draw: () => null }],
]
const report = new ReportRows(columns, rows)
const column = (title: string) => columns.findIndex(([each]) => each === title)
/**
 * Turns the places that `pick` returns into ids, which are easier to read in an expectation.
 */
const picked = (places: number[]) => places.map(place => rows[place]!.id)

// Case and surrounding space don't matter, and markup is searched by the text it shows: '<b>'
// finds nothing, though a raw cell holds it.
test.each([
  ['Id', 'b', ['B10', 'B9', 'B2']],
  ['Name', 'ASH', ['B10']],
  ['Name', ' ash\t', ['B10']],
  ['Born\nYYYY-MM-DD', '2012-02-29', ['B9']],
  ['Subjects', 'art & craft', ['B9']],
  ['Subjects', '<b>', []],
])('%j is narrowed by %j', (title, text, expected) => {
  // Only the tested column is set, as when someone types into a single filter; `pick` has to take
  // the holes before it as no filter.
  const typed: string[] = []
  typed[column(title)] = text
  expect(picked(report.pick(typed))).toEqual(expected)
})

// 'male' leaves out 'Female' because a cell says just 'Male'; no cell says just 'ale', so that is
// found inside both. '1a' finds '1-A' without its hyphen, but not '11-A'.
test.each([
  ['male', ['Male']],
  ['ale', ['Male', 'Female']],
  ['1', ['1']],
  ['1a', ['1-A', 'Chess, 1-A', 'Drama\n1-A\nChess']],
  ['chess, 1-a', ['Chess, 1-A']],
  ['chess', ['Chess, 1-A', 'Drama\n1-A\nChess', 'Chess club']],
])('of cells that hold %j, those that say just that are meant, alone or among others', (typed, expected) => {
  const cells = ['Male', 'Female', '1', '10', '1-A', '11-A', 'Chess, 1-A', 'Drama\n1-A\nChess', 'Chess club']
  const report = new ReportRows<{ cell: string }>(
    [['Cell', 'cell']],
    cells.map(cell => ({ cell })),
  )
  expect(report.pick([typed]).map(index => cells[index])).toEqual(expected)
})

// Numbers within a text go by size: B2, B9, B10, where plain text order would begin with B10. The
// missing name and the birthday 'soon' come last both ways.
test.each([
  ['Id', ['B2', 'B9', 'B10'], ['B10', 'B9', 'B2']],
  ['Name', ['B10', 'B9', 'B2'], ['B9', 'B10', 'B2']],
  ['Marks', ['B2', 'B10', 'B9'], ['B9', 'B10', 'B2']],
  ['Born\nYYYY-MM-DD', ['B9', 'B10', 'B2'], ['B10', 'B9', 'B2']],
])('%j orders the rows, and leaves empty cells at the end', (title, up, down) => {
  expect(picked(report.pick([], { column: column(title), down: false }))).toEqual(up)
  expect(picked(report.pick([], { column: column(title), down: true }))).toEqual(down)
})

test('dates and times go by what they are, however they are written', () => {
  // Without an offset these are read as local time, so the hours expected below hold in any time
  // zone. The undefined one stays as it is.
  const swipes = ['2026-01-31T10:05', '2026-02-03T09:40', '2025-12-24T13:00', undefined].map(at => ({
    at: at && new Date(at),
  }))
  const report = new ReportRows<(typeof swipes)[number]>(
    [
      ['Date', 'at', { as: 'written' }],
      ['Time', 'at', { as: 'time' }],
    ],
    swipes,
  )
  // By the day itself: December 2025, January, then February. As written, '31-Jan-26' would come
  // after a text that begins with '03'.
  expect(report.pick([], { column: 0, down: false })).toEqual([2, 0, 1, 3])
  // By the time of day alone, whatever the date: 09:40, 10:05, 13:00, and the empty one last.
  expect(report.pick([], { column: 1, down: false })).toEqual([1, 0, 2, 3])
  // The titles are at place 0 of the table, so its first row is at 1.
  expect(report.table([0])[1]).toEqual(['31-Jan-26', '10:05 am'])
})

test('a file holds what the columns show', () => {
  // Rows follow the indexes given, not their own order. 'Open' has no value and is left out, the
  // line break in a title becomes a space, `<br>` becomes a line break, and marks stay numbers.
  expect(report.table([1, 0])).toEqual([
    ['Id', 'Name', 'Born YYYY-MM-DD', 'Seen', 'Marks', 'Subjects', 'Passed'],
    ['B9', 'நிலா', '2012-02-29', '', 12.5, 'Art & craft\nMusic', 'true'],
    ['B10', 'Asha', '2012-03-01', '2026-01-05 09:30', 7.25, '', 'true'],
  ])
})

// Commas, quotes and line breaks put a cell in quotes, with inner quotes doubled. An apostrophe
// goes before what would start a formula, though not before '-12.5' or a phone number with a plus.
// Texts that a spreadsheet would rewrite, such as '0042' or '2-10', become a formula that yields
// the text; the number 9840012345 needs none.
test.each([
  ['plain', 'plain'],
  ['5-A, 6-B', '"5-A, 6-B"'],
  ['says "no"\nand goes', '"says ""no""\nand goes"'],
  ['=HYPERLINK("http://x")', `"'=HYPERLINK(""http://x"")"`],
  ['@SUM(1)', "'@SUM(1)"],
  ['+cmd', "'+cmd"],
  ['-2+cmd', "'-2+cmd"],
  ['\t=1', "'\t=1"],
  [-12.5, '-12.5'],
  ['-12.5', '-12.5'],
  ['+91 98400 12345', '+91 98400 12345'],
  ['-', '-'],
  ['9840012345', '"=""9840012345"""'],
  ['234567890123', '"=""234567890123"""'],
  ['0042', '"=""0042"""'],
  ['2-10', '"=""2-10"""'],
  ['12/05/2023', '"=""12/05/2023"""'],
  ['5550038488,5550031367', '"=""5550038488,5550031367"""'],
  ['2345678, 2345679', '"=""2345678, 2345679"""'],
  ['24,000', '"24,000"'],
  [9840012345, '9840012345'],
  ['2026-12-27', '2026-12-27'],
])('a spreadsheet program reads %j as it is, and runs nothing', (value, cell) => {
  // A file begins with a byte order mark, by which a spreadsheet program can tell that it is
  // Unicode, and each row ends with CRLF.
  expect(csv([[value]])).toBe(`\ufeff${cell}\r\n`)
})
