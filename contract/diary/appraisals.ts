import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { choice, day, files, hidden, number, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { Signed } from '../signed.ts'

/** Stands for the subject of a review that has none. */
export const generalReview = { subId: 'Review', subject: 'Review', subjectCategory: 'Generic' }

export interface BadgeOption {
  id: string
  value: string
  label: string
  desc: string
  points: number
  url: string
}

/** An appreciation in the teacher's own words, without a badge of the school's. */
export const ownWords: BadgeOption = {
  id: 'NoMatch',
  value: 'NoMatch',
  label: 'I will write',
  desc: '',
  points: 0,
  url: '/clap.png',
}

/** What a teacher enters for a review ("InternalDiary"), an appreciation or an award ("Reco"). */
export const AppraisalForm = record({
  schoolID: required(text('', hidden)),
  classId: required(text('', hidden)),
  msgType: required(choice('Type', ['InternalDiary', 'Appreciation', 'Reco'])),
  /** The id of the student's record. */
  studentID: required(text('Student', { input: 'select' })),
  observationDate: required(day('Observed Date', past)),
  description: rich('Review Notes', 200),
  attachFiles: files('Please select supporting docs', { directive: 'otherLoad' }),

  status: choice('Review type', [
    { value: 'Positive', label: 'Positive Review' },
    { value: 'Negative', label: 'Negative Review' },
  ]),
  subId: text('Subject ID', { input: 'select' }),
  rating: number('Give Rating(between 0 to 5):', { min: 0, max: 5, input: 'stars', when: { status: 'Positive' } }),
  shareReview: choice('Sharing of Review', [
    { value: '1', label: 'Do Not Share - Internal Review Only' },
    { value: '2', label: 'Can be shared to Parent/Student' },
  ]),

  shortDesc: text('Short description/Title'),
  bid: text('Id', { input: 'radio', when: { msgType: 'Appreciation' } }),
  points: number('Give points', { whole: true, min: 0, max: 100, when: { msgType: 'Appreciation' } }),
})

/** The form with what the server adds to it. */
export interface Appraisal extends Doc, Signed, RecordOf<typeof AppraisalForm> {
  studentName?: string
  /** The student's number in the school. */
  stdId?: string
  subject?: string
  subjectCategory?: string
  badgeId?: string
  badgeUrl?: string
  badgeDesc?: string
  /** Of an award that came by a message: its category, and as whom it was sent. */
  apprType?: string
  msgFrom?: string
  /** The family sees it; and when they first did. */
  showHide?: boolean
  releaseDate?: Date
  /** Its points went with a reset: they are neither taken back nor given again. */
  pointsReset?: boolean
}

export const Appraisals = kind(
  'StudentAppr',
  { msgType: ['InternalDiary', 'Appreciation', 'Reco'] },
  'schoolID',
  shaped<Appraisal>(AppraisalForm),
)

export const isInternal = ({ shareReview }: Pick<Appraisal, 'shareReview'>) => shareReview === '1'
export const internalOnly = 'Internal consumption only'

/** A student's appreciations, awards and reviews, each with whether there are any. */
export interface AppraisalSummary extends Record<'bshow' | 'rshow' | 'ashow', boolean> {
  studentName: string
  studentID: string
  bdg: Appraisal[]
  reco: Appraisal[]
  appr: Appraisal[]
}
