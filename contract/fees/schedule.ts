import { type AnyDay, addDays, addMonths, type Day, dayOf, eachMonth } from '../days.ts'
import { readAmount } from '../money.ts'
import type { TemplateItem } from './records.ts'

/** The times for which fees are charged. */

export interface Span {
  first: Day
  last: Day
}

export const earliest = (one: Day, other: Day) => (one < other ? one : other)
export const latest = (one: Day, other: Day) => (one > other ? one : other)

/** From the first day of any to the last of all. */
export function spanOf(periods: readonly Pick<TemplateItem, 'paySt' | 'payEn'>[]): Span {
  const days = periods.flatMap(({ paySt, payEn }) => [dayOf(paySt), dayOf(payEn)]).sort()
  return { first: days[0]!, last: days.at(-1)! }
}

export const overlap = (one: Span, other: Span) => one.first <= other.last && other.first <= one.last

/** From the 15th of June to the 14th of September there are three. */
export const monthsOf = (from: AnyDay, to: AnyDay): Span[] =>
  eachMonth(from, to)
    .map((_, count) => ({ first: addMonths(from, count), last: addDays(addMonths(from, count + 1), -1) }))
    .filter(({ first }) => first <= dayOf(to))
    .map(({ first, last }) => ({ first, last: earliest(last, dayOf(to)) }))

/** A month from a stop. The route's own charge comes first. Both are free texts: what is no amount is no fare. */
export const fareOf = (charge = '', rate = '') => readAmount(charge) ?? readAmount(rate)
