import { pick } from 'valibot'
import { clTObj } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import { type Day, joining, soon } from '../days.ts'
import { day, hidden, list, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Selector } from '../query.ts'
import { SchemasteacherForm } from './employee.ts'
import { StudentSchema } from './student.ts'

/** What the office enters about students and employees, beside their records. */

const student = pick(StudentSchema, [
  'schoolID',
  'admissionNo',
  'studentID',
  'studentName',
  'otherID',
  'gender',
  'doj',
  'studentMobileNo',
  'contact',
  'status',
  'dol',
])
export const NewStudent = record(student.entries)
export type NewStudent = RecordOf<typeof NewStudent>

const employee = pick(SchemasteacherForm, ['teacherID', 'empID', 'teacherName', 'gender', 'doj', 'status', 'dol'])
export const NewEmployee = record({ schoolID: required(SchemasteacherForm.entries.schoolID), ...employee.entries })
export type NewEmployee = RecordOf<typeof NewEmployee>

/** Looks for somebody's record. */
type Find = (who: Selector) => unknown

/** Whether somebody in the school has this value in this field already. */
const takenBy =
  (find: Find, schoolID: string | undefined) =>
  (field: string, value = '') =>
    !!find({ schoolID, [field]: { $alike: value.trim() } })

/** The first objection that holds, by the field that it is about. */
function firstOf(objections: [field: string, holds: boolean, text: string][]) {
  const found = objections.find(([, holds]) => holds)
  return found && { [found[0]]: found[2] }
}

export function objectionToStudent(entered: Partial<NewStudent>, find: Find) {
  const taken = takenBy(find, entered.schoolID)
  const id = entered.studentID?.trim() ?? ''
  return firstOf([
    ['studentID', taken('studentID', id), 'ID already exists!'],
    ['admissionNo', taken('admissionNo', entered.admissionNo), 'Admission No already exists!'],
    ['studentID', !id, 'studentID cannot be blank!'],
    ['studentID', /\s/.test(id), 'studentID cannot have spaces!'],
    ['dol', !entered.status && !entered.dol, 'Date of leaving is required!'],
  ])
}

export function objectionToEmployee(entered: Partial<NewEmployee>, find: Find) {
  const taken = takenBy(find, entered.schoolID)
  const id = entered.teacherID?.trim() ?? ''
  return firstOf([
    ['teacherID', taken('teacherID', id), 'Employee ID already exists!'],
    ['teacherID', !id, 'Employee ID cannot be blank!'],
    ['teacherID', /\s/.test(id), 'Employee ID cannot have spaces!'],
    ['empID', taken('empID', entered.empID), 'Alternate ID already exists!'],
    ['dol', !entered.status && !entered.dol, 'Date of leaving is required!'],
  ])
}

/** Whom an action is about: the id of the record, and the school's code. */
const selected = { idSelected: required(text('', hidden)), schoolID: text('', hidden) }

export const StudentActionSchema = record({
  groupsName: text('Select Group/Class', { input: 'search' }),
  rollNo: text('Roll No'),
  joinDate: day('Start Date', joining),
  feeTemplate: text('Select Fee', {
    input: 'search',
    hint: 'Only the chosen one is charged; without a choice, all that the class has.',
  }),
  lastDate: day('Last day at School', soon),
  tc: text('Transfer Certificate'),
  ...selected,
})
export type StudentAction = RecordOf<typeof StudentActionSchema>

export const EmpActionSchema = record({
  joinDate: day('Start Date', joining),
  classTeacher: clTObj.entries.headTeacher,
  groupsName: list(text(), 'Select Group/Class', { input: 'search' }),
  lastDate: day('Last Working Date', soon),
  ...selected,
})
export type EmployeeAction = RecordOf<typeof EmpActionSchema>

export const EmpDeptLocSchema = record({
  department: text('Department', { input: 'select', choices: { pick: 'schlDept' } }),
  location: text('Location', { input: 'select', choices: { pick: 'schlLoc' } }),
  dt: required(day('Date Valid From', soon)),
  id: required(text('', hidden)),
  schoolID: text('', hidden),
})

/** Where an employee works, from one day to another. */
export interface Posting extends Doc {
  schoolID: string
  /** The employee's record. */
  id: string
  idName: string
  deptId?: string
  deptDesc?: string
  locId?: string
  locDesc?: string
  sDt: Day
  /** The day before the next one begins. */
  eDt?: Day
  active: 'Y' | 'N'
  upDt: Date
}
export const Postings = kind('TeacherDetail', {}, 'schoolID', shaped<Posting>())

/** The number of a student or employee whose record was deleted. It stays with the server. */
interface DeletedNumber {
  _id: string
  type: 'deletedNumber'
  schoolID: string
  of: 'Student' | 'Teacher'
  number: string
}

export const DeletedNumbers = kind('SchoolOther', { type: 'deletedNumber' }, 'schoolID', shaped<DeletedNumber>())
