import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** A day as charts name it, and what was counted on it. */
type Counted<T> = { day: string } & T

export type NamedStudent = { studentID: string; name?: string; admissionNo: string }
export type NamedEmployee = { teacherID: string; empID: string; teacherName: string }
export type NamedClass = { class1: string; typeOfClass?: string; desc?: string }

/** What a school's management sees at a glance. The service counts it every night. */
export interface SchoolFigures extends Doc {
  type: 'B'
  schoolID: string
  currYear?: string
  studentNos: number
  activeStudentNos: number
  /** Active, and in no class. */
  unallocStudents: NamedStudent[]
  /** Inactive, and still in an active class. */
  wrongallocStudents: NamedStudent[]
  teacherNos: number
  activeTeacherNos: number
  unallocTeachers: NamedEmployee[]
  wrongallocTeachers: NamedEmployee[]
  NoOfClasses: number
  NoOfActiveClasses: number
  NoOfActiveMainC: number
  NoOfActiveBusC: number
  NoOfActiveOtherC: number
  /** Active classes of which something is amiss, which `desc` tells, and the others. */
  errorClass: NamedClass[]
  correctClass: (NamedClass & { capacity?: number; filled: number })[]
  /** Sign-ins: all, then of students, parents, employees, administrators, and of super, primary and backup approvers. */
  sklUsers: number
  sklUsersS: number
  sklUsersP: number
  sklUsersT: number
  sklUsersA: number
  sklUsersSA: number
  sklUsersPA: number
  sklUsersBA: number
  /** What waits for action, and the last days. */
  dash?: {
    sleaveAppr?: number
    /** By class. */
    sleave?: Record<string, number>
    adm?: number
    reqAppr?: number
    /** The day of the first of them. */
    reqSince?: Day
    /** By kind of request. */
    reqList?: Record<string, number>
    eleaveAppr?: number
    msg?: Counted<{ stat: { msgs?: number; sms?: number; notifications?: number } }>[]
    abslist?: Counted<{ count: number }>[]
  }
}
export const Figures = kind('AdminDash', { type: 'B' }, 'schoolID', shaped<SchoolFigures>())

/** A kind of message, and how many there were in each period. */
export type MessageSeries = { label: string; data: number[] }

/** The messages that a school has sent: as a table, by months (`m`) and by days (`d`). */
export interface MessageUsage {
  head1: string[]
  data1: (string | number)[][]
  mlabel: string[]
  mdata: MessageSeries[]
  dlabel: string[]
  ddata: MessageSeries[]
}
