/*
 * Lists the resources of one employee together with those for all staff; each half of the selector
 * has its own subscription.
 */
import { numberIn } from '../../../contract/quizzes/resources.ts'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { employeeInContext } from './employee.ts'
import { ResourceList } from './ResourceList.tsx'

/** What one employee has got, and what all of the staff have. */
export default function StaffResource() {
  // Can be undefined; then numberIn gets an empty string and no Add button is offered.
  const employee = employeeInContext()
  return (
    <ResourceList
      of={{ $or: [{ rType: 'schoolStaff' }, { rType: 'staff', typeIdStaff: numberIn(employee ?? '') }] }}
      asked={[useSubscription('resList', 'staff', employee), useSubscription('resList', 'schoolStaff', state.school)]}
      add={employee ? 'loadResourceStaff' : undefined}
    />
  )
}
