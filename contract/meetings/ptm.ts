import type { ColumnChart } from '../charts.ts'
import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { choice, hidden, lines, list, moment, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Signed } from '../signed.ts'
import { period } from './period.ts'

export const PtmSchema = record({
  schoolID: text('', hidden),
  recType: text('', hidden),
  desc: required(text('Description')),
  ...period,
})

/** A parent-teacher meeting of the whole school. */
export interface SchoolPtmMeeting extends Doc, Signed, RecordOf<typeof PtmSchema> {
  recType: 'Main'
  campaignType?: 'SchoolPtm'
  /** The staff can see and fill its records. */
  showHide?: boolean
}
export const Ptms = kind('SchoolPtm', { recType: 'Main' }, 'schoolID', shaped<SchoolPtmMeeting>(PtmSchema))

/** They are gone from every list. The children's histories still name them. */
export const DeletedPtms = kind('SchoolPtm', { recType: 'Deleted' }, 'schoolID', shaped<SchoolPtmMeeting>())

const relatives = ['Father', 'Mother', 'Guardian'] as const
export type Relative = (typeof relatives)[number]

const Remark = record({
  teacherID: required(text('Teacher ID', { input: 'select', choices: { pick: 'teachlist' } })),
  remark: required(lines('Remark', 3, { hint: 'A family that came can read this.' })),
})
export type Remark = RecordOf<typeof Remark>

/** What the staff record about a family's visit. */
export const VisitSchema = record({
  reportTime: moment('Reported Time', past),
  ptcAttend: yesNo('Attended PTC ?', { input: 'radio', clears: true }),
  whoAttend: list(choice('', relatives), 'Who has come for the meeting?', { input: 'checks', choices: relatives }),
  guardian: text('Please mention Guardian, if accompanied'),
  whoApp: list(choice('', relatives), 'Mobile App is installed on', {
    input: 'checks',
    choices: relatives.map(value => ({ value, label: `${value}'s Mobile` })),
  }),
  teach: list(Remark, 'Teach'),
})

/** One for each student of a prepared meeting. */
export interface SchoolPtmAttendance extends Doc, Signed, RecordOf<typeof VisitSchema> {
  recType: 'Student'
  campaignType: 'SchoolPtm'
  schoolID: string
  /** The records of the meeting and of the student. */
  pId: string
  stdID: string
  studentID: string
  studentName: string
  mainClass: string
  mainClassID: string
  otherGroups: string
  otherGroupsID: string
  contactList?: string
}

/** Whoever notes when the family reported or who came may leave the question itself alone. Nothing where none was noted. */
export const hasAttended = ({ ptcAttend, whoAttend, guardian, reportTime }: RecordOf<typeof VisitSchema>) =>
  ptcAttend ?? (!!(whoAttend?.length || guardian || reportTime) || undefined)

export const PtmAttendances = kind(
  'SchoolPtm',
  { recType: 'Student' },
  'schoolID',
  shaped<SchoolPtmAttendance>(VisitSchema),
)

/** A meeting in a student's history. Of one that wasn't attended there are only its name and the class. */
export interface PtmHistoryEntry {
  ptm: string
  cls: string
  ptmattend?: boolean
  attendedBy?: string
  dt?: string
  updby?: string
  aremark?: (Remark & { teacherName?: string })[]
}

/** The overall figures of a report, in their order. */
export const ptmFigures = [
  'Students',
  'Attended',
  'Not attended',
  'Not recorded',
  'Father came',
  'Mother came',
  'Guardian came',
  'Both parents came',
  "App on Father's Mobile",
  "App on Mother's Mobile",
  "App on Guardian's Mobile",
  'Remarks',
] as const

export interface PtmReport {
  desc: string
  /** Attendance in the school, and class by class. */
  skl: ColumnChart
  cls: ColumnChart
  col2: number[]
  cteach: { cls: string; teacher: { teacherName: string; remark: string[] }[] }[]
  teachc: { teacherName: string; cls: { cls: string; remark: string[] }[] }[]
}
