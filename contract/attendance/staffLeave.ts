import { code } from '../codes.ts'
import type { Doc } from '../collections.ts'
import { type Day, soon, today } from '../days.ts'
import { anything, hidden, type Look, moment, number, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'
import type { Steps } from '../steps.ts'
import { sum } from '../sums.ts'

const firstYear = 2015
/** Up to the next one, for which leave is planned ahead. */
export const leaveYears = Array.from({ length: Number(today().slice(0, 4)) + 2 - firstYear }, (_, n) =>
  String(firstYear + n),
)

const year = (label = 'Please enter Year Applicable for') =>
  required(text(label, { input: 'select', choices: leaveYears, like: /^\d{4}$/, message: 'is not a year' }))

const dayAsText = (label: string, look: Look = {}) =>
  text(label, { ...look, ...soon, input: 'day', like: /^\d{4}-\d\d-\d\d$/, message: 'is not a date' })

/** The type of leave that is none of the school's. */
export const otherLeave = 'Other'

const schemaLeaveType = record({
  code: code('Please enter the Code for type of leave'),
  desc: required(text('Description')),
  leaveYear: year(),
  numberOfLeave: number('Enter the number of leaves', { whole: true, min: 0, max: 366 }),
  autoInclude: required(yesNo('Auto Include', { hint: 'When ticked, “Load to all employee” gives it to everybody.' })),
  type: text('', hidden),
  schoolID: text('', hidden),
})
export const LeaveTypes = kind('SchoolOther', { type: 'leave' }, 'schoolID', schemaLeaveType)
export type SchlLeaveType = RecordOfKind<typeof LeaveTypes>

/** As many of the approved requests are at the desk; the report has all. */
export const newestLeaves = 100

export type LeaveStatus = 'applied' | 'approved' | 'rejected' | 'cancelled'

/** Nobody is the approver of his or her own request. */
export const leaveSteps = {
  approve: { from: ['applied', 'rejected'], by: ['approver'], to: 'approved' },
  reject: { from: ['applied', 'rejected'], by: ['approver'], to: 'rejected' },
  cancel: { from: ['applied', 'approved', 'rejected'], by: ['applicant', 'approver'], to: 'cancelled' },
} as const satisfies Steps<LeaveStatus, 'applicant' | 'approver'>

export const schemaLeaveRequest = record({
  leaveType: text('Please select type of leave', { input: 'select' }),
  leaveYear: year(),
  leaveStartDate: dayAsText('Leave Start Date', { missing: true }),
  startHalf: yesNo('Begin Half Day'),
  leaveEndDate: dayAsText('Leave End Date'),
  endHalf: yesNo('End Half Day'),
  effDays: required(number('Effective Days', { max: 366 })),
  leaveNote: text('Enter the reason'),
  type: text('', hidden),
  schoolId: text('', hidden),
  teacherId: required(text('', hidden)),
  /** The employee's name. */
  teacher: text('', hidden),
  /** Who of the office has entered it, where the employee hasn't. */
  notedBy: text('', hidden),
  status: anything<LeaveStatus>(),
  creationDate: moment('', hidden),
})

export type TeacherLeaveRequest = RecordOf<typeof schemaLeaveRequest> &
  Doc & { type: 'leave'; schoolId: string; status: LeaveStatus; creationDate: Date }
export const EmployeeLeaves = kind(
  'TeacherOther',
  { type: 'leave' },
  'schoolId',
  shaped<TeacherLeaveRequest>(schemaLeaveRequest),
)

/** One date alone means that day. Older requests may name none. */
export const firstDayOf = ({ leaveStartDate, leaveEndDate }: TeacherLeaveRequest) => leaveStartDate ?? leaveEndDate

/** Why an employee can't cancel it himself. */
export const whyKept = (request: TeacherLeaveRequest) =>
  request.status === 'approved' &&
  (firstDayOf(request) ?? today()) <= today() &&
  'This leave has begun. Ask whoever approves leave to cancel it.'

/** Whether any day of a leave lies in a period. */
export function touches(leave: TeacherLeaveRequest, from: Day, to: Day, undated?: Day) {
  const first = firstDayOf(leave) ?? undated
  return !!first && first <= to && (leave.leaveEndDate ?? first) >= from
}

/** Whether somebody's leaves take the whole of a day. Who begins or ends one at noon is at work for the other half. */
export function takeDay(leaves: readonly TeacherLeaveRequest[], day: Day) {
  const touching = leaves.filter(leave => touches(leave, day, day))
  const isHalf = (leave: TeacherLeaveRequest) =>
    (leave.startHalf && day === firstDayOf(leave)) ||
    (leave.endHalf && day === (leave.leaveEndDate ?? leave.leaveStartDate))
  return sum(touching, leave => (isHalf(leave) ? 0.5 : 1)) >= 1
}

export const schemaLeaveAdjustment = record({
  leaveType: text('Leave Type', { input: 'select' }),
  leaveYear: year('Year'),
  effDays: required(number('Days', { min: -366, max: 366 })),
  schoolId: text('', hidden),
  teacherId: required(text('', hidden)),
})

/** Days of one type of leave: those that are due, added or removed by hand, and taken. */
export interface EntitlementLine {
  code: string
  desc: string
  numberOfLeave: number
  adj: number
  taken: number
}

/** An employee's leave of one year. */
export interface TeacherLeaveEntitlement extends Doc {
  type: 'leaveent'
  schoolId: string
  teacherId: string
  year: string
  leaveDetails: EntitlementLine[]
}
export const Entitlements = kind('TeacherOther', { type: 'leaveent' }, 'schoolId', shaped<TeacherLeaveEntitlement>())

/** The employee of a report's line: `id` is the number within the school. */
interface OfEmployee {
  teacherId: string
  id: string
  name: string
}

export type LeaveReportLine = OfEmployee & Omit<RecordOf<typeof schemaLeaveRequest>, 'teacherId'>
export type EntitlementReportLine = OfEmployee & EntitlementLine & { year: string }
