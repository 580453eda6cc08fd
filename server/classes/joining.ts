import { type Classyear, isFinished } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { yearOn } from '../../contract/classes/years.ts'
import { type AnyDay, dayOf, formatDay, isWithin, today } from '../../contract/days.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/refusals.ts'
import { firstDay } from './members/stays.ts'

/** Whether a student can be put into a class, asked on each road that leads there. */

/** Nobody is in a class before it begins, and one of last year keeps its own marks and attendance: new pupils don't go there. */
export function assertRunning(store: Records, to: Classyear, joinDate: AnyDay = firstDay(to, {})) {
  const { schoolID, typeOfClass, year, validStDt } = to
  const [day, name] = [dayOf(joinDate), `${className(to)} (${year})`]
  if (!isWithin(day, validStDt, undefined)) throw wrong(`${name} begins on ${formatDay(validStDt)}.`)
  // On a day of last year, it was still running.
  const running = day < today() ? year : yearOn(store.need(Schools, schoolID), day)
  if (typeOfClass === 'Main' && isFinished(to, running, day))
    throw wrong(
      `${name} is over${day > today() ? ` by ${formatDay(day)}` : ''}. Choose the class of the next year, or add it first.`,
    )
}

type Now = (aClass: Classyear) => Classyear | undefined

/**
 * The other class or bus of that year in which a student is to stay. Who leaves it on a day that is noted already may join this one.
 * `now` answers a class as a change under way has it.
 */
export const otherPlace = (
  store: Records,
  { _id, schoolID = '', typeOfClass, year }: Classyear,
  id: string,
  now: Now,
) =>
  store
    .find(Classes, { schoolID, typeOfClass, year, status: true, _id: { $ne: _id } })
    .find(each => now(each)?.studentList?.some(line => line._id === id && !line.dol))

/** Nobody is taught in two classes at once: the register of one would miss whoever sits in the other. */
export function assertMayJoin(store: Records, to: Classyear, student: Student, doj: AnyDay, now: Now = each => each) {
  assertRunning(store, to, doj)
  const other = to.typeOfClass === 'Main' && otherPlace(store, to, student._id, now)
  if (other)
    throw wrong(
      `${studentCalled(student)} is in ${className(other)}. “Move Students” there leads to ${className(to)}, for administrators; who was never there is taken off first.`,
    )
}
