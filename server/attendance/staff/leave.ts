/*
 * Takes a request for staff leave from its first check to what a decision on it brings about.
 * checkRequest and asReceived judge and complete a new request; deciding builds the handlers that
 * approve, reject or cancel it, and these check everything first, then write the status, then book
 * entitlements and send or take back news. News hangs on the request's id, or on the employee's id
 * where absences are in doubt, so a later change can find and withdraw it. The reports and
 * publications towards the end read from the same records and change nothing.
 */
import { holds, offices, type Role, rolesOf } from '../../../contract/access.ts'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { EmployeeDays, EmployeeLeaves, Entitlements, LeaveTypes } from '../../../contract/attendance/kinds.ts'
import { leaveOffice } from '../../../contract/attendance/roles.ts'
import { dayFor } from '../../../contract/attendance/staff.ts'
import {
  firstDayOf,
  type LeaveStatus,
  leaveSteps,
  newestLeaves,
  otherLeave,
  schemaLeaveRequest,
  type TeacherLeaveRequest,
  takeDay,
  touches,
  whyKept,
} from '../../../contract/attendance/staffLeave.ts'
import { lackingOf } from '../../../contract/check.ts'
import { dayAt, dayOf, daysBetween, formatDay, isDay, isWithin, today } from '../../../contract/days.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { Employees } from '../../../contract/people/kinds.ts'
import { wasHereOn } from '../../../contract/people/person.ts'
import { compare } from '../../../contract/query.ts'
import { counted } from '../../../contract/words.ts'
import { holdersOf, notify, usersOfEmployee } from '../../core/outgoing/notify.ts'
import { notifyOnce, takeBackNews } from '../../core/outgoing/told.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, only, refuseFor, staff, wrong } from '../../core/rights/access.ts'
import { assertOn } from '../../core/rights/features.ts'
import { takeStep } from '../../core/rights/steps.ts'
import { signatureOf } from '../../core/rights/writer.ts'
import { assertStill } from '../../core/rights/writes.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { daysOfLeave, periodOf } from '../days.ts'
import { book, loadYear } from './entitlements.ts'

const office = only(leaveOffice)

/** Who is back at noon may leave again then. */
const isBefore = (one: TeacherLeaveRequest, other: TeacherLeaveRequest) => {
  // Leave without an end date ends on its first day. Both requests need a first day here, which
  // assertFree makes sure of before it compares them.
  const [end, start] = [one.leaveEndDate ?? firstDayOf(one)!, firstDayOf(other)!]
  return end < start || (end === start && !!one.endHalf && !!other.startHalf)
}

/** Each day of leave counts once: who asks for other days cancels the request that has them. */
function assertFree(store: Records, request: TeacherLeaveRequest, statuses: LeaveStatus[]) {
  // A request without dates takes no particular day, so it can't clash with another.
  if (!firstDayOf(request)) return
  // Two requests clash when neither is wholly before the other: 3 to 5 June clashes with 5 to 6
  // June, unless the first has endHalf and the second startHalf. The request's own id is left out,
  // as it would otherwise clash with itself once it is stored.
  const other = store
    .find(EmployeeLeaves, { teacherId: request.teacherId, status: { $in: statuses }, _id: { $ne: request._id } })
    .find(each => firstDayOf(each) && !isBefore(each, request) && !isBefore(request, each))
  if (other)
    throw wrong(
      `Leave ${daysOfLeave(other)} has been ${other.status === 'applied' ? 'asked for' : other.status} already. Cancel that request first.`,
    )
}

/**
 * otherLeave needs no record among the school's types, and a request that names no type is taken
 * as that.
 */
function assertType(store: Records, schoolID: string | undefined, code = otherLeave) {
  if (code !== otherLeave && !store.first(LeaveTypes, { schoolID, code }))
    throw wrong('The school has no such type of leave.')
}

/**
 * Throws at the first rule that the request breaks and writes nothing. The order matters: the
 * dates are known to be real days before they are compared as text and counted.
 */
export function checkRequest(context: Context, request: TeacherLeaveRequest) {
  const { store } = context
  assertOn(context, 'staffLeave')
  refuseFor(lackingOf(schemaLeaveRequest, request))
  const { schoolId, leaveType, leaveStartDate: from, leaveEndDate: to, startHalf, endHalf, effDays } = request
  assertType(store, schoolId, leaveType)
  if ([from, to].some(day => day && !isDay(day))) throw wrong('Date is incorrect')
  if (from && to && to < from) throw wrong('The leave would end before it starts.')
  if (effDays <= 0) throw wrong('Effective Days must be more than 0.')
  // Each half day at either end takes 0.5 off, so both together take off one day.
  const atWork = [startHalf, endHalf].filter(Boolean).length / 2
  // From 3 to 5 June with both halves set, 3 − 1 = 2 days are the most. A single day with both
  // would come to 0, hence the floor of 0.5. Without a start date there is no upper limit.
  const most = from && Math.max(0.5, daysBetween(from, to ?? from) + 1 - atWork)
  if (most && effDays > most)
    throw wrong(
      to || atWork
        ? `Effective Days can’t be more than ${counted(most, 'day')}, from start to end.`
        : 'Leave of more than a day needs a Leave End Date.',
    )
  // A school names its year after the calendar year in which it begins, or after that in which it ends.
  const [first, { currYear = '' }] = [firstDayOf(request), context.school()]
  // The years are compared as text, and a leave year is refused only if it is later than both the
  // first day's year and the school's current one. Leave from 2024-11-04 may count for 2025 if the
  // school's year is already 2025, but not while that is 2024.
  if (first && request.leaveYear > first.slice(0, 4) && request.leaveYear > currYear)
    throw wrong(`${formatDay(first)} is before the leave year ${request.leaveYear}.`)
  // A new request also gives way to one that still waits; on approval, deciding looks only at
  // leave that is approved.
  assertFree(store, request, ['applied', 'approved'])
}

/** What holds of a new request, whatever it says of itself. */
export const asReceived = (
  { store, asker, isEmployee }: Context,
  { teacherId, startHalf = false, endHalf = false }: TeacherLeaveRequest,
) => ({
  status: 'applied' as const,
  creationDate: new Date(),
  teacher: store.need(Employees, teacherId).teacherName,
  notedBy: isEmployee(teacherId) ? undefined : signatureOf(store, asker.userId!),
  startHalf,
  endHalf,
})

/** Whoever has left by then needs no answer, unless he comes back. */
function isNeeded(store: Records, request: TeacherLeaveRequest) {
  const employee = store.get(Employees, request.teacherId)
  // A request without dates is judged by the day on which it was made.
  const first = firstDayOf(request) ?? dayAt(request.creationDate)
  return !!(employee?.status || employee?.dol) && wasHereOn(first, employee)
}

/**
 * The status alone doesn't tell what waits: whether an answer is still needed depends on the
 * employee's record, so that is looked up for each request.
 */
export const waitingForOffice = (store: Records, schoolId: string, statuses: LeaveStatus[] = ['applied']) =>
  store.find(EmployeeLeaves, { schoolId, status: { $in: statuses } }).filter(request => isNeeded(store, request))

/** What waits of somebody who leaves or comes back. */
export function followEmployment(store: Records, teacherId: string) {
  // The request keeps its status either way and only the news comes or goes, so it is still there
  // to be answered if the employee comes back.
  for (const request of store.find(EmployeeLeaves, { teacherId, status: 'applied' }))
    if (isNeeded(store, request)) tellOffice(store, request)
    else takeBackNews(store, request._id)
}

/**
 * asReceived leaves notedBy empty where the employee asks for himself.
 */
const newsOf = ({ teacher, notedBy }: TeacherLeaveRequest) =>
  notedBy ? `${notedBy} has noted leave for ${teacher}` : `${teacher} has asked for leave`

/** Nobody decides on his own leave. */
export function tellOffice(store: Records, request: TeacherLeaveRequest, news = newsOf(request)) {
  const { _id: id, schoolId, teacherId } = request
  const own = store.find(RoleRecords, { 'alist.addInfo.empIdf': teacherId })
  // If one of the employee's own roles holds the leave office, the admins are told instead of the
  // approvers, and his own accounts are passed along as exceptions.
  const decides = own.some(role => holds(rolesOf(role), leaveOffice))
  const but = own.map(role => role.userId)
  // The request's id under `about` is what takeBackNews is later given to withdraw this.
  notifyOnce(store, holdersOf(store, schoolId, decides ? ['admin'] : ['leaveappr'], but), {
    schoolId,
    text: [news, daysOfLeave(request)].filter(Boolean).join(' '),
    opens: { page: 'staffLeaves' },
    about: { cache: EmployeeLeaves.cache, id },
  })
}

/**
 * Does something only if leaveappr is among the deserted roles. tellOffice then looks up the
 * holders anew for each waiting request, except those of the employee himself.
 */
export function passOnLeave(store: Records, { _id, schoolID: schoolId }: Teacher, deserted: readonly Role[]) {
  if (!deserted.includes('leaveappr')) return
  for (const request of waitingForOffice(store, schoolId!)) if (request.teacherId !== _id) tellOffice(store, request)
}

/**
 * Who is on leave is noted as absent, which may be wrong where that leave was cancelled. Whoever takes the attendance reads of the days
 * that no leave has now, for as long as they stand so.
 */
export function tellOfAbsences(store: Records, teacherId: string, isNews = false) {
  const leaves = store.find(EmployeeLeaves, { teacherId, status: { $in: ['approved', 'cancelled'] } })
  const approved = leaves.filter(leave => leave.status === 'approved')
  // A day is in doubt if some leave takes it but no approved one does. With 3 to 5 June cancelled
  // and 5 June approved by another request, absences on the 3rd and 4th are in doubt, and that on
  // the 5th isn't.
  const inDoubt = store
    .find(EmployeeDays, { teacherId, absence: true }, { sort: { forDate: 1 } })
    .map(({ forDate }) => dayFor(forDate))
    .filter(day => takeDay(leaves, day) && !takeDay(approved, day))
  const text = inDoubt.length
    ? `The leave of ${store.need(Employees, teacherId).teacherName} has been cancelled. Please check the attendance: absent on ${inDoubt.map(day => formatDay(day)).join(', ')}`
    : undefined
  // The earlier news goes first, also when no day is in doubt any more. Without isNews, a new text
  // is sent only if takeBackNews returned something truthy.
  const told = takeBackNews(store, teacherId, text)
  if (!text || !(isNews || told)) return
  // There is a first leave here, since a text needs a day that one of them takes.
  const { schoolId } = leaves[0]!
  notifyOnce(store, holdersOf(store, schoolId, ['attendanceemp']), {
    schoolId,
    text,
    opens: { page: 'staffAttendance' },
    about: { cache: Employees.cache, id: teacherId },
  })
}

/**
 * Makes the handler for one step. Every check that can refuse comes before the update, so a
 * refused step leaves the request, the entitlements and the news as they were.
 */
const deciding = (step: keyof typeof leaveSteps) =>
  staff((context, id: string, was?: Partial<TeacherLeaveRequest>) => {
    const { store, is, isEmployee } = context
    const request = store.need(EmployeeLeaves, id)
    const isOwn = isEmployee(request.teacherId)
    if (isOwn && step !== 'cancel' && is(leaveOffice)) throw wrong('Somebody else has to decide on your own leave.')
    // On his own leave even an approver acts as applicant. Whoever is neither applicant nor
    // approver goes to takeStep with no party at all.
    const parties = isOwn ? ['applicant'] : is(leaveOffice) ? ['approver'] : []
    const status = takeStep(leaveSteps, step, request.status, parties)
    assertStill(context, request, was)
    const refusal = isOwn && whyKept(request)
    if (refusal) throw wrong(refusal)
    // Things may have changed since the request was made: the employee may have left, or other
    // leave may have been approved for the same days.
    if (status === 'approved') {
      if (!isNeeded(store, request)) throw wrong(`${request.teacher} has left by then, and needs no leave.`)
      assertFree(store, request, ['approved'])
    }
    // From here on `status` is the new status and `request.status` is read as the former one, so
    // the update mustn't alter `request` itself.
    store.update(EmployeeLeaves, id, { set: { status } })
    // Entitlements and absences are touched only where approved leave begins or ends; rejecting a
    // request that was merely applied for skips both.
    if (status === 'approved' || request.status === 'approved') {
      book(store, request)
      // Approval runs this too, as it may settle days that were in doubt, but only a cancellation
      // may start such news.
      tellOfAbsences(store, request.teacherId, status === 'cancelled')
    }
    // The request has been dealt with, so the office needn't be asked about it any longer.
    takeBackNews(store, id)
    // Who decides on leave may have found somebody for those days.
    if (isOwn && request.status === 'approved')
      tellOffice(store, request, `${request.teacher} has cancelled the approved leave`)
    // Whoever cancels his own leave knows of it already.
    if (!isOwn)
      notify(store, usersOfEmployee(store, request.teacherId), {
        schoolId: request.schoolId,
        text: ['Your leave', daysOfLeave(request), `has been ${status}.`].filter(Boolean).join(' '),
        opens: { page: 'staffLeave', employee: request.teacherId },
        about: { cache: EmployeeLeaves.cache, id },
      })
    return `the leave of ${request.teacher}`
  })

/** As the lines of reports name an employee. */
function employeeNamed(store: Records, teacherId: string) {
  // If the employee's record is gone, the line stays in the report with the internal id and an
  // empty name.
  const { teacherID = teacherId, teacherName = '' } = store.get(Employees, teacherId) ?? {}
  return { teacherId, id: teacherID, name: teacherName }
}

export const methods: Handlers = {
  approveLeave: deciding('approve'),
  rejectLeave: deciding('reject'),
  cancelLeave: deciding('cancel'),

  checkLeave: office(({ store }, id) =>
    store.find(Entitlements, { teacherId: store.need(EmployeeLeaves, id).teacherId }, { sort: { year: -1 } }),
  ),

  calcAllLeave: office(({ store, school }, { schoolId, year }) => {
    // A school's year goes on into the next calendar year, and who joins then has leave of it too.
    const last = year < school().currYear! ? `${year}-12-31` : undefined
    // For 2024, while the school's year is 2025, whoever joined after 2024-12-31 is left out; for
    // the current year there is no such limit. Whoever has a leaving date must leave after 1
    // January of the year, and for the others the status decides.
    const employees = store
      .find(Employees, { schoolID: schoolId })
      .filter(({ status, doj, dol }) => (dol ? dayOf(dol) > `${year}-01-01` : status) && isWithin(doj, undefined, last))
    loadYear(store, schoolId, year, employees)
  }),

  leaveAdj: only(['admin'])(({ store }, { teacherId, leaveType, leaveYear, effDays }) => {
    // The school comes from the employee's record and not from the caller, so type and booking
    // belong to the same school.
    const { schoolID } = store.need(Employees, teacherId)
    assertType(store, schoolID, leaveType)
    book(store, { schoolId: schoolID!, teacherId, leaveYear, leaveType }, effDays)
  }),

  getleaveApplicationsRep: office(({ store }, _school, { aa1: from, aa2: to, aa3, aa4, aa5, aa6: all }) => {
    const { sDate, eDate } = periodOf(from, to)
    // Cancelled requests appear only when all are asked for.
    const wanted: Record<LeaveStatus, boolean> = { applied: aa3, approved: aa4, rejected: aa5, cancelled: false }
    const rlist = store
      .find(EmployeeLeaves, {}, { sort: { leaveStartDate: 1 } })
      .filter(request => all || wanted[request.status])
      // A request without dates goes by the day on which it was made.
      .filter(request => touches(request, from, to, dayAt(request.creationDate)))
      .map(request => ({ ...request, ...employeeNamed(store, request.teacherId) }))
    return { rlist, dt: { fdt: sDate, tdt: eDate } }
  }),

  getleaveApplicationsEnt: office(({ store, school }, _school, typed) => {
    const year = typed.trim() || school().currYear!
    if (!/^\d{4}$/.test(year)) throw wrong('A year has four digits.')
    // Each leave type of an employee becomes a line of its own. The line's own fields are spread
    // last and win over the name and year where they share a key.
    const rlist = store
      .find(Entitlements, { year })
      .flatMap(({ teacherId, leaveDetails }) =>
        leaveDetails.map(line => ({ ...employeeNamed(store, teacherId), year, ...line })),
      )
      .sort((a, b) => compare(a.id, b.id))
    return { rlist, dt: year }
  }),
}

/**
 * A function, so that today is worked out at each use and not once when the module loads.
 */
const notOver = () => ({ $or: [{ leaveStartDate: { $gte: today() } }, { leaveEndDate: { $gte: today() } }] })

/**
 * At the desk, an office other than that for leave gets an empty list instead of a refusal. The
 * two lists of approved leave may overlap.
 */
export const publications: Publishers = {
  leaveApplicationsEmp: staff(() => [records(LeaveTypes), records(EmployeeLeaves), records(Entitlements)]),
  // Every office has the way to the desk on its home.
  leaveApplications: only(offices)(({ is, store, school }) =>
    is(leaveOffice)
      ? [
          records(EmployeeLeaves, {
            _id: { $in: waitingForOffice(store, school()._id, ['applied', 'rejected']).map(each => each._id) },
          }),
          // What is still to be cancelled, and the newest of the others.
          records(EmployeeLeaves, { status: 'approved', ...notOver() }),
          records(EmployeeLeaves, { status: 'approved' }, { sort: { creationDate: -1 }, limit: newestLeaves }),
        ]
      : [],
  ),
}
