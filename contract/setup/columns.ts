import { farFault, isDay, isOnCalendar } from '../days.ts'

/** What a column takes. A list takes one of its texts; "number" and "time" keep other values and mark them. */
export type Takes = 'text' | 'number' | 'day' | 'year' | 'time' | readonly string[]

export interface ColumnRules {
  /** Keeps a value that the column doesn't take, and marks it, where others refuse it. */
  lenient?: true
  /** Nobody changes it. */
  fixed?: true
  /** Numbers show with so many. */
  decimals?: number
  /** In pixels, to begin with. */
  width?: number
}

/** A title alone makes a column of texts. A title may have several lines. */
export type SheetColumn = string | readonly [title: string, takes: Takes, rules?: ColumnRules]

const checks = {
  text: { ok: () => true, like: '' },
  number: { ok: (text: string) => Number.isFinite(Number(text)), like: 'a number' },
  day: { ok: isDay, like: 'a date like 2026-05-31' },
  year: { ok: (text: string) => /^\d{4}$/.test(text), like: 'a year like 2026' },
  time: { ok: (text: string) => /^([01]\d|2[0-3]):[0-5]\d$/.test(text), like: 'a time like 09:30' },
}

/** What is wrong with a cell. An empty one is never wrong. */
export function cellProblem(takes: Takes, text: string): string | undefined {
  if (!text) return undefined
  if (typeof takes !== 'string')
    return takes.includes(text) ? undefined : `“${text}” is none of ${takes.filter(Boolean).join(', ')}`
  const far = takes === 'day' && isOnCalendar(text) && farFault(text)
  if (far) return `“${text}” ${far}`
  const { ok, like } = checks[takes]
  return ok(text) ? undefined : `“${text}” is not ${like}`
}
