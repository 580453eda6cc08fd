import type { Doc } from '../collections.ts'
import {
  day,
  files,
  group,
  hidden,
  lines,
  list,
  moment,
  number,
  type RecordOf,
  record,
  required,
  rich,
  text,
  yesNo,
} from '../fields.ts'
import { kind, shaped } from '../kind.ts'

const mbadgeTObj = record({
  badgeId: required(text('Badge ID', { input: 'select', choices: { pick: 'badgelist' } })),
  desc: required(text('Description')),
  points: number('', { whole: true }),
  badgeUrl: required(text('url')),
})

const choose = { input: 'radio' } as const

export const Schemasmsgform = record({
  creationId: text(),
  creationDate: moment(),
  /** When it was published; feeds show the newest first. */
  creationDateChg: moment(),
  apprId: text(),
  creationBy: text(),
  creationUrl: text(),
  msgType: text(),
  msgFor: text('Message for'),
  msgFor1: list(text(), 'Message for'),
  msgFrom: text('Message from'),
  msgClass: list(text(), 'Class'),
  msgClass2: list(text(), 'Class'),
  msgStudent: list(text(), 'Student Name/s '),
  msgStudent1: list(text(), 'Student Name/s '),
  msgTeacher: list(text(), 'Teacher'),
  msgSchool: text('School'),
  school: text('School'),
  validFrom: moment('Valid From'),
  validTo: moment('Valid To  ', { notBefore: 'validFrom' }),
  targetDate: day('For Date'),
  msgSubject: text('Subject '),
  message: rich('Message for mail and webapp', 400),
  sms: lines(' '),
  comment: text('comment', { max: 20_000 }),
  status: text('Status'),
  statusDesc: text('Status comment'),
  /** Of a comment: the id of its message. */
  parent: text('parent'),
  stdTeachMsg: list(text(), 'Send Messages to', {
    input: 'checks',
    choices: [
      { value: 'Students', label: 'All Students' },
      { value: 'Teachers', label: 'All Teachers' },
    ],
  }),
  vtype: text('File Type'),
  vl: text('Video/Audio Link'),
  avl: text('Audio Link URL'),
  smsmsg: text('SMS Message Warning'),
  badge: group(mbadgeTObj),
  attachURL: files('', { directive: 'otherLoad' }),
  audioURL: text('', { input: 'files', upload: [{ directive: 'audioLoad' }] }),
  apprType: text(),
  /** Whose approvers decide: the school code, or a class id. */
  appr: required(text()),
  sappr: text(),
  test: yesNo('', choose),
  chkStdAll: yesNo('', choose),
  msgRole: text('Role'),
  msgComment: yesNo('', choose),
})

/** What can be corrected while a message waits. */
export const correctable = ['targetDate', 'msgSubject', 'message', 'sms', 'comment'] as const

/** A message, or a comment on one. */
export type Message = RecordOf<typeof Schemasmsgform> &
  Doc & {
    /** Who has read the message, and how many like it. */
    readl?: string[]
    cnt?: number
    /** Of one's own that waits: who is asked to approve it. */
    approvers?: string[]
    /** Who will read a comment that waits, or one on a published message. */
    readers?: string
    /** Ids of those whose liking is counted. People are told only of their own. */
    likes?: string[]
  }
export const PublishedMessages = kind('Messages', {}, 'school', shaped<Message>())
export const WaitingMessages = kind('MessagesTemp', {}, 'school', shaped<Message>(Schemasmsgform))

/** A reminder that a person makes of a message. */
export const NotifySchema = record({
  title: required(text('Reminder Title')),
  message: required(text('Reminder Message')),
  dt: required(
    moment(
      'Reminder Date(upcoming events will show this reminder, system will start sending reminder 2 days before this date, mobile will show the notification at the date and time mentioned)',
    ),
  ),
  schoolId: required(text('', hidden)),
  /** Made in the phone shell. */
  mobile: required(yesNo('', hidden)),
  /** The message that it is of. */
  msgid: text('', hidden),
})
export type NotifySchema = RecordOf<typeof NotifySchema>

/** Nobody would ever be reminded. */
export const reminderProblem = ({ dt }: NotifySchema) =>
  dt <= new Date() ? { dt: 'This time has passed. Choose one that is still to come.' } : undefined
