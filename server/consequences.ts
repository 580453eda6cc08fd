import { isDeepStrictEqual } from 'node:util'
import { type Role, rolesOf } from '../contract/access.ts'
import { RoleRecords } from '../contract/accounts/kinds.ts'
import type { UsrRole } from '../contract/accounts/user.ts'
import { EmployeeDays, EmployeeLeaves } from '../contract/attendance/kinds.ts'
import { dayFor, type TeacherAbsenceDay } from '../contract/attendance/staff.ts'
import type { TeacherLeaveRequest } from '../contract/attendance/staffLeave.ts'
import type { Classyear } from '../contract/classes/classyear.ts'
import { Classes } from '../contract/classes/kinds.ts'
import { today } from '../contract/days.ts'
import type { Meant } from '../contract/meant.ts'
import type { Teacher } from '../contract/people/employee.ts'
import { Employees, Students } from '../contract/people/kinds.ts'
import type { Student } from '../contract/people/student.ts'
import { isOn } from '../contract/setup/features.ts'
import { Schools } from '../contract/setup/kinds.ts'
import type { School } from '../contract/setup/school.ts'
import { followAddresses } from './accounts/credentials.ts'
import { assertMayLeave, endEmployment } from './accounts/employment.ts'
import { answerAccess } from './accounts/requests.ts'
import { passOnOutdated } from './accounts/userIds.ts'
import { followEmployment, passOnLeave, tellOfAbsences, tellOffice } from './attendance/staff/leave.ts'
import { followPosts, passOnRequests, passOnStudentLeave } from './attendance/students/leave.ts'
import { followRoll } from './attendance/students/telling.ts'
import { askToConfirm, tellOfNextPlaces } from './classes/classes.ts'
import { answerEnrolments } from './classes/enrolment.ts'
import { changeMembership, eachForItself, turnYear } from './classes/members/membership.ts'
import { deserted } from './core/outgoing/notify.ts'
import { isAbsent } from './core/outgoing/presence.ts'
import type { Records } from './core/records/records.ts'
import type { Context } from './core/rights/access.ts'
import { rule } from './core/rights/rules.ts'
import { removeAppraisals } from './diary/appraisals.ts'
import { assertNotNeeded, closeAccounts } from './fees/guards.ts'
import { lastDayChanged } from './fees/repricing.ts'
import { endChoices } from './fees/templates.ts'
import { passOnEvents } from './health/events.ts'
import { giveUpHolds } from './library/shelf.ts'
import { passOnMeetings, tellOfMeetings } from './meetings/oneOnOne.ts'
import { approveNewYear, followApprover, passOnMessages, tellOfWaiting } from './messages/approvers.ts'
import { forgetNews } from './messages/forgetting.ts'
import { contactsChanged } from './people/contacts.ts'
import { forgetEmployee } from './people/employees.ts'
import { comeBack, giveUpPlaces, hasLeftNow, hasReturned, leaveClasses } from './people/leaving.ts'
import { renameEmployee, renameStudent } from './people/names.ts'
import { noteNumber } from './people/numbers.ts'
import { unlinkSiblings } from './people/siblings.ts'
import { forgetStudent } from './people/students.ts'
import { removeTags } from './people/tags/tags.ts'
import { tellOfFamilysWords, tellOfReliedOn } from './people/telling.ts'
import { tellOfRooms } from './planning/events.ts'
import { tellOfTasks } from './planning/tasks.ts'
import { deriveLessons, tellOfLessons } from './planning/timetable.ts'
import { removeResults } from './results/deleted.ts'
import { consolidate, daily as rankAnew, reckoned } from './results/summaries.ts'
import { followBeginning, tellOfNewYear } from './setup/newYear.ts'
import { assertOfNoYear, assertUnused, forgetClass, removeWithEmployee, removeWithStudent } from './setup/removals.ts'
import { followDrivers, tellOfDriversLeave } from './transport/drivers.ts'
import { followBus, daily as tellOfAllBuses } from './transport/news.ts'
import { endPickUps, resumePickUps } from './transport/pickUps.ts'
import { showHome } from './transport/routes.ts'
import { followAccess } from './wellbeing/campaigns/answering.ts'
import { passOnWishes } from './wellbeing/help.ts'

/**
 * What happens when a student, an employee, an account's role, a class or a school changes, whoever changes it: a form, a
 * sheet, a method or the night. It belongs to the change and is done in this order. What throws refuses the change, and
 * nothing has happened.
 */

function studentChanged(context: Context, student?: Student, before?: Student, meant?: Meant) {
  const { asker, everything: store } = context
  if (!before) return
  if (!student) {
    // Another child may be given the number, and must find nothing of this one's.
    closeAccounts(store, before)
    removeAppraisals(store, before)
    giveUpHolds(store, 'Student', before._id)
    forgetStudent(store, before)
    noteNumber(store, 'Student', before.schoolID, before.studentID)
    removeTags(store, 'Student', before._id)
    removeResults({ asker, store }, before)
    removeWithStudent(store, before)
    return
  }
  // Out of every class, group and bus: each of these changes then, and what follows from that stands below.
  if (hasLeftNow(student, before)) {
    leaveClasses(store, student, before)
    tellOfMeetings(store, student, 'left')
  }
  if (hasReturned(student, before)) {
    comeBack(store, student, before, meant)
    tellOfMeetings(store, student, 'back')
  }
  renameStudent(store, student, before)
  tellOfFamilysWords(context, student, before)
  tellOfReliedOn(context, student, before)
  if (differ(student, before, ['siblingSchool', 'siblingDetails'])) unlinkSiblings(store, student, before)
  if (student.loc !== before.loc) showHome(store, student)
  if (differ(student, before, ['doj'])) changeMembership(store, rolls => rolls.arrive(student, before.doj))
  if (student.status && before.status && differ(student, before, ['dol'])) {
    giveUpPlaces(store, student, before)
    lastDayChanged(store, student)
  }
  if (differ(student, before, ['contact', 'mailID', 'proposals', 'accessEnded']))
    contactsChanged(context, student, before)
  // The rolls say what a student is called, and the family's account also who has left.
  if (differ(student, before, ['studentName', 'admissionNo', 'picture', 'status']))
    changeMembership(store, rolls => rolls.personChanged(student))
}

function employeeChanged(context: Context, employee?: Teacher, before?: Teacher, meant?: Meant) {
  const { everything: store } = context
  if (!before) return
  if (!employee) {
    assertMayLeave(context, before)
    giveUpHolds(store, 'Staff', before._id)
    noteNumber(store, 'Teacher', before.schoolID!, before.teacherID)
    forgetEmployee(store, before)
    removeTags(store, 'Staff', before._id)
    removeWithEmployee(store, before)
    return
  }
  if (hasLeftNow(employee, before)) {
    // The account has no rights of the staff any more.
    endEmployment(store, employee.schoolID!, employee.teacherID)
    // Out of every class and group, and off the bus: the route's next driver is somebody else.
    leaveClasses(store, employee, before)
    tellOfMeetings(store, employee, 'left')
    tellOfRooms(store, employee)
    tellOfTasks(store, employee)
    passOn(store, employee)
  }
  if (hasReturned(employee, before)) {
    tellOfMeetings(store, employee, 'back')
    comeBack(store, employee, before, meant)
  }
  if (differ(employee, before, ['mobileNo', 'mailID'])) passOnOutdated(context, employee, before)
  if (differ(employee, before, ['mailID'])) followAddresses(store, employee, before)
  if (differ(employee, before, ['status', 'dol'])) followEmployment(store, employee._id)
  // Also in the night before the day on which a teacher takes over a class.
  if (differ(employee, before, ['clsList'])) followPosts(store, employee, before)
  if (employee.teacherName !== before.teacherName) renameEmployee(store, employee, before.teacherName)
  if (differ(employee, before, ['teacherName', 'picture_url']))
    changeMembership(store, rolls => rolls.personChanged(employee))
}

/**
 * What waits with an employee is told to others when that one isn't there, on each day of a leave, or does it no more: `gone.status`
 * says which. A feature in which something waits has a line here. It learns which of that one's roles nobody has who is there;
 * `notifyOnce` tells nobody twice.
 */
const waiting: ((store: Records, gone: Teacher, deserted: readonly Role[]) => void)[] = [
  passOnEvents,
  passOnWishes,
  passOnLeave,
  passOnMeetings,
  passOnMessages,
  passOnStudentLeave,
]

const rolesHeldBy = (store: Records, { _id }: Teacher) =>
  store.find(RoleRecords, { 'alist.addInfo.empIdf': _id }).flatMap(rolesOf)

function passOn(store: Records, gone: Teacher, held = rolesHeldBy(store, gone)) {
  const roles = deserted(store, gone.schoolID!, held)
  for (const each of waiting) each(store, gone, roles)
}

function passOnAll(store: Records, gone: Teacher[]) {
  for (const each of gone) passOn(store, each)
}

/** With the employment, or when the office gives the account other roles. */
function passOnLost(store: Records, role: UsrRole | undefined, before: UsrRole | undefined) {
  const employee = store.get(Employees, before?.alist?.addInfo?.empIdf)
  const kept = rolesOf(role ?? {})
  const lost = employee ? rolesOf(before!).filter(each => !kept.includes(each)) : []
  if (lost.length) passOn(store, { ...employee!, status: false }, lost)
}

function leaveChanged({ everything: store }: Context, leave?: TeacherLeaveRequest, before?: TeacherLeaveRequest) {
  if (!leave) return
  if (!before) tellOffice(store, leave)
  tellOfDriversLeave(store, leave, before)
  if (isAbsent(store, leave.teacherId)) passOn(store, store.need(Employees, leave.teacherId))
}

export function daily(store: Records) {
  const absent = store.find(Employees, { status: true }).filter(({ _id }) => isAbsent(store, _id))
  eachForItself(store, absent, employee => passOn(store, employee))
}

/** Who has called in sick has no leave. Halfway through the roll call, nobody knows who is there. */
function staffDayChanged({ everything: store }: Context, day?: TeacherAbsenceDay, before?: TeacherAbsenceDay) {
  if (before?.absence && !day?.absence) tellOfAbsences(store, before.teacherId)
  if (day?.absence && dayFor(day.forDate) === today()) store.atEnd(passOnAll, store.need(Employees, day.teacherId))
}

/** Also when somebody joins or leaves it: the class keeps the list of its members. */
function classChanged(context: Context, aClass?: Classyear, before?: Classyear, meant?: Meant) {
  const { everything: store } = context
  followBus(store, aClass, before)
  if (aClass) {
    // A request for leave goes to the class in which the child now is.
    passOnRequests(store, aClass, before)
    askToConfirm(store, aClass, before)
    tellOfNextPlaces(store, aClass, before)
    answerEnrolments(context, aClass, before)
  }
  if (before) assertNotNeeded(store, aClass, before)
  if (before && aClass && aClass.year !== before.year) assertOfNoYear(store, before)
  if (before && aClass) {
    endChoices(store, aClass, before)
    // Ranks and averages are those of the members.
    if (differ(aClass, before, reckoned)) consolidate(context, aClass)
    if (differ(aClass, before, ['studentList'])) followRoll(store, aClass, before)
    if (differ(aClass, before, ['subList'])) deriveLessons(store, aClass._id)
    if (differ(aClass, before, ['subList', 'classTeacher'])) store.atEnd(tellOfLessons, { aClass, before })
  }
  if (before && !aClass) {
    assertUnused(store, before)
    forgetClass(store, before)
  }
  // Students, employees and accounts repeat what the class says of them, and fees follow the places.
  changeMembership(store, rolls => {
    rolls.classChanged(aClass, before)
    rolls.fees.push({ classes: [{ _id: (aClass ?? before)!._id, before }], meant })
  })
  followDrivers(context, aClass, before)
}

/** However somebody's access has ended: by the office, with the account, or for another school's. A wrong id ends none. */
function roleChanged(context: Context, role?: UsrRole, before?: UsrRole, meant?: Meant) {
  if (role) resumePickUps(context, role, before)
  answerAccess(context, role, before)
  followApprover(context.everything, role, before)
  passOnLost(context.everything, role, before)
  if (!role && meant === 'slip') return
  followAccess(context.everything, role, before)
  if (!before) return
  endPickUps(context, role, before)
  forgetNews(context.everything, role, before)
}

function schoolChanged(context: Context, school: School | undefined, before: School | undefined) {
  const { everything: store } = context
  if (!school || !before) return
  if (school.currYear !== before.currYear) {
    turnYear(store, school._id)
    rankAnew(store)
    tellOfNewYear(store, school)
    approveNewYear(store, school._id, school.currYear)
    store.atEnd(tellOfAllBuses)
  }
  followBeginning(store, school, before)
  if (isOn('approvalFirst', { school: before }) && !isOn('approvalFirst', { school })) tellOfWaiting(store, school._id)
}

const differ = <T>(one: T, other: T, fields: readonly (keyof T)[]) =>
  fields.some(field => !isDeepStrictEqual(one[field], other[field]))

export const rules = [
  rule(Students, { follow: studentChanged }),
  rule(Employees, { follow: employeeChanged }),
  rule(EmployeeLeaves, { follow: leaveChanged }),
  rule(EmployeeDays, { follow: staffDayChanged }),
  rule(Classes, { follow: classChanged }),
  rule(RoleRecords, { follow: roleChanged }),
  rule(Schools, { follow: schoolChanged }),
]
