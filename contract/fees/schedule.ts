import { type AnyDay, addDays, addMonths, type Day, dayAt, dayOf, daysBetween, eachMonth, today } from '../days.ts'
import { readAmount } from '../money.ts'
import type { FeeTemplate, SchemaFee1 } from './records.ts'

/** What a template asks for. The accounts are charged by this, and the pages that state a price show it. */

type Period = Pick<SchemaFee1, 'paySt' | 'payEn'>

export interface Span {
  first: Day
  last: Day
}

export const earliest = (one: Day, other: Day) => (daysBetween(one, other) > 0 ? one : other)
export const latest = (one: Day, other: Day) => (daysBetween(one, other) > 0 ? other : one)

/** From the first day of any to the last of all. */
export function spanOf(periods: readonly Period[]): Span {
  const days = periods.flatMap(({ paySt, payEn }) => [dayOf(paySt), dayOf(payEn)]).sort()
  return { first: days[0]!, last: days.at(-1)! }
}

export const sameDays = (one: Period, other: Period) =>
  !daysBetween(one.paySt, other.paySt) && !daysBetween(one.payEn, other.payEn)

const overlap = (one: Period, other: Period) =>
  daysBetween(one.paySt, other.payEn) >= 0 && daysBetween(other.paySt, one.payEn) >= 0

/** From the 15th of June to the 14th of September there are three. */
export const monthsOf = (from: AnyDay, to: AnyDay): Span[] =>
  eachMonth(from, to)
    .map((_, count) => ({ first: addMonths(from, count), last: addDays(addMonths(from, count + 1), -1) }))
    .filter(({ first }) => first <= dayOf(to))
    .map(({ first, last }) => ({ first, last: earliest(last, dayOf(to)) }))

/** The items for the classes of a year. Their dates alone don't tell: schools begin and name their years differently. */
export const itemsIn = ({ feeObj, byYear }: FeeTemplate, year: string): SchemaFee1[] =>
  byYear?.flatMap(({ year: its, ...item }) => (its === Number.parseInt(year, 10) ? item : [])) ?? feeObj

/** For which later year an item has got its dates: one that comes again nine months later or more is next year's. */
export const yearsLater = (old: Period, now: Period) => Math.floor(daysBetween(old.paySt, now.paySt) / 365 + 0.25)

export const isOver = ({ payEn }: Period) => dayOf(payEn) < today()

/**
 * Whether these items in place of the template's put this year's right, or are next year's: only the office knows. What changes
 * on a template's first day is a correction.
 */
export function leavesYearOpen({ feeObj, creationDate }: FeeTemplate, items: readonly SchemaFee1[]) {
  const isOpen = (old: SchemaFee1) => {
    const now = items.find(each => each.uniqueId === old.uniqueId)
    return now ? yearsLater(old, now) > 0 : isOver(old)
  }
  return dayAt(creationDate) !== today() && feeObj.some(isOpen)
}

export const followsOn = (first: Period, next: Period) => daysBetween(first.payEn, next.paySt) === 1

/**
 * The items that pay for the months, each month once; the rest are extras, like a kit or a bus pass. No item says which it
 * is, but instalments follow one another, and one that stands alone costs no less than a month's fare.
 */
export function instalmentsAmong<T extends SchemaFee1>(items: readonly T[], fare = 0) {
  const isInRow = (item: T) => items.some(other => followsOn(item, other) || followsOn(other, item))
  const likely = items
    .filter(item => daysBetween(item.paySt, item.payEn) >= 27 && (isInRow(item) || !item.payIn || item.payIn >= fare))
    .sort((one, other) => Number(isInRow(other)) - Number(isInRow(one)) || other.payIn - one.payIn)
  const instalments: T[] = []
  for (const item of likely) if (!instalments.some(other => overlap(item, other))) instalments.push(item)
  return instalments
}

/** Whether both lists of items have instalments for some of the same days. */
export const chargeSameMonths = (one: readonly SchemaFee1[], other: readonly SchemaFee1[]) =>
  instalmentsAmong(one).some(item => instalmentsAmong(other).some(beside => overlap(item, beside)))

/** These students owe as much for the year now, and would owe as much next. */
export interface Owing {
  students: string[]
  now: number
  next: number
}

/** A month from a stop. The route's own charge comes first. Both are free texts: what is no amount is no fare. */
export const fareOf = (charge = '', rate = '') => readAmount(charge) ?? readAmount(rate)
