import { isRoute } from '../../contract/classes/classyear.ts'
import { addDays, addMonths, monthOf } from '../../contract/days.ts'
import { sameItem } from '../../contract/fees/account.ts'
import { earliest, latest, type Span, spanOf } from '../../contract/fees/schedule.ts'
import { plus, times } from '../../contract/money.ts'
import type { Item } from './ledger.ts'
import { always, isGroup, isMain, never, type Place, seriesOf } from './places.ts'
import { type Due, following, type Prices } from './prices.ts'

/**
 * What a student is charged for a year. It follows from what happened, and from nothing else: not from today's date, nor
 * from what the account held. So it makes no difference when it is worked out, or how often.
 *
 * 1. A place in a class owes every item of the class's templates that begins before the place ends, but for the instalments
 *    that were over before the student came.
 * 2. A place on a route owes the months in which it was ridden: the fare from the stop, or else a share of the item.
 * 3. A place that follows another owes only what that one has left open: no month and no extra is charged twice.
 * 4. A period is priced by the terms of its last day. Once it is over, only a correction of the records changes it: the
 *    item's amount, a day of joining or leaving, the student's own template.
 * 5. What is undone or put right on the day of its entry never held.
 *
 * Who was where, and when, is in `places.ts`, and what a place would cost for the whole year in `prices.ts`. What classes
 * and templates asked before a change is kept by `past.ts` and `years.ts`. The accounts follow a change of places by
 * themselves (`following.ts`), and one of templates or rates when the office recalculates them (`recalculation.ts`).
 * `guards.ts` refuses what would take away the reason for a charge.
 */

interface Charged extends Place {
  dues: (Due & { payIn: number })[]
}

/** The places are those of one student and year, in the order in which they began. */
export function charges(places: readonly Place[], prices: Prices): Item[] {
  const charged: Charged[] = []
  for (const place of places) {
    const before = charged.filter(other => handsOver(other, place, prices))
    const open = leftOpen(duesOf(place, places, prices), place, before)
    const begun = open.filter(due => due.span.first < place.until && !isBefore(due, place))
    charged.push({ ...place, dues: begun.flatMap(due => priced(due, place, prices)) })
  }
  return itemsOf(charged)
}

/** An extra has no time of its own: its days say when to pay. */
const isBefore = ({ length, span }: Due, { owesFrom }: Place) => length > 0 && span.last < owesFrom

/** Of a place's dues, what the places before it have left to it. */
function leftOpen(dues: Due[], place: Place, before: readonly Charged[]) {
  if (!before.length) return dues
  // Nobody pays for two main classes at a time: the later one waits until the other ends.
  const from = isMain(place.of) ? before.reduce((day, other) => latest(day, other.until), place.from) : place.from
  const chargedAlready = before.flatMap(other => other.dues)
  return from < place.until ? following(dues, chargedAlready, from) : []
}

/**
 * Whether the next place follows the old one, rather than being had beside it. The office may enter a change in two steps,
 * and end the old place some days after the new one began.
 */
function handsOver(old: Charged, next: Place, prices: Prices) {
  const hasEnded = old.until !== never && monthOf(old.until) <= monthOf(next.from)
  if (seriesOf(old.of) === seriesOf(next.of)) return hasEnded || (isMain(old.of) && old.dues.length > 0)
  if (!isGroup(old.of) || !isGroup(next.of)) return false
  // Groups with one template are sections of one thing.
  return hasEnded && prices.duesOf(next).some(due => old.dues.some(other => other.item.paycd === due.item.paycd))
}

/** A route whose templates have no instalments charges its fares month by month. */
function duesOf(place: Place, all: readonly Place[], prices: Prices) {
  const dues = prices.duesOf(place)
  const year = isRoute(place.of) && !prices.hasInstalments(place) && yearOfRides(all, prices)
  return year ? [...dues, ...following(prices.monthly(year), dues, always)] : dues
}

/** As long as the fees of the main class run, or else twelve months from the first ride. */
function yearOfRides(places: readonly Place[], prices: Prices): Span | undefined {
  const tuition = places.filter(place => isMain(place.of)).flatMap(place => prices.duesOf(place))
  if (tuition.length) return spanOf(tuition.map(due => due.item))
  const first = places.find(place => isRoute(place.of) && place.from !== always)?.from
  return first ? { first, last: addDays(addMonths(first, 12), -1) } : undefined
}

/** A month counts whole if any day of it was ridden, and goes by the last of them. */
function priced(due: Due, place: Place, prices: Prices): Charged['dues'] {
  const { item, length } = due
  if (!length) return [{ ...due, payIn: item.payIn }]
  if (!isRoute(place.of)) return [{ ...due, payIn: times(item.payIn, due.months.length / length) }]
  const months = due.months.filter(({ first, last }) => place.from <= last && first < place.until)
  const fares = months.flatMap(({ last }) => prices.fareOn(earliest(last, addDays(place.until, -1)), place) ?? [])
  const payIn = plus(...fares, times(item.payIn, (months.length - fares.length) / length))
  return payIn ? [{ ...due, months, payIn }] : []
}

/** Two stays in one class may share an item. */
function itemsOf(charged: readonly Charged[]) {
  const items: Item[] = []
  for (const { of, dues } of charged)
    for (const { item, payIn } of dues) {
      const next = { ...item, classId: of._id, series: seriesOf(of), payIn }
      const known = items.find(each => sameItem(each, next))
      if (known) known.payIn = plus(known.payIn, payIn)
      else items.push(next)
    }
  return items
}
