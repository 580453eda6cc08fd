import { type AnyDay, addDays, addMonths, dateOf, dayOf, eachMonth, formatDay } from '../../contract/days.ts'
import { isAdded, others, sameItem } from '../../contract/fees/account.ts'
import type { FeeTemplate, StudentFee } from '../../contract/fees/records.ts'
import { readAmount, times } from '../../contract/money.ts'
import type { Classyear, StObj } from '../../contract/setup/classyear.ts'
import { groupBy } from '../../contract/sums.ts'
import { BusStops } from '../../contract/transport/busStops.ts'
import type { Records } from '../core/store.ts'
import { balanced, type Item, paidOn } from './ledger.ts'

/** What a student is charged for a year: by the templates of classes and groups, and by the stop on a bus route. */

export interface Place {
  of: Classyear
  entry: StObj
}

/** By student. Of main classes only the last one counts: who changes the section doesn't pay twice. */
export function placesIn(store: Records, schoolID: string, year: string) {
  const all = store
    .find('Classyear', { schoolID, year })
    .flatMap(of => (of.studentList ?? []).map((entry): Place => ({ of, entry })))
  const byStudent = groupBy(all, ({ entry }) => `${schoolID}-${entry.studentID}`)
  const leftOn = ({ entry }: Place) => entry.dol?.getTime() ?? Number.MAX_SAFE_INTEGER
  for (const [student, places] of byStudent) {
    const main = places.filter(isMain).sort((one, other) => leftOn(other) - leftOn(one))
    byStudent.set(student, [...main.slice(0, 1), ...places.filter(place => !isMain(place))])
  }
  return byStudent
}

export const isMain = ({ of }: Place) => of.typeOfClass === 'Main'

export interface Prices {
  templates: readonly FeeTemplate[]
  /** Per month, by the code of the stop. */
  rates: ReadonlyMap<string | undefined, string | undefined>
}

export const pricesOf = (store: Records, schoolID: string): Prices => ({
  templates: store.find('FeeTemplate', { schoolID }),
  rates: new Map(store.find(BusStops, { schoolID }).map(stop => [stop.code, stop.rates])),
})

export const itemsOf = ({ code, feeObj }: FeeTemplate, classId: string): Item[] =>
  feeObj.map(item => ({ ...item, classId, paycd: `${code}-${item.uniqueId}` }))

/** A student's own template takes the place of those of the class. */
function byTemplates({ of, entry }: Place, { templates }: Prices) {
  const codes = entry.feeId ? [entry.feeId] : (of.feeTemplate ?? [])
  const named = templates.filter(({ code, _id }) => codes.includes(code) || codes.includes(_id))
  return named.flatMap(template => itemsOf(template, of._id))
}

/** The route's own charge for the stop comes first. Both are free texts: what is no amount charges nothing. */
function rateOf({ of, entry }: Place, { rates }: Prices) {
  if (of.typeOfClass !== 'BusRoute' || entry.feeId || !entry.bstop) return undefined
  const own = of.busStop?.find(stop => stop.code === entry.bstop)?.chrg
  return readAmount(own ?? '') ?? readAmount(rates.get(entry.bstop) ?? '')
}

/** The first days of the months of a period: one from the 15th of June to the 14th of September has three. */
const monthsOf = (from: AnyDay, to: AnyDay) =>
  eachMonth(from, to)
    .map((_, count) => addMonths(from, count))
    .filter(first => first <= dayOf(to))

/** For a route without a template: month by month, until the student's other fees end, or else for a year. */
function months({ of, entry }: Place, otherFees: readonly Item[]): Item[] {
  const days = otherFees.flatMap(item => [dayOf(item.paySt), dayOf(item.payEn)]).sort()
  const from = days[0] ?? entry.doj
  if (!from) return []
  return monthsOf(from, days.at(-1) ?? addMonths(from, 11)).map((month, count) => {
    const [first, last] = [dateOf(month), dateOf(addDays(addMonths(from, count + 1), -1))]
    const uniqueId = month.slice(0, 7)
    return {
      ...{ classId: of._id, uniqueId, paycd: `BUS-${uniqueId}`, payIn: 0 },
      ...{ title: `Transport Fee ${formatDay(month, 'MMMM YYYY')}`, paySt: first, payEn: last },
      ...{ validSt: first, validEn: last },
    }
  })
}

const later = (one: AnyDay, other: AnyDay = one) => (dayOf(one) > dayOf(other) ? one : other)
const earlier = (one: AnyDay, other: AnyDay = one) => (dayOf(one) < dayOf(other) ? one : other)

/** A month that is begun counts whole. */
function monthsRidden({ paySt, payEn }: Item, { doj, dol }: StObj) {
  const [from, to] = [dayOf(later(paySt, doj)), dayOf(earlier(payEn, dol && addDays(dol, -1)))]
  return from > to ? 0 : monthsOf(paySt, to).length - monthsOf(paySt, from).length + 1
}

export function charges(places: readonly Place[], prices: Prices): Item[] {
  const listed = places.map(place => byTemplates(place, prices))
  return places.flatMap((place, at) => {
    const { entry } = place
    const rate = rateOf(place, prices)
    // What begins after the student has left isn't owed.
    if (rate === undefined) return listed[at]!.filter(item => !entry.dol || item.paySt.getTime() < entry.dol.getTime())
    const periods = listed[at]!.length ? listed[at]! : months(place, listed.flat())
    return periods.map(item => ({ ...item, payIn: times(rate, monthsRidden(item, entry)) })).filter(item => item.payIn)
  })
}

/** The same instalment in another class, or under another code. */
const succeeds = (item: Item, gone: Item) =>
  item.paycd === gone.paycd || (item.title === gone.title && dayOf(item.paySt) === dayOf(gone.paySt))

/**
 * The account with these charges in place of those before. What the office added stays, and so does every payment: it
 * follows its item into another class, and an item that is charged no longer stays as far as it was paid.
 */
export function recalculated(account: StudentFee, charged: readonly Item[], lastUpdPay = new Date()) {
  const before = account.feePay ?? []
  let feePaid = account.feePaid ?? []
  const added = before.filter(isAdded)
  const byHand = (item: Item) => added.some(each => each.classId === others && each.paycd === item.paycd)
  const items = [...charged.filter(item => !byHand(item)), ...added]
  for (const gone of before.filter(old => !items.some(item => sameItem(item, old)))) {
    const paid = paidOn(gone, feePaid)
    if (!paid) continue
    const heir = items.find(item => succeeds(item, gone) && !before.some(old => sameItem(old, item)))
    const moved = heir && { classId: heir.classId, paycd: heir.paycd }
    if (moved) feePaid = feePaid.map(line => (sameItem(line, gone) ? { ...line, ...moved } : line))
    else items.push({ ...gone, payIn: paid })
  }
  return balanced({ ...account, lastUpdPay }, items, feePaid)
}
