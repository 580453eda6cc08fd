import type { ColumnChart, DatasetChart } from '../charts.ts'
import { choice, lines, type RecordOf, record, text } from '../fields.ts'

/** What those who look after a school's user ids get to see of them. */

/** A line of the list of all ids. The short names say whether it is a student's, a parent's, an employee's and so on. */
export interface UserLine extends Record<'sid' | 'pid' | 'eid' | 'tid' | 'aid' | 'mid', boolean> {
  /** The id of the account. */
  rid: string
  username: string
  email: string
  studentId: string
  student: string
  employeeId: string
  employee: string
}

/** The account of a student, or of one of the parents. */
export interface LoginId {
  userid: string
  username: string
  email: string
  name: string
  lastlogin: string
  student: boolean
}

/** By the id of the student's record. */
export type ClassIds = Record<string, LoginId[]>

/** Whose account it is has to be shown by a code then. */
export const notKnown = { value: 'unknown', label: 'I don’t know' }

/** A student's contacts, of whom an account may be one. */
export interface OwnerChoices {
  /** The id of the student's record. */
  student: string
  studentName: string
  contacts: { value: string; label: string }[]
}

/** An account of which nobody has said so. */
export interface OpenOwner extends OwnerChoices {
  userId: string
  username: string
}

/** The office's word on one. */
export interface Owner extends Pick<OpenOwner, 'userId' | 'student'> {
  /** The id of the contact, or `notKnown`. */
  contact: string
}

export type Holder = 'Student' | 'Parent'

/** What a family's new id is called unless somebody says otherwise: "GRN-S1001P", and "GRN-S1001P2" for the other parent. */
export function familyUsername(studentId: string, holder: Holder, isTaken: (name: string) => boolean) {
  const name = studentId.replaceAll(',', '') + holder[0]
  let free = name
  for (let number = 2; isTaken(free); number++) free = name + number
  return free
}

export type Frequency = { chartid: string; data: DatasetChart }
export type Gauge = { chartid: string; tdata: ColumnChart }

/** How much the ids are used: by day, by class, and by what share of their holders. */
export type Analytics = Partial<
  Record<'studentFreq' | 'empFreq' | 'classAFreq' | 'classSFreq' | 'classPFreq', Frequency> &
    Record<'parentGauge' | 'studentGauge' | 'empGauge', Gauge>
>

export const BulkIds = record({
  type1: choice('Type(C/S)', [
    { value: 'C', label: 'C - Create user ids' },
    { value: 'S', label: 'S - Set passwords' },
  ]),
  list: lines('Data to load user id', 10),
  passset: text('Password', { secret: true }),
})
export type BulkIds = RecordOf<typeof BulkIds>
