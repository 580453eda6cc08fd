import type { Doc } from '../collections.ts'
import { type Day, isWithin, schoolDay } from '../days.ts'
import { choice, hidden, list, moment, type RecordOf, record, required, rich, text, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Steps } from '../steps.ts'

export const campaigners = ['admin'] as const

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

export const targetTypes = { student: 'Student', parent: 'Guardian', staff: 'Staff' } as const

const insertions = { toolbar: ['link', 'picture', 'video', 'rule'] } as const

export const CampaignForm = record({
  schoolId: required(text('School', hidden)),
  campaignDesc: required(text('Campaign Description (Short Description)')),
  campaignType: required(
    choice('Campaign Type', [
      { value: 'memo', label: 'Memo - Requires read acknowledgment from recipients' },
      { value: 'consent', label: 'Consent - Requires to give consent' },
      { value: 'survey', label: 'Feedback or Survey or Poll' },
    ]),
  ),
  stDate: moment('Campaign Start Date'),
  enDate: moment('Campaign End Date'),
  ansOnce: required(yesNo('Answer Once', { input: 'radio' })),
  inviteMailBody: required(rich('Cover Note or Memo for Recipients', 200)),
  firstMailBody: required(rich('Request Note for Recipients participation', 200, insertions)),
  reminderMailBody: required(rich('Reminder Note for Recipients', 200, insertions)),
  msgClass: list(text(), 'Class', { hint: 'A campaign that names no class asks everybody at the school.' }),
  target: required(
    choice('Target', [
      { value: 'student', label: 'Students' },
      { value: 'parent', label: 'Parents' },
      { value: 'staff', label: 'Teachers/Staff' },
    ]),
  ),
})
export type CampaignForm = RecordOf<typeof CampaignForm>

export interface Stamped {
  creationDate: Date
  creationId: string
  creationBy: string
  modiDate: Date
  modiId: string
  modiBy: string
}

/** A memo to acknowledge, a consent to give or a survey to answer. */
export interface CampaignMain extends Doc, CampaignForm, Stamped {
  doctype: 'Main'
  status: 'preparation' | 'progress' | 'complete' | 'abandon'
  targetList?: CampaignTarget[]
  /** Its questions, in the order in which they are asked. */
  surveyQ?: { id: string }[]
}
export const Campaigns = kind('Campaign', { doctype: 'Main' }, 'schoolId', shaped<CampaignMain>(CampaignForm))

/** Each step goes by the status to which it leads. */
export const campaignSteps = {
  progress: { from: ['preparation'], by: campaigners, to: 'progress' },
  complete: { from: ['progress'], by: campaigners, to: 'complete' },
  abandon: { from: ['preparation', 'progress'], by: campaigners, to: 'abandon' },
} as const satisfies Steps<CampaignMain['status']>

type Dated = Pick<CampaignForm, 'stDate' | 'enDate'>

export const datesProblem = ({ stDate, enDate }: Dated) =>
  stDate && enDate && enDate < stDate ? 'The end date lies before the start date.' : undefined

/** The first and the last day count whole. */
export const runsOn = ({ stDate, enDate }: Dated, day: Day) =>
  isWithin(day, stDate && schoolDay(stDate), enDate && schoolDay(enDate))

export const hasEnded = ({ enDate }: Dated, day = schoolDay()) => !runsOn({ enDate }, day)

export const notBegun = 'This campaign has not begun yet.'

/** Why a campaign takes no answers now, if it doesn't. A memo can be acknowledged on any day. */
export function whyShut(campaign: Dated & Pick<CampaignMain, 'status' | 'campaignType'>, day = schoolDay()) {
  if (campaign.status !== 'progress') return 'This campaign takes no answers.'
  if (campaign.campaignType === 'memo' || runsOn(campaign, day)) return undefined
  return hasEnded(campaign, day) ? 'The last day to respond has passed.' : notBegun
}

/** What one account has answered as one target. The acknowledgement of a memo bears the campaign's id, and no `ans`. */
export interface CampaignAnswer extends Doc {
  doctype: 'Answer'
  schoolId: string
  parentId: string
  /** The account, and the target. */
  aid: string
  id: string
  qlist: { id: string; ans?: string; dt: Date }[]
  /** On the record that made the target's response whole. */
  doneDt?: Date
}
export const CampaignAnswers = kind('Campaign', { doctype: 'Answer' }, 'schoolId', shaped<CampaignAnswer>())

/** Those of accounts that have no access to the child now. They count again with the access. */
export const LapsedAnswers = kind('Campaign', { doctype: 'Lapsed' }, 'schoolId', shaped<CampaignAnswer>())

/** An empty text is no answer. */
export const hasAnswered = ({ qlist }: CampaignAnswer, id: string) =>
  qlist.some(item => item.id === id && item.ans !== '')
