import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { kind, shaped } from '../kind.ts'
import type { Mark } from './calls.ts'

/** Temperature and mask are part of the protocol, though no screen asks for them. */
export const marked = (_id: string, checked: boolean, checkedN = false): Mark => ({
  _id,
  checked,
  checkedN,
  checkedN1: '98.2',
  checkedN2: true,
})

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
