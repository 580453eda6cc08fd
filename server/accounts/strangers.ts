import { rolesOf } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { outdated } from '../../contract/people/userIds.ts'
import { notify, tellKeepersOfIds, usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { endGivenPasswords } from './credentials.ts'
import { accountCalled, studentKeysOf, studentsLost, studentsOf } from './members.ts'
import { idsFor, idsOfEmployee, idsOfStudent, noteOwner, tellEmployee, tellParents } from './owners.ts'
import { assignRoles, withdrawRoles } from './roleLists.ts'

/** Accounts that a slip has let in: a wrong child in the roles, or a number that stood on the wrong record. */

type Person = Student | Teacher

export const idsOn = (context: Context, record: Person) =>
  'teacherID' in record ? idsOfEmployee(context, record) : idsOfStudent(context, record)

/** Takes a record from those whom the office leaves out when it writes the list of its user ids. That list itself is never stored. */
export function shutOut(context: Context, record: Person, before: Person | undefined) {
  if (!before || record.idWithAccess === before.idWithAccess) return {}
  for (const { userId } of idsOn(context, before))
    if (!record.idWithAccess?.some(each => each.userId === userId)) takeFrom(context, userId, before)
  return { idWithAccess: undefined }
}

function takeFrom({ everything: store, asker }: Context, userId: string, record: Person) {
  if ('teacherID' in record && userId === asker.userId)
    throw wrong('Only another administrator can take this role from you.')
  const before = store.first(RoleRecords, { userId })!
  const left = { ...rolesBeside(before, record), oDate: new Date() }
  if (rolesOf(left).length) assignRoles(store, left)
  else withdrawRoles(store, store.need(Accounts, userId))
  undoSlip(store, before)
}

function rolesBeside({ _id, alist, ...role }: UsrRole, record: Person) {
  const { userId, schoolId, parent, parentOf = [] } = role
  if ('teacherID' in record) return { userId, schoolId, parent, parentOf }
  const others = parentOf.filter(id => id !== record.studentID)
  return { ...role, student: false, parent: others.length > 0, parentOf: others }
}

/** What came of a wrong access goes with it. Whoever had read of that one hears that it is gone. */
export function undoSlip(store: Records, before: UsrRole) {
  const { userId, schoolId, employeeId = '' } = before
  const [username, now] = [accountCalled(store, userId), store.first(RoleRecords, { userId })]
  for (const student of studentsOf(store, before))
    if (!studentKeysOf(now).includes(student._id)) noteOwner(store, userId, student, undefined)
  const text = `${username} is no longer a user id of yours: the school has corrected that.`
  if (tellEmployee(store, before, now, text)) endGivenPasswords(store, schoolId, employeeId, userId)
  tellParents(
    store,
    userId,
    studentsLost(before, now),
    name => `${username} doesn’t see the pages of ${name} any more: the school has corrected that.`,
  )
}

/** Whoever changes an employee's numbers and isn't to decide on user ids leaves that to the administrators. */
export function passOnOutdated({ everything: store, asker, is }: Context, employee: Teacher, before: Teacher) {
  if (is(['admin'])) return
  const { _id, schoolID: schoolId = '', teacherName } = employee
  // Who comes with a new number of her own is no stranger.
  const others = idsFor(store, before).filter(({ userId }) => userId !== asker.userId)
  for (const { username, way } of outdated({ ...before, idWithAccess: others }, employee)) {
    const text = `${way} is no longer on the record of ${teacherName}. The user id ${username} came in by it, and stays.`
    tellKeepersOfIds(store, schoolId, `${text} If it is somebody else’s, please take that role away.`)
    const question = `${text} If it isn’t yours, please tell the office.`
    notify(store, usersOfEmployee(store, _id), { schoolId, text: question })
  }
}
