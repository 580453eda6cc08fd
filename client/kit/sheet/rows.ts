import { computed, type Signal, signal } from '@preact/signals'
import { plainId } from '../../../contract/ids.ts'
import type { Cell, GivenCell } from '../../../contract/setup/load.ts'
import { monthDoubt, monthFirstIn } from '../../../contract/setup/reading.ts'
import { groupBy } from '../../../contract/sums.ts'
import { textOf } from '../../core/work/notices.ts'
import { byText } from '../order.ts'
import { Column, type Content, isUnreadable, type SheetColumn, typedIn } from './columns.ts'
import { formulaIn, isFormula, reckoner, withRowsMoved } from './formula.ts'

/** What the service holds of a row, as far as it is known here. It stays with the row, however often that is changed. */
interface Origin {
  held?: readonly Cell[]
}

interface Row {
  readonly cells: readonly Content[]
  readonly origin: Origin
  /** Why the service doesn't have it. */
  readonly refused?: string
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

const isBlank = (cells: readonly Content[]) => cells.every(cell => cell === '')

/** The rows of a sheet and all that is done to them. Every change can be taken back. */
export class SheetRows {
  readonly columns: readonly Column[]
  readonly #rows: Signal<readonly Row[]>
  readonly #results = computed(() =>
    reckoner(this.rows.map(({ cells }) => cells.map(cell => (isUnreadable(cell) ? cell.text : cell)))),
  )
  /** The rows as they were last loaded or saved. */
  #saved: readonly Row[]
  /** The records that were last brought, by their keys. Several may share one. */
  #brought: ReadonlyMap<string, readonly Origin[]> = new Map()
  #past: (readonly Row[])[] = []
  #future: (readonly Row[])[] = []

  /** What was last pasted beside the columns. */
  readonly leftOut = signal<string | undefined>(undefined)

  /** `key` and `apart` are the places of those columns that a SheetShape names. */
  constructor(
    columns: readonly SheetColumn[],
    rows: readonly unknown[][] = [],
    readonly key: readonly number[] = [],
    readonly apart: readonly number[] = [],
  ) {
    this.columns = columns.map(column => new Column(column))
    this.#rows = signal(this.#complete(rows))
    this.#saved = this.#rows.peek()
  }

  get rows() {
    return this.#rows.value
  }

  get unsaved() {
    return this.rows !== this.#saved && this.rows.some(row => !isBlank(row.cells))
  }

  /** The rows are stored as they are now. */
  saved() {
    this.#saved = this.rows
  }

  get #emptyRow(): Row {
    return { cells: this.columns.map(() => ''), origin: {} }
  }

  #complete(rows: readonly (readonly unknown[])[]): readonly Row[] {
    if (!rows.length) return [this.#emptyRow]
    return rows.map(row => ({ cells: this.columns.map((_, column) => contentOf(row[column])), origin: {} }))
  }

  #change(rows: readonly Row[], leftOut?: string) {
    this.#past = [...this.#past.slice(-99), this.rows]
    this.#future = []
    this.#rows.value = rows.length ? rows : [this.#emptyRow]
    this.leftOut.value = leftOut
  }

  #step(from: (readonly Row[])[], to: (readonly Row[])[]) {
    const rows = from.pop()
    if (!rows) return
    to.push(this.rows)
    this.#rows.value = rows
    this.leftOut.value = undefined
  }
  undo = () => this.#step(this.#past, this.#future)
  redo = () => this.#step(this.#future, this.#past)

  /** Other rows in place of these. `was` tells how the service held them, if it did. */
  load(rows: readonly (readonly unknown[])[], was: readonly (readonly unknown[])[] = []) {
    this.#change(this.#complete(rows))
    this.saved()
    for (const [row, { cells }] of this.#complete(was).entries())
      if (was[row]?.length) this.rows[row]!.origin.held = cells as readonly Cell[]
    this.#brought = groupBy(
      this.rows.flatMap(({ origin }) => (origin.held ? origin : [])),
      ({ held }) => this.#about(held!, this.key),
    )
  }

  get #naming() {
    return [...this.key, ...this.apart]
  }

  #about = (cells: readonly Content[], columns: readonly number[] = this.#naming) =>
    columns.map(column => plainId(typedIn(cells[column]!))).join('|')

  /** What was brought of whom these cells name. Two lessons at one time share a key: one that is changed stays its row's own. */
  #broughtOf(cells: readonly Content[], own: Origin) {
    const alike = this.#brought.get(this.#about(cells, this.key)) ?? []
    const same = alike.find(({ held }) => this.#about(held!) === this.#about(cells))
    return same ?? (alike.includes(own) ? own : alike.length === 1 ? alike[0] : undefined)
  }

  /** Puts in what somebody typed: only that can be a formula. */
  type({ row, column }: Place, text: string) {
    const formula = formulaIn(text)
    if (formula && !this.columns[column]!.rules.fixed)
      this.#change(this.rows.with(row, this.#with(this.rows[row]!, new Map([[column, formula]]))))
    else this.write({ row, column }, [[text]])
  }

  /**
   * Puts in texts from a place on, as they read. The sheet grows as far as the rows reach. What a column can't read stays in
   * its cell, and says why.
   */
  write({ row, column }: Place, texts: readonly (readonly string[])[]) {
    const rows = [...this.rows]
    const into = this.columns.slice(column)
    const doubtful = monthFirstIn(
      into.map(({ column }) => column),
      texts,
    )
    let leftOut: string | undefined
    texts.forEach((line, y) => {
      const at = this.#rowFor(line, column, row + y)
      if (at === undefined) {
        leftOut ??= `There is no row for “${line.filter((_, x) => into[x]?.rules.fixed).join(' ')}”`
        return
      }
      const cells = new Map<number, Content>()
      line.forEach((text, x) => {
        const taker = into[x]
        if (!taker) leftOut ??= text && `There is no column for “${text}”`
        else if (!taker.rules.fixed) {
          const why = doubtful[x] ? monthDoubt(text) : undefined
          cells.set(column + x, why ? { text, why } : taker.content(text))
        }
      })
      rows[at] = this.#with(rows[at] ?? this.#emptyRow, cells)
    })
    this.#change(rows, leftOut || undefined)
  }

  /** Where what nobody changes says whose a row is, pasted cells go to whom they name, in whatever order they come. */
  #rowFor(line: readonly string[], column: number, at: number) {
    const named = line.flatMap((text, x) =>
      text && this.columns[column + x]?.rules.fixed ? { place: column + x, id: plainId(text) } : [],
    )
    const isNamed = (row: number) =>
      named.every(({ place, id }) => plainId(typedIn(this.rows[row]?.cells[place] ?? '')) === id)
    if (isNamed(at)) return at
    const [found, another] = Array.from(this.rows.keys()).filter(isNamed)
    return another === undefined ? found : undefined
  }

  /**
   * The row with other cells. Where a paste names somebody else in it, the cells beside don't keep what was said of whoever
   * stood there.
   */
  #with({ cells: before, origin: { held }, origin }: Row, given: ReadonlyMap<number, Content>): Row {
    const cells = before.map((cell, column) => given.get(column) ?? cell)
    if (isBlank(cells)) return this.#emptyRow
    const isNamed = (of: readonly Content[]) => this.#naming.some(column => of[column] !== '')
    const then = held ?? before
    if (!isNamed(cells) || !isNamed(then) || this.#about(cells) === this.#about(then)) return { cells, origin }
    const other = this.#broughtOf(cells, origin) ?? {}
    if (other === origin) return { cells, origin }
    const isWhole = given.size > 1 && this.#naming.every(column => given.has(column) || cells[column] === '')
    return {
      cells: isWhole ? cells.map((_, column) => given.get(column) ?? other.held?.[column] ?? '') : cells,
      origin: other,
    }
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
    this.#arrange(this.rows.toSpliced(at, 0, this.#emptyRow), at, 1)
  }

  remove(at: number, count = 1) {
    this.#arrange(this.rows.toSpliced(at, count), at, -count)
  }

  /** Orders the rows by a column, with results in place of formulas. */
  sort(column: number, down: boolean) {
    const rows = this.rows.map((row, place) => ({
      ...row,
      cells: row.cells.map((cell, each) => (isFormula(cell) ? this.#content(place, each) : cell)),
    }))
    const order = Array.from(rows.keys()).sort(byText(row => this.text(row, column), down))
    this.#change(order.map(row => rows[row]!))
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

  /**
   * What the rows have to say to the service. One that it holds as it is says nothing. To leave each row its number, an empty
   * list stands in its place.
   */
  said(): GivenCell[][] {
    return this.values().map((values, row) => {
      const { held } = this.rows[row]!.origin
      if (!held) return values
      const isHeld = (column: number) => String(values[column]) === String(held[column])
      if (values.every((_, column) => isHeld(column))) return []
      return values.map((value, column) => {
        if (value === '' && held[column] !== '') return null
        // What the service holds itself needs no reading.
        return isHeld(column) && isUnreadable(this.columns[column]!.content(String(value))) ? '' : value
      })
    })
  }

  /** How the service held the rows when they were brought. Others may have changed them meanwhile. */
  get was(): (readonly Cell[])[] {
    return this.rows.map(({ origin }) => origin.held ?? [])
  }

  /** The service has all other rows now, and they go. These stay, by their numbers, each with the reason. */
  keepOnly(refused: ReadonlyMap<number, string>) {
    const values = this.values()
    for (const [row, { origin }] of this.rows.entries()) if (!refused.has(row + 1)) origin.held = values[row]!
    this.#change(this.rows.flatMap((row, at) => (refused.has(at + 1) ? { ...row, refused: refused.get(at + 1)! } : [])))
    if (!refused.size) this.saved()
  }

  /** By the numbers that the rows have now. */
  get refused() {
    return this.rows.flatMap(({ refused: text }, at) => (text ? { row: at + 1, text } : []))
  }
}
