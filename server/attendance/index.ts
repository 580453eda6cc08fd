/*
 * Gathers the rules and the student and staff modules of attendance as whole namespaces in one
 * list; a new module has to be imported and added here.
 */
import * as rules from './rules.ts'
import * as staffAttendance from './staff/attendance.ts'
import * as staffLeave from './staff/leave.ts'
import * as history from './students/history.ts'
import * as studentLeave from './students/leave.ts'
import * as reports from './students/reports.ts'
import * as taking from './students/taking.ts'
import * as telling from './students/telling.ts'

export default [rules, taking, telling, history, reports, studentLeave, staffAttendance, staffLeave]
