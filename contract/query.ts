import { Context } from 'mingo/core'
import { $all, $elemMatch, $size } from 'mingo/operators/query/array'
import { $eq, $gt, $gte, $in, $lt, $lte, $ne, $nin } from 'mingo/operators/query/comparison'
import { $exists } from 'mingo/operators/query/element'
import { $regex } from 'mingo/operators/query/evaluation'
import { $and, $nor, $not, $or } from 'mingo/operators/query/logical'
import { Query } from 'mingo/query'

/** Conditions on records, as caches and the service's own store understand them: `{ status: true, year: { $in: [] } }`. */
export type Selector = Record<string, unknown>

export interface Order {
  /** Fields in order of weight; -1 is descending. */
  sort?: Record<string, 1 | -1>
  skip?: number
  limit?: number
}

const operators = {
  $all,
  $elemMatch,
  $size,
  $eq,
  $gt,
  $gte,
  $in,
  $lt,
  $lte,
  $ne,
  $nin,
  $exists,
  $regex,
  $and,
  $nor,
  $not,
  $or,
}
const options = { context: Context.init({ query: operators }), scriptEnabled: false }

/** Tells whether a record meets the conditions. */
export function matcher(selector: Selector): (record: object) => boolean {
  const fields = Object.entries(selector)
  // Most questions are about the id or another plain value: no need to build a query for them.
  if (fields.every(([field, value]) => isPlain(value) && !field.includes('.') && field[0] !== '$'))
    return record => fields.every(([field, value]) => holds((record as Record<string, unknown>)[field], value))
  const query = new Query(selector, options as never)
  return record => query.test(record as Record<string, unknown>)
}

const isPlain = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value)
const holds = (own: unknown, value: unknown) => (Array.isArray(own) ? own.includes(value) : own === value)

/** The records that meet the conditions, in order. */
export function select<T extends object>(records: Iterable<T>, selector: Selector = {}, order: Order = {}): T[] {
  const matches = matcher(selector)
  let found: T[] = []
  for (const record of records) if (matches(record)) found.push(record)
  if (order.sort) found.sort(byFields(order.sort))
  if (order.skip || order.limit != null) {
    const start = order.skip ?? 0
    found = found.slice(start, order.limit == null ? undefined : start + order.limit)
  }
  return found
}

function byFields(sort: Record<string, 1 | -1>) {
  const fields = Object.entries(sort).map(([path, direction]) => ({ steps: path.split('.'), direction }))
  return (a: object, b: object) => {
    for (const { steps, direction } of fields) {
      const order = compare(valueAt(a, steps), valueAt(b, steps))
      if (order) return order * direction
    }
    return 0
  }
}

const valueAt = (record: unknown, steps: string[]) =>
  steps.reduce<unknown>((value, step) => (value as Record<string, unknown> | undefined)?.[step], record)

const texts = new Intl.Collator('en', { numeric: true, sensitivity: 'base' })

/** Nothing comes first, then numbers and dates by size, then texts as people sort them: 2-A before 10-A. */
export function compare(a: unknown, b: unknown): number {
  if (a == null || b == null) return (a == null ? 0 : 1) - (b == null ? 0 : 1)
  if (typeof a === 'string' && typeof b === 'string') return texts.compare(a, b)
  return Number(a) - Number(b) || 0
}
