/*
 * Describes the path of an application as a table of steps: from which status, by which party and
 * under what condition each may be taken, and which fields it sets. `mayTake` checks a step
 * against an application, and `pairsOf` turns it into the arguments that `updateStageStatus`
 * expects. A status can span several steps, so the stage fields, set by earlier steps, decide
 * which are open within it. The last functions read the same fields to tell what a family can do
 * or see.
 */
import type { Steps } from '../steps.ts'
import type { Application, Status } from './application.ts'

/** The applicant is whoever has the application's address and isn't of its school's office. */
export type Party = 'office' | 'applicant'

/**
 * `satisfies` checks each step against this, so a status, party or field value that doesn't exist
 * fails to compile.
 */
type StageStep = Steps<Status, Party>[string] & {
  /** The fields and values by which the wire names the step, in its order. */
  sets: Partial<Application>
  /** Where the reason goes that it asks for. */
  reason?: 'rejectNote' | 'withdrawNote'
  /** What it needs besides the status. */
  ready?: (of: Application) => boolean
}

const awaitsInterview = (of: Application) => of.stageInterview === 'Interview yet to happen'
/**
 * Needs the office's notes as well as the stage, so an interview that has begun can't be concluded
 * before something is written down.
 */
const wasInterviewed = (of: Application) => of.stageInterview === 'Interview in Progress' && !!of.interviewInternalNotes
const wasChecked = (of: Application) => !!of.notesForDocs && !!of.paymentReceiptNo

/**
 * Steps that spread this leave `applicationStatus` out of `sets`; the new status stands only in
 * `to`.
 */
const rejection = { by: ['office'], to: 'Rejected', reason: 'rejectNote' } as const
const withdrawal = { by: ['applicant'], to: 'Withdrawn', reason: 'withdrawNote' } as const

/**
 * Key order within `sets` is the order on the wire. `updateStageStatus` has room for three pairs
 * at most, so no step can set more than three fields, counting the note and `rejectedBy`.
 */
const steps = {
  submit: {
    from: ['Draft'],
    by: ['applicant', 'office'],
    to: 'Submitted',
    sets: {
      applicationStatus: 'Submitted',
      stageCreateApplication: 'Completed',
      stageCompletedApplication: 'To be viewed',
    },
  },
  select: {
    from: ['Submitted'],
    by: ['office'],
    to: 'Interview to be Scheduled',
    sets: {
      stageCompletedApplication: 'Selected',
      stageScheduleInterview: 'No Action Taken',
      applicationStatus: 'Interview to be Scheduled',
    },
  },
  rejectApplication: { ...rejection, from: ['Submitted'], sets: { stageCompletedApplication: 'Rejected' } },
  withdraw: {
    ...withdrawal,
    from: ['Submitted', 'Interview to be Scheduled', 'Scheduled Interview'],
    sets: { stageScheduleInterview: 'Withdrawn' },
    // Closed between the scheduling of an interview and its beginning; open before and after that.
    ready: of => !awaitsInterview(of),
  },
  schedule: {
    from: ['Interview to be Scheduled', 'Scheduled Interview'],
    by: ['office'],
    to: 'Scheduled Interview',
    sets: {
      stageScheduleInterview: 'Assigned',
      stageInterview: 'Interview yet to happen',
      applicationStatus: 'Scheduled Interview',
    },
    // An empty stage means a first appointment. It can be moved by taking the step again until the
    // interview begins.
    ready: of => !of.stageInterview || awaitsInterview(of),
  },
  beginInterview: {
    from: ['Scheduled Interview'],
    by: ['office'],
    to: 'Scheduled Interview',
    sets: { stageInterview: 'Interview in Progress' },
    ready: awaitsInterview,
  },
  endInterview: {
    from: ['Scheduled Interview'],
    by: ['office'],
    to: 'Scheduled Interview',
    sets: { stageScheduleInterview: 'completed', stagePayment: 'Payment Due' },
    ready: wasInterviewed,
  },
  selectStudent: {
    from: ['Scheduled Interview'],
    by: ['office'],
    to: 'Documents Verification',
    sets: {
      stageInterview: 'Selected',
      stageDocumentVerification: 'To be verified',
      applicationStatus: 'Documents Verification',
    },
    // `endInterview` has to come first, as it sets 'completed'. `rejectStudent` doesn't wait for
    // that.
    ready: of => wasInterviewed(of) && of.stageScheduleInterview === 'completed',
  },
  rejectStudent: {
    ...rejection,
    from: ['Scheduled Interview'],
    sets: { stageInterview: 'Rejected' },
    ready: wasInterviewed,
  },
  verify: {
    from: ['Documents Verification'],
    by: ['office'],
    to: 'Payments Due',
    sets: { stageDocumentVerification: 'Successful', stagePayment: 'Payment Due', applicationStatus: 'Payments Due' },
    ready: wasChecked,
  },
  acceptPayment: {
    from: ['Payments Due'],
    by: ['office'],
    to: 'Payments Successful',
    sets: { stagePayment: 'Successful', stageAdmission: 'To be admitted', applicationStatus: 'Payments Successful' },
  },
  rejectDocuments: {
    ...rejection,
    from: ['Documents Verification'],
    sets: { stageDocumentVerification: 'Rejected' },
    ready: wasChecked,
  },
  withdrawUnpaid: {
    ...withdrawal,
    from: ['Scheduled Interview', 'Documents Verification', 'Payments Due'],
    sets: { stagePayment: 'Withdrawn' },
    // `endInterview` already sets 'Payment Due', which is why this can be taken from 'Scheduled
    // Interview' on.
    ready: of => of.stagePayment === 'Payment Due',
  },
  admit: {
    from: ['Payments Successful'],
    by: ['office'],
    to: 'Admitted Successfully',
    sets: { stageAdmission: 'Admitted Successfully', applicationStatus: 'Admitted Successfully' },
  },
} as const satisfies Record<string, StageStep>

export type StepName = keyof typeof steps
/**
 * The wider type gives every step the optional `reason` and `ready`, which the literal type has
 * only where they are written.
 */
export const stageSteps: Record<StepName, StageStep> = steps

export function mayTake(name: StepName, of: Application, party: Party) {
  const { from, by, ready } = stageSteps[name]
  // A step without `ready` depends on status and party alone. `beginInterview` on a 'Scheduled
  // Interview' passes for the office while the interview is yet to happen, and fails once it is in
  // progress.
  return from.includes(of.applicationStatus) && by.includes(party) && (ready?.(of) ?? true)
}

/** A step as `updateStageStatus` is told it: field, value, field, value … */
export function pairsOf(name: StepName, note = '', userName = '') {
  const { sets, reason } = stageSteps[name]
  // The note is added even when empty. It has to be the second pair, since only that value may be
  // a long text on the wire; hence steps with a reason set just one field. Rejecting an
  // application with 'Class full' as 'Office' gives stageCompletedApplication, Rejected,
  // rejectNote, Class full, rejectedBy, Office.
  const said = { ...sets, ...(reason && { [reason]: note }), ...(reason === 'rejectNote' && { rejectedBy: userName }) }
  return Object.entries(said).flat() as [string, string, ...string[]]
}

/**
 * Reads the stage, not the status; `submit` changes both.
 */
export const isDraft = (of: Application) => of.stageCreateApplication === 'Progress'
const hasEnded = (of: Application) => of.applicationStatus === 'Rejected' || of.applicationStatus === 'Withdrawn'

/**
 * `hasEnded` is needed because a rejection, or a withdrawal over payment, leaves
 * `stageScheduleInterview` at 'completed'.
 */
export const takesDocuments = (of: Application) =>
  !hasEnded(of) && (of.stageScheduleInterview === 'Assigned' || of.stageScheduleInterview === 'completed')
/**
 * Needs both the details and the due date; `paymentAmount` isn't considered.
 */
export const asksForFee = (of: Application) => !hasEnded(of) && !!of.paymentDetails && !!of.paymentDateTime

/** What the office has verified stays as the office saw it. */
export const mayHandIn = (of: Application, party: Party) =>
  party === 'office' || of.stageDocumentVerification !== 'Successful'
