export { StudentLeaves } from './leave.ts'
export { AbsenceNotes, AttendanceDays } from './records.ts'
export { EmployeeDays, Registrations, StaffDays } from './staff.ts'
export { EmployeeLeaves, Entitlements, LeaveTypes } from './staffLeave.ts'
