import {
  answers,
  calendarDate,
  classId,
  day,
  form,
  id,
  listOf,
  longText,
  method,
  object,
  oneOf,
  publication,
  school,
  studentId,
  text,
  textUpTo,
  unheeded,
  yesNo,
} from '../args.ts'
import type { ChartConfig } from '../charts.ts'
import type { CalendarDate } from '../days.ts'
import { schemaStudentLeave } from './leave.ts'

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

const mark = object({ _id: studentId, checked: yesNo, checkedN: yesNo, checkedN1: textUpTo(10), checkedN2: yesNo })

export const methods = {
  absCheckToday: method([school, classId, calendarDate], answers<AttendanceToday>()),
  /** The sheet to fill in. */
  absCheck: method([school, classId, day, text, text], answers<AttendanceSheet>()),
  absRecord: method([school, classId, day, listOf(mark), text, text]),
  clsAbs: method([classId], answers<ClassAnalytics>()),
  /** The student's last hundred absences, the latest first, or an empty list where there are none. */
  stdAbs: method([studentId], answers<StudentAbsences | []>()),
  /** Asks for leave in each of the chosen classes. */
  leaveStudentApply: method([form(schemaStudentLeave)]),
  // Who comments, takes back or approves is told for the record; services go by the session instead.
  addCommentL: method([id, longText, unheeded]),
  /** Takes a request back, unless it has been approved. */
  stdLeaveDel: method([id, oneOf(true), unheeded]),
  approveStudLeave: method([id, longText, unheeded]),
}

export const publications = {
  /** Attendance taken of a class. */
  abscls: publication([classId]),
  /** All that was asked for a student's leave. */
  leaveAppsStudent: publication([school, studentId]),
  /** Requests for leave that wait in a class. */
  studLvRqsts: publication([school, classId]),
}
