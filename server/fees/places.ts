import { type Classyear, isRoute, type StObj, staysOf } from '../../contract/classes/classyear.ts'
import { type Day, dayOf } from '../../contract/days.ts'
import { Pasts } from '../../contract/fees/kinds.ts'
import type { FormerTerms } from '../../contract/fees/past.ts'
import { earliest, latest } from '../../contract/fees/schedule.ts'
import { Students } from '../../contract/people/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { isEnteredOn } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'

/** Who was where, and when: what the rolls have to say to the fees. */

/** A time for which a student was in a class, a group or on a route while that was active. */
export interface Place {
  of: Classyear
  past: FormerTerms
  studentID: string
  stay: StObj
  from: Day
  /** The first day that no longer belongs to it. */
  until: Day
  /** What was over by this day isn't owed. Rolls may be written late, so in main classes the day of coming to the school counts. */
  owesFrom: Day
}

export const [always, never] = ['0001-01-01', '9999-01-01']

export const isMain = (aClass: Classyear) => aClass.typeOfClass === 'Main'
export const isGroup = (aClass: Classyear) => !isMain(aClass) && !isRoute(aClass)

/** Main classes take each other's place, and so do routes. A group stands for itself. */
export const seriesOf = (aClass: Classyear) => (isGroup(aClass) ? aClass._id : aClass.typeOfClass!)

export function pastOf(store: Records, { _id: classId, schoolID = '' }: Classyear): FormerTerms {
  const _id = `${classId}-formerTerms`
  return store.get(Pasts, _id) ?? { _id, type: 'formerTerms', schoolID, templates: [], closings: [], fares: [] }
}

export const daysOf = ({ doj, dol }: StObj) => ({ from: doj ? dayOf(doj) : always, until: dol ? dayOf(dol) : never })

function activeTimes({ closedOn }: Classyear, { closings }: FormerTerms) {
  const openings = [always, ...closings.map(closing => closing.until)]
  return openings.map((from, at) => ({ from, until: closings[at]?.from ?? (closedOn ? dayOf(closedOn) : never) }))
}

/** A place that ends on the day on which it begins, or was entered, is none. */
function placesOn(store: Records, aClass: Classyear): Place[] {
  const past = pastOf(store, aClass)
  const times = activeTimes(aClass, past)
  return (aClass.studentList ?? []).flatMap(line => {
    const { doj } = (isMain(aClass) && store.get(Students, line._id!)) || {}
    return staysOf(line).flatMap(stay => {
      const days = daysOf(stay)
      return times
        .map(time => ({ from: latest(days.from, time.from), until: earliest(days.until, time.until) }))
        .filter(({ from, until }) => from < until && !isEnteredOn(until, stay))
        .map(time => ({ ...time, owesFrom: doj ? earliest(time.from, dayOf(doj)) : time.from }))
        .map(time => ({ of: aClass, past, studentID: line.studentID!, stay, ...time }))
    })
  })
}

/** By the student's number, in the order in which they began, and on one day in that in which they were entered. */
export function placesIn(store: Records, classes: readonly Classyear[]) {
  const all = classes.flatMap(aClass => placesOn(store, aClass))
  const entered = ({ stay }: Place) => stay.enteredOn?.getTime() ?? 0
  all.sort(
    (one, other) => Number(one.from > other.from) - Number(one.from < other.from) || entered(one) - entered(other),
  )
  return groupBy(all, place => place.studentID)
}
