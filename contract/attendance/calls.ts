import type { ChartConfig } from '../charts.ts'
import type { CalendarDate, Day } from '../days.ts'
import type { LeaveApplication } from './leave.ts'

/** One student on the sheet to fill in. */
export interface SheetLine {
  _id: string
  studentID: string
  rollNo?: string
  studentName: string
  /** Present. */
  checked: boolean
  /** The absence was notified earlier. */
  checkedN: boolean
}

export interface AttendanceSheet {
  /** This date already has a record, and submitting replaces it. */
  pCheck: boolean
  aList: SheetLine[]
}

export interface Mark {
  _id: string
  checked: boolean
  checkedN: boolean
  /** Temperature and mask: part of the protocol, though no screen asks for them. */
  checkedN1: string
  checkedN2: boolean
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

export interface LeaveEntry {
  sid: string
  sname: string
  leaveNote: string
  leaveStartDate: CalendarDate
  leaveEndDate: CalendarDate
}

export interface AttendanceToday {
  alist: AttendanceEntry[]
  hlist: LeaveEntry[]
  /** Ids of the students absent today. */
  aids: string[]
}

export interface ClassAnalytics {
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

export interface AttendanceMethods {
  absCheckToday(school: string, classId: string, today: CalendarDate): AttendanceToday
  /** The sheet to fill in. */
  absCheck(school: string, classId: string, date: Day, subject: string, classType: string): AttendanceSheet
  absRecord(school: string, classId: string, date: Day, marks: Mark[], subject: string, classType: string): void
  clsAbs(classId: string): ClassAnalytics
  /** The student's last hundred absences, the latest first, or an empty list where there are none. */
  stdAbs(student: string): StudentAbsences | []
  /** Asks for leave in each of the chosen classes. */
  leaveStudentApply(request: LeaveApplication): void
  // Who comments, takes back or approves is told for the record; services go by the session instead.
  addCommentL(request: string, text: string, userName: string): void
  /** Takes a request back, unless it has been approved. */
  stdLeaveDel(request: string, sure: true, userName: string): void
  approveStudLeave(request: string, note: string, userName: string): void
}

export interface AttendancePublications {
  /** Attendance taken of a class. */
  abscls(classId: string): void
  /** A student's absences, each noted on the student's own records. */
  studentother(student: string, kind: 'Absent', role: string): void
  /** All that was asked for a student's leave. */
  leaveAppsStudent(school: string, student: string): void
  /** Requests for leave that wait in a class. */
  studLvRqsts(school: string, classId: string): void
}
