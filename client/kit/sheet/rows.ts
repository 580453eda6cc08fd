import { computed, type Signal, signal } from '@preact/signals'
import type { Cell, LoadOutcome } from '../../../contract/sheets/load.ts'
import type { Naming } from '../../../contract/sheets/sheets.ts'
import { textOf } from '../../core/work/notices.ts'
import { byText } from '../order.ts'
import { Column, type Content, isUnreadable, type SheetColumn } from './columns.ts'
import { formulaIn, isFormula, reckoner, withRowsMoved } from './formula.ts'
import { type Line, placed } from './pasting.ts'

/** A record as the service holds it, as far as that is known here: `null` stands for what isn't. */
type Held = readonly (Cell | null)[]

/** What was brought or stored as this row. It stays with the row, however often that is changed. */
interface Origin {
  held?: Held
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
  /** By the column in which each paste began, what people should know of it. */
  readonly pasted: readonly { column: number; notes: readonly string[] }[]
}

export interface Place {
  row: number
  column: number
}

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

export const isBlank = (cells: readonly Content[]) => cells.every(cell => cell === '')

/** The rows of a sheet and all that is done to them. Every change can be taken back. */
export class SheetRows {
  readonly columns: readonly Column[]
  /** The columns that say whose a row is. */
  readonly whose: readonly number[]
  /** Where nobody changes those, each row is somebody's, and no other can come. */
  readonly isClosed: boolean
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
    readonly naming: Naming = { key: [], apart: [] },
  ) {
    this.columns = columns.map(column => new Column(column))
    this.whose = Array.from(columns.keys()).filter(column => this.columns[column]!.rules.whose)
    this.isClosed = this.whose.some(column => this.columns[column]!.rules.fixed)
    this.#stand = signal({ rows: this.#complete(rows), pasted: [] })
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

  get isPasted() {
    return this.#stand.value.pasted.length > 0
  }

  get notes() {
    return this.#stand.value.pasted.flatMap(({ notes }) => notes)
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

  #complete(rows: readonly (readonly unknown[])[], was: readonly Held[] = []): readonly Row[] {
    if (!rows.length) return [this.emptyRow]
    return rows.map((row, at) => ({
      cells: this.columns.map((_, column) => contentOf(row[column])),
      origin: was[at]?.length ? { held: was[at].map(cell => cell && (contentOf(cell) as Cell)) } : {},
    }))
  }

  #change(rows: readonly Row[], pasted = this.#stand.value.pasted) {
    this.#past = [...this.#past.slice(-99), this.#stand.value]
    this.#future = []
    this.#stand.value = { rows: rows.length ? rows : [this.emptyRow], pasted }
  }

  #step(from: Stand[], to: Stand[]) {
    const stand = from.pop()
    if (!stand) return
    to.push(this.#stand.value)
    this.#stand.value = stand
  }
  undo = () => this.#step(this.#past, this.#future)
  redo = () => this.#step(this.#future, this.#past)

  /** Other rows in place of these. `was` tells how the service held them, if it did. */
  load(rows: readonly (readonly unknown[])[], was: readonly Held[] = []) {
    this.#change(this.#complete(rows, was), [])
    this.saved()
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
    this.#stand.value = { ...this.#stand.value, rows }
    this.saved(unsaved ? [...this.#saved, ...fresh] : rows)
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
    this.#change(this.rows.map((each, at) => (texts[at - row] ? this.#read(each, column, texts[at - row]!) : each)))
  }

  #read(row: Row, column: number, line: Line) {
    const contents = line
      .slice(0, this.columns.length - column)
      .map((text, x) => this.columns[column + x]!.content(text))
    return this.#with(row, column, contents)
  }

  /** The row with other contents from a column on. */
  #with({ cells: before, origin }: Row, from: number, contents: readonly Content[]): Row {
    const cells = before.map((cell, column) =>
      this.columns[column]!.rules.fixed ? cell : (contents[column - from] ?? cell),
    )
    return isBlank(cells) ? this.emptyRow : { cells, origin }
  }

  /** Takes in what comes from elsewhere, and grows as far as that reaches. Answers the uppermost row that it went to. */
  paste(at: Place, texts: readonly Line[]) {
    const { lines, places, notes } = placed(this, at, texts)
    const rows = [...this.rows]
    for (const [y, place] of places.entries())
      if (place !== undefined) rows[place] = this.#read(rows[place] ?? this.emptyRow, at.column, lines[y]!)
    const others = this.#stand.value.pasted.filter(({ column }) => column !== at.column)
    this.#change(rows, [...others, { column: at.column, notes }])
    const reached = places.flatMap(place => place ?? [])
    return reached.length ? Math.min(...reached) : at.row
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

  /** The service has all rows now but these, which are named by their numbers. It held before what a row left blank. */
  taken(refused: ReadonlyMap<number, string>) {
    const values = this.values()
    for (const [row, { cells, origin }] of this.rows.entries())
      if (!refused.has(row + 1) && !isBlank(cells))
        origin.held = values[row]!.map((value, at) => (value === '' && origin.held?.[at] == null ? null : value))
  }

  /** Says why the service wouldn't take these rows as they are, and these alone. */
  refuse(refused: LoadOutcome['refused']) {
    const reasons = new Map(refused.map(({ row, text }) => [row, text]))
    const rows = this.rows.map(({ cells, origin }, at) => {
      const why = reasons.get(at + 1)
      return { cells, origin, ...(why && { refused: why }) }
    })
    this.#stand.value = { ...this.#stand.value, rows }
  }

  /** Only these rows stay, each with the reason. */
  keepOnly(refused: ReadonlyMap<number, string>) {
    const left = this.rows.flatMap((row, at) => (refused.has(at + 1) ? { ...row, refused: refused.get(at + 1)! } : []))
    this.#change(left, [])
    this.saved(refused.size ? [] : this.rows)
  }

  /** By the numbers that the rows have now. */
  get refused() {
    return this.rows.flatMap(({ refused: text }, at) => (text ? { row: at + 1, text } : []))
  }
}
