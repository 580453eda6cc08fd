import { type CalendarDate, type Day, dayOf, isWithin } from '../days.ts'
import { day, hidden, list, type RecordOf, record } from '../fields.ts'

/**
 * A student and an employee may bear the same number, and then their records have the same id: a person is known by kind and
 * id. Records that may be about either say both.
 */
export type PersonKind = 'Student' | 'Staff'

/** Where the records of each are kept. */
export const cacheOf = { Student: 'Student', Staff: 'Teacher' } as const satisfies Record<PersonKind, string>

const EarlierTime = record({ doj: day(), dol: day(), back: day() })

/** The earlier times of somebody who has left the school and come back: first day, last day, and the day of the return. */
export const earlierTimes = list(EarlierTime, '', hidden)

interface Times {
  doj?: CalendarDate
  dol?: CalendarDate
  earlier?: RecordOf<typeof EarlierTime>[]
}

/** Since when the present time lasts. The office may have left the former date of joining: then the return counts. */
export function hereSince({ doj, earlier = [] }: Times) {
  const last = earlier.at(-1)
  return !last || (doj && dayOf(doj) > dayOf(last.dol!)) ? doj : last.back
}

/** Whether a student or an employee was at the school on that day, now or in an earlier time. */
export const wasHereOn = (on: Day, now: Times) =>
  [...(now.earlier ?? []), { doj: hereSince(now), dol: now.dol }].some(({ doj, dol }) => isWithin(on, doj, dol))
