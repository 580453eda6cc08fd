import { signal } from '@preact/signals'
import { formatDay, readDay, readMonthFirst } from '../../../contract/days.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { readCells, writeCells } from './clipboard.ts'
import { typedIn } from './columns.ts'
import { openDateIn, withDates } from './pasting.ts'
import type { Block, Place, SheetRows } from './rows.ts'

const within = (value: number, count: number) => Math.max(0, Math.min(value, count - 1))

/** Of 9/7/2026 only the person knows whether it is in July or in September. */
const askOrder = (date: string) =>
  asking.radio(
    `Which day is ${date}?`,
    [
      { value: 'day', label: formatDay(readDay(date)!) },
      { value: 'month', label: formatDay(readMonthFirst(date)!) },
    ],
    { text: 'All dates that you paste here are read in the same way.', missing: 'Please choose one of the two.' },
  )()

/** Where somebody is in a sheet: the active cell, the cells from it to another corner, and what is being typed. */
export class Selection {
  readonly #from = signal<Place>({ row: 0, column: 0 })
  readonly #to = signal<Place>({ row: 0, column: 0 })
  /** Some cell is always the active one, also before anybody has chosen any. */
  isChosen = false
  /** What is being typed into the active cell; undefined while nothing is. */
  readonly draft = signal<string | undefined>(undefined)

  /** What was typed last, when Escape has left its cell as it was. */
  readonly dropped = signal('')

  /** What comes first in the dates that are pasted, once that had to be asked. */
  #order: Awaited<ReturnType<typeof askOrder>>

  constructor(readonly sheet: SheetRows) {}

  #kept({ row, column }: Place): Place {
    return { row: within(row, this.sheet.rows.length), column: within(column, this.sheet.columns.length) }
  }

  get active() {
    return this.#kept(this.#from.value)
  }

  /** The active cell as it is typed: a formula, not its result. */
  get text() {
    const { row, column } = this.active
    return typedIn(this.sheet.rows[row]!.cells[column]!)
  }

  get block(): Block {
    const [from, to] = [this.active, this.#kept(this.#to.value)]
    return {
      row: Math.min(from.row, to.row),
      column: Math.min(from.column, to.column),
      height: Math.abs(from.row - to.row) + 1,
      width: Math.abs(from.column - to.column) + 1,
    }
  }

  holds = (row: number, column: number) => {
    const { block } = this
    const [down, across] = [row - block.row, column - block.column]
    return down >= 0 && down < block.height && across >= 0 && across < block.width
  }

  /** Lets somebody change what the active cell holds. */
  open() {
    this.draft.value ??= this.text
  }

  /** Leaves the active cell as it was. */
  drop() {
    const text = this.draft.peek()
    this.draft.value = undefined
    if (text !== undefined && text !== this.text) this.dropped.value = text
  }

  /** Puts what was typed into its cell. */
  finish() {
    const text = this.draft.peek()
    this.draft.value = undefined
    if (text !== undefined && text !== this.text) this.sheet.type(this.active, text)
  }

  select(from: Place, to = from) {
    this.finish()
    this.isChosen = true
    this.#from.value = from
    this.#to.value = to
  }

  selectRows(from: number, to = from) {
    this.select({ row: from, column: 0 }, { row: to, column: this.sheet.columns.length - 1 })
  }

  extend(to: Place) {
    this.select(this.active, to)
  }

  move(rows: number, columns: number, extend = false) {
    const from = extend ? this.#to.peek() : this.active
    const next = this.#kept({ row: from.row + rows, column: from.column + columns })
    if (extend) this.extend(next)
    else this.select(next)
  }

  /** The next cell, or the one before it, across the ends of rows; false when there is none. */
  step(by: 1 | -1) {
    const width = this.sheet.columns.length
    const place = this.active.row * width + this.active.column + by
    if (place < 0 || place >= width * this.sheet.rows.length) return false
    this.select({ row: Math.floor(place / width), column: place % width })
    return true
  }

  /** The whole list. */
  get all(): Block {
    return { row: 0, column: 0, height: this.sheet.rows.length, width: this.sheet.columns.length }
  }

  copy({ row, column, height, width } = this.block) {
    return writeCells(
      Array.from({ length: height }, (_, y) =>
        Array.from({ length: width }, (_, x) => this.sheet.text(row + y, column + x)),
      ),
    )
  }

  /** Whether these are rows of this list, from their first cell to the last. */
  #areWholeRows(cells: readonly (readonly string[])[]) {
    if (cells.some(line => line.length !== this.sheet.columns.length)) return false
    // Where all first cells are blank, only the whole line says whose row it is.
    const isSaid = cells.some(([text]) => text!.trim())
    const nameOf = (line: readonly string[]) => (isSaid ? line[0]! : line.join('\t'))
    const own = new Set(readCells(this.copy(this.all)).map(nameOf))
    return cells.every(line => own.has(nameOf(line)))
  }

  /** One text goes into all that is selected. Anything else is a list. */
  async paste(text: string) {
    const { row, column, height, width } = this.block
    const cells = readCells(text)
    const isFilling = cells.length === 1 && cells[0]!.length === 1
    this.draft.value = undefined
    // From here on, their first cells would stand in place of others, and the rest nowhere.
    if (column && this.#areWholeRows(cells))
      return void toast.info('Nothing was pasted: whole rows go in from the first column on.')
    if (isFilling) return this.sheet.write({ row, column }, Array(height).fill(Array(width).fill(cells[0]![0])))
    const takers = this.sheet.columns.slice(column)
    const open = openDateIn(takers, cells)
    // A spreadsheet writes all its dates in one way.
    if (open) this.#order ??= await askOrder(open)
    if (open && !this.#order) return
    const first = this.sheet.paste({ row, column }, withDates(takers, cells, !!open && this.#order === 'month'))
    this.select({ row: first, column }, { row: first + cells.length - 1, column: column + cells[0]!.length - 1 })
  }

  clear() {
    this.sheet.clear(this.block)
  }
}
