import { isDeepStrictEqual } from 'node:util'
import { type AnyDay, addDays, addMonths, dayAt, dayOf, daysBetween, today } from '../../contract/days.ts'
import type { FeeTemplate, SchemaFee1, YearItem } from '../../contract/fees/records.ts'
import { earliest, followsOn, isOver, sameDays, spanOf, yearsLater } from '../../contract/fees/schedule.ts'
import { wrong } from '../core/rights/refusals.ts'

/**
 * Which year each item of a template is for. The office writes next year's dates over this year's, all at once or one by
 * one, while this year's classes go on being charged. No item names its year, so its dates have to tell.
 */

/** A template's first items are for that one of the years whose autumn lies nearest to the middle of their time. */
export function firstYear(template: FeeTemplate, years: readonly string[]): YearItem[] {
  if (!years.length) return []
  const { first, last } = spanOf(template.feeObj)
  const middle = addDays(first, Math.floor(daysBetween(first, last) / 2))
  const distance = (year: number) => Math.abs(daysBetween(`${year}-11-30`, middle))
  const year = years.map(each => Number.parseInt(each, 10)).sort((one, other) => distance(one) - distance(other))[0]!
  return template.feeObj.map(item => ({ ...item, year }))
}

/**
 * The items of all years, after the office has changed the list. `years` are those of the classes that use it. What was a slip
 * has been for no other year, and what it removes was never charged. So is all that changes on a template's first day.
 */
export function itemsByYear(
  { feeObj }: FeeTemplate,
  before: FeeTemplate,
  years: readonly string[],
  meantAsSlip = false,
) {
  if (isDeepStrictEqual(feeObj, before.feeObj)) return before.byYear
  const known = before.byYear ?? firstYear(before, years)
  if (!years.length || !known.length) return undefined
  const isNew = dayAt(before.creationDate) === today()
  const isSlip = meantAsSlip || isNew
  const items: YearItem[] = []
  for (const [at, item] of feeObj.entries()) {
    const isInPlace = before.feeObj[at]?.uniqueId === item.uniqueId
    const wrong = isSlip ? known.findLast(each => each.uniqueId === item.uniqueId) : undefined
    items.push({ ...item, year: wrong?.year ?? yearOf(item, isInPlace ? items.at(-1) : undefined, known) })
  }
  if (!isNew) assertDatesStay(items, known)

  const newest = Math.max(...items.map(item => item.year))
  const isAdded = (item: YearItem) => !known.some(old => isSame(old, item))
  const isReplaced = (old: YearItem) =>
    items.some(item => isSame(item, old) || (item.year === old.year && sameDays(item, old) && isAdded(item)))
  const isTakenBack = (old: YearItem) =>
    isSlip && before.feeObj.some(each => each.uniqueId === old.uniqueId && sameDays(each, old))
  const kept = known.filter(old => !isReplaced(old) && !isTakenBack(old) && (isOver(old) || old.year < newest))
  return [...kept, ...items].sort((one, other) => daysBetween(other.paySt, one.paySt))
}

const isSame = (one: YearItem, other: YearItem) => one.year === other.year && one.uniqueId === other.uniqueId

/** `ahead` is the item listed before it, where it stands in its old place. */
function yearOf(item: SchemaFee1, ahead: YearItem | undefined, known: readonly YearItem[]) {
  const years = [...new Set(known.map(each => each.year))].sort()
  const old = known.findLast(each => each.uniqueId === item.uniqueId)
  if (!old) {
    // A new one that begins after the time of all years is next year's.
    const includesIt = (year: number) => {
      const { first, last } = spanOf(known.filter(each => each.year === year))
      // A single event doesn't tell when its year began. By the summer after it that is over.
      const end = earliest(addMonths(first, 12), `${year + 1}-06-01`)
      return dayOf(item.paySt) <= last || dayOf(item.paySt) < end
    }
    return years.find(includesIt) ?? years.at(-1)! + 1
  }
  // One that now follows on the item above it had been typed into a wrong year.
  if (ahead && !sameDays(old, item) && followsOn(ahead, item)) return ahead.year
  // One that comes again nine months later or more is next year's.
  return Math.max(years[0]!, old.year + yearsLater(old, item))
}

/** Of a period that is over, only the year can be put right. */
function assertDatesStay(items: readonly YearItem[], known: readonly YearItem[]) {
  const inYear = (day: AnyDay) => dayOf(day).slice(5)
  for (const old of known.filter(isOver)) {
    const item = items.find(each => isSame(each, old))
    if (item && (inYear(item.paySt) !== inYear(old.paySt) || inYear(item.payEn) !== inYear(old.payEn)))
      throw wrong(`The period of ${old.title} is over, so its dates stay. Add another item for the new ones.`)
  }
}
