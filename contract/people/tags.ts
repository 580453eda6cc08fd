import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { kind, shaped } from '../kind.ts'
import type { PersonKind } from './person.ts'

/** An ID tag in one person's hands. A tag that is handed on gets a new record. */
export interface IdTag extends Doc {
  schoolId: string
  rtype: PersonKind
  /** The record of the student or employee. */
  id: string
  idName: string
  macId: string
  sDt: Day
  /** The day on which it was closed. */
  eDt?: Day
  active: 'Y' | 'N'
  upDt: Date
}
export const IdTags = kind('NfcTags', {}, 'schoolId', shaped<IdTag>())

/** What the receivers saw of one person on one day, in the order of time. */
export interface SwipeDay extends Doc, Pick<IdTag, 'schoolId' | 'rtype' | 'id'> {
  day: Day
  /** `place` is what the receiver's location was called then: receivers are moved. Older swipes don't say it. */
  swipes: { at: Date; macId: string; recvId: string; place?: string }[]
}
export const SwipeDays = kind('NfcTagsTran', {}, 'schoolId', shaped<SwipeDay>())

export interface Swiped {
  date: Day
  checkIn: Date
  /** Missing while there is one swipe only. */
  checkOut: Date | undefined
  mcount: number
}

export type SwipingStudent = Record<'studentID' | 'admissionNo' | 'studentName' | 'cls', string>

export type SwipingEmployee = Record<'teacherID' | 'empID' | 'teacherName', string>

export interface SwipeReport<Person> {
  dtf: Date
  dtt: Date
  /** Check-ins by the day; those of a single day by the quarter of an hour. */
  data: { x: Date; y: number }[]
  /** How many swiped, of all who held a tag. */
  summ: { dt: Day; pcnt: number; tcnt: number }[]
  /** Days that ended without a check-out. */
  err: (Swiped & { id: string })[]
  /** Whether anybody swiped: on a holiday nobody is missing. */
  chk: boolean
  mlist: Person[]
  good: (Person & Swiped)[]
}

/** A stay at a place, from one swipe to the next. */
export type Movement = Record<'inTimestamp' | 'outTimestamp' | 'topic', string>

/** A person's value joins code, name, active flag and tag id with "|"; a location's code, description and MAC id. */
export type TrackingChoices = Record<'std' | 'emp' | 'loc', { label: string; value: string }[]> & {
  /** The provider's live page. */
  turl: string | undefined
}

/** The lines of a push to the provider: what went well, and what didn't. */
export type PushOutcome = Record<'resp' | 'errp', string[]>
