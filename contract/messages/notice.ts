import type { Doc } from '../collections.ts'
import { group, record, yesNo } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/** Stands in place of a message's id where there is nothing to open. */
export const noMessage = 'vvvvvvv'

/** Tells one person of a message ("inAppMsg"), or reminds of something to come ("inAppMsgR"). */
export interface InAppNotice extends Doc {
  userId: string
  schoolId: string
  courier: 'inAppMsg' | 'inAppMsgR'
  read: boolean
  timestamp: Date
  /** Set once a device has arranged for the reminder to show. */
  media?: { onsite?: { sent?: boolean } }
  data: {
    post?: {
      /** The message it is about. */
      msgid?: string
      sub?: string
      msg: string
      from?: string
      cdate?: Date
      /** The moment that a reminder is for, and from when to when the event lasts. */
      tdate?: Date
      stdt?: Date
      endt?: Date
    }
  }
}

const NoticeMarks = record({ read: yesNo(), media: group(record({ onsite: group(record({ sent: yesNo() })) })) })

export const Notices = kind('Notifications', {}, 'schoolId', shaped<InAppNotice>(NoticeMarks))
