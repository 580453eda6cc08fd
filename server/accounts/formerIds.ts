import { OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { Employees } from '../../contract/people/kinds.ts'
import type { Selector } from '../../contract/query.ts'
import type { Records } from '../core/records/records.ts'
import { ownerId, studentKeysOf } from './owners.ts'

/**
 * What was written under a deleted id still counts as that employee's own. What was asked of the office goes on under the person's
 * next id, which then hears of the answer.
 */

export function keepWritings(store: Records, role: UsrRole) {
  const employee = role.employee && store.get(Employees, `${role.schoolId}-${role.employeeId}`)
  if (employee) store.update(Employees, employee._id, { addToSet: { formerIds: role.userId } })
  const persons = studentKeysOf(role).flatMap(id => ownerId(store, role, id) || [])
  for (const { _id } of store.find(OfficeRequests, { creationId: role.userId }))
    store.update(OfficeRequests, _id, { set: { persons } })
}

export function takeUpRequests(store: Records, creationId: string, whose: Selector<OfficeRequest>) {
  for (const { _id } of store.find(OfficeRequests, whose))
    store.update(OfficeRequests, _id, { set: { creationId }, unset: ['persons'] })
}
