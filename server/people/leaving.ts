import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft, isOverBy } from '../../contract/classes/stays.ts'
import {
  type AnyDay,
  addDays,
  type CalendarDate,
  type Day,
  dateOf,
  dayOf,
  formatDay,
  isWithin,
  today,
} from '../../contract/days.ts'
import type { Meant } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { hereSince } from '../../contract/people/person.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Person } from '../../contract/people/userIds.ts'
import { assertMayLeave, resumeEmployment, tellOfLostRoles } from '../accounts/employment.ts'
import { changeMembership, eachForItself } from '../classes/members/membership.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, wrong } from '../core/rights/access.ts'
import { assertStill } from '../core/rights/writes.ts'

/** Leaving the school, alike for students and employees: a status, and a last day. What follows is in `consequences.ts`. */

const isStudent = (person: Person): person is Student => 'studentID' in person
const cacheOf = (person: Person) => (isStudent(person) ? 'Student' : 'Teacher')

/** Whoever is made inactive has the last day today, unless one is on record that has passed. */
const lastDayOf = (person: Person) => (hasLeft(person) ? person.dol! : dateOf(today()))

/** From that day on the person is no longer active. */
export function leaveSchool(store: Records, person: Person, on: AnyDay = lastDayOf(person)) {
  store.update(cacheOf(person), person._id, { set: { status: false, dol: dateOf(on) } })
}

/** What ends with the leaving, as it is until then. */
function endingWith(rolls: Rolls, person: Person, away: Day): NonNullable<Person['leaving']> {
  const places = rolls.placesOf(person).filter(({ line }) => !isOverBy(line, away))
  if (isStudent(person)) return { places }
  const driven = rolls.store.find(Classes, { schoolID: person.schoolID, busDriver: person.teacherID })
  return { places, routes: driven.map(aClass => aClass._id) }
}

/** Notes or corrects the last day; an empty one takes the leaving back. Answers what came of it. */
function noteLastDay(store: Records, person: Person, day: CalendarDate | undefined) {
  const [name, all] = isStudent(person) ? [person.studentName, 'all classes'] : [person.teacherName, 'all groups']
  // Who cancels never comes.
  if (day && person.doj && day < person.doj && dayOf(person.doj) <= today())
    throw wrong('The last day comes before the date of joining.')
  if (day && dayOf(day) < today()) {
    leaveSchool(store, person, day)
    return `${name} has left the school and ${all}.`
  }
  if (!person.status) {
    if (!person.leaving) throw wrong(day ? 'This record is not active. Make it active first.' : 'Enter the last day.')
    store.put(cacheOf(person), { ...person, status: true }, 'slip')
  } else if (!day && !person.dol) throw wrong('Enter the last day.')
  store.update(cacheOf(person), person._id, day ? { set: { dol: day } } : { unset: ['dol'] })
  return day ? `${name} leaves ${all} after ${formatDay(day)}.` : `${name} stays at the school.`
}

/** Last days that were noted in advance are over by themselves. */
export function daily(store: Records) {
  const active = [...store.find(Students, { status: true }), ...store.find(Employees, { status: true })]
  const isOver = ({ dol }: Person) => !!dol && dayOf(dol) < today()
  eachForItself(store, active.filter(isOver), person => leaveSchool(store, person))
}

/** Whether this change makes somebody leave, or corrects the last day of who has left. */
export const hasLeftNow = (person: Person, before: Person) =>
  !person.status && (!!before.status || dayOf(lastDayOf(person)) !== dayOf(lastDayOf(before)))

/** Ends all places in classes after the last day. */
export function leaveClasses(store: Records, person: Person, before: Person) {
  // A form or a sheet may have said no more than that the person is not active.
  const dol = lastDayOf(person)
  // The last day is spent at the school, unless somebody is made inactive before it is over.
  const [away] = [addDays(dol, 1), today()].sort() as [Day, Day]
  changeMembership(store, rolls => {
    putBack(rolls, before)
    const leaving = before.status ? endingWith(rolls, person, away) : before.leaving
    store.withoutRules.update(cacheOf(person), person._id, { set: { dol, leaving } })
    rolls.leaveAll(person, away)
  })
}

/** Next year's class doesn't wait for who is to leave before: such a place goes as soon as the last day is noted. */
export function giveUpPlaces(store: Records, student: Student, before: Student) {
  const { _id, dol } = student
  changeMembership(store, rolls => {
    putBack(rolls, before)
    rolls.personChanged(student)
    const places = dol ? rolls.placesOf(student).filter(({ line }) => !isWithin(dol, line.doj, undefined)) : []
    for (const { classId } of places) rolls.leave(classId, _id, addDays(dol!, 1))
    store.withoutRules.update(Students, _id, places.length ? { set: { leaving: { places } } } : { unset: ['leaving'] })
  })
}

/** Where a last day is corrected, the places that ended with it are first as they were. */
function putBack(rolls: Rolls, { dol, leaving }: Person) {
  for (const { classId, line } of (dol && leaving?.places) || []) if (rolls.get(classId)) rolls.putBack(classId, line)
}

export const hasReturned = (person: Person, before: Person) => !!person.status && !before.status

/** Somebody is there again. Who has left by a slip never did. */
export function comeBack(store: Records, person: Person, before: Person, meant: Meant | undefined) {
  store.withoutRules.update(cacheOf(person), person._id, { unset: isStudent(person) ? ['dol', 'tc'] : ['dol'] })
  if (meant === 'slip') stayAfterAll(store, person, before)
  else if (before.dol) {
    const ended = { doj: hereSince(before), dol: before.dol, back: dateOf(today()) }
    store.withoutRules.update(cacheOf(person), person._id, { push: { earlier: ended } })
    if (!isStudent(before)) tellOfLostRoles(store, before)
  }
}

/** Puts somebody back where he was, in class and on the bus, and an employee's account to work. */
function stayAfterAll(store: Records, person: Person, before: Person) {
  if (!before.leaving) return
  store.withoutRules.update(cacheOf(person), person._id, { unset: ['leaving'] })
  if (!isStudent(person)) resumeEmployment(store, person.schoolID!, person.teacherID)
  changeMembership(store, rolls => {
    putBack(rolls, before)
    if (!isStudent(person))
      for (const classId of (before as Teacher).leaving!.routes ?? [])
        if (rolls.get(classId)?.status) rolls.drive(classId, person)
    rolls.personChanged(person)
  })
}

function leaver(context: Context, id: string) {
  const employee = context.store.need(Employees, id)
  assertMayLeave(context, employee)
  return employee
}

export const methods: Handlers = {
  exitStd: managers((context, { idSelected, lastDate, tc }, was) => {
    const { store, studentOf } = context
    const student = studentOf(idSelected)
    assertStill(context, { lastDate: student.dol, tc: student.tc }, was)
    const said = noteLastDay(store, student, lastDate)
    store.update(Students, idSelected, lastDate && tc ? { set: { tc } } : { unset: ['tc'] })
    return said
  }),

  removeEmp: managers((context, { idSelected, lastDate }, was) => {
    const employee = lastDate ? leaver(context, idSelected) : context.store.need(Employees, idSelected)
    assertStill(context, { lastDate: employee.dol }, was)
    return noteLastDay(context.store, employee, lastDate)
  }),

  changeTeacher: managers((context, teacherID, _classId, school) =>
    leaveSchool(context.store, leaver(context, `${school}-${teacherID}`)),
  ),
}
