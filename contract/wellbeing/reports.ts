import type { ColumnChart } from '../charts.ts'
import type { Day } from '../days.ts'
import type { CheckInRecord, Mood } from './records.ts'

export interface ChartItem {
  chartid: string
  chartdata: ColumnChart
}

/** What people have told, by their mood and by what it was due to. */
export interface CommentGroup {
  reasonType: string
  happyDueTo: string
  reason: string[]
}

/** Who asked for help from the school ("Yes1") or from outside ("Yes2"), and on which days. */
export interface HelpGroup {
  _id: string
  rec: { id: string; dt: Day[] }[]
}

/** Who has answered for a student, or for an employee. */
export type AnsweredBy = 'Student' | 'Parent' | 'Staff'

export interface HistoryRow {
  dt: Day
  timeTaken: string
  by?: AnsweredBy
  state?: string
  reason?: string
  reasonDesc?: string
  help?: string
}

export type ExtractRow = Pick<
  CheckInRecord,
  'feedbackForId' | 'feedbackForName' | 'recType' | 'regDate' | 'creationDate'
> & { classDetail: string; by?: AnsweredBy }
export type HappyRow = ExtractRow &
  Pick<CheckInRecord, 'happyState' | 'happyDueTo' | 'happyReason'> & { happyReasonPresent: string }
export type HealthRow = ExtractRow & Pick<CheckInRecord, 'symptom' | 'temperature' | 'symptomInfo'>

/** By which flag an extract asks for a mood, the brightest first. */
export const moodFlags = {
  Excited: 'aa5',
  Happy: 'aa6',
  Ok: 'aa7',
  Sad: 'aa8',
  Angry: 'aa9',
  Scared: 'aaa',
  None: 'aab',
} as const satisfies Record<Mood, string>
