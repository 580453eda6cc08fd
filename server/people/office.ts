import { type CalendarDate, daysBetween, today } from '../../contract/days.ts'
import { hasLeft } from '../../contract/setup/classyear.ts'
import { wrong } from '../core/access.ts'

/** What holds alike for the records of students and of employees. */

export function assertLastDay(
  day: CalendarDate | undefined,
  { doj, status }: { doj: CalendarDate; status: boolean },
): asserts day {
  if (!day) throw wrong('Enter the last day.')
  if (daysBetween(doj, day) < 0) throw wrong('The last day comes before the date of joining.')
  if (!status && daysBetween(today(), day) > 0) throw wrong('This record is not active. Make it active first.')
}

/** An empty day takes back one that was noted in advance. */
export const takesBack = (day: CalendarDate | undefined, { status, dol }: { status: boolean; dol?: CalendarDate }) =>
  !day && status && !!dol

/** Of somebody who is made inactive now: a last day that has passed stays what it is. */
export const lastDayOf = (person: { dol?: CalendarDate }) => (hasLeft(person) ? person.dol! : today())

export const topFive = <T extends { points?: number }>(people: T[]) =>
  people
    .filter((each): each is T & { points: number } => (each.points ?? 0) > 0)
    .sort((a, b) => b.points - a.points)
    .slice(0, 5)
