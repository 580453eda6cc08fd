import { computed, type Signal, signal } from '@preact/signals'
import { textOf } from '../../core/work/notices.ts'
import { byText } from '../order.ts'
import { Column, type SheetColumn } from './columns.ts'
import { isFormula, reckoner, withRowsMoved } from './formula.ts'

type Cell = string | number
type Row = readonly Cell[]

export interface Place {
  row: number
  column: number
}

/** Cells side by side, from their first on. */
export interface Block extends Place {
  height: number
  width: number
}

const placeKey = (row: number, column: number) => `${row} ${column}`

const asText = (row: Row) => JSON.stringify(row)

/** A cell made of what the service or a copy on the device holds. */
const cellOf = (value: unknown): Cell =>
  typeof value === 'number' ? value : value instanceof Date ? value.toISOString().slice(0, 10) : String(value ?? '')

/** The rows of a sheet and all that is done to them. Every change can be taken back. */
export class SheetRows {
  readonly columns: readonly Column[]
  readonly #rows: Signal<readonly Row[]>
  readonly #results = computed(() => reckoner(this.rows))
  /** The rows as they were last loaded or saved. */
  #saved: readonly Row[]
  /** Those that the service holds and nobody has touched since they were brought. */
  #held: ReadonlySet<string> = new Set()
  #past: (readonly Row[])[] = []
  #future: (readonly Row[])[] = []

  /** Why values that were last typed or pasted are not in their cells. */
  readonly refused = signal<ReadonlyMap<string, string>>(new Map())

  constructor(columns: readonly SheetColumn[], rows: readonly unknown[][] = []) {
    this.columns = columns.map(column => new Column(column))
    this.#rows = signal(this.#complete(rows))
    this.#saved = this.#rows.peek()
  }

  get rows() {
    return this.#rows.value
  }

  get unsaved() {
    return this.rows !== this.#saved && this.rows.some(row => row.some(cell => cell !== ''))
  }

  /** The rows are stored as they are now. */
  saved() {
    this.#saved = this.rows
  }

  get #emptyRow(): Row {
    return this.columns.map(() => '')
  }

  #complete(rows: readonly unknown[][]): readonly Row[] {
    return rows.length ? rows.map(row => this.columns.map((_, column) => cellOf(row[column]))) : [this.#emptyRow]
  }

  #change(rows: readonly Row[], refused = new Map<string, string>()) {
    this.#past = [...this.#past.slice(-99), this.rows]
    this.#future = []
    this.#rows.value = rows
    this.refused.value = refused
  }

  #step(from: (readonly Row[])[], to: (readonly Row[])[]) {
    const rows = from.pop()
    if (!rows) return
    to.push(this.rows)
    this.#rows.value = rows
    this.refused.value = new Map()
  }
  undo = () => this.#step(this.#past, this.#future)
  redo = () => this.#step(this.#future, this.#past)

  /** Other rows in place of these. */
  load(rows: readonly unknown[][]) {
    this.#change(this.#complete(rows))
    this.saved()
  }

  /** The rows that the service holds, in place of these. */
  bring(rows: readonly unknown[][]) {
    this.load(rows)
    this.#held = new Set(this.values().map(asText))
  }

  /**
   * The values for the service, without the rows that are as they were brought: others may have changed those meanwhile. To
   * leave each row its number, nothing stands in their place.
   */
  touched(): Cell[][] {
    const rows = this.values()
    const held = rows.map(asText).filter(row => this.#held.has(row))
    // What was sent once is no longer as it was brought, even where it is put back.
    this.#held = new Set(held)
    return rows.map(row => (this.#held.has(asText(row)) ? [] : row))
  }

  /**
   * Puts in what somebody types or pastes, from a place on. The sheet grows as far as the rows reach; what a column
   * refuses stays out of its cell, and the cells beside it still get theirs.
   */
  write({ row, column }: Place, texts: readonly (readonly string[])[]) {
    const rows = [...this.rows]
    const refused = new Map<string, string>()
    texts.forEach((line, y) => {
      const cells = [...(rows[row + y] ?? this.#emptyRow)]
      line.forEach((text, x) => {
        const into = this.columns[column + x]
        const problem = into ? into.refusal(text) : text && `There is no column for “${text}”`
        if (problem) refused.set(placeKey(row + y, Math.min(column + x, cells.length - 1)), problem)
        else if (into && !into.rules.fixed) cells[column + x] = into.cell(text)
      })
      rows[row + y] = cells
    })
    this.#change(rows, refused)
  }

  clear({ row, column, height, width }: Block) {
    this.write({ row, column }, Array(height).fill(Array(width).fill('')))
  }

  clearAll() {
    this.clear({ row: 0, column: 0, height: this.rows.length, width: this.columns.length })
  }

  /** Rows were put in at a place, or taken out there; formulas go on meaning the cells that they meant. */
  #arrange(rows: readonly Row[], at: number, by: number) {
    const follow = (cell: Cell) => (isFormula(cell) ? withRowsMoved(cell, at, by) : cell)
    this.#change(rows.length ? rows.map(row => row.map(follow)) : [this.#emptyRow])
  }

  insert(at: number) {
    this.#arrange(this.rows.toSpliced(at, 0, this.#emptyRow), at, 1)
  }

  remove(at: number, count = 1) {
    this.#arrange(this.rows.toSpliced(at, count), at, -count)
  }

  /** Orders the rows by a column, with results in place of formulas. */
  sort(column: number, down: boolean) {
    const rows = this.rows.map((cells, row) =>
      cells.map((cell, each) => (isFormula(cell) ? this.text(row, each) : cell)),
    )
    const order = Array.from(rows.keys()).sort(byText(row => String(rows[row]![column]), down))
    this.#change(order.map(row => rows[row]!))
  }

  #result(row: number, column: number): Cell {
    const result = this.#results.value(row, column)
    return typeof result === 'boolean' ? String(result) : result
  }

  text(row: number, column: number) {
    try {
      return String(this.#result(row, column))
    } catch {
      return '#ERROR'
    }
  }

  /** What is wrong with a cell, or with what was last typed into it. */
  problem(row: number, column: number): string | undefined {
    const refused = this.refused.value.get(placeKey(row, column))
    if (refused) return refused
    try {
      return this.columns[column]!.problem(this.#result(row, column))
    } catch (error) {
      return textOf(error)
    }
  }

  /** The rows as values, for the service. A formula that comes to nothing throws and says where it stands. */
  values(): Cell[][] {
    return this.rows.map((cells, row) =>
      cells.map((_, column) => {
        try {
          return this.#result(row, column)
        } catch (error) {
          throw new Error(`Row ${row + 1}, ${this.columns[column]!.title.replaceAll('\n', ' ')}: ${textOf(error)}`)
        }
      }),
    )
  }
}
