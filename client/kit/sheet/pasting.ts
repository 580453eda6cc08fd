import { memberNamed, type Named, plainName, Register, withoutZeros } from '../../../contract/setup/whom.ts'
import { type Column, isUnreadable, typedIn } from './columns.ts'
import type { Place, Row, SheetRows } from './rows.ts'

/** What is pasted is a list from elsewhere: each line is about whom it names, wherever that row stands in the sheet. */

export type Line = readonly string[]

export const isBlankLine = (line: Line) => line.every(text => !text.trim())

const lettersOf = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '')

/** "Roll No" stands for "Student Roll No". What the column takes as a choice is none, though its title may list it. */
const isTitle = (text: string, column: Column) =>
  lettersOf(text).length > 1 &&
  lettersOf(column.name).endsWith(lettersOf(text)) &&
  (typeof column.kind === 'string' || isUnreadable(column.content(text)))

/** A line of titles, as spreadsheets have it above the rest. `columns` are those that it is pasted into. */
export function isHeading(line: Line, columns: readonly Column[]) {
  const texts = line.flatMap((text, x) => (text.trim() && columns[x] ? [[text, columns[x]] as const] : []))
  return texts.length > 0 && texts.filter(([text, column]) => isTitle(text, column)).length * 2 > texts.length
}

const textIn = ({ cells }: Row, column: number) => typedIn(cells[column]!)

/** What a line that is pasted from a column on says in these ones. */
const saidIn = (columns: readonly number[], line: Line, from: number): Named =>
  new Map(columns.flatMap(column => (line[column - from]?.trim() ? [[column, line[column - from]!] as const] : [])))

/** Where each row is somebody's: those of whom the lines name, as far as that is certain. */
export function placesOf({ rows, columns, whose }: SheetRows, lines: readonly Line[], from: number) {
  const isName = (column: number) => columns[column]!.rules.whose === 'name'
  const [names, numbers] = [whose.filter(isName), whose.filter(column => !isName(column))]
  const register = new Register(rows, textIn, (text, column) => (isName(column) ? plainName : withoutZeros)(text))
  const places = new Map(rows.map((row, place) => [row, place]))
  return lines.map(line => {
    const one = memberNamed(register, saidIn(numbers, line, from), saidIn(names, line, from))
    const place = one && places.get(one)
    places.delete(one!)
    return place
  })
}

/**
 * The rows with a list laid over them from a place on: where each line goes, there now stands whom it names, or an empty row
 * for somebody new. Who stood there before changes places with them, or goes to the end.
 */
export function arranged(
  { key, apart }: Pick<SheetRows, 'key' | 'apart'>,
  rows: readonly Row[],
  lines: readonly Line[],
  { row: first, column: from }: Place,
  emptyRow: () => Row,
) {
  const register = new Register(rows, textIn)
  const alike = (line: Line) => (saidIn(key, line, from).size ? register.alike(saidIn(key, line, from)) : [])
  const find = (line: Line) =>
    alike(line).length > 1 ? register.only(saidIn([...key, ...apart], line, from)) : alike(line)[0]
  const found = lines.map(find)
  // Part of a key makes a list only if it tells all apart, as a column of ids does. One of sections is about the rows there.
  const isWhole = key.every(column => column >= from && lines.some(line => column - from < line.length))
  const isList = isWhole || (lines.length > 1 && !found.includes(undefined) && new Set(found).size === lines.length)
  if (!isList) return rows

  const all = [...rows]
  const places = new Map(all.map((row, place) => [row, place]))
  const put = (row: Row, place: number) => {
    all[place] = row
    places.set(row, place)
  }
  for (const [y, line] of lines.entries()) {
    const [place, one] = [first + y, found[y]]
    const there = all[place]
    const stands = one && places.get(one)!
    if (stands !== undefined && (stands >= place || stands < first)) {
      put(there ?? emptyRow(), stands)
      put(one!, place)
    } else if (one || !there || !alike(line).includes(there)) {
      put(emptyRow(), place)
      if (there?.origin.held) put(there, all.length)
    }
  }
  return all
}
