import type { Doc } from '../collections.ts'
import { kind, shaped } from '../kind.ts'

/** A day as charts name it, and what was counted on it. */
type Counted<T> = { day: string } & T

/** What a school's management sees at a glance. The service counts it every night. */
export interface SchoolFigures extends Doc {
  type: 'B'
  schoolID: string
  currYear?: string
  studentNos: number
  activeStudentNos: number
  /** Active, and in no class. */
  unallocStudents: { studentID: string; name?: string; admissionNo: string }[]
  teacherNos: number
  activeTeacherNos: number
  unallocTeachers: { teacherID: string; empID: string; teacherName: string }[]
  NoOfClasses: number
  NoOfActiveClasses: number
  NoOfActiveMainC: number
  NoOfActiveBusC: number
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
    /** By kind of request. */
    reqList?: Record<string, number>
    eleaveAppr?: number
    msg?: Counted<{ stat: { msgs?: number; sms?: number; notifications?: number } }>[]
    abslist?: Counted<{ count: number }>[]
  }
}
export const Figures = kind('AdminDash', { type: 'B' }, 'schoolID', shaped<SchoolFigures>())
