import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { StudentLeaves } from '../../../contract/attendance/kinds.ts'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { type Classyear, isRoute } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { type AnyDay, dayAt, formatDay, isWithin } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import type { Selector } from '../../../contract/query.ts'
import { isKnownParent } from '../../core/outgoing/reach.ts'
import type { Records } from '../../core/records/records.ts'
import type { Context } from '../../core/rights/access.ts'
import { dated } from '../days.ts'

/** Which children are on leave on a day: from school, a group or a bus, and as far as the school was told. */

export const isMain = (store: Records, classId: string) => store.get(Classes, classId)?.typeOfClass === 'Main'

const leavesOf = (store: Records, of: Selector<StudentLeaveRequest>) =>
  store.find(StudentLeaves, of).filter(leave => !leave.isRevoked)

/** For whoever goes by a leave: the child may come after all. */
export const commentsOn = ({ comment = [] }: StudentLeaveRequest) =>
  comment.map(each => `${each.commentedBy} on ${formatDay(dayAt(each.commentDateTime))}: ${each.comment}`)

/** The requests of those who are in the class on that day. Leave from one main class holds in the next one too. */
export function leavesIn(store: Records, aClass: Classyear, day: AnyDay) {
  const concerns = ({ cls, selectClass }: StudentLeaveRequest) =>
    cls === aClass._id || (isMain(store, aClass._id) && isMain(store, cls) && !selectClass.includes(aClass._id))
  const students = presentOn(aClass, day).map(each => each._id!)
  return leavesOf(store, { studentID: { $in: students } }).filter(concerns)
}

/** Why a child is away, or with the nurse, is for the family and the class; a teacher who has put the child there has to wait for the office. */
export const isToldOf = (
  { is, isOwnStudent, opensClass }: Context,
  aClass: Classyear,
  { studentID }: Pick<StudentLeaveRequest, 'studentID'>,
) =>
  isOwnStudent(studentID) ||
  is(studentOffice) ||
  (opensClass(aClass._id, 'staff') && !aClass.studentList?.find(line => line._id === studentID)?.enteredBy)

const onDay = (leaves: StudentLeaveRequest[], day: AnyDay) =>
  leaves.flatMap(dated).filter(leave => isWithin(day, leave.leaveStartDate, leave.leaveEndDate))

/** Who is on leave on a day, as far as the class was told. */
export const leavesOn = (store: Records, aClass: Classyear, day: AnyDay) => onDay(leavesIn(store, aClass, day), day)

/**
 * Until it is approved, only a parent's or a teacher's request is a word to the school. His parents may not know what a student
 * asks for himself, nor what somebody has asked who was given access to the wrong child. An id that is gone was perhaps only lost.
 */
export function isVouchedFor(store: Records, { leaveStatus, studentID, creationId }: StudentLeaveRequest) {
  if (leaveStatus === 'approved' || !store.get(Accounts, creationId)) return true
  const role = store.first(RoleRecords, { userId: creationId })
  return !!role?.employee || isKnownParent(store, creationId!, store.need(Students, studentID))
}

/** What the school was told of a student's leave on a day. */
const vouchedOn = (store: Records, studentID: string, day: AnyDay) =>
  onDay(leavesOf(store, { studentID }), day).filter(leave => isVouchedFor(store, leave))

/** Whether that is leave from school, and not only from a club or a bus. */
export const isExcused = (store: Records, studentID: string, day: AnyDay) =>
  vouchedOn(store, studentID, day).some(leave => isMain(store, leave.cls))

/** The leave of a passenger on that day: from school, from this bus, or from one that the child no longer takes by then. */
export function leavesFromBus(store: Records, route: Classyear, studentID: string, day: AnyDay) {
  const holdsHere = (cls: string) => {
    const from = store.get(Classes, cls)
    if (!from || !isRoute(from) || cls === route._id) return cls === route._id || isMain(store, cls)
    return from.year !== route.year || !presentOn(from, day).some(line => line._id === studentID)
  }
  return vouchedOn(store, studentID, day).filter(leave => holdsHere(leave.cls))
}

/** Whether a class knows of these days. Both parents may think of it, and a second request would still stand without the first. */
export const isKnown = (store: Records, { studentID, cls, ...asked }: StudentLeaveRequest) =>
  leavesOf(store, { studentID, cls })
    .filter(leave => isVouchedFor(store, leave))
    .flatMap(dated)
    .some(({ leaveStartDate: from, leaveEndDate: to }) =>
      dated(asked).every(days => isWithin(days.leaveStartDate, from, to) && isWithin(days.leaveEndDate, from, to)),
    )
