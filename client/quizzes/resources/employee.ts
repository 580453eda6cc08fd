import { routeName } from '../../core/navigation/router.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'

/** Whose resources show: those of the employee whose home stands beside them, or of the one in context, or the own. */
export const employeeInContext = () => (routeName() === 'staffres' ? state.sselet : state.empId) ?? ownEmployee()
