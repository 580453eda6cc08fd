import { isFormula } from './formula.ts'

/** What a column takes. A list takes one of its texts; "number" and "time" keep other values and mark them. */
export type Kind = 'text' | 'number' | 'day' | 'year' | 'time' | readonly string[]

export interface Rules {
  /** Keeps a value that the column doesn't take, and marks it, where others refuse it. */
  lenient?: true
  /** Nobody changes it. */
  fixed?: true
  /** In pixels, to begin with. */
  width?: number
}

/** A title alone makes a column of texts. A title may have several lines. */
export type SheetColumn = string | readonly [title: string, kind: Kind, rules?: Rules]

const isDay = (text: string) => /^\d{4}-\d\d-\d\d$/.test(text) && new Date(text).toJSON()?.startsWith(text)

const checks = {
  text: { ok: () => true, like: '' },
  number: { ok: (text: string) => !Number.isNaN(Number(text)), like: 'a number' },
  day: { ok: isDay, like: 'a date like 2026-05-31' },
  year: { ok: (text: string) => /^\d{4}$/.test(text), like: 'a year like 2026' },
  time: { ok: (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text), like: 'a time like 09:30' },
}

export class Column {
  readonly title: string
  readonly kind: Kind
  readonly rules: Rules

  constructor(column: SheetColumn) {
    ;[this.title, this.kind, this.rules = {}] = typeof column === 'string' ? [column, 'text'] : column
  }

  /** What is wrong with a value. An empty cell is never wrong. */
  problem(value: string | number): string | undefined {
    const text = String(value)
    if (!text) return undefined
    if (typeof this.kind !== 'string')
      return this.kind.includes(text) ? undefined : `“${text}” is none of ${this.kind.filter(Boolean).join(', ')}`
    const { ok, like } = checks[this.kind]
    return ok(text) ? undefined : `“${text}” is not ${like}`
  }

  /** Why the column doesn't take a text that somebody typed or pasted. */
  refusal(text: string) {
    const keeps = this.rules.lenient || this.kind === 'number' || this.kind === 'time' || isFormula(text)
    return keeps ? undefined : this.problem(this.cell(text))
  }

  /** What a text becomes in the cell. */
  cell(text: string): string | number {
    if (this.kind === 'text') return text
    const value = text.trim()
    return this.kind === 'number' && value && !Number.isNaN(Number(value)) ? Number(value) : value
  }
}
