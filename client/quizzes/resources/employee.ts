import { ownEmployee } from '../../core/own.ts'
import { routeName } from '../../core/router.ts'
import { state } from '../../core/state.ts'

/** Whose resources show: those of the employee whose home stands beside them, or of the one in context, or the own. */
export const employeeInContext = () => (routeName() === 'staffres' ? state.sselet : state.empId) ?? ownEmployee()
