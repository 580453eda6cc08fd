import type { Doc } from '../collections.ts'
import { type AnyDay, type CalendarDate, type Day, dayOf } from '../days.ts'
import { kind, shaped } from '../kind.ts'
import type { Teacher } from '../people/employee.ts'
import type { Position } from '../position.ts'

/** From where somebody works. */
export const attendTypes = ['OnSite', 'WFH', 'Training', 'OfficeWork', 'Other'] as const
export type AttendType = (typeof attendTypes)[number]

/** Staff attendance names its day without dashes: "20260601". */
export const forDateOf = (day: AnyDay) => dayOf(day).replaceAll('-', '')
export const dayFor = (forDate: string): Day => forDate.replace(/^(\d{4})(\d\d)/, '$1-$2-')

interface OfEmployeeOnDay extends Doc {
  schoolId: string
  teacherId: string
  forDate: string
  /** When it was recorded. */
  createdDt: Date
  /** None means on site. */
  attendType?: AttendType
}

/** An employee's own word of being at work, with the phone's position. */
export interface Registration extends OfEmployeeOnDay {
  gpsPos?: Position
  /** Kilometres from the school, if its place is known. */
  distFrom?: number
  approved?: boolean
}
export const Registrations = kind('TeacherAbs', {}, 'schoolId', shaped<Registration>())

/** Of several registrations on one day an approved one counts, or else the last. */
export const countingOf = (registrations: readonly Registration[] = []) =>
  registrations.toSorted((a, b) => +!!a.approved - +!!b.approved || +a.createdDt - +b.createdDt).at(-1)

/** What the school has recorded of an employee for a day. */
export interface TeacherAbsenceDay extends OfEmployeeOnDay {
  type: 'Absence'
  /** The employee was absent. */
  absence: boolean
}
export const EmployeeDays = kind('TeacherOther', { type: 'Absence' }, 'schoolId', shaped<TeacherAbsenceDay>())

/** What the employees' days of one date come to. */
export interface SchlAbsenceDay extends Doc {
  type: 'Absence'
  schoolID: string
  createdDt: CalendarDate
  /** Of how many employees the day is recorded. */
  total?: number
  absence?: number
  /** Each time that the roll call was submitted: by which employee and, from the second time on, why. */
  submitted: { by: string; at: Date; reason: string }[]
}
export const StaffDays = kind('SchoolOther', { type: 'Absence' }, 'schoolID', shaped<SchlAbsenceDay>())

export interface ListedEmployee extends Doc {
  teacherID: string
  empID: string
  teacherName: string
  doj?: CalendarDate
  /** None while the employee is in service. */
  dol?: CalendarDate
  earlier?: Teacher['earlier']
}

/** One employee in a roll call. */
export interface StaffLine extends ListedEmployee {
  attendType: AttendType
  /** Present. */
  checked: boolean
  /** Whether the employee has registered on that day. Left out where nobody has. */
  registered?: boolean
}
