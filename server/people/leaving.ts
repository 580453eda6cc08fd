import { type AnyDay, type CalendarDate, dateOf, dayOf, daysBetween, formatDay, today } from '../../contract/days.ts'
import { Employees, type Teacher } from '../../contract/people/employee.ts'
import { type Student, Students } from '../../contract/people/student.ts'
import { hasLeft } from '../../contract/setup/classyear.ts'
import { endEmployment } from '../accounts/roles.ts'
import type { Records } from '../core/records/store.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { changeMembership } from '../setup/members/membership.ts'

/** Leaving the school, alike for students and employees. */

type Person = Student | Teacher

const isStudent = (person: Person): person is Student => 'studentID' in person

function keep(store: Records, person: Person, set: { status?: boolean; dol: CalendarDate | undefined }) {
  const { dol, ...others } = set
  const change = dol ? { set } : { set: others, unset: ['dol' as const] }
  store.update(isStudent(person) ? 'Student' : 'Teacher', person._id, change)
}

/** Of somebody who is made inactive now: a last day that has passed stays what it is. */
const lastDayOf = (person: Person) => (hasLeft(person) ? person.dol! : today())

/** From that day on the person is in no class, no longer active, and has no rights of the staff. */
export function leaveSchool(store: Records, person: Person, on: AnyDay = lastDayOf(person)) {
  const corrected = person.status ? undefined : person.dol
  keep(store, person, { status: false, dol: dateOf(on) })
  // After it: the family's list of children says who has left.
  changeMembership(store, rolls =>
    isStudent(person) ? rolls.leaveAll(person, on, corrected) : rolls.releaseAll(person, on, corrected),
  )
  if (!isStudent(person)) endEmployment(store, person.schoolID!, person.teacherID)
}

/** Notes or corrects the last day; an empty one takes back one that was noted in advance. Answers what came of it. */
export function noteLastDay(store: Records, person: Person, day: CalendarDate | undefined) {
  const [name, all] = isStudent(person) ? [person.studentName, 'all classes'] : [person.teacherName, 'all groups']
  if (!day && !(person.status && person.dol)) throw wrong('Enter the last day.')
  if (day && daysBetween(person.doj, day) < 0) throw wrong('The last day comes before the date of joining.')
  if (hasLeft({ dol: day })) {
    leaveSchool(store, person, day)
    return `${name} has left the school and ${all}.`
  }
  if (!person.status) throw wrong('This record is not active. Make it active first.')
  keep(store, person, { dol: day })
  return day ? `${name} leaves ${all} on ${formatDay(day)}.` : `${name} stays at the school.`
}

/** Last days that were noted in advance come by themselves. */
export function daily(store: Records) {
  const active = [...store.find(Students, { status: true }), ...store.find(Employees, { status: true })]
  changeMembership(store, () => {
    for (const person of active.filter(hasLeft)) leaveSchool(store, person)
  })
}

/** A form or a sheet sets the status, or the last day of somebody who has left. */
function follow({ everything }: Context, person: Person | undefined, before: Person | undefined) {
  if (!person || !before) return
  const isCorrected = !person.status && dayOf(lastDayOf(person)) !== dayOf(lastDayOf(before))
  if (person.status === before.status && !isCorrected) return
  if (person.status) keep(everything, person, { dol: undefined })
  else leaveSchool(everything, before, lastDayOf(person))
}

export const rules = [rule(Students, { follow }), rule(Employees, { follow })]
