import type { EndedMembership } from '../classes/classyear.ts'
import { far, joining, past, soon } from '../days.ts'
import {
  anything,
  day,
  group,
  hidden,
  lines,
  list,
  number,
  record,
  required,
  StoredFile,
  schoolNumber,
  text,
  yesNo,
} from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'
import { earlierTimes } from './person.ts'
import { heldBadge } from './student.ts'

/** A class in which an employee works. */
export interface EmployeeClass {
  cls: string
  year: string
  type: string
  role: string
  status: boolean
}

export const SchemasteacherForm = record({
  schoolID: text('School Id', hidden),
  teacherID: required(schoolNumber('Employee Id')),
  empID: required(text('Alternate Id')),
  status: required(yesNo('Status(Active/Inactive)')),
  teacherName: required(text('Employee Name')),
  gender: text('Gender', { input: 'radio', choices: ['Male', 'Female', 'Other'] }),
  designation: text('Designation', { input: 'select', choices: { pick: 'empDsg' } }),
  otherRole: text('Employee Category', { input: 'select', choices: { pick: 'empCat' } }),
  dob: day('Date of Birth', { ...past, ...far }),
  doj: required(day('Date of Joining', joining)),
  dol: day('Date of Leaving', { ...soon, notBefore: 'doj', lapses: { status: true }, hint: 'The last working day' }),
  mobileNo: text('Mobile No', { input: 'tel' }),
  phoneNo: text('Shareable Contact No', { input: 'tel' }),
  mailID: text('Mail Id', { input: 'email' }),
  address: text('Address'),
  Contact: text('Contact Name'),
  mStatus: text('Marital Status'),
  Relation: text('Relation'),
  Rmobno: text('Mobile Number', { input: 'tel' }),
  grad: text('Graduation'),
  clsList: list(anything<EmployeeClass>(), '', hidden),
  /** As on a student's record: the classes and routes that the leaving ended. */
  leaving: group(record({ places: list(anything<EndedMembership>()), routes: list(text()) }), '', hidden),
  earlier: earlierTimes,
  hgrad: text('Highest Graduation'),
  aboutYou: lines('Brief Introduction - Something about yourself', 5),
  yourInterests: lines('Hobbies and Interest'),
  tsportsActParticipate: lines('Sport/s you actively participate'),
  tsportsTrain: lines('Sports - Training School/Trained by details'),
  tsportsPartof: lines('Sports - Name the Team/s or Club/s you are associated with'),
  totherAchievements: lines('Achievements- Academic or Non-Academic outside of School'),
  textraActParticipate: lines('Extra-Curricular activity/s that you actively participate'),
  textraTrain: lines('Extra-Curricular - Training School/Trained by details'),
  textraPartof: lines('Extra-Curricular - Name the Team/s or Club/s you are associated with'),
  tbodyAssociation: lines('Professional Body Association'),
  yourClass: lines('What you do'),
  tbadge: list(heldBadge, '', hidden),
  /** As on a student's record. */
  idWithAccess: list(record({ userId: required(text()), username: required(text()), way: text() }), '', hidden),
  points: number('', { whole: true, ...hidden }),
  /** The employee's accounts that were deleted: what was written under them stays the employee's. */
  formerIds: list(text(), '', hidden),
  /** The office has ended the access, and only the office gives it again. */
  accessEnded: yesNo('', hidden),
  picture_url: group(StoredFile, 'Please select a photo of size 100x100 to load', {
    input: 'picture',
    keeps: 'file',
    upload: [{ directive: 'avatarLoad', width: 100, height: 100 }],
  }),
  tagId: text('', hidden),
  locId: text('', hidden),
  deptId: text('', hidden),
  locDesc: text('', hidden),
  deptDesc: text('', hidden),
})

/** One employee, whether teaching or not; the id joins school code and `teacherID`. */
export const Employees = kind('Teacher', {}, 'schoolID', SchemasteacherForm)
export type Teacher = RecordOfKind<typeof Employees>

/** What they do beside their lessons. */
export const pursuits = [
  'tsportsActParticipate',
  'tsportsTrain',
  'tsportsPartof',
  'totherAchievements',
  'textraActParticipate',
  'textraTrain',
  'textraPartof',
  'tbodyAssociation',
] as const

/** What employees look after themselves on their own record. */
export const selfEdited = [
  'gender',
  'designation',
  'otherRole',
  'dob',
  'mobileNo',
  'phoneNo',
  'mailID',
  'address',
  'Contact',
  'Relation',
  'Rmobno',
  'mStatus',
  'grad',
  'hgrad',
  'aboutYou',
  'yourInterests',
  'yourClass',
  ...pursuits,
] satisfies (keyof Teacher)[]

/** What the office looks after besides. */
export const officeEdited = [
  ...new Set([
    'teacherName',
    'empID',
    'status',
    'doj',
    'picture_url',
    'designation',
    'otherRole',
    ...selfEdited,
  ] as const),
] satisfies (keyof Teacher)[]
