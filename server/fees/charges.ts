import {
  type AnyDay,
  addDays,
  addMonths,
  belongsOn,
  dateOf,
  dayOf,
  eachMonth,
  formatDay,
  isWithin,
} from '../../contract/days.ts'
import { isAdded, others, sameItem } from '../../contract/fees/account.ts'
import type { FeeTemplate, StudentFee } from '../../contract/fees/records.ts'
import { plus, readAmount, times } from '../../contract/money.ts'
import { type Classyear, isOverBy, type StObj, staysOf } from '../../contract/setup/classyear.ts'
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

type Period = Pick<Item, 'paySt' | 'payEn'>

/** The months of a period: one from the 15th of June to the 14th of September has three. */
const monthsOf = (from: AnyDay, to: AnyDay): Period[] =>
  eachMonth(from, to)
    .map((_, count) => [addMonths(from, count), addDays(addMonths(from, count + 1), -1)] as const)
    .filter(([first]) => first <= dayOf(to))
    .map(([first, last]) => ({ paySt: dateOf(first), payEn: dateOf(last < dayOf(to) ? last : to) }))

/** For a route without a template: month by month, until the student's other fees end, or else for a year. */
function months(route: Classyear, otherFees: readonly Item[], rides: readonly StObj[]): Item[] {
  const days = otherFees.flatMap(item => [dayOf(item.paySt), dayOf(item.payEn)]).sort()
  const from = days[0] ?? rides.flatMap(({ doj }) => (doj ? dayOf(doj) : [])).sort()[0]
  if (!from) return []
  return monthsOf(from, days.at(-1) ?? addDays(addMonths(from, 12), -1)).map(({ paySt, payEn }) => {
    const uniqueId = formatDay(paySt, 'YYYY-MM')
    return {
      ...{ classId: route._id, uniqueId, paycd: `BUS-${uniqueId}`, payIn: 0 },
      ...{ title: `Transport Fee ${formatDay(paySt, 'MMMM YYYY')}`, paySt, payEn, validSt: paySt, validEn: payEn },
    }
  })
}

/** On the month's first day, or from a day within it. */
const wasAboard = (stay: StObj, { paySt, payEn }: Period) =>
  belongsOn(stay.doj && isWithin(stay.doj, paySt, payEn) ? stay.doj : paySt, stay)

/** A month that is begun counts whole, and once: not again for who comes back in it or changes the route. */
function monthsOwed({ paySt, payEn }: Item, stay: StObj, rides: readonly StObj[]) {
  const before = rides.filter(ride => isOverBy(ride, stay.doj))
  return monthsOf(paySt, payEn).filter(month => wasAboard(stay, month) && !before.some(ride => wasAboard(ride, month)))
    .length
}

/** Who has left a route and come back has a place on it for each stay. */
const byStay = ({ of, entry }: Place): Place[] => staysOf(entry).map(stay => ({ of, entry: stay }))

export function charges(places: readonly Place[], prices: Prices): Item[] {
  const stays = places
    .flatMap(byStay)
    .map(stay => ({ ...stay, listed: byTemplates(stay, prices), rate: rateOf(stay, prices) }))
  const rides = stays.filter(stay => stay.rate !== undefined).map(stay => stay.entry)
  const monthly = (route: Classyear) =>
    months(
      route,
      stays.flatMap(stay => stay.listed),
      rides,
    )
  const items: Item[] = []
  for (const { of, entry, listed, rate } of stays) {
    // What begins after the student has left isn't owed.
    const owed =
      rate === undefined
        ? listed.filter(item => belongsOn(item.paySt, { dol: entry.dol }))
        : (listed.length ? listed : monthly(of))
            .map(item => ({ ...item, payIn: times(rate, monthsOwed(item, entry, rides)) }))
            .filter(item => item.payIn)
    for (const item of owed) {
      const known = items.find(each => sameItem(each, item))
      if (!known) items.push(item)
      else if (rate !== undefined) known.payIn = plus(known.payIn, item.payIn)
    }
  }
  return items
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
