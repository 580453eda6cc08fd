import type { Doc } from '../collections.ts'
import { group, hidden, number, place, type RecordOf, record, required, rich, text, yesNo } from '../fields.ts'
import { StopPoint } from './classyear.ts'

/**
 * What a school defines once and uses everywhere: subjects, departments, places, terms, badges, bus stops and what its
 * store keeps. One collection holds them all, told apart by `type`. Codes are upper case, without blanks, and unique in the school.
 */

const code = (label?: string) => text(label, { like: /^\S+$/, message: 'cannot have spaces' })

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
export type SchlCourse = RecordOf<typeof SchlCourse> & Doc & { type: 'course' }

export const SchlDepartment = record({
  schoolID: text('', hidden),
  code: code('Department Code'),
  desc: text('Department Description'),
})
export type SchlDepartment = RecordOf<typeof SchlDepartment> & Doc & { type: 'deptid' }

export const SchlLocation = record({
  schoolID: required(text('', hidden)),
  code: required(code('Location Code')),
  desc: required(text('Location Description')),
  sensitive: required(
    text('Is Location Sensitive', {
      input: 'select',
      choices: [
        { value: 'Y', label: 'Yes' },
        { value: 'N', label: 'No' },
      ],
    }),
  ),
  recvId: text('Receiver MAC Id'),
  deptId: text('Dept Code', { input: 'select', choices: { pick: 'schlDept' } }),
  deptDesc: text('Dept Description', hidden),
})
export type SchlLocation = RecordOf<typeof SchlLocation> & Doc & { type: 'locid' }

export const SchlTerm = record({
  schoolID: text('', hidden),
  code: code('Assessment/Term Id'),
  desc: text('Assessment/Term Description'),
  applicableFor: text('Applicable for Classes'),
})
export type SchlTerm = RecordOf<typeof SchlTerm> & Doc & { type: 'termid' }

export const SchlBadge = record({
  schoolID: text('', hidden),
  code: code(),
  typeb: required(text('Appreciation Type', { input: 'select', choices: ['Badge', 'Note'] })),
  desc: text(),
  tempUrl: text('Image URL'),
  badgeUrl: text('Please select a photo of size 100x100 to load', {
    input: 'picture',
    upload: [{ directive: 'avatarLoad' }],
  }),
  points: required(number('Points', { whole: true })),
  applicableFor: required(
    text('Applicable For', {
      input: 'select',
      choices: [
        { value: 'Student', label: 'Student' },
        { value: 'Teacher', label: 'Teacher/Staff' },
        { value: 'Club', label: 'Club Colors' },
        { value: 'House', label: 'House Colors' },
        { value: 'Other', label: 'Other' },
      ],
    }),
  ),
})
export type SchlBadge = RecordOf<typeof SchlBadge> & Doc & { type: 'badge' }

export const SchlBusStop = record({
  schoolID: text('', hidden),
  code: text('Bus Stop Code'),
  stopName: text('Stop Name'),
  rates: text('Bus Fee/Charges per month'),
  loc: group(StopPoint, 'JSON Location', hidden),
  locationOveride: yesNo('Overide Location with manual Entry'),
  locationS: text('Type your Location Coordinates'),
  location: place('Select your Location'),
})
export type SchlBusStop = RecordOf<typeof SchlBusStop> & Doc & { type: 'map' }

export const SchlInvCode = record({
  schoolID: text('', hidden),
  code: code('Inventory Id'),
  desc: text('Inventory Description'),
  applicableFor: text('Applicable for'),
})
export type SchlInvCode = RecordOf<typeof SchlInvCode> & Doc & { type: 'invid' }

export type SchoolMaster = SchlCourse | SchlDepartment | SchlLocation | SchlTerm | SchlBadge | SchlBusStop | SchlInvCode
