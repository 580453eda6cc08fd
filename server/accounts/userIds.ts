import { management } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { personOf } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { outdated, type Person } from '../../contract/people/userIds.ts'
import { notify, tellKeepersOfIds, usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { undoSlip } from './access.ts'
import { accountCalled } from './credentials.ts'
import { rolesFor } from './owners.ts'
import { asParent, assignRoles } from './roleLists.ts'

/**
 * The user ids that open a student's or an employee's record, as the office reads them there. A wrong number on it may have let in a
 * stranger, whom the office takes off the list.
 */

const isEmployee = (record: Person): record is Teacher => 'teacherID' in record

export const idsOn = (context: Context, record: Person) =>
  context.is(isEmployee(record) ? ['admin'] : management) ? allOn(context.store, record) : []

const allOn = (store: Records, record: Person) =>
  rolesFor(store, record).map(({ userId, student }) => {
    const user = store.get(Accounts, userId)
    const id = { userId, username: accountCalled(store, userId), way: user?.letInBy?.[record._id] }
    return isEmployee(record) ? id : { ...id, type: student ? record._id : (personOf(user, record)?._id ?? '') }
  })

/** Takes a record from those whom the office leaves out when it writes that list, which itself is never stored. */
export function shutOut(context: Context, record: Person, before: Person | undefined) {
  if (!before || record.idWithAccess === before.idWithAccess) return {}
  for (const { userId } of idsOn(context, before))
    if (!record.idWithAccess?.some(each => each.userId === userId)) takeFrom(context, userId, before)
  return { idWithAccess: undefined }
}

function takeFrom({ everything: store, asker }: Context, userId: string, record: Person) {
  if (isEmployee(record) && userId === asker.userId)
    throw wrong('Only another administrator can take this role from you.')
  const before = store.first(RoleRecords, { userId })!
  assignRoles(store, isEmployee(record) ? asParent(before) : without(record, before))
  undoSlip(store, before)
}

function without({ studentID }: Student, { _id, alist, ...role }: UsrRole) {
  const parentOf = role.parentOf?.filter(id => id !== studentID) ?? []
  return { ...role, student: false, parent: parentOf.length > 0, parentOf, oDate: new Date() }
}

/** Whoever changes an employee's numbers and isn't to decide on user ids leaves that to the administrators. */
export function passOnOutdated({ everything: store, asker, is }: Context, employee: Teacher, before: Teacher) {
  if (is(['admin'])) return
  const { _id, schoolID: schoolId = '', teacherName } = employee
  // Who comes with a new number of her own is no stranger.
  const others = allOn(store, before).filter(({ userId }) => userId !== asker.userId)
  for (const { username, way } of outdated({ ...before, idWithAccess: others }, employee)) {
    const text = `${way} is no longer on the record of ${teacherName}. The user id ${username} came in by it, and stays.`
    tellKeepersOfIds(store, schoolId, `${text} If it is somebody else’s, please take that role away.`)
    const question = `${text} If it isn’t yours, please tell the office.`
    notify(store, usersOfEmployee(store, _id), { schoolId, text: question })
  }
}
