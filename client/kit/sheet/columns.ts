import { type ColumnRules, cellProblem, type SheetColumn, type Takes } from '../../../contract/setup/columns.ts'
import { isFormula } from './formula.ts'

export type { SheetColumn }

export class Column {
  readonly title: string
  readonly kind: Takes
  readonly rules: ColumnRules

  constructor(column: SheetColumn) {
    ;[this.title, this.kind, this.rules = {}] = typeof column === 'string' ? [column, 'text'] : column
  }

  problem(value: string | number) {
    return cellProblem(this.kind, String(value))
  }

  /** Why the column doesn't take a text that somebody typed or pasted. */
  refusal(text: string) {
    const keeps = this.rules.lenient || this.kind === 'number' || this.kind === 'time' || isFormula(text)
    return keeps ? undefined : this.problem(this.cell(text))
  }

  /** How a cell's text shows. */
  shown(text: string) {
    const { decimals } = this.rules
    return decimals === undefined || !text || this.problem(text) ? text : Number(text).toFixed(decimals)
  }

  /** What a text becomes in the cell. */
  cell(text: string): string | number {
    if (this.kind === 'text') return text
    const value = text.trim()
    return this.kind === 'number' && value && !Number.isNaN(Number(value)) ? Number(value) : value
  }
}
