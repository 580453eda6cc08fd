import { Context } from 'mingo/core'
import { $eq, $gt, $gte, $in, $lt, $lte, $ne, $nin } from 'mingo/operators/query/comparison'
import { $exists } from 'mingo/operators/query/element'
import { $regex } from 'mingo/operators/query/evaluation'
import { $and, $or } from 'mingo/operators/query/logical'
import { Query } from 'mingo/query'
import { isRecord } from './change.ts'
import type { Doc } from './collections.ts'
import { plainId } from './ids.ts'
import type { EntryOf, FieldsOf, IsAnyRecord, ValueIn, Within } from './paths.ts'

/** Conditions on records, as caches and the service's own store understand them: `{ status: true, year: { $in: [] } }`. */
export type Selector<T = Doc> = IsAnyRecord<T> extends true ? Record<string, unknown> : Conditions<T>

type Conditions<T> = { [F in FieldsOf<T>]?: Condition<ValueIn<T, F>> } & { [P in Within<T>]?: unknown } & {
  $and?: readonly Conditions<T>[]
  $or?: readonly Conditions<T>[]
}

/** A list meets what one of its entries meets. `null` and `undefined` ask for the records that lack the field. */
type Condition<V> = V | EntryOf<V> | null | (object & Comparison<V | EntryOf<V> | null | undefined>)

interface Comparison<V> {
  $ne?: V
  $gt?: V
  $gte?: V
  $lt?: V
  $lte?: V
  $in?: readonly V[]
  $nin?: readonly V[]
  $exists?: boolean
  $regex?: RegExp
  /** The same id, code or class name, in capitals or not and with or without blanks. */
  $alike?: V
}

export interface Order<T = Doc> {
  /** Fields in order of weight; -1 is descending. */
  sort?: { [F in IsAnyRecord<T> extends true ? string : FieldsOf<T> | Within<T>]?: 1 | -1 }
  limit?: number
}

const $alike = (path: string, wanted: unknown, _: unknown) => {
  const plain = plainId(wanted as string)
  const steps = path.split('.')
  return (record: unknown) =>
    valuesAt(record, steps).some(value => typeof value === 'string' && plainId(value) === plain)
}

const operators = { $alike, $eq, $gt, $gte, $in, $lt, $lte, $ne, $nin, $exists, $regex, $and, $or }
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

export const isPlain = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value)
const holds = (own: unknown, value: unknown) => (Array.isArray(own) ? own.includes(value) : own === value)

/** The records that meet the conditions, in order. */
export function select<T extends object>(records: Iterable<T>, selector: Selector = {}, order: Order = {}): T[] {
  const matches = matcher(selector)
  const found: T[] = []
  // Unless they have to be sorted, the first that are found are the first.
  const enough = order.sort ? Infinity : (order.limit ?? Infinity)
  for (const record of records) if (matches(record) && found.push(record) >= enough) break
  if (order.sort) found.sort(byFields(order.sort))
  return found.slice(0, order.limit)
}

export function byFields(sort: NonNullable<Order['sort']>) {
  const fields = Object.entries(sort).map(([path, direction = 1]) => ({ steps: path.split('.'), direction }))
  return (a: object, b: object) => {
    for (const { steps, direction } of fields) {
      const order = compare(valueAt(a, steps), valueAt(b, steps))
      if (order) return order * direction
    }
    return 0
  }
}

/** Two dates of one moment are two objects: an index knows them by their time. */
export const plainOf = (value: unknown) => (value instanceof Date ? value.getTime() : value)

/** All plain values and dates at a path; those of a list one by one. */
export function valuesAt(value: unknown, steps: string[]): unknown[] {
  if (Array.isArray(value)) return value.flatMap(each => valuesAt(each, steps))
  if (!steps.length) return isPlain(plainOf(value)) ? [plainOf(value)] : []
  return isRecord(value) ? valuesAt(value[steps[0]!], steps.slice(1)) : []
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
