import { type ColumnRules, readCell, type SheetColumn, type Takes, titleOf } from '../../../contract/sheets/columns.ts'
import type { Cell } from '../../../contract/sheets/load.ts'
import { type Formula, isFormula } from './formula.ts'

export type { SheetColumn }

/** What somebody typed or pasted and the column can't read. It stays as it is until it is mended. */
interface Unreadable {
  text: string
  why: string
}
/** What stands in a cell. */
export type Content = Cell | Formula | Unreadable

export const isUnreadable = (content: Content): content is Unreadable => typeof content === 'object' && 'why' in content

/** As it is typed: a formula, not its result. */
export const typedIn = (content: Content) =>
  isFormula(content) ? content.formula : isUnreadable(content) ? content.text : String(content)

const numeric: Takes[] = ['number', 'amount', 'percent']

export class Column {
  readonly title: string
  /** On one line. */
  readonly name: string
  readonly kind: Takes
  readonly rules: ColumnRules

  constructor(readonly column: SheetColumn) {
    ;[this.title, this.kind, this.rules = {}] = typeof column === 'string' ? [column, 'text'] : column
    this.name = titleOf(column)
  }

  get isNumeric() {
    return numeric.includes(this.kind)
  }

  /** What a text becomes in the cell. */
  content(text: string): Cell | Unreadable {
    const { value, unreadable } = readCell(this.column, text)
    if (unreadable !== undefined) return { text, why: unreadable }
    return this.isNumeric && value ? Number(value) : (value ?? '')
  }

  /** How a value shows. */
  shown(text: string) {
    const { decimals } = this.rules
    return decimals === undefined || !text || Number.isNaN(Number(text)) ? text : Number(text).toFixed(decimals)
  }
}
