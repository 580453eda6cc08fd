import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** A meeting of two. Employees stand in it with the ids of their records. */
interface Meeting extends Doc {
  schoolId: string
  status: 'Scheduled' | 'Completed'
  startDtTime: Date
  endDtTime?: Date
  /** How and where, and the address of a video conference. */
  meetInfo?: string
  meetingURL?: string
  /** What was discussed, formatted: for the school's side only. */
  notes?: string
  /** Who set it up: id in the school, account and name. */
  creationId?: string
  creationUId: string
  creationBy?: string
  modiId?: string
  modiUId?: string
  modiBy?: string
}

/** Of an employee with a student. */
export interface StudentMeeting extends Meeting {
  staffIdKey?: string
  studentIdKey: string
  studentId: string
  studentName: string
  classId: string
  /** The class as people read it: "5 A(2026)". */
  classIdp: string
}
export const StudentMeetings = kind('OneOnOne', {}, 'schoolId', shaped<StudentMeeting>())

/** Of a manager with an employee. */
export interface StaffMeeting extends Meeting {
  mgrIdKey?: string
  staffIdKey: string
  staffId: string
  staffName: string
}
export const StaffMeetings = kind('OneOnOneStaff', {}, 'schoolId', shaped<StaffMeeting>())

/** Who can be asked for feedback, and about what: the school, a teacher, a student or oneself. */
export const feedbackBy = {
  student: ['sklStudent', 'teachStudent', 'stdStudent', 'stdSelf'],
  parent: ['sklParent', 'teachParent', 'stdParent'],
  teacher: ['sklTeacher', 'teachTeacher', 'stdTeacher', 'teachSelf'],
} as const

type Feedback = (typeof feedbackBy)[keyof typeof feedbackBy][number]

/** A campaign that asks the people around a class for feedback. */
export interface ClassFeedback extends Doc, Partial<Record<Feedback, boolean>> {
  type: 'ptm'
  schoolId: string
  code: string
  desc: string
  classId: string
  class1: string
  section?: string
  year: string
  startDate: CalendarDate
  endDate: CalendarDate
  createdDt: Date
  createdId: string
  /** It is open to those whom it asks. */
  launch?: boolean
}
export const FeedbackRounds = kind('Classptm', { type: 'ptm' }, 'schoolId', shaped<ClassFeedback>())
