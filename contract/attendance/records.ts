import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { kind, shaped } from '../kind.ts'
import type { Mark } from './calls.ts'

/** Attendance taken of a class on a date, for the day, half of it or one subject. */
export interface ClassAbsenceDay extends Doc {
  type: 'Absence'
  schoolId: string
  classId: string
  /** A moment within the date. */
  createdDt: CalendarDate
  /** When it was recorded, or last recorded anew. */
  takenAt: Date
  /** The account of whoever recorded it last. */
  takenBy?: string
  /** "All Day", "First Half", "Second Half", a subject, or "None". */
  subject: string
  classType: string
  marks: Mark[]
}
export const AttendanceDays = kind('ClassOther', { type: 'Absence' }, 'schoolId', shaped<ClassAbsenceDay>())

/** What an absence leaves on the student's own records. */
export interface AbsenceNote extends Doc {
  msgType: 'Absent'
  schoolId: string
  classId: string
  /** The id of the student's record. */
  studentID: string
  targetDate: CalendarDate
  abs: Pick<ClassAbsenceDay, 'subject' | 'classType'>
  msgFrom: string
  creationBy: string
  creationID: string
  creationDate: Date
}
export const AbsenceNotes = kind('StudentOther', { msgType: 'Absent' }, 'schoolId', shaped<AbsenceNote>())
