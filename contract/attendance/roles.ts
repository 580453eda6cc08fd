import { management, type Role } from '../access.ts'

/** Who takes attendance of any class, decides on any student's leave and reads the school's absence reports. */
export const studentOffice: readonly Role[] = ['attendancestd', ...management]
/** Who takes the attendance of the employees. */
export const staffOffice: readonly Role[] = ['attendanceemp']
/** Who defines the employees' leave and decides on it. */
export const leaveOffice: readonly Role[] = ['admin', 'leaveappr']
