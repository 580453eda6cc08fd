import { memberNamed, type Named, plainName, Register, withoutZeros } from '../../../contract/sheets/whom.ts'
import { type Column, type Content, isUnreadable, typedIn } from './columns.ts'
import type { Place, Row, SheetRows } from './rows.ts'

/** What is pasted is a list from elsewhere: each line is about whom it names, wherever that row stands in the sheet. */

export type Line = readonly string[]

const isBlankLine = (line: Line) => line.every(text => !text.trim())

const lettersOf = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{M}]/gu, '')

/** What people call a column in lists of their own: "Father’s Name" and "Adm. No" are nobody's, "Sex" and "Birthday" no value. */
const named = /\p{L}\P{L}+(no|id|code|name)\W*$/iu
const called = /date|birth|joining|sex|gender|mobile|phone|contact|mail/i

/** "Roll No" stands for "Student Roll No". What the column takes as a choice is none, though its title may list it. */
function isTitle(text: string, column: Column) {
  const isMisread = isUnreadable(column.content(text))
  const isEnd = lettersOf(text).length > 1 && lettersOf(column.name).endsWith(lettersOf(text))
  return (
    (isEnd && (typeof column.kind === 'string' || isMisread)) || named.test(text) || (isMisread && called.test(text))
  )
}

/** Numbers, grades, and what people write where they have none head nothing. */
const isValue = (text: string) => /^(\P{L}|..?$|ab|nil|none|unknown|n\W?a\b|not )/iu.test(text.trim())

/**
 * Whether a line of titles stands above the others, as spreadsheets have it. `columns` are those that it is pasted into. People
 * have names of their own for a column: these tell by what it can't read, or by one line more than there are rows beside.
 */
function isHeading(line: Line, columns: readonly Column[], count: number, beside: number) {
  const texts = line.flatMap((text, x) => (text.trim() && columns[x] ? [[text, columns[x]] as const] : []))
  const isOther = (text: string, column: Column) =>
    !isValue(text) &&
    (column.kind === 'text'
      ? beside > 0 && count === beside + 1
      : count > Math.max(beside, 1) && isUnreadable(column.content(text)))
  const titles = texts.filter(([text, column]) => isTitle(text, column) || isOther(text, column))
  return titles.length * 2 > texts.length
}

const isCalled = ({ name }: Column, title: string) => {
  const [own, said] = [lettersOf(name), lettersOf(title)]
  const [short, long] = own.length < said.length ? [own, said] : [said, own]
  return own === said || (short.length > 3 && (long.startsWith(short) || long.endsWith(short)))
}

/** A list from elsewhere may have its columns in another order. Answers the first heading that names another column than its own. */
export function misplacedTitle({ columns }: SheetRows, { column: from }: Place, texts: readonly Line[]) {
  const heading = texts.find(line => !isBlankLine(line)) ?? []
  const titles = heading.flatMap((title, x) => {
    const column = columns[from + x]
    return title.trim() && column ? [{ title, column }] : []
  })
  const known = titles.filter(({ title }) => columns.some(column => isCalled(column, title)))
  const isHeaded = titles.length > 1 && known.length * 2 > titles.length
  const isOwn = (own: string, said: string) => own.includes(said) || said.includes(own)
  return isHeaded ? known.find(({ title, column }) => !isOwn(lettersOf(column.name), lettersOf(title))) : undefined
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
      put(isBlankLine(line) ? sheet.emptyRow : newBeside(there), place)
      if (there?.origin.held) put(there, all.length)
    }
  }
  return all
}

type IsColumn = (column: number) => boolean

/** One rule for all columns: a list that comes one by one would else fall apart, and give everybody the next one's. */
function withoutHeading({ rows, columns, whose }: SheetRows, at: Place, texts: readonly Line[], isList: boolean) {
  const first = texts.findIndex(line => !isBlankLine(line))
  const count = texts.length - first
  // What is chosen from a list, as "I" for all rows, says nothing of whose they are.
  const isSaid = (cell: Content, column: number) => cell !== '' && typeof columns[column]!.kind === 'string'
  const there = rows[at.row]?.cells.filter(isSaid).map(typedIn) ?? []
  const beside = there.length ? rows.length - at.row : 0
  // Where nobody knew the first column's for one, it stands there, and those of the others belong with it.
  const isAmongOthers = !whose.length && count === beside && !there.some(text => /\d/.test(text))
  const hasHeading =
    first >= 0 && !isAmongOthers && isHeading(texts[first]!, columns.slice(at.column), count, isList ? 0 : beside)
  return hasHeading ? texts.slice(first + 1) : texts
}

interface Placed {
  /** Without their heading. */
  lines: readonly Line[]
  /** As the lines find them. */
  rows: Row[]
  /** Where each line has its own row. */
  places: readonly (number | undefined)[]
  /** The rows of people whom a list about them leaves out. */
  passedOver?: readonly number[]
}

/** What is pasted from a place on. */
export function placed(sheet: SheetRows, at: Place, texts: readonly Line[]): Placed {
  const { columns, whose, naming } = sheet
  const isPasted: IsColumn = column => column >= at.column && texts.some(line => column - at.column < line.length)
  // A column of sections or dates is about the rows beside it. One of people's ids is a list of people.
  const isList = whose.length
    ? whose.some(isPasted)
    : naming.key.length > 0 && (naming.key.every(isPasted) || (naming.person !== undefined && isPasted(naming.person)))
  const under = withoutHeading(sheet, at, texts, isList)
  if (!whose.length) {
    const lines = under.slice(0, 1 + under.findLastIndex(line => !isBlankLine(line)))
    const rows = isList ? arranged(sheet, lines, at, isPasted) : [...sheet.rows]
    return { lines, rows, places: lines.map((_, y) => at.row + y) }
  }
  // Where each row is somebody's, the sheet doesn't grow.
  const inTurn = under.map((_, y) => (at.row + y < sheet.rows.length ? at.row + y : undefined))
  if (!isList) return { lines: under, rows: [...sheet.rows], places: inTurn }
  const lines = under.filter(line => !isBlankLine(line))
  // A register that begins too far to the left has its marks where only names stand.
  const isEntered = columns.some(({ rules }, column) => !rules.fixed && isPasted(column))
  const places = isEntered ? placesOf(sheet, lines, at.column) : []
  const passedOver = places.some(place => place !== undefined)
    ? Array.from(sheet.rows.keys()).filter(place => !places.includes(place))
    : []
  return { lines, rows: [...sheet.rows], places, passedOver }
}
