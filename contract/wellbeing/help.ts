import type { Doc } from '../collections.ts'
import { past } from '../days.ts'
import { choice, day, hidden, type RecordOf, record, required, rich, text } from '../fields.ts'
import { kind, shaped } from '../kind.ts'
import type { PersonKind } from '../people/person.ts'
import type { Signed } from '../signed.ts'

/** The student or employee whom a record is about. */
export interface HelpSubject {
  recType: PersonKind
  recId: string
  name: string
}

/** That somebody asked for help: one record for each person. */
export interface HelpRequest extends Doc, HelpSubject {
  type: 'Main'
  schoolId: string
  /** From an outside counsellor, and from the school. */
  externalHelp: boolean
  internalHelp: boolean
  classDetail: string[]
  latestReqDt: string
  reqDts: string[]
  lastUpdDt: Date
  /** None while nobody has taken it up. */
  status?: 'InProgress' | 'Closed'
  /** When it was: what was noted before belongs to an earlier wish. */
  takenUpDt?: Date
  /** When it was closed last: earlier wishes are over. */
  closedDt?: Date
}
const Closing = record({ status: required(choice('Status', ['Closed'])) })
export const HelpRequests = kind('HappyHelp', { type: 'Main' }, 'schoolId', shaped<HelpRequest>(Closing))

const about = {
  schoolId: required(text('', hidden)),
  recType: required(choice('', ['Student', 'Staff'], hidden)),
  recId: required(text('', hidden)),
  name: required(text('', hidden)),
}

export const NoteForm = record({
  ...about,
  noteDt: day('Session Date', past),
  notes: required(rich('Session Notes', 200)),
})

export const ActionForm = record({
  ...about,
  noteDt: day('Session Date when action was agreed', past),
  notes: required(rich('Action Description', 200)),
  doneByDt: day('To be done by Date', { notBefore: 'noteDt' }),
  status: required(choice('Status', ['Open', 'Closed'])),
  statusComment: rich('Action Comment', 200),
})

/** What was said in a meeting. */
export type HelpNote = Doc & Signed & RecordOf<typeof NoteForm> & { type: 'Notes' }
export const HelpNotes = kind('HappyHelp', { type: 'Notes' }, 'schoolId', shaped<HelpNote>(NoteForm))

/** What was agreed there. */
export type HelpAction = Doc & Signed & RecordOf<typeof ActionForm> & { type: 'Action' }
export const HelpActions = kind('HappyHelp', { type: 'Action' }, 'schoolId', shaped<HelpAction>(ActionForm))
