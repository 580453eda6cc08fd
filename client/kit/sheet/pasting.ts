import { memberNamed, type Named, plainName, Register, withoutZeros } from '../../../contract/sheets/whom.ts'
import { type Column, isUnreadable, typedIn } from './columns.ts'
import type { Place, Row, SheetRows } from './rows.ts'

/** What is pasted is a list from elsewhere: each line is about whom it names, wherever that row stands in the sheet. */

export type Line = readonly string[]

const isBlankLine = (line: Line) => line.every(text => !text.trim())

const lettersOf = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '')

/** "Roll No" stands for "Student Roll No". What the column takes as a choice is none, though its title may list it. */
const isTitle = (text: string, column: Column) =>
  lettersOf(text).length > 1 &&
  lettersOf(column.name).endsWith(lettersOf(text)) &&
  (typeof column.kind === 'string' || isUnreadable(column.content(text)))

/** A line of titles, as spreadsheets have it above the rest. `columns` are those that it is pasted into. */
function isHeading(line: Line, columns: readonly Column[]) {
  const texts = line.flatMap((text, x) => (text.trim() && columns[x] ? [[text, columns[x]] as const] : []))
  return texts.length > 0 && texts.filter(([text, column]) => isTitle(text, column)).length * 2 > texts.length
}

const textIn = ({ cells }: Row, column: number) => typedIn(cells[column]!)

/** What a line that is pasted from a column on says in these ones. */
const saidIn = (columns: readonly number[], line: Line, from: number): Named =>
  new Map(columns.flatMap(column => (line[column - from]?.trim() ? [[column, line[column - from]!] as const] : [])))

/** Where each row is somebody's: those of whom the lines name, as far as that is certain. */
function placesOf({ rows, columns, whose }: SheetRows, lines: readonly Line[], from: number) {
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
function arranged(sheet: SheetRows, lines: readonly Line[], { row: first, column: from }: Place, isPasted: IsColumn) {
  const { key, apart } = sheet.naming
  const all = sheet.rows.map((_, place) => sheet.still(place))
  const register = new Register([...all], textIn)
  const places = new Map(all.map((row, place) => [row, place]))
  const put = (row: Row, place: number) => {
    all[place] = row
    places.set(row, place)
  }
  /** What isn't pasted of the key stands in the row already. */
  const beside = key.filter(column => !isPasted(column))
  const newBeside = (there: Row | undefined): Row => {
    const { cells, origin } = sheet.emptyRow
    return { cells: cells.map((cell, column) => (beside.includes(column) && there?.cells[column]) || cell), origin }
  }
  /** What is still being entered takes in the ids that it lacks, or a column of better ones. */
  const isEntered = ({ cells, origin }: Row) =>
    !origin.held && (lines.every(line => line.length === 1) || key.every(column => cells[column] === ''))
  for (const [y, line] of lines.entries()) {
    const place = first + y
    const there = all[place]
    const said = saidIn(key, line, from)
    const inFull = new Map([...said, ...beside.map(column => [column, there ? textIn(there, column) : ''] as const)])
    const alike = said.size ? register.alike(inFull) : []
    const one =
      alike.length > 1
        ? register.only(saidIn([...key, ...apart], line, from))
        : (alike[0] ?? (beside.length ? register.only(said) : undefined))
    const stands = one && places.get(one)!
    const isTaken = stands !== undefined && stands >= first && stands < place
    if (one && !isTaken) {
      put(there ?? sheet.emptyRow, stands!)
      put(one, place)
    } else if (!there || !(alike.includes(there) || isEntered(there))) {
      put(newBeside(there), place)
      if (there?.origin.held) put(there, all.length)
    }
  }
  return all
}

type IsColumn = (column: number) => boolean

/** The lines that are pasted from a place on, without headings, the rows as they find them, and where each has its own. */
export function placed(sheet: SheetRows, at: Place, texts: readonly Line[]) {
  const { columns, whose, naming } = sheet
  const isPasted: IsColumn = column => column >= at.column && texts.some(line => column - at.column < line.length)
  // A column of sections or dates is about the rows beside it. One of people's ids is a list of people.
  const isList = whose.length
    ? whose.some(isPasted)
    : naming.key.length > 0 && (naming.key.every(isPasted) || (naming.person !== undefined && isPasted(naming.person)))
  const first = texts.find(line => !isBlankLine(line))
  const lines = texts.filter(
    line => !(line === first && isHeading(line, columns.slice(at.column))) && !(isList && isBlankLine(line)),
  )
  const rows = isList && !whose.length ? arranged(sheet, lines, at, isPasted) : [...sheet.rows]
  // Where each row is somebody's, the sheet doesn't grow.
  const inTurn = lines.map((_, y) => (whose.length && at.row + y >= rows.length ? undefined : at.row + y))
  if (!isList || !whose.length) return { lines, rows, places: inTurn }
  // A register that begins too far to the left has its marks where only names stand.
  const isEntered = columns.some(({ rules }, column) => !rules.fixed && isPasted(column))
  return { lines, rows, places: isEntered ? placesOf(sheet, lines, at.column) : [] }
}
