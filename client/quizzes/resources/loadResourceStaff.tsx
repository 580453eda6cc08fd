/*
 * Adds a resource for the employee in context, or for the user's own employee record without one.
 */
import { _ } from '../../core/texts/index.ts'
import { employeeInContext } from './employee.ts'
import { PersonalResource } from './ResourceForm.tsx'

export default function LoadResourceStaff() {
  return (
    <PersonalResource
      title={_('loadResourceStaff_0', 'Resource Insert (Staff)')}
      rType="staff"
      to={employeeInContext()}
    />
  )
}
