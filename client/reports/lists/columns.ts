/*
 * Describes the columns of the list screens as data. Each entry is a heading, the key of the row
 * field it shows and, where needed, settings such as a width or how to render the value. Shared
 * runs of columns are spread into several lists, so a change to one of them reaches every list
 * that uses it. The same field may carry a different heading from list to list: `aadharID` is
 * headed three ways here.
 */
import type { ClassRow, EmployeeRow, SmsRow, StudentRow } from '../../../contract/reports/lists.ts'
import type { Column } from '../../kit/report/report.ts'

// The titles head the downloaded files too, which schools read into other programs: their spelling stays.

const day = { as: 'day' } as const
/**
 * Shared settings: spread them and put a different `width` afterwards to override the 200.
 */
const wide = { width: 200 }
/**
 * For fields whose value is markup rather than plain text. Comes out as `{ as: 'markup', width:
 * 200 }`.
 */
const markup = { as: 'markup', ...wide } as const

/**
 * Sixteen columns: all eight of contact 1, then all eight of contact 2. For n = 2 the first entry
 * is `Contact Name(2)` with the key `name2`. `as const` keeps n typed as 1 or 2, so the built keys
 * can be checked against the fields of `StudentRow`; a plain number would be too loose.
 */
const contactBlock = ([1, 2] as const).flatMap((n): Column<StudentRow>[] => [
  [`Contact Name(${n})`, `name${n}`],
  [`Relationship(${n})`, `relationship${n}`],
  [`Mobile No(${n})`, `mobile${n}`],
  [`Phone No(${n})`, `phone${n}`],
  [`Qualification(${n})`, `qual${n}`],
  [`Occupation(${n})`, `occu${n}`],
  [`Mail Id(${n})`, `mail${n}`],
  [`Office Address(${n})`, `address${n}`],
])

/**
 * Opens both `students` and `leftStudents`; `contacts` has its own order and doesn't use it.
 */
const enrolment: Column<StudentRow>[] = [
  ['Student Id', 'studentID'],
  ['Admission No', 'admissionNo'],
  ['Other Id', 'otherID'],
  ['Student Name', 'studentName'],
  ['Date of Birth', 'dob', day],
  ['Date of Joining', 'doj', day],
  ['Date of Leaving', 'dol', day],
]

/**
 * Carries both contacts of a student, through `contactBlock`, between the class columns and the
 * siblings.
 */
export const students: Column<StudentRow>[] = [
  ...enrolment,
  ['Transfer cert', 'tc'],
  ['Status', 'status'],
  ['Aadhar Id', 'aadharID'],
  ['Emis No', 'emisNo'],
  ['Gender', 'gender'],
  ['Student MobileNo', 'studentMobileNo'],
  ['Mail Id', 'mailID'],
  ['Address', 'address'],
  ['Blood Group', 'bg'],
  ['Community', 'com'],
  ['Caste info', 'caste'],
  ['Caste cert', 'casteCertificateNo'],
  ['Religion', 'rel'],
  ['Nationality', 'nat'],
  ['Student Type', 'sType'],
  ['Class Main', 'currClasses'],
  ['Group Other', 'currClasses1'],
  ...contactBlock,
  ['Sibling details', 'siblingDetails'],
]

/**
 * Shares many fields with `students` under other headings, such as `emisNo`, so the two can't be
 * merged without changing the downloads. It adds mother tongue and old classes, and has no contact
 * columns.
 */
export const leftStudents: Column<StudentRow>[] = [
  ...enrolment,
  ['TC', 'tc'],
  ['Status', 'status'],
  ['Aadhar Number', 'aadharID'],
  ['Alternate ID/EMIS Number', 'emisNo'],
  ['Gender', 'gender'],
  ['Student MobileNo', 'studentMobileNo'],
  ['Student MailId', 'mailID'],
  ['Address', 'address'],
  ['Blood Group', 'bg'],
  ['Community', 'com'],
  ['Caste info', 'caste'],
  ['Caste Certificate Number', 'casteCertificateNo'],
  ['Religion', 'rel'],
  ['Nationality', 'nat'],
  ['Mother Tongue', 'mt'],
  ['Student Type', 'sType'],
  ['Class/Group', 'currClasses'],
  ['Class/Group(old)', 'oldClasses'],
]

/**
 * Identity and classes first, then both contacts.
 */
export const contacts: Column<StudentRow>[] = [
  ['Student Id', 'studentID'],
  ['Admission No.', 'admissionNo'],
  ['Other Id', 'otherID'],
  ['Aadhaar No.', 'aadharID'],
  ['Student Name', 'studentName'],
  ['Class/Group(current)', 'currClasses'],
  ['Class/Group(old)', 'oldClasses'],
  ['Address', 'address'],
  ['Student maiId', 'mailID'],
  ...contactBlock,
  ['Sibling details', 'siblingDetails'],
]

/**
 * Keys must match `EmployeeRow` letter for letter, capitals included, as in `Contact` and
 * `Rmobno`.
 */
export const employees: Column<EmployeeRow>[] = [
  ['Teacher Id', 'teacherID'],
  ['Employee Id', 'empID'],
  ['Teacher Name', 'teacherName'],
  ['Date of Birth', 'dob', day],
  ['Date of Joining', 'doj', day],
  ['Status', 'status'],
  ['Gender', 'gender'],
  ['Status', 'status'],
  ['Address', 'address'],
  ['MailID', 'mailID'],
  ['Designation', 'designation'],
  ['EmployeeCategory', 'otherRole'],
  ['Marital Status', 'mStatus'],
  ['Contact Name', 'Contact'],
  ['Relation', 'Relation'],
  ['Mobile No', 'Rmobno'],
  ['Qualification', 'grad'],
  ['Highest Qualification', 'hgrad'],
]

/**
 * Only `day1` is rendered as a day; `creationDt` is passed without that setting.
 */
export const sms: Column<SmsRow>[] = [
  ['Month', 'month', wide],
  ['Day', 'day1', day],
  ['Type', 'type', wide],
  ['Number', 'count', wide],
  ['Sent timestamp', 'creationDt', wide],
]

/**
 * The common start of the two class lists below, not a list of its own.
 */
const classes: Column<ClassRow>[] = [
  ['Class', 'class1'],
  ['Section', 'section'],
  ['Type', 'typeOfClass', { width: 100 }],
  ['Class Description', 'classDescription', wide],
  ['Status', 'status'],
  ['Year', 'year'],
]

/**
 * The width comes after the spread, so 560 replaces the 200 of `markup`.
 */
export const classStudents: Column<ClassRow>[] = [
  ...classes,
  ['Student List', 'studentList', { ...markup, width: 560 }],
]

/**
 * `termList` keeps the width of 200, while the other two override it.
 */
export const classTeachers: Column<ClassRow>[] = [
  ...classes,
  ['Term List', 'termList', markup],
  ['Subject List', 'subList', { ...markup, width: 280 }],
  ['Teacher List', 'classTeacher', { ...markup, width: 240 }],
]
