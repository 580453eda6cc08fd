import { type CalendarDate, daysBetween, today } from '../../contract/days.ts'
import { isId } from '../../contract/ids.ts'
import { hasLeft } from '../../contract/setup/classyear.ts'
import { Refused, wrong } from '../core/access.ts'
import type { Records } from '../core/store.ts'

/** What holds alike for the records of students and of employees. */

/** The id for somebody new, unless there is an objection to the record. */
export function newRecordId(store: Records, school: string, number: string, objection: Record<string, string> = {}) {
  if (!store.get('School', school)) throw new Refused()
  const [reason] = Object.values(objection)
  if (reason) throw wrong(reason)
  if (!isId(`${school}-${number}`)) throw wrong('This can’t be an id.')
  return `${school}-${number}`
}

export function assertLastDay(
  day: CalendarDate | undefined,
  { doj, status }: { doj: CalendarDate; status: boolean },
): asserts day {
  if (!day) throw wrong('Enter the last day.')
  if (daysBetween(doj, day) < 0) throw wrong('The last day comes before the date of joining.')
  if (!status && daysBetween(today(), day) > 0) throw wrong('This record is not active. Make it active first.')
}

/** Of somebody who is made inactive now: a last day that has passed stays what it is. */
export const lastDayOf = (person: { dol?: CalendarDate }) => (hasLeft(person) ? person.dol! : today())

export const topFive = <T extends { points?: number }>(people: T[]) =>
  people
    .filter((each): each is T & { points: number } => (each.points ?? 0) > 0)
    .sort((a, b) => b.points - a.points)
    .slice(0, 5)
