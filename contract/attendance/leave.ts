import type { Doc } from '../collections.ts'
import { soon } from '../days.ts'
import { day, hidden, list, moment, type RecordOf, record, required, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

const schemaComment = record({
  commentedBy: required(text()),
  comment: required(text()),
  commentDateTime: required(moment()),
})

export const schemaStudentLeave = record({
  leaveStartDate: day('Leave Start Date', { ...soon, missing: true }),
  leaveEndDate: day('Leave End Date', soon),
  selectClass: required(list(text(), 'Select class to apply leaves', { min: 1 })),
  leaveNote: text('Enter the reason'),
  leaveStatus: text('', hidden),
  /** The id of the student's record. */
  studentID: text('', hidden),
  type: text('', hidden),
  creationDate: moment('', hidden),
  schoolID: text('', hidden),
  comment: list(schemaComment, '', hidden),
})
type LeaveApplication = RecordOf<typeof schemaStudentLeave>

/** A student's leave, as asked for and acknowledged: a request for each class. */
export type StudentLeaveRequest = LeaveApplication &
  Doc & {
    type: 'studentLeave'
    schoolID: string
    studentID: string
    cls: string
    leaveStatus: 'applied' | 'approved'
    ackNote?: string
    /** The school has taken its approval back: nobody goes by this leave until it is approved anew. */
    isRevoked?: boolean
    creationDate: Date
    /** The account that asked, and its name. Older requests don't know. */
    creationId?: string
    creationBy?: string
  }
export const StudentLeaves = kind('WrkFlw', { type: 'studentLeave' }, 'schoolID', shaped<StudentLeaveRequest>())

export const notDeleted =
  'Cannot delete approved leave. Please say in a comment what has changed: the class can take its approval back.'

/** What was asked for in one form, and no class has approved yet, is taken back at once. */
export const takenBackWith = ({ studentID, creationId, creationDate }: StudentLeaveRequest) =>
  ({ studentID, creationId, creationDate, leaveStatus: 'applied' }) as const
