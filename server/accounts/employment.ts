import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { tellKeepersOfIds } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { endGivenPasswords, giverOf, resumeGivenPasswords } from './givenPasswords.ts'
import { asParent, assignRoles } from './roleLists.ts'

/** What an employee's accounts are for the school begins and ends with the employment. */

const administratorsBeside = (store: Records, schoolId: string, employeeId: string) =>
  store.find(RoleRecords, { schoolId, admin: true, employeeId: { $ne: employeeId } })

/** Otherwise managers could remove administrators by way of their records, and a school could lose its last one. */
export function assertMayLeave({ everything, asker, is }: Context, { schoolID = '', teacherID }: Teacher) {
  // Where the last day was noted in advance, this happens at night, when nobody can appoint another one.
  if (!asker.userId) return
  if (!everything.first(RoleRecords, { schoolId: schoolID, employeeId: teacherID, admin: true })) return
  if (!is(['admin'])) throw wrong('Only an administrator can make an administrator leave.')
  if (!administratorsBeside(everything, schoolID, teacherID).length)
    throw wrong('This is the school’s last administrator. Please appoint another one first.')
}

/**
 * What an account is for the school ends with the employment; a parent stays one. So does an administrator who has become
 * the last since the day of leaving was noted.
 */
export function endEmployment(store: Records, schoolId: string, employeeId: string) {
  const isNeeded = !administratorsBeside(store, schoolId, employeeId).length
  if (!isNeeded) endGivenPasswords(store, schoolId, giverOf(store, schoolId, employeeId))
  for (const { alist, ...role } of store.find(RoleRecords, { schoolId, employeeId })) {
    if (role.admin && isNeeded) continue
    store.update(Accounts, role.userId, { set: { worked: { ...role, oDate: new Date() } } })
    assignRoles(store, asParent(role))
  }
}

/** Once the employee is back, nothing of it is left: what the office decides from then on would be undone by the next return. */
function takeFormerAccounts(store: Records, schoolId: string, employeeId: string) {
  const accounts = store.find(Accounts, { 'worked.schoolId': schoolId, 'worked.employeeId': employeeId })
  for (const { _id } of accounts) store.update(Accounts, _id, { unset: ['worked'] })
  return accounts
}

/** Who is employed again gets another's work, perhaps: what the account may do is for the office to say. */
export function tellOfLostRoles(store: Records, { schoolID: schoolId = '', teacherID, teacherName }: Teacher) {
  const ids = takeFormerAccounts(store, schoolId, teacherID).flatMap(each => each.username ?? [])
  if (!ids.length) return
  const text = `${teacherName} is at the school again. Please give ${ids.join(' and ')} its roles: until then it opens nothing of the school.`
  tellKeepersOfIds(store, schoolId, text)
}

/** An employment that ended by a slip goes on, unless the account has meanwhile become somebody else's or another school's. */
export function resumeEmployment(store: Records, schoolId: string, employeeId: string) {
  for (const { _id: userId, worked } of takeFormerAccounts(store, schoolId, employeeId)) {
    const now = store.first(RoleRecords, { userId })
    if (now?.employee || (now && now.schoolId !== schoolId)) continue
    // Only an administrator makes one.
    const admin = worked!.admin && store.by?.is(['admin'])
    assignRoles(store, { ...worked!, admin, ...now })
  }
  resumeGivenPasswords(store, schoolId, giverOf(store, schoolId, employeeId))
}
