import type { Doc } from '../collections.ts'
import { choice, hidden, lines, moment, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Signed } from '../signed.ts'

const meetingFields = {
  schoolId: text('', hidden),
  startDtTime: required(moment('Start Date/Time')),
  endDtTime: moment('End Date/Time'),
  meetInfo: lines('Meeting Info (How and where)'),
  meetingURL: text('Meeting URL link for Voice/Video Conference', {
    like: /^https?:\/\/\S+$/i,
    message: 'must be an address that begins with https:// or http://',
  }),
  status: required(choice('Status', ['Scheduled', 'Completed'])),
  notes: rich('Meeting notes and actions', 200),
}
export const MeetingSchema = record(meetingFields)

/** A meeting of two. Employees stand in it with the ids of their records. */
export interface Meeting extends Doc, Signed, RecordOf<typeof MeetingSchema> {}

export const StudentMeetingSchema = record({
  classId: required(text('', hidden)),
  studentIdKey: required(text('Select Student', { input: 'select' })),
  ...meetingFields,
})

/** Of an employee with a student. */
export interface StudentMeeting extends Meeting, RecordOf<typeof StudentMeetingSchema> {
  staffIdKey?: string
  studentId?: string
  studentName?: string
  /** The class as people read it: "5 A(2026)". */
  classIdp?: string
}
export const StudentMeetings = kind('OneOnOne', {}, 'schoolId', shaped<StudentMeeting>(StudentMeetingSchema))

export const StaffMeetingSchema = record({ staffIdKey: required(text('', hidden)), ...meetingFields })

/** Of a manager with an employee. */
export interface StaffMeeting extends Meeting, RecordOf<typeof StaffMeetingSchema> {
  mgrIdKey?: string
  staffId?: string
  staffName?: string
}
export const StaffMeetings = kind('OneOnOneStaff', {}, 'schoolId', shaped<StaffMeeting>(StaffMeetingSchema))

/** An employee with the latest meetings before a given moment. */
export interface StaffRow {
  _id: string
  staffId: string
  staffName: string
  recl: { recid: string; dt: Date; stat: Meeting['status'] }[]
}

/** Only a new meeting has to lie ahead. */
export const startProblem = ({ startDtTime }: { startDtTime?: unknown }) =>
  Number(startDtTime) > Date.now()
    ? undefined
    : { startDtTime: 'Start date time has to be present and should be greater than current time' }

type Times = Pick<Meeting, 'startDtTime' | 'endDtTime'>

/** Whether one person can't be at both. Where nobody has said how long a meeting lasts, only its beginning counts. */
export function coincide(one: Times, other: Times) {
  const [oneFrom, otherFrom] = [one, other].map(each => Number(each.startDtTime)) as [number, number]
  const [oneTo, otherTo] = [one, other].map(each => Number(each.endDtTime ?? each.startDtTime)) as [number, number]
  return oneFrom === otherFrom || (oneFrom < otherTo && otherFrom < oneTo)
}

const isBlank = (markup = '') => !markup.replace(/<(?!img)[^<>]*>|&nbsp;|\s/gi, '')

export function meetingProblem({ startDtTime, endDtTime, status, notes }: RecordOf<typeof MeetingSchema>) {
  if (endDtTime && endDtTime < startDtTime) return { endDtTime: 'The meeting cannot end before it starts' }
  if (status === 'Completed' && isBlank(notes)) return { notes: 'You have to enter notes' }
  return undefined
}
