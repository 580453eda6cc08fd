import { type AnyDay, type CalendarDate, dateOf, dayOf, daysBetween, formatDay, today } from '../../contract/days.ts'
import { Employees, type Teacher } from '../../contract/people/employee.ts'
import { type Student, Students } from '../../contract/people/student.ts'
import { hasLeft } from '../../contract/setup/classyear.ts'
import type { Records } from '../core/records/store.ts'
import { wrong } from '../core/rights/access.ts'
import { changeMembership, eachForItself } from '../setup/members/membership.ts'

/** Leaving the school, alike for students and employees: a status, and a last day. What follows is in `consequences.ts`. */

type Person = Student | Teacher

const isStudent = (person: Person): person is Student => 'studentID' in person
const cacheOf = (person: Person) => (isStudent(person) ? 'Student' : 'Teacher')

/** Of somebody who is made inactive now: a last day that has passed stays what it is. */
const lastDayOf = (person: Person) => (hasLeft(person) ? person.dol! : dateOf(today()))

/** From that day on the person is no longer active. */
export function leaveSchool(store: Records, person: Person, on: AnyDay = lastDayOf(person)) {
  store.update(cacheOf(person), person._id, { set: { status: false, dol: dateOf(on) } })
}

/** Whether the leaving was entered today: taken back, it was a slip. */
const isSlip = (person: Person): person is Student =>
  isStudent(person) && !!person.leaving?.enteredOn && dayOf(person.leaving.enteredOn) === today()

/** Notes or corrects the last day; an empty one takes back one that was noted in advance. Answers what came of it. */
export function noteLastDay(store: Records, person: Person, day: CalendarDate | undefined) {
  const [name, all] = isStudent(person) ? [person.studentName, 'all classes'] : [person.teacherName, 'all groups']
  const staysAfterAll = `${name} stays at the school.`
  if (!day && !person.status && isSlip(person)) {
    store.update(cacheOf(person), person._id, { set: { status: true } })
    return staysAfterAll
  }
  if (!day && !(person.status && person.dol)) throw wrong('Enter the last day.')
  if (day && daysBetween(person.doj, day) < 0) throw wrong('The last day comes before the date of joining.')
  if (hasLeft({ dol: day })) {
    leaveSchool(store, person, day)
    return `${name} has left the school and ${all}.`
  }
  if (!person.status) throw wrong('This record is not active. Make it active first.')
  store.update(cacheOf(person), person._id, day ? { set: { dol: day } } : { unset: ['dol'] })
  return day ? `${name} leaves ${all} on ${formatDay(day)}.` : staysAfterAll
}

/** Last days that were noted in advance come by themselves. */
export function daily(store: Records) {
  const active = [...store.find(Students, { status: true }), ...store.find(Employees, { status: true })]
  eachForItself(store, active.filter(hasLeft), person => leaveSchool(store, person))
}

/** Whether this change makes somebody leave, or corrects the last day of who has left. */
export const hasLeftNow = (person: Person, before: Person) =>
  !person.status && (!!before.status || dayOf(lastDayOf(person)) !== dayOf(lastDayOf(before)))

/** Ends all places in classes on the last day, and with a corrected day those that ended on the former one. */
export function leaveClasses(store: Records, person: Person, before: Person) {
  const on = lastDayOf(person)
  const classes = isStudent(person) && before.status && person.currClasses?.flatMap(each => each.classId ?? [])
  const leaving = classes && { enteredOn: dateOf(today()), classes }
  // A form or a sheet may have said no more than that the person is not active.
  store.withoutRules.update(cacheOf(person), person._id, { set: { dol: on, ...(leaving && { leaving }) } })
  const corrected = before.status ? undefined : before.dol
  changeMembership(store, rolls =>
    isStudent(person) ? rolls.leaveAll(person, on, corrected) : rolls.releaseAll(person, on, corrected),
  )
}

export const hasReturned = (person: Person, before: Person) => !!person.status && !before.status

/** Somebody is there again. Who has left by a slip is back in class and on the bus. */
export function comeBack(store: Records, person: Person) {
  store.withoutRules.update(cacheOf(person), person._id, { unset: ['dol'] })
  if (!isSlip(person)) return
  changeMembership(store, rolls => {
    for (const classId of person.leaving!.classes ?? [])
      if (rolls.get(classId)?.status) rolls.join(classId, person, { dol: null })
    rolls.studentChanged(person)
  })
}
