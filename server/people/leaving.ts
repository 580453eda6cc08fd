import { type AnyDay, type CalendarDate, dateOf, dayOf, daysBetween, formatDay, today } from '../../contract/days.ts'
import { Employees, type Teacher } from '../../contract/people/employee.ts'
import { type Student, Students } from '../../contract/people/student.ts'
import { hasLeft, servingIn } from '../../contract/setup/classyear.ts'
import { resumeEmployment } from '../accounts/roles.ts'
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
const isSlip = ({ leaving }: Person) => !!leaving?.enteredOn && dayOf(leaving.enteredOn) === today()

/** What ends with the leaving. */
function held(store: Records, person: Person) {
  if (isStudent(person)) return { classes: person.currClasses?.flatMap(each => each.classId ?? []) }
  const { _id, schoolID, teacherID } = person
  const classes = store.find('Classyear', { schoolID, 'classTeacher._id': _id })
  return {
    classes: classes.flatMap(of => (servingIn(of).some(each => each._id === _id) ? of._id : [])),
    routes: store.find('Classyear', { schoolID, busDriver: teacherID }).map(of => of._id),
  }
}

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
  const leaving = before.status && { enteredOn: dateOf(today()), ...held(store, person) }
  // A form or a sheet may have said no more than that the person is not active.
  store.withoutRules.update(cacheOf(person), person._id, { set: { dol: on, ...(leaving && { leaving }) } })
  const corrected = before.status ? undefined : before.dol
  changeMembership(store, rolls =>
    isStudent(person) ? rolls.leaveAll(person, on, corrected) : rolls.releaseAll(person, on, corrected),
  )
}

export const hasReturned = (person: Person, before: Person) => !!person.status && !before.status

/** Somebody is there again. Who has left by a slip is back in class and on the bus, and an employee's account at work. */
export function comeBack(store: Records, person: Person) {
  store.withoutRules.update(cacheOf(person), person._id, { unset: ['dol'] })
  if (!isSlip(person)) return
  if (!isStudent(person)) resumeEmployment(store, person.schoolID!, person.teacherID)
  changeMembership(store, rolls => {
    const open = (classes: string[] = []) => classes.filter(classId => rolls.get(classId)?.status)
    if (isStudent(person)) {
      for (const classId of open(person.leaving?.classes)) rolls.join(classId, person, { dol: null })
      return
    }
    for (const classId of open(person.leaving?.classes)) rolls.employ(classId, person, { dol: null })
    for (const classId of open(person.leaving?.routes)) rolls.drive(classId, person)
    rolls.employeeChanged(person)
  })
}
