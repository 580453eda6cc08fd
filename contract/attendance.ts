import type { ChartConfig } from './charts.ts'

/** A calendar date as a date input gives it: "2026-06-01". */
export type Day = string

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
  leaveStartDate: Date
  leaveEndDate: Date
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

export interface AttendanceMethods {
  absCheckToday(school: string, classId: string, today: Date): AttendanceToday
  /** The sheet to fill in. */
  absCheck(school: string, classId: string, date: Day, subject: string, classType: string): AttendanceSheet
  absRecord(school: string, classId: string, date: Day, marks: Mark[], subject: string, classType: string): void
  clsAbs(classId: string): ClassAnalytics
}

export interface AttendancePublications {
  /** Attendance taken of a class. */
  abscls(classId: string): void
}
