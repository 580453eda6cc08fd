import { management, type Role } from '../access.ts'

/** Who holds meetings with employees. */
export const leaders: readonly Role[] = ['primaryApprover', ...management]
