import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'

/** Whose resources show: those of the employee in context, or the own. */
export const employeeInContext = () => state.employee ?? ownEmployee()
