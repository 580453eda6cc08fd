import dayjs from 'dayjs'
import type { ComponentChildren } from 'preact'
import { loosely, unaccented } from '../../../contract/words.ts'
import { byText } from '../order.ts'
import type { Value } from '../save.ts'

/**
 * A column of a report: its title, the field that its cells hold or how they come of the row, and how they show when that
 * is not as a line of plain text. A column that holds nothing is for links and buttons.
 */
export type Column<R> = [title: string, holds: (keyof R & string) | ((row: R) => unknown) | undefined, look?: Look<R>]

interface Look<R> {
  /** A date to the day, month or minute, or as people write it; its time alone; a yes or no; or markup of the service. */
  as?: keyof typeof patterns | 'tick' | 'markup'
  /** In pixels, to begin with. What the cells hold decides when it is missing. */
  width?: number
  /** Shows a long text on several lines. */
  wrap?: true
  /** Stays in view when the table moves sideways. For the first columns. */
  pinned?: true
  /** What stands in the cell in place of the text. */
  draw?: (row: R) => ComponentChildren
}

export interface Order {
  column: number
  down: boolean
}

const patterns = {
  day: 'YYYY-MM-DD',
  month: 'YYYY-MM',
  moment: 'YYYY-MM-DD HH:mm',
  written: 'DD-MMM-YY',
  time: 'h:mm a',
  clock: 'HH:mm',
}
/** These are put in order as if they were written so. */
const inOrderAs = { written: 'day', time: 'clock' } as const

function dateText(value: unknown, pattern: string) {
  const at = new Date(value as string)
  if (Number.isNaN(at.getTime())) return ''
  // A day without a time is the start of that day in UTC, and the same day everywhere.
  const isDay = !/[Hh]/.test(pattern) && at.getTime() % 86_400_000 === 0
  return dayjs(isDay ? at.toISOString().slice(0, 'YYYY-MM-DD'.length) : at).format(pattern)
}

function markupText(html: string) {
  const broken = html.replace(/<(br|\/p|\/div|\/li|\/tr)\b/gi, '\n$&')
  return new DOMParser().parseFromString(broken, 'text/html').body.textContent.trim()
}

function textOf(value: unknown, as: Look<never>['as']): string {
  if (value == null) return ''
  if (as === 'markup') return markupText(String(value))
  if (as && as !== 'tick') return dateText(value, patterns[as])
  return value instanceof Date ? dateText(value, patterns.moment) : String(value)
}

/** The rows of a report as texts, by which they are searched, put in order and saved. */
export class ReportRows<R> {
  readonly #texts: string[][] = []

  constructor(
    readonly columns: readonly Column<R>[],
    readonly rows: readonly R[],
  ) {}

  value(column: number, index: number): unknown {
    const holds = this.columns[column]![1]
    const row = this.rows[index]!
    return typeof holds === 'function' ? holds(row) : holds && row[holds]
  }

  text(column: number, index: number) {
    return this.#texts[column]?.[index] ?? textOf(this.value(column, index), this.columns[column]![2]?.as)
  }

  /** All texts of a column, made when they are first asked for. */
  #all(column: number) {
    this.#texts[column] ??= this.rows.map((_, index) => this.text(column, index))
    return this.#texts[column]
  }

  /**
   * Finds in a column what was typed over it. Where some cell says just that, these are the cells that do, alone or among other
   * things; else all that hold it.
   */
  #wanted(column: number, text: string) {
    const texts = this.#all(column).map(unaccented)
    const part = loosely(text)
    const whole = new RegExp(`^(?:${part.source})$`, 'i')
    const listed = new RegExp(`(?:^|[,\\n])\\s*(?:${part.source})\\s*(?:[,\\n]|$)`, 'i')
    const wanted = texts.some(each => whole.test(each)) ? listed : part
    return (index: number) => wanted.test(texts[index]!)
  }

  /** The indexes of the rows that fit what was typed over each column, in the order of one column or their own. */
  pick(typed: readonly (string | undefined)[], order?: Order): number[] {
    let indexes = Array.from(this.rows.keys())
    typed.forEach((text, column) => {
      if (text?.trim()) indexes = indexes.filter(this.#wanted(column, text))
    })
    if (!order) return indexes
    const as = this.columns[order.column]![2]?.as
    const texts =
      as === 'written' || as === 'time'
        ? this.rows.map((_, index) => textOf(this.value(order.column, index), inOrderAs[as]))
        : this.#all(order.column)
    return indexes.sort(byText(index => texts[index]!, order.down))
  }

  /** The width in pixels that a column begins with: its own, or what its title and first rows need. */
  width(column: number) {
    const [title, , look] = this.columns[column]!
    const texts = this.rows.slice(0, 50).map((_, index) => this.text(column, index))
    const longest = Math.max(...title.split('\n').map(line => line.length + 2), ...texts.map(text => text.length))
    return look?.width ?? Math.min(280, Math.max(72, 20 + 7.5 * longest))
  }

  /** The titles and these rows, for a file. */
  table(indexes: number[]): Value[][] {
    const kept = Array.from(this.columns.keys()).filter(column => this.columns[column]![1])
    const cell = (column: number, index: number) => {
      const value = this.value(column, index)
      return typeof value === 'number' ? value : this.text(column, index)
    }
    return [
      kept.map(column => this.columns[column]![0].replaceAll('\n', ' ')),
      ...indexes.map(index => kept.map(column => cell(column, index))),
    ]
  }
}
