import type { Doc } from '../collections.ts'
import { anything, moment, type RecordOf, record, required, text } from '../fields.ts'

export const SchemaWrkFlw = record({
  schoolID: required(text('School Id')),
  creationId: required(text('User ID')),
  creationBy: required(text('User Name')),
  creationDate: required(moment('Creation Date')),
  wrkType: required(text('WorkFlow Type')),
  wrkOj: anything(),
})

/** A request to the school's office: for access, enrolment, fees or anything else. */
export type OfficeRequest = RecordOf<typeof SchemaWrkFlw> &
  Doc & {
    type?: undefined
    rst?: 'in Progress' | 'Clarification' | 'Completed'
  }

/** A student's leave, as asked for and acknowledged. */
export interface StudentLeaveRequest extends Doc {
  type: 'studentLeave'
  schoolID: string
  /** The id of the student's record. */
  studentID: string
  selectClass: string[]
  /** The class under which the request is listed. */
  cls: string
  leaveStartDate?: Date
  leaveEndDate?: Date
  leaveNote?: string
  leaveStatus: 'applied' | 'approved'
  ackNote?: string
  creationDate: Date
  comment?: { commentedBy: string; comment: string; commentDateTime: Date }[]
}
