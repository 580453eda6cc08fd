import { readDay, readMonthFirst } from '../../../contract/days.ts'
import { plainName, shareWord } from '../../../contract/sheets/whom.ts'
import { groupBy } from '../../../contract/sums.ts'
import { counted } from '../../../contract/words.ts'
import { type Column, isUnreadable } from './columns.ts'
import type { Place, SheetRows } from './rows.ts'

/** What is pasted goes where the cursor is, cell by cell. A line that says whose or what it is about goes to the row that is. */

export type Line = readonly string[]

const isBlank = (line: Line) => line.every(text => !text.trim())

const lettersOf = (text = '') => text.toLowerCase().replace(/[^\p{L}\p{M}\p{N}]/gu, '')

/** Whether a line says the titles of the columns that it is pasted into. Any other is a row. */
const isHeading = (line: Line, columns: readonly Column[]) =>
  !isBlank(line) && line.every((text, x) => !text.trim() || lettersOf(text) === lettersOf(columns[x]?.name))

// Dates

const inNumbers = /^\s*\d\d?\D+\d\d?\D+\d/

/** A date that may be two, such as 9/7/2026. Where others can only have the day first, and none the month, all have it. */
export function openDateIn(columns: readonly Column[], lines: readonly Line[]) {
  const dates = lines
    .flatMap(line => line.filter((text, x) => columns[x]?.kind === 'day' && inNumbers.test(text)))
    .map(text => ({ text, day: readDay(text), other: readMonthFirst(text) }))
  const isDayFirst = dates.some(({ day, other }) => day && !other) && !dates.some(({ day, other }) => other && !day)
  return isDayFirst ? undefined : dates.find(({ day, other }) => day && other && day !== other)?.text
}

/** The same lines, with dates that are read in one way only. */
export const withDates = (columns: readonly Column[], lines: readonly Line[], monthFirst: boolean): readonly Line[] =>
  lines.map(line =>
    line.map((text, x) => {
      if (columns[x]?.kind !== 'day') return text
      const [day, other] = [readDay(text), readMonthFirst(text)]
      return (monthFirst ? (other ?? day) : (day ?? other)) ?? text
    }),
  )

// Rows

/** By their places in the sheet or the list. */
type Found = (number | undefined)[]

/** As people write the same differently: 1 for 01 in a register, and "Rao, Asha" for "Asha Rao". */
function plain(column: Column, text = '') {
  if (column.rules.whose === 'name') return plainName(text)
  const content = column.content(text)
  const read = isUnreadable(content) ? text : String(content)
  return read
    .trim()
    .toLowerCase()
    .replace(/^0+(?=.)/, '')
}

/** The rows that are about the same as a line, by the key of the sheet. */
function byKey(sheet: SheetRows, from: number, lines: readonly Line[]) {
  const { key, apart } = sheet.naming
  const found: Found = lines.map(() => undefined)
  // Several lessons at one time are told apart by what they say, if that is still the same.
  for (const named of apart.length ? [[...key, ...apart], key] : [key]) {
    const textsIn = (cell: (column: number) => string | undefined) =>
      named.map(column => plain(sheet.columns[column]!, cell(column))).join('|')
    const taken = new Set(found)
    const others = Array.from(sheet.rows.keys()).filter(row => !taken.has(row))
    const waiting = groupBy(others, row => textsIn(column => sheet.text(row, column)))
    for (const [y, line] of lines.entries())
      if (key.some(column => line[column - from]?.trim()))
        found[y] ??= waiting.get(textsIn(column => line[column - from]))?.shift()
  }
  return found
}

/** The rows of the children whom lines mean by a number or the whole name, unless that is two, or the name beside it is quite another. */
function byChild(sheet: SheetRows, from: number, lines: readonly Line[]): Found {
  const known = sheet.whose.map(column => ({
    ...{ column: sheet.columns[column]!, x: column - from },
    texts: sheet.rows.map((_, row) => plain(sheet.columns[column]!, sheet.text(row, column))),
  }))
  const found = lines.map(line => {
    const said = known
      .map(({ column, x, texts }) => ({ column, texts, text: plain(column, line[x]) }))
      .filter(({ text }) => text)
    const rowOf = ({ text, texts }: (typeof said)[number]) => {
      const row = texts.indexOf(text)
      return row >= 0 && row === texts.lastIndexOf(text) ? row : []
    }
    const [row, another] = new Set(said.flatMap(rowOf))
    const isIts = said.every(
      ({ column, text, texts }) => column.rules.whose !== 'name' || shareWord(text, texts[row!] ?? ''),
    )
    return another === undefined && isIts ? row : undefined
  })
  return found.map((row, y) => (found.indexOf(row) === y ? row : undefined))
}

/**
 * The rows that lines name which are pasted over what was brought. Nothing where they name none, or are added to the sheet: such a
 * row leaves empty what it doesn't say, and empties nothing.
 */
function named(sheet: SheetRows, at: Place, lines: readonly Line[]) {
  const { whose, naming, rows, isClosed } = sheet
  if (!isClosed && !rows.slice(at.row, at.row + lines.length).some(({ origin }) => origin.held)) return undefined
  const isSaid = (column: number) => lines.some(line => line[column - at.column]?.trim())
  const isPasted = (column: number) => lines.some(line => line[column - at.column] !== undefined)
  if (naming.key.some(isSaid) && naming.key.every(isPasted)) return byKey(sheet, at.column, lines)
  return whose.some(isSaid) ? byChild(sheet, at.column, lines) : undefined
}

/** The others go to the free rows from the cursor on. */
function inTurn({ rows, isClosed }: SheetRows, from: number, lines: readonly Line[], found: Found): Found {
  const taken = new Set(found)
  let next = from
  return lines.map((line, y) => {
    if (found[y] !== undefined || isClosed || isBlank(line)) return found[y]
    while (taken.has(next) || rows[next]?.cells.some(cell => cell !== '')) next++
    return next++
  })
}

/** Where there are more lines than rows, or fewer: from some line on, each may stand beside the next one's. */
function unevenness({ rows, columns, isClosed }: SheetRows, at: Place, lines: readonly Line[], found?: Found) {
  const width = Math.max(...lines.map(line => line.length))
  const column = columns.slice(at.column, at.column + width).find(({ rules }) => !rules.fixed)
  if (!column) return ['What was pasted belongs to columns that can’t be changed here.']
  if (found && !isClosed) return []
  const beside = rows.slice(found ? 0 : at.row).filter(({ cells }) => cells.some(cell => cell !== '')).length
  const count = found ? found.filter(row => row !== undefined).length : lines.length
  const isMeantForAll = !!found || (at.row === 0 && count > 1)
  if (!beside || count === beside || (count < beside && !isMeantForAll)) return []
  return [
    `${column.name}: ${counted(count, 'line')} ${isClosed ? `for ${counted(beside, 'student')}` : `beside ${counted(beside, 'row')}`}.`,
  ]
}

/** Where each line goes that is pasted from a place on, if it has one, and what people should know of them all. */
export function placed(sheet: SheetRows, at: Place, texts: readonly Line[]) {
  const lines = isHeading(texts[0]!, sheet.columns.slice(at.column)) ? texts.slice(1) : texts
  const found = named(sheet, at, lines)
  const end = sheet.isClosed ? -1 : lines.findLastIndex(line => !isBlank(line))
  const places = found
    ? inTurn(sheet, at.row, lines, found)
    : lines.map((_, y) => (y <= end || sheet.rows[at.row + y] ? at.row + y : undefined))
  const lost = lines.filter((line, y) => places[y] === undefined && !isBlank(line))
  return {
    lines,
    places,
    notes: [
      ...unevenness(sheet, at, lines, found),
      ...lost.map(line => `There is no row for “${line.filter(Boolean).join(' ')}”.`),
    ],
  }
}
