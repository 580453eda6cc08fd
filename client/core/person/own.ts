import { account } from '../service/connection.ts'
import { usrRole } from './session.ts'

/** The children, classes and employment of whoever is signed in. */
export const ownLists = () => usrRole.value?.alist?.addInfo

/** The id of that person's record as an employee. */
export const ownEmployee = () => ownLists()?.empIdf

/** Who acts and when, as the calls carry it after the record's id. */
export function signing() {
  const { empId = '', empName = '' } = ownLists() ?? {}
  return [account.value, empId, empName, new Date()] as const
}
