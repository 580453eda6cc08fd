import {
  answers,
  calendarDate,
  classId,
  day,
  either,
  employeeId,
  form,
  id,
  listOf,
  longText,
  method,
  moment,
  number,
  object,
  oneOf,
  optional,
  pair,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import type { ChartConfig } from '../charts.ts'
import type { CalendarDate } from '../days.ts'
import { meant } from '../meant.ts'
import { schemaStudentLeave } from './leave.ts'
import type {
  AbsenceOverview,
  AttendanceDetails,
  AttendanceGrid,
  AttendanceTotals,
  MissedAttendance,
  StaffAbsences,
} from './reports.ts'
import { attendTypes, type ListedEmployee, type StaffLine } from './staff.ts'
import {
  type EntitlementReportLine,
  type LeaveReportLine,
  schemaLeaveAdjustment,
  type TeacherLeaveEntitlement,
} from './staffLeave.ts'

/** One student in a roll call. */
export interface RollCallLine {
  _id: string
  studentID: string
  rollNo?: string
  studentName: string
  /** Present. */
  checked: boolean
  /** The absence was notified earlier. */
  checkedN: boolean
  /** To know before the marks count: the last that was recorded of its way, a stay in the infirmary, what was said on its leave. */
  notes?: string[]
}

export interface RollCall<Line = RollCallLine> {
  /** This date already has a record, and submitting replaces it. */
  pCheck: boolean
  /** That record, which can be removed where it was made by mistake. */
  record?: string
  aList: Line[]
  /** Why there is nobody on it. */
  empty?: string
  /** Tells what is recorded now from what was before. It goes back with the marks. */
  version?: string
}

export interface Mark {
  _id: string
  checked: boolean
  checkedN: boolean
  checkedN1: string
  checkedN2: boolean
  /** When it was made, where the roll call has been corrected since for somebody else. */
  at?: Date
  /** That the absence was notified is said by a request for leave, and holds as long as that does. */
  onLeave?: boolean
  /** The record by which the child had gone home, or come, where it was marked so for that alone. The mark holds as long as that does. */
  goneBy?: string
  cameBy?: string
}

/** One attendance taken, as tables show it. */
export interface AttendanceEntry {
  month: string
  subject: string
  classType: string
  total: number
  absence: number
  absentees: string
}

interface LeaveEntry {
  sid: string
  sname: string
  leaveNote: string
  leaveStartDate: CalendarDate
  leaveEndDate: CalendarDate
}

interface AttendanceToday {
  alist: AttendanceEntry[]
  hlist: LeaveEntry[]
  /** Ids of the students absent today. */
  aids: string[]
}

interface ClassAnalytics {
  /** Set when there is anything to show. */
  stat?: boolean
  charts: { title: string; data: ChartConfig }[]
  alist: AttendanceEntry[]
}

/** A student's absence, as tables show it. */
export interface AbsenceEntry {
  cdate: string
  classId: string
  subject: string
  classType: string
}

export interface StudentAbsences {
  /** The first is drawn. */
  charts?: ChartConfig[]
  alist: AbsenceEntry[]
}

const mark = object({ _id: studentId, checked: yesNo, checkedN: yesNo, checkedN1: textUpTo(10), checkedN2: yesNo })
const attendType = oneOf(...attendTypes)
const staffMark = object({ _id: employeeId, checked: yesNo, attendType })

export const methods = {
  // Attendance of students
  absCheckToday: method([school, classId, calendarDate], answers<AttendanceToday>()),
  /** The roll call to fill in. */
  absCheck: method([school, classId, day, text, text], answers<RollCall>()),
  /** Marks made upon an outdated version are refused. */
  absRecord: method([school, classId, day, listOf(mark), text, text, optional(text)]),
  clsAbs: method([classId], answers<ClassAnalytics>()),
  /** The student's last hundred absences, the latest first, or an empty list where there are none. */
  stdAbs: method([studentId], answers<StudentAbsences | []>()),

  /** The school's absences of the last twelve months and thirty days. */
  schlAbs: method([], answers<AbsenceOverview>()),

  // Absence reports: of the school's main classes, or of the one class that is named
  schlAbs2: method([school, day, day], answers<MissedAttendance>()),
  /** The flags ask for the sections: by class, by date, by date with girls and boys. */
  schlAbs4: method([school, day, day, yesNo, yesNo, yesNo, optional(classId)], answers<AttendanceDetails>()),
  /** A flag in place of the class asks for the school's totals. */
  schlAbs5: method([school, day, day, either(yesNo, classId), optional(yesNo)], answers<AttendanceTotals>()),
  schlAbs6: method([school, day, day, optional(classId)], answers<AttendanceGrid[]>()),

  // Leave of students
  /** Asks for leave in each of the chosen classes. */
  leaveStudentApply: method([form(schemaStudentLeave)]),
  // Who comments, takes back or approves is told for the record; services go by the session instead.
  addCommentL: method([id, longText, unheeded]),
  /** Takes a request back, unless it has been approved. */
  stdLeaveDel: method([id, oneOf(true), unheeded]),
  /** An approval by mistake is taken back, with the note that says why. */
  approveStudLeave: method([id, longText, unheeded, optional(meant)]),

  // Attendance of employees
  staffAttendReg: method([employeeId, moment, pair(number, number), attendType], answers<string>()),
  staffAttendRegDel: method([id]),
  apprAttend: method([id]),
  absCheckTEachList: method([school], answers<ListedEmployee[]>()),
  absCheckE: method([school, day], answers<RollCall<StaffLine>>()),
  /** The text says why a day is recorded anew. The last is the roll call's version. */
  absRecordE: method([school, day, listOf(staffMark), text, unheeded, optional(text)]),
  /** Counts a day again. It is named three times: by its summary's id or "NA", as a date, and as "20260601". */
  attendReCalc: method([unheeded, calendarDate, unheeded]),
  empAbs: method([school, day, day, unheeded, unheeded], answers<StaffAbsences>()),

  // Leave of employees
  /** Gives all employees the year's types of leave. Adjustments and days taken stay. */
  calcAllLeave: method([object({ schoolId: school, year: textUpTo(4), query: oneOf('ALL') })]),
  leaveAdj: method([form(schemaLeaveAdjustment)]),
  /** The entitlements of the employee who made this request. */
  checkLeave: method([id], answers<TeacherLeaveEntitlement[]>()),
  approveLeave: method([id, was], answers<string>()),
  rejectLeave: method([id, was], answers<string>()),
  cancelLeave: method([id], answers<string>()),
  /** Requests that touch a period; then the flags for those that wait, are approved, are rejected, and for all. */
  getleaveApplicationsRep: method(
    [school, object({ aa1: day, aa2: day, aa3: yesNo, aa4: yesNo, aa5: yesNo, aa6: yesNo })],
    answers<{ rlist: LeaveReportLine[]; dt: { fdt: string; tdt: string } }>(),
  ),
  /** Of a year; without one, of the present. */
  getleaveApplicationsEnt: method([school, text], answers<{ rlist: EntitlementReportLine[]; dt: string }>()),
}

export const publications = {
  /** Attendance taken of a class. */
  abscls: publication([classId]),
  /** The school's classes and subjects, to take attendance of any. */
  attendListCls: publication([]),
  /** Attendance taken in the school on a date. */
  attendList: publication([calendarDate]),
  /** All that was asked for a student's leave. */
  leaveAppsStudent: publication([school, studentId]),
  /** Requests for leave that wait in a class, or in "ALL". */
  studLvRqsts: publication([school, classId]),
  /** An employee's last hundred registrations and recorded days. */
  attendReg: publication([school, employeeId]),
  /** The summaries of the staff's days. */
  empattend: publication([]),
  /** Registrations and recorded days of all employees on a date. */
  empattendlist: publication([calendarDate]),
  /** The types of leave, and the requests and entitlements that the asker may see. */
  leaveApplicationsEmp: publication([school]),
  /** The employees' requests that the asker may decide on. */
  leaveApplications: publication([school]),
}
