export { StudentLeaves } from './leave.ts'
export { AbsenceNotes, AttendanceDays } from './records.ts'
