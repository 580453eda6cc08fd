import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** Somebody whom a campaign asks: a student, a student's guardian (by the student's id) or an employee. */
export interface CampaignTarget {
  _id: string
  name: string
  type: 'Student' | 'Guardian' | 'Staff'
  classDescription?: string
  classes?: string[]
  done?: boolean
  doneDt?: Date
}

/** A memo to acknowledge, a consent to give or a survey to answer. */
export interface CampaignMain extends Doc {
  doctype: 'Main'
  schoolId: string
  campaignDesc: string
  campaignType: 'memo' | 'consent' | 'survey'
  status: 'preparation' | 'progress' | 'complete' | 'abandon'
  /** Formatted texts: the memo or cover note, the request to take part, the reminder. */
  inviteMailBody: string
  firstMailBody: string
  reminderMailBody: string
  stDate?: CalendarDate
  enDate?: CalendarDate
  ansOnce: boolean
  msgClass?: string[]
  target: 'student' | 'parent' | 'staff'
  targetList?: CampaignTarget[]
  surveyQ?: { id: string }[]
  creationDate: Date
  creationId: string
  creationBy: string
  modiDate: Date
  modiId: string
  modiBy: string
}
export const Campaigns = kind('Campaign', { doctype: 'Main' }, 'schoolId', shaped<CampaignMain>())
