import { isDeepStrictEqual } from 'node:util'
import { dayOf, today } from '../../contract/days.ts'
import { Pasts } from '../../contract/fees/past.ts'
import { earliest } from '../../contract/fees/schedule.ts'
import { type Classyear, isRoute, staysOf } from '../../contract/setup/classyear.ts'
import type { Records } from '../core/records/store.ts'
import { isEnteredOn } from '../setup/members/stays.ts'
import { daysOf, pastOf } from './places.ts'
import { presentFare, type Rates, ratesIn } from './prices.ts'

/** Whatever changes a price notes here what held until then. What was never changed has no past, and needs none. */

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

export const forgetTerms = (store: Records, of: Classyear) => store.remove(Pasts, pastOf(store, of)._id)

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
