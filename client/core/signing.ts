import { account } from './connection.ts'
import { usrRole } from './session.ts'

/** Who acts and when, as the calls carry it after the record's id. */
export function signing() {
  const { empId = '', empName = '' } = usrRole.value?.alist?.addInfo ?? {}
  return [account.value, empId, empName, new Date()] as const
}
