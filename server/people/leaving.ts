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

type Change = Pick<Student, 'leaving'> & { status?: boolean; dol: CalendarDate | undefined }

function keep(store: Records, person: Person, set: Change) {
  const { dol, ...others } = set
  const change = dol ? { set } : { set: others, unset: ['dol' as const] }
  store.update(isStudent(person) ? 'Student' : 'Teacher', person._id, change)
}

/** Of somebody who is made inactive now: a last day that has passed stays what it is. */
const lastDayOf = (person: Person) => (hasLeft(person) ? person.dol! : today())

/** From that day on the person is in no class, no longer active, and has no rights of the staff. */
export function leaveSchool(store: Records, person: Person, on: AnyDay = lastDayOf(person)) {
  const corrected = person.status ? undefined : person.dol
  const classes = isStudent(person) && person.status && person.currClasses?.flatMap(each => each.classId ?? [])
  const leaving = classes && { enteredOn: dateOf(today()), classes }
  keep(store, person, { status: false, dol: dateOf(on), ...(leaving && { leaving }) })
  // After it: the family's list of children says who has left.
  changeMembership(store, rolls =>
    isStudent(person) ? rolls.leaveAll(person, on, corrected) : rolls.releaseAll(person, on, corrected),
  )
  if (!isStudent(person)) endEmployment(store, person.schoolID!, person.teacherID)
}

/** Whether the leaving was entered today: taken back, it was a slip. */
const isSlip = (person: Person): person is Student =>
  isStudent(person) && !!person.leaving?.enteredOn && dayOf(person.leaving.enteredOn) === today()

/** Somebody is there again. Who has left by a slip is back in class and on the bus. */
function comeBack(store: Records, person: Person) {
  keep(store, person, { status: true, dol: undefined })
  if (!isSlip(person)) return
  changeMembership(store, rolls => {
    for (const classId of person.leaving!.classes ?? [])
      if (rolls.get(classId)?.status) rolls.join(classId, person, { dol: null })
    rolls.studentChanged(person)
  })
}

/** Notes or corrects the last day; an empty one takes back one that was noted in advance. Answers what came of it. */
export function noteLastDay(store: Records, person: Person, day: CalendarDate | undefined) {
  const [name, all] = isStudent(person) ? [person.studentName, 'all classes'] : [person.teacherName, 'all groups']
  const staysAfterAll = `${name} stays at the school.`
  if (!day && !person.status && isSlip(person)) {
    comeBack(store, person)
    return staysAfterAll
  }
  if (!day && !(person.status && person.dol)) throw wrong('Enter the last day.')
  if (day && daysBetween(person.doj, day) < 0) throw wrong('The last day comes before the date of joining.')
  if (hasLeft({ dol: day })) {
    leaveSchool(store, person, day)
    return `${name} has left the school and ${all}.`
  }
  if (!person.status) throw wrong('This record is not active. Make it active first.')
  keep(store, person, { dol: day })
  return day ? `${name} leaves ${all} on ${formatDay(day)}.` : staysAfterAll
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
  if (person.status) comeBack(everything, person)
  else leaveSchool(everything, before, lastDayOf(person))
}

export const rules = [rule(Students, { follow }), rule(Employees, { follow })]
