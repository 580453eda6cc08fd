/*
 * Shapes the courses, departments and locations that a school defines and files them all under
 * `SchoolOther`, where the fixed `type` tells one kind from another and `schoolID` says whose each
 * record is. `receiverProblem` must get the other locations without the one being checked, whose
 * own receiver id would otherwise count as a clash. A location with no receiver id passes, so
 * several may go without one.
 */
import { code } from '../codes.ts'
import { choice, hidden, record, required, rich, text } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

export const SchlCourse = record({
  schoolID: text('', hidden),
  code: code(),
  subject: text(),
  subjectCategory: text(),
  assessmentType: text('', {
    input: 'select',
    choices: [
      { value: 'test', label: 'Test or Performance' },
      { value: 'sub', label: 'Subjective Assessment' },
      { value: 'oth', label: 'Other' },
    ],
  }),
  applicableFor: rich('Who should attend/Applicable for', 100),
  overview: rich('Summary about the Subject/Course', 200),
  content: rich('Content/Syllabus of Subject/Course', 200),
})
export const Subjects = kind('SchoolOther', { type: 'course' }, 'schoolID', SchlCourse)
export type SchlCourse = RecordOfKind<typeof Subjects>

const SchlDepartment = record({
  schoolID: text('', hidden),
  code: code('Department Code'),
  desc: text('Department Description'),
})
export const Departments = kind('SchoolOther', { type: 'deptid' }, 'schoolID', SchlDepartment)

/**
 * `sensitive` holds the text "Y" or "N", and both are truthy, so compare it with "Y" rather than
 * testing it bare.
 */
export const SchlLocation = record({
  schoolID: required(text('', hidden)),
  code: code('Location Code'),
  desc: required(text('Location Description')),
  sensitive: required(
    choice('Is Location Sensitive', [
      { value: 'Y', label: 'Yes' },
      { value: 'N', label: 'No' },
    ]),
  ),
  recvId: text('Receiver MAC Id'),
  deptId: text('Dept Code', { input: 'select', choices: { pick: 'schlDept' } }),
  deptDesc: text('Dept Description', hidden),
})
export const Locations = kind('SchoolOther', { type: 'locid' }, 'schoolID', SchlLocation)
export type SchlLocation = RecordOfKind<typeof Locations>

/** A receiver stands in one place. */
export const receiverProblem = ({ recvId }: SchlLocation, others: readonly SchlLocation[]) =>
  recvId && others.some(other => other.recvId === recvId) ? 'Id already entered for another location!' : undefined

export const noDepartment = 'Department not found'
