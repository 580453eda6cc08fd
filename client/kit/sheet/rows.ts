import { computed, type Signal, signal } from '@preact/signals'
import { readMonthFirst, today } from '../../../contract/days.ts'
import type { Cell, GivenCell } from '../../../contract/sheets/load.ts'
import { monthDoubt, monthFirstIn, openDateIn } from '../../../contract/sheets/reading.ts'
import type { Naming } from '../../../contract/sheets/sheets.ts'
import { textOf } from '../../core/work/notices.ts'
import { byText } from '../order.ts'
import { Column, type Content, isUnreadable, type SheetColumn } from './columns.ts'
import { formulaIn, isFormula, reckoner, withRowsMoved } from './formula.ts'
import { type Line, placed } from './pasting.ts'

/**
 * What the service holds of a row, as far as it is known here: `null` stands for what isn't. It stays with the row, however
 * often that is changed.
 */
interface Origin {
  held?: readonly (Cell | null)[]
}

export interface Row {
  readonly cells: readonly Content[]
  readonly origin: Origin
  /** Why the service doesn't have it. */
  readonly refused?: string
}

/** All that can be undone. */
interface Stand {
  readonly rows: readonly Row[]
  /** What was pasted and found no place. It stays until somebody has seen to it. */
  readonly leftOut: readonly string[]
}

export interface Place {
  row: number
  column: number
}

type Held = readonly (readonly (Cell | null)[])[]

/** Cells side by side, from their first on. */
export interface Block extends Place {
  height: number
  width: number
}

/** A cell made of what the service or a copy on the device holds. */
const contentOf = (value: unknown): Content => {
  if (value instanceof Date) return value.toISOString().slice(0, 10)
  return typeof value === 'object' && value
    ? (value as Content)
    : typeof value === 'number'
      ? value
      : String(value ?? '')
}

const isBlank = (cells: readonly Content[]) => cells.every(cell => cell === '')

/** The rows of a sheet and all that is done to them. Every change can be taken back. */
export class SheetRows {
  readonly columns: readonly Column[]
  /** The columns that say whose a row is. Where there are any, each row is somebody's, and no other can come. */
  readonly whose: readonly number[]
  readonly #stand: Signal<Stand>
  readonly #results = computed(() =>
    reckoner(this.rows.map(({ cells }) => cells.map(cell => (isUnreadable(cell) ? cell.text : cell)))),
  )
  /** The rows as they were last loaded or saved. */
  #saved: readonly Row[]
  #past: Stand[] = []
  #future: Stand[] = []

  /** `naming` tells the columns that say what a row is about, from namingIn. */
  constructor(
    columns: readonly SheetColumn[],
    rows: readonly unknown[][] = [],
    readonly naming: Naming = { key: [], apart: [], person: undefined },
  ) {
    this.columns = columns.map(column => new Column(column))
    this.whose = Array.from(columns.keys()).filter(column => this.columns[column]!.rules.whose)
    this.#stand = signal({ rows: this.#complete(rows), leftOut: [] })
    this.#saved = this.#stand.peek().rows
  }

  /** As it is now, to go on from there on another page. */
  get stand() {
    return this.#stand.value
  }
  set stand(stand) {
    this.#stand.value = stand
  }

  get rows() {
    return this.#stand.value.rows
  }

  get leftOut() {
    return this.#stand.value.leftOut
  }

  get unsaved() {
    return this.rows !== this.#saved && this.rows.some(row => !isBlank(row.cells))
  }

  /** These rows are stored. What was changed while they were on their way isn't. */
  saved(rows = this.rows) {
    this.#saved = rows
  }

  get emptyRow(): Row {
    return { cells: this.columns.map(() => ''), origin: {} }
  }

  #complete(rows: readonly (readonly unknown[])[]): readonly Row[] {
    if (!rows.length) return [this.emptyRow]
    return rows.map(row => ({ cells: this.columns.map((_, column) => contentOf(row[column])), origin: {} }))
  }

  #change(rows: readonly Row[], leftOut = this.leftOut) {
    this.#past = [...this.#past.slice(-99), this.#stand.value]
    this.#future = []
    this.#stand.value = { rows: rows.length ? rows : [this.emptyRow], leftOut }
  }

  #step(from: Stand[], to: Stand[]) {
    const stand = from.pop()
    if (!stand) return
    to.push(this.#stand.value)
    this.#stand.value = stand
  }
  undo = () => this.#step(this.#past, this.#future)
  redo = () => this.#step(this.#future, this.#past)

  /** Somebody has seen to what found no place. */
  forgetLeftOut = () => this.#change(this.rows, [])

  /** Other rows in place of these. `was` tells how the service held them, if it did. */
  load(rows: readonly (readonly unknown[])[], was: Held = []) {
    this.#change(this.#complete(rows), [])
    this.saved()
    for (const [row, held] of was.entries())
      if (held.length)
        this.rows[row]!.origin.held = held.map(cell => (cell === null ? null : (contentOf(cell) as Cell)))
  }

  /** The rows of these people. Who is here already keeps the row, and who was given something stays, whoever else comes. */
  enlist(people: readonly (readonly unknown[])[]) {
    const idOf = ({ cells }: Row) => cells[this.whose[0]!]
    const known = new Map(this.rows.map(row => [idOf(row), row]))
    const all = people.length ? this.#complete(people) : []
    const fresh = all.filter(row => !known.has(idOf(row)))
    const wanted = new Set(all.map(idOf))
    const isGiven = (row: Row) => !this.#saved.includes(row)
    const enlisted = [...this.rows.filter(row => wanted.has(idOf(row)) || isGiven(row)), ...fresh]
    const rows = enlisted.length ? enlisted : [this.emptyRow]
    const unsaved = this.unsaved
    this.#past = []
    this.#future = []
    this.#stand.value = { rows, leftOut: this.leftOut }
    this.saved(unsaved ? [...this.#saved, ...fresh] : rows)
  }

  /** Empties what only stood there to begin with, where a list about these people has nobody. */
  #passOver(row: Row): Row {
    if (!this.#saved.includes(row)) return row
    const cells = row.cells.map((cell, column) => (cell === this.columns[column]!.rules.start ? '' : cell))
    const empty = { ...row, cells }
    this.#saved = [...this.#saved, empty]
    return empty
  }

  /** Puts in what somebody typed: only that can be a formula. */
  type({ row, column }: Place, text: string) {
    const formula = formulaIn(text)
    if (formula && !this.columns[column]!.rules.fixed)
      this.#change(this.rows.with(row, this.#with(this.rows[row]!, column, [formula])))
    else this.write({ row, column }, [[text]])
  }

  /** Puts texts into the cells from a place on. What a column can't read stays in its cell, and says why. */
  write({ row, column }: Place, texts: readonly Line[]) {
    const contents = this.#read(column, texts)
    this.#change(
      this.rows.map((each, at) => (contents[at - row] ? this.#with(each, column, contents[at - row]!) : each)),
    )
  }

  /** Puts a text into each of these cells, in one step. */
  writeEach(texts: readonly (Place & { text: string })[]) {
    const rows = [...this.rows]
    for (const { row, column, text } of texts)
      rows[row] = this.#with(rows[row]!, column, this.#read(column, [[text]])[0]!)
    this.#change(rows)
  }

  /** `held` is what the service has in these cells; `monthFirst` how their dates are written, if a person has said so. */
  #read(column: number, texts: readonly Line[], held: Held = [], monthFirst = false): Content[][] {
    const takers = this.columns.slice(column)
    const doubtful = monthFirstIn(
      takers.map(taker => taker.column),
      texts,
      held,
    )
    return texts.map((line, y) =>
      takers.slice(0, line.length).map((taker, x) => {
        const text = line[x]!
        const other = (monthFirst || doubtful[x]) && taker.kind === 'day' ? readMonthFirst(text) : undefined
        if (other && (monthFirst || other === held[y]?.[x])) return taker.content(other)
        const why = doubtful[x] ? monthDoubt(text) : undefined
        return why ? { text, why } : taker.content(text)
      }),
    )
  }

  /** The row with other contents from a column on. */
  #with({ cells: before, origin }: Row, from: number, contents: readonly Content[], keepsBlanks = false): Row {
    const cells = before.map((cell, column) => {
      const given = this.columns[column]!.rules.fixed ? undefined : contents[column - from]
      return given === undefined || (keepsBlanks && given === '') ? cell : given
    })
    return isBlank(cells) ? this.emptyRow : { cells, origin }
  }

  #laid(at: Place, texts: readonly Line[]) {
    const laid = placed(this, at, texts)
    return { ...laid, held: laid.places.map(place => laid.rows[place!]?.origin.held?.slice(at.column) ?? []) }
  }

  /** A date of what is to be pasted that may be two, where nothing tells which. */
  openDate(at: Place, texts: readonly Line[]) {
    const takers = this.columns.slice(at.column).map(({ column }) => column)
    if (!openDateIn(takers, texts)) return undefined
    const { lines, held } = this.#laid(at, texts)
    return openDateIn(takers, lines, held)
  }

  /**
   * Takes in what comes from elsewhere, and grows as far as that reaches. A blank says nothing, unless each row is somebody's:
   * then it leaves them without a mark.
   */
  paste(at: Place, texts: readonly Line[], monthFirst?: boolean) {
    const width = this.columns.length - at.column
    if (this.columns.every(({ rules }) => rules.fixed)) return
    const { lines, rows, places, passedOver = [], held } = this.#laid(at, texts)
    for (const place of passedOver) rows[place] = this.#passOver(rows[place]!)
    const leftOut = new Set(this.leftOut)
    for (const [y, contents] of this.#read(at.column, lines, held, monthFirst).entries()) {
      const [line, place] = [lines[y]!, places[y]]
      if (place === undefined) leftOut.add(`There is no row for “${line.filter(Boolean).join(' ')}”.`)
      else rows[place] = this.#with(rows[place] ?? this.emptyRow, at.column, contents, !this.whose.length)
      const beyond = line.slice(width).filter(Boolean)
      if (beyond.length) leftOut.add(`There is no column for “${beyond.join(' ')}”.`)
    }
    this.#change(rows, [...leftOut])
  }

  clear({ row, column, height, width }: Block) {
    this.write({ row, column }, Array(height).fill(Array(width).fill('')))
  }

  /** Rows were put in at a place, or taken out there; formulas go on meaning the cells that they meant. */
  #arrange(rows: readonly Row[], at: number, by: number) {
    const follow = (cell: Content) => (isFormula(cell) ? withRowsMoved(cell, at, by) : cell)
    this.#change(rows.map(row => ({ ...row, cells: row.cells.map(follow) })))
  }

  insert(at: number) {
    this.#arrange(this.rows.toSpliced(at, 0, this.emptyRow), at, 1)
  }

  remove(at: number, count = 1) {
    this.#arrange(this.rows.toSpliced(at, count), at, -count)
  }

  /** A row that can go elsewhere: with results in place of formulas. */
  still(at: number): Row {
    const row = this.rows[at]!
    return row.cells.some(isFormula) ? { ...row, cells: row.cells.map((_, column) => this.#content(at, column)) } : row
  }

  /** Orders the rows by a column. */
  sort(column: number, down: boolean) {
    const order = Array.from(this.rows.keys()).sort(byText(row => this.text(row, column), down))
    this.#change(order.map(row => this.still(row)))
  }

  #result(row: number, column: number): Cell {
    const result = this.#results.value(row, column)
    return typeof result === 'boolean' ? String(result) : result
  }

  /** With the result in place of a formula. */
  #content(row: number, column: number): Content {
    const content = this.rows[row]!.cells[column]!
    if (!isFormula(content)) return content
    try {
      return this.columns[column]!.content(String(this.#result(row, column)))
    } catch (error) {
      return { text: '#ERROR', why: textOf(error) }
    }
  }

  text(row: number, column: number) {
    const content = this.#content(row, column)
    return isUnreadable(content) ? content.text : String(content)
  }

  /** Whose a row is, or what it is about, for people to read: "Asha Rao, Student Roll No 6". */
  about(row: number) {
    const columns = this.whose.length ? this.whose.slice(-2).reverse() : this.naming.key
    const isNumber = (column: number) => this.columns[column]!.rules.whose === 'number'
    return columns
      .filter(column => this.text(row, column))
      .map(column => (isNumber(column) ? `${this.columns[column]!.name} ` : '') + this.text(row, column))
      .join(', ')
  }

  /** What is wrong with a cell. */
  problem(row: number, column: number): string | undefined {
    const content = this.#content(row, column)
    return isUnreadable(content) ? content.why : undefined
  }

  /** The rows in which something is wrong, and what that is first. They count from 1. */
  readonly problems = computed(() => {
    const problems = new Map<number, string>()
    for (const [row, { cells }] of this.rows.entries()) {
      const column = cells.findIndex((cell, at) => typeof cell === 'object' && this.problem(row, at))
      if (column >= 0) problems.set(row + 1, `${this.columns[column]!.name}: ${this.problem(row, column)}.`)
    }
    return problems
  })

  get firstProblem() {
    const [first] = this.problems.value
    return first && `Row ${first[0]}, ${first[1]}`
  }

  /** The rows as values. */
  values(): Cell[][] {
    return this.rows.map(({ cells }, row) =>
      cells.map((_, column) => {
        const content = this.#content(row, column)
        return isUnreadable(content) ? content.text : (content as Cell)
      }),
    )
  }

  /** Writes out where an empty cell means today, for a kept copy still means that day tomorrow. */
  date() {
    const isOpen = ({ cells, origin }: Row, column: number) =>
      cells[column] === '' && !!this.columns[column]!.rules.today && !origin.held && !isBlank(cells)
    const dated = (row: Row): Row => ({
      ...row,
      cells: row.cells.map((cell, at) => (isOpen(row, at) ? today() : cell)),
    })
    if (this.rows.some(row => row.cells.some((_, at) => isOpen(row, at)))) this.#change(this.rows.map(dated))
  }

  /** What the rows have to say to the service: `null` empties what it holds. Blank rows say nothing, nor does one that it holds as it is. */
  said(): GivenCell[][] {
    return this.values().map((values, row) => {
      const { held } = this.rows[row]!.origin
      if (!held) return isBlank(values) ? [] : values
      const isHeld = (column: number) => String(values[column]) === String(held[column] ?? '')
      if (values.every((_, column) => isHeld(column))) return []
      return values.map((value, column) => {
        if (value === '' && (held[column] ?? '') !== '') return null
        // What the service holds itself needs no reading.
        return isHeld(column) && isUnreadable(this.columns[column]!.content(String(value))) ? '' : value
      })
    })
  }

  /** How the service held the rows when they were brought or sent. Others may have changed them meanwhile. */
  get was() {
    return this.rows.map(({ origin }) => origin.held ?? [])
  }

  /** How many rows that the service holds say something else now in one of these columns. */
  changedIn(columns: readonly number[], isOther: (now: string, held: string) => boolean = () => true) {
    const isChanged =
      ({ cells, origin }: Row) =>
      (column: number) => {
        const [now, held] = [String(cells[column]), String(origin.held?.[column] ?? '')]
        return held !== '' && now !== held && isOther(now, held)
      }
    return this.rows.filter(row => columns.some(isChanged(row))).length
  }

  /** How many rows that were brought are here no more. The service still has them. */
  get takenOut() {
    const here = new Set(this.rows.map(({ origin }) => origin))
    return this.#saved.filter(({ origin }) => origin.held && !here.has(origin)).length
  }

  /** The service has all rows now but these, which are named by their numbers. It held before what a row left blank. */
  taken(refused: ReadonlyMap<number, string>) {
    const values = this.values()
    for (const [row, { cells, origin }] of this.rows.entries())
      if (!refused.has(row + 1) && !isBlank(cells))
        origin.held = values[row]!.map((value, at) => (value === '' && origin.held?.[at] == null ? null : value))
  }

  /** Only these rows stay, each with the reason. */
  keepOnly(refused: ReadonlyMap<number, string>) {
    this.#change(this.rows.flatMap((row, at) => (refused.has(at + 1) ? { ...row, refused: refused.get(at + 1)! } : [])))
    this.saved(refused.size ? [] : this.rows)
  }

  /** By the numbers that the rows have now. */
  get refused() {
    return this.rows.flatMap(({ refused: text }, at) => (text ? { row: at + 1, text } : []))
  }
}
