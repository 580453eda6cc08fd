/*
 * Gives the rows of the school's tabular lists their types. The constant arrays name the columns,
 * and `(typeof …)[number]` turns the same names into the keys picked from the record types. So a
 * name added to an array widens its row type too, and one that the record lacks doesn't compile.
 */
import type { Classyear } from '../classes/classyear.ts'
import type { CalendarDate } from '../days.ts'
import type { Teacher } from '../people/employee.ts'
import type { Student } from '../people/student.ts'

/** The rows of the school's lists. All are flat: what is a list in the record is one text here. */

export interface List<Row> {
  rlist?: Row[]
}

export const studentFields = [
  'studentID',
  'admissionNo',
  'otherID',
  'studentName',
  'dob',
  'doj',
  'dol',
  'tc',
  'status',
  'aadharID',
  'emisNo',
  'gender',
  'studentMobileNo',
  'mailID',
  'address',
  'bg',
  'com',
  'caste',
  'casteCertificateNo',
  'rel',
  'nat',
  'mt',
  'sType',
  'siblingDetails',
] as const

type ContactField = 'name' | 'relationship' | 'mobile' | 'phone' | 'qual' | 'occu' | 'mail' | 'address'

/**
 * The template key pairs each contact field with 1 and 2, giving `name1`, `name2`, `mobile1` and
 * so on: two contacts side by side in one flat row. `Partial` spans the whole intersection, so
 * readers must expect any column to be absent.
 */
export type StudentRow = Partial<
  Pick<Student, (typeof studentFields)[number]> &
    Record<`${ContactField}${1 | 2}` | 'currClasses' | 'currClasses1' | 'oldClasses', string>
>

export const employeeFields = [
  'teacherID',
  'empID',
  'teacherName',
  'dob',
  'doj',
  'status',
  'gender',
  'address',
  'mailID',
  'designation',
  'otherRole',
  'mStatus',
  'Contact',
  'Relation',
  'Rmobno',
  'grad',
  'hgrad',
] as const
export type EmployeeRow = Pick<Teacher, (typeof employeeFields)[number]>

export const classFields = ['class1', 'section', 'typeOfClass', 'classDescription', 'status', 'year'] as const

/** The lists in it are markup. */
export type ClassRow = Pick<Classyear, (typeof classFields)[number]> &
  Partial<Record<'studentList' | 'termList' | 'subList' | 'classTeacher', string>>

export interface SmsRow {
  month: string
  day1: CalendarDate
  type: string
  count: number
  creationDt: string
}
