import { type Classyear, isRoute, type RollLine } from '../../contract/classes/classyear.ts'
import { staysOf } from '../../contract/classes/stays.ts'
import { type Day, dayOf } from '../../contract/days.ts'
import { earliest, type Span } from '../../contract/fees/schedule.ts'
import { groupBy } from '../../contract/sums.ts'

/** Who was where, and when: what the rolls have to say to the fees. */

/** A student's time in a class, in a group or on a route. */
export interface Place {
  of: Classyear
  student: string
  stay: RollLine
  from: Day
  /** The first day that no longer belongs to it. */
  until: Day
}

const [always, never] = ['0001-01-01', '9999-01-01']

export const isMain = (aClass: Classyear) => aClass.typeOfClass === 'Main'
export const isGroup = (aClass: Classyear) => !isMain(aClass) && !isRoute(aClass)

/** Main classes take each other's place, and so do routes. A group stands for itself. */
export const seriesOf = (aClass: Classyear) => (isGroup(aClass) ? aClass._id : aClass.typeOfClass!)

export const daysOf = ({ doj, dol }: RollLine) => ({ from: doj ? dayOf(doj) : always, until: dol ? dayOf(dol) : never })

type Days = Pick<Place, 'from' | 'until'>

export const hasDayIn = ({ first, last }: Span, { from, until }: Days) => from <= last && first < until

/**
 * By the student's key, in the order in which they were entered. A closed class is over, and so is every place of those who are
 * away from the school by then.
 */
export function placesIn(
  classes: readonly Classyear[],
  isMeant = (_student: string | undefined) => true,
  awayFrom: ReadonlyMap<string, Day> = new Map(),
) {
  const places = classes.flatMap(of => {
    const end = of.closedOn ? dayOf(of.closedOn) : never
    return (of.studentList ?? [])
      .filter(line => isMeant(line._id))
      .flatMap(line => staysOf(line).map(stay => ({ of, student: line._id!, stay, ...daysOf(stay) })))
      .map(place => ({ ...place, until: earliest(earliest(place.until, end), awayFrom.get(place.student) ?? never) }))
  })
  const entered = ({ stay }: Place) => stay.enteredOn?.getTime() ?? 0
  places.sort(
    (one, other) => entered(one) - entered(other) || Number(one.from > other.from) - Number(one.from < other.from),
  )
  return groupBy(
    places.filter(({ from, until }) => from < until),
    place => place.student,
  )
}
