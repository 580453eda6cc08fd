import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { EmployeeDays, EmployeeLeaves } from '../../../contract/attendance/kinds.ts'
import { forDateOf } from '../../../contract/attendance/staff.ts'
import { takeDay } from '../../../contract/attendance/staffLeave.ts'
import { today } from '../../../contract/days.ts'
import type { Records } from '../records/records.ts'
import { isLookedInto } from '../signIn/signIns.ts'

/** Who is there to see to what comes. */

/** Whether an employee is absent for the whole of a day: as it was recorded, or else by approved leave. */
export const isAbsent = (store: Records, teacherId: string, day = today()) =>
  store.first(EmployeeDays, { teacherId, forDate: forDateOf(day) })?.absence ??
  takeDay(store.find(EmployeeLeaves, { teacherId, status: 'approved' }), day)

/** Whether somebody sees to what comes today: signed in somewhere, and not absent. */
export function isThere(store: Records, userId: string) {
  const employee = store.first(RoleRecords, { userId })?.alist?.addInfo?.empIdf
  return isLookedInto(store.get(Accounts, userId)) && !(employee && isAbsent(store, employee))
}

export const inUse = (store: Records, userIds: readonly string[]) =>
  userIds.filter(id => isLookedInto(store.get(Accounts, id)))

/** Where none of the first is there, the others hear of it too. */
export const orAlso = (store: Records, first: string[], others: () => string[]) =>
  first.some(id => isThere(store, id)) ? first : [...new Set([...first, ...others()])]
