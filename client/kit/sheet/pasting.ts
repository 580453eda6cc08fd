import { readDay, readMonthFirst } from '../../../contract/days.ts'
import { plainName, shareWord } from '../../../contract/sheets/whom.ts'
import { counted } from '../../../contract/words.ts'
import type { Column } from './columns.ts'
import type { Place, SheetRows } from './rows.ts'

/**
 * What is pasted goes where the cursor is, cell by cell. Only where the rows are a class's children, a line that names one goes
 * to that child's row.
 */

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

// Places

/** Registers write 1 for 01, and "Rao, Asha" for "Asha Rao". */
const plain = ({ rules }: Column, text = '') =>
  rules.whose === 'name'
    ? plainName(text)
    : text
        .trim()
        .toLowerCase()
        .replace(/^0+(?=.)/, '')

/** Finds the child whom a line means by a number or the whole name, unless that is two, or the name beside it is quite another. */
function childIn(sheet: SheetRows, from: number) {
  const known = sheet.whose.map(column => ({
    ...{ column: sheet.columns[column]!, x: column - from },
    texts: sheet.rows.map((_, row) => plain(sheet.columns[column]!, sheet.text(row, column))),
  }))
  return (line: Line) => {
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
  }
}

/** Where there are more lines than rows, or fewer: from some line on, each may stand beside the next one's. */
function unevenness({ rows, columns, whose, naming }: SheetRows, at: Place, lines: readonly Line[], isNamed: boolean) {
  const isPasted = (column: number) => lines.some(line => line[column - at.column]?.trim())
  const width = Math.max(...lines.map(line => line.length))
  const column = columns.slice(at.column, at.column + width).find(({ rules }) => !rules.fixed)
  if (!column) return 'What was pasted belongs to columns that can’t be changed here.'
  if (!whose.length && naming.key.some(isPasted)) return undefined
  const beside = rows.slice(isNamed ? 0 : at.row).filter(({ cells }) => cells.some(cell => cell !== '')).length
  const count = isNamed ? lines.filter(line => !isBlank(line)).length : lines.length
  const isMeantForAll = isNamed || (at.row === 0 && count > 1)
  if (!beside || count === beside || (count < beside && !isMeantForAll)) return undefined
  const of = whose.length ? `for ${counted(beside, 'student')}` : `beside ${counted(beside, 'row')}`
  return `${column.name}: ${counted(count, 'line')} ${of}.`
}

/** Where each line goes that is pasted from a place on, if it has one, and what people should know of them all. */
export function placed(sheet: SheetRows, at: Place, texts: readonly Line[]) {
  const { rows, columns, whose } = sheet
  const lines = isHeading(texts[0]!, columns.slice(at.column)) ? texts.slice(1) : texts
  const isNamed = whose.some(column => lines.some(line => line[column - at.column]?.trim()))
  const named = isNamed ? lines.map(childIn(sheet, at.column)) : []
  const inTurn = (_: Line, y: number) => (whose.length && at.row + y >= rows.length ? undefined : at.row + y)
  return {
    lines,
    places: isNamed ? named.map((row, y) => (named.indexOf(row) === y ? row : undefined)) : lines.map(inTurn),
    note: unevenness(sheet, at, lines, isNamed),
  }
}
