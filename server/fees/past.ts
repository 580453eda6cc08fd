import { isDeepStrictEqual } from 'node:util'
import { addDays, addMonths, dayAt, dayOf, daysBetween, today } from '../../contract/days.ts'
import { Pasts } from '../../contract/fees/past.ts'
import type { FeeTemplate, SchemaFee1, YearItem } from '../../contract/fees/records.ts'
import { earliest, followsOn, sameDays, spanOf } from '../../contract/fees/schedule.ts'
import { type Classyear, isRoute, staysOf } from '../../contract/setup/classyear.ts'
import { wrong } from '../core/refusals.ts'
import type { Records } from '../core/store.ts'
import { isEnteredOn } from '../setup/stays.ts'
import { daysOf, pastOf } from './places.ts'
import { presentFare, type Rates, ratesIn } from './prices.ts'

/** Whatever changes a price notes here what held until then. What was never changed has no past, and needs none. */

// Classes and routes

/** After a class has changed, or the rates of the school's stops. */
export function keepTerms(store: Records, of: Classyear, before: Classyear, formerRates?: Rates) {
  const [past, until] = [pastOf(store, of), today()]
  const codes = before.feeTemplate ?? []
  // Of several changes on a day, the first says what held.
  const isRepriced = !isDeepStrictEqual(codes, of.feeTemplate ?? []) && past.templates.at(-1)?.until !== until
  const closedOn = before.closedOn && !of.closedOn ? dayOf(before.closedOn) : until
  const rates = isRoute(of) ? ratesIn(store, of.schoolID) : undefined
  const next = {
    ...past,
    templates: isRepriced ? [...past.templates, { until, codes }] : past.templates,
    closings: closedOn < until ? [...past.closings, { from: closedOn, until }] : past.closings,
    fares: rates ? [...past.fares, ...formerFares(of, rates, before, formerRates ?? rates)] : past.fares,
  }
  if (!isDeepStrictEqual(next, past)) store.put(Pasts, next)
}

/** Of the stays that cost something else now, be it for another stop or another rate. One entered today has no past. */
function formerFares(of: Classyear, rates: Rates, before: Classyear, formerRates: Rates) {
  const lines = new Map(of.studentList?.map(line => [line.studentID, line]))
  return (before.studentList ?? []).flatMap(line =>
    staysOf(line).flatMap(stay => {
      const { from, until } = daysOf(stay)
      const same = staysOf(lines.get(line.studentID) ?? {}).find(each => daysOf(each).from === from)
      const fare = presentFare(before, stay, formerRates)
      if (!same || isEnteredOn(today(), stay) || fare === presentFare(of, same, rates)) return []
      return { studentID: line.studentID!, from, until: earliest(until, today()), ...(fare !== undefined && { fare }) }
    }),
  )
}

// Templates

const isOver = (item: SchemaFee1) => dayOf(item.payEn) < today()

/**
 * The items of a template for each year, after a change. `years` are those of the classes that use it. Next year's items
 * leave this year's as they are, and an item that is over stays until one with its dates corrects it.
 */
export function itemsByYear({ feeObj }: FeeTemplate, before: FeeTemplate, years: readonly string[]) {
  if (isDeepStrictEqual(feeObj, before.feeObj)) return before.byYear
  const known = putRight(before.byYear ?? firstYear(before, years), feeObj, before.feeObj)
  if (!years.length || !known.length) return undefined
  const items = feeObj.map(item => ({ ...item, year: yearOf(item, known) }))
  const newest = Math.max(...items.map(item => item.year))
  const kept = known.filter(old => {
    const alike = items.filter(item => item.year === old.year)
    const same = alike.find(item => item.uniqueId === old.uniqueId)
    if (same && isOver(old) && !sameDays(same, old) && dayAt(before.creationDate) !== today())
      throw wrong(`The period of ${old.title} is over, so its dates stay. Set its amount to 0, and add another item.`)
    const isRenamed = alike.some(item => sameDays(item, old) && !known.some(each => isSame(each, item)))
    return !same && !isRenamed && (isOver(old) || old.year < newest)
  })
  return [...kept, ...items].sort((one, other) => daysBetween(other.paySt, one.paySt))
}

const isSame = (one: YearItem, other: YearItem) => one.year === other.year && one.uniqueId === other.uniqueId

/** An item that comes to follow on the one listed before it had a wrong date, as by a slip in the year, and is no new one. */
function putRight(known: readonly YearItem[], items: readonly SchemaFee1[], before: readonly SchemaFee1[]) {
  const right = [...known]
  const latestOf = (item?: SchemaFee1) => right.findLast(each => each.uniqueId === item?.uniqueId)
  for (const [at, item] of items.entries()) {
    const [ahead, old] = [latestOf(items[at - 1]), latestOf(item)]
    if (!ahead || old?.year !== ahead.year || before[at]?.uniqueId !== item.uniqueId) continue
    if (followsOn(ahead, item) && !followsOn(ahead, old)) right[right.indexOf(old)] = { ...item, year: old.year }
  }
  return right
}

/** The items for that one of the years whose autumn lies nearest to the middle of their time. */
export function firstYear(template: FeeTemplate, years: readonly string[]): YearItem[] {
  if (!years.length) return []
  const { first, last } = spanOf(template.feeObj)
  const middle = addDays(first, Math.floor(daysBetween(first, last) / 2))
  const distance = (year: number) => Math.abs(daysBetween(`${year}-11-30`, middle))
  const year = years.map(each => Number.parseInt(each, 10)).sort((one, other) => distance(one) - distance(other))[0]!
  return template.feeObj.map(item => ({ ...item, year }))
}

/** An item that comes again nine months later or more is next year's. So is a new one that begins after this year's time. */
function yearOf({ uniqueId, paySt }: SchemaFee1, known: readonly YearItem[]) {
  const years = [...new Set(known.map(item => item.year))].sort()
  const same = known.findLast(item => item.uniqueId === uniqueId)
  if (same) return Math.max(years[0]!, same.year + Math.floor(daysBetween(same.paySt, paySt) / 365 + 0.25))
  const includesIt = (year: number) => {
    const { first, last } = spanOf(known.filter(item => item.year === year))
    return dayOf(paySt) <= last || dayOf(paySt) < addMonths(first, 12)
  }
  return years.find(includesIt) ?? years.at(-1)! + 1
}
