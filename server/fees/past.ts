import { isDeepStrictEqual } from 'node:util'
import { type Day, dayOf, today } from '../../contract/days.ts'
import { type FormerTerms, Pasts } from '../../contract/fees/past.ts'
import { earliest, latest } from '../../contract/fees/schedule.ts'
import { type Classyear, isRoute, staysOf } from '../../contract/setup/classyear.ts'
import type { Records } from '../core/records/store.ts'
import { isEnteredOn } from '../setup/members/stays.ts'
import { always, daysOf, pastOf } from './places.ts'
import { presentFare, type Rates, ratesIn } from './prices.ts'

/** Whatever changes a price notes here what held until then. What was never changed has no past, and needs none. */

interface Revision {
  /** The rates of the school's stops, where these have changed. */
  formerRates?: Rates
  /** The price was never right, so there is nothing to note. */
  isSlip?: boolean
}

/** After a class has changed, or the rates of the school's stops. */
export function keepTerms(store: Records, of: Classyear, before: Classyear, { formerRates, isSlip }: Revision = {}) {
  const [past, until] = [pastOf(store, of), today()]
  const codes = before.feeTemplate ?? []
  // Of several changes on a day, the first says what held.
  const isRepriced =
    !isSlip && !isDeepStrictEqual(codes, of.feeTemplate ?? []) && past.templates.at(-1)?.until !== until
  const closedOn = before.closedOn && !of.closedOn ? dayOf(before.closedOn) : until
  const next = {
    ...past,
    templates: isRepriced ? [...past.templates, { until, codes }] : past.templates,
    closings: closedOn < until ? [...past.closings, { from: closedOn, until }] : past.closings,
  }
  if (isRoute(of)) {
    const rates = ratesIn(store, of.schoolID)
    const [now, then] = [
      { of, rates },
      { of: before, rates: formerRates ?? rates },
    ]
    next.fares = isSlip ? corrected(past.fares, now, then) : [...past.fares, ...formerFares(now, then)]
  }
  if (!isDeepStrictEqual(next, past)) store.put(Pasts, next)
}

export const forgetTerms = (store: Records, of: Classyear) => store.remove(Pasts, pastOf(store, of)._id)

interface Priced {
  of: Classyear
  rates: Rates
}

type FormerFare = FormerTerms['fares'][number]

const withFare = (of: Omit<FormerFare, 'fare'>, fare: number | undefined): FormerFare =>
  fare === undefined ? of : { ...of, fare }

/** Of the stays that cost something else now, be it for another stop or another rate. One entered today has no past. */
function formerFares(now: Priced, then: Priced): FormerFare[] {
  const lines = new Map(now.of.studentList?.map(line => [line.studentID, line]))
  return (then.of.studentList ?? []).flatMap(line =>
    staysOf(line).flatMap(stay => {
      const { from, until } = daysOf(stay)
      const same = staysOf(lines.get(line.studentID) ?? {}).find(each => daysOf(each).from === from)
      const fare = presentFare(then.of, stay, then.rates)
      if (!same || isEnteredOn(today(), stay) || fare === presentFare(now.of, same, now.rates)) return []
      const where = { studentID: line.studentID!, from, until: earliest(until, today()) }
      return withFare({ ...where, ...(stay.bstop && { stop: stay.bstop }) }, fare)
    }),
  )
}

/** Whoever has left the stop since was charged the wrong fare as well: for as long as it stood there, it becomes the right one. */
function corrected(fares: readonly FormerFare[], now: Priced, then: Priced) {
  const priceOf = ({ of, rates }: Priced, bstop: string | undefined) => presentFare(of, { bstop }, rates)
  const heldUntil = (stop: string | undefined, wrong: number | undefined) =>
    fares.reduce<Day>(
      (day, each) => (each.stop === stop && each.fare !== wrong ? latest(day, each.until) : day),
      always,
    )
  return fares.map(({ fare, ...each }) => {
    const [wrong, right] = [priceOf(then, each.stop), priceOf(now, each.stop)]
    const isWrong = !!each.stop && wrong !== right && fare === wrong && each.until > heldUntil(each.stop, wrong)
    return withFare(each, isWrong ? right : fare)
  })
}
