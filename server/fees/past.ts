import { isDeepStrictEqual } from 'node:util'
import { type Classyear, isRoute, staysOf } from '../../contract/classes/classyear.ts'
import { dayOf, today } from '../../contract/days.ts'
import { Pasts } from '../../contract/fees/kinds.ts'
import type { FormerTerms } from '../../contract/fees/past.ts'
import { earliest } from '../../contract/fees/schedule.ts'
import { isEnteredOn } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { daysOf, pastOf } from './places.ts'
import { presentFare, type Rates, ratesIn } from './prices.ts'

/** Whatever changes a price notes here what held until then. What was never changed has no past, and needs none. */

interface Revision {
  /** The rates of the school's stops, where these have changed. */
  formerRates?: Rates
  /** What stood there was never right, so it isn't noted, and what holds now has held since the change before. */
  isSlip?: boolean
}

/** After a class has changed, or the rates of the school's stops. */
export function keepTerms(
  store: Records,
  aClass: Classyear,
  before: Classyear,
  { formerRates, isSlip }: Revision = {},
) {
  const [past, until] = [renamed(pastOf(store, aClass), aClass, before), today()]
  const codes = before.feeTemplate ?? []
  // Of several changes on a day, the first says what held.
  const isRepriced = !isDeepStrictEqual(codes, aClass.feeTemplate ?? []) && past.templates.at(-1)?.until !== until
  const closedOn = before.closedOn && !aClass.closedOn ? dayOf(before.closedOn) : until
  const next = { ...past }
  if (closedOn < until) next.closings = [...past.closings, { from: closedOn, until }]
  if (isRepriced && !isSlip) next.templates = [...past.templates, { until, codes }]
  if (isRoute(aClass) && !isSlip) {
    const rates = ratesIn(store, aClass.schoolID)
    next.rates = [
      ...(past.rates ?? []),
      ...formerFares({ of: aClass, rates }, { of: before, rates: formerRates ?? rates }),
    ]
    next.stops = [...(past.stops ?? []), ...formerStops(aClass, before)]
  }
  if (!isDeepStrictEqual(next, pastOf(store, aClass))) store.put(Pasts, next)
}

export const forgetTerms = (store: Records, aClass: Classyear) => store.remove(Pasts, pastOf(store, aClass)._id)

interface Priced {
  of: Classyear
  rates: Rates
}

/** Of the stops from which a month costs something else now. */
function formerFares(now: Priced, then: Priced) {
  const { busStop = [], studentList = [] } = then.of
  const known = [...busStop.map(stop => stop.code), ...studentList.flatMap(staysOf).map(stay => stay.bstop)]
  const codes = newCodes(now.of, then.of)
  return [...new Set(known)].flatMap(bstop => {
    const stop = codes.get(bstop) ?? bstop
    const fare = presentFare(then.of, { bstop }, then.rates)
    if (!stop || fare === presentFare(now.of, { bstop: stop }, now.rates)) return []
    return { stop, until: today(), ...(fare !== undefined && { fare }) }
  })
}

/** Of the passengers who get on elsewhere now. Who was entered today never did so before. */
function formerStops(aClass: Classyear, before: Classyear) {
  const lines = new Map(aClass.studentList?.map(line => [line.studentID, line]))
  const codes = newCodes(aClass, before)
  return (before.studentList ?? []).flatMap(line =>
    staysOf(line).flatMap(stay => {
      const { from, until } = daysOf(stay)
      const same = staysOf(lines.get(line.studentID) ?? {}).find(each => daysOf(each).from === from)
      const stop = codes.get(stay.bstop) ?? stay.bstop
      if (!same || isEnteredOn(today(), stay) || same.bstop === stop) return []
      return { studentID: line.studentID!, from, until: earliest(until, today()), ...(stop && { stop }) }
    }),
  )
}

/** By the code that a stop had, where it has another now. */
const newCodes = (
  { busStop = [] }: Classyear,
  before: Classyear,
): ReadonlyMap<string | undefined, string | undefined> =>
  new Map(
    before.busStop?.flatMap(({ id, code }) => {
      const now = busStop.find(each => id && each.id === id)?.code
      return code && now && now !== code ? [[code, now]] : []
    }),
  )

function renamed(past: FormerTerms, aClass: Classyear, before: Classyear): FormerTerms {
  const codes = newCodes(aClass, before)
  if (!codes.size) return past
  const inNewWords = <T extends { stop?: string }>(notes: T[] = []) =>
    notes.map(note => ({ ...note, ...(codes.has(note.stop) && { stop: codes.get(note.stop) }) }))
  return { ...past, rates: inNewWords(past.rates), stops: inNewWords(past.stops) }
}
