import dayjs from 'dayjs'
import type { Doc } from '../collections.ts'
import { momentFormat } from '../days.ts'
import { kind, shaped } from '../kind.ts'

/** The line that a refused message carries. */
export const refusal = (reason: string, userName = '', at: Date) =>
  `Reason: ${reason} by:${userName} ${dayjs(at).format(momentFormat)}`

/** A line of the report on refused messages. All of it is plain text. */
export interface RefusalRow {
  RejectedOn: string
  rejectedBy: string
  creationBy: string
  MessageSubject: string
  Message: string
  Messagetype: string
  Description: string
}

/** A refusal as it happened. Only the server writes and reads these. */
export interface Refusal extends Doc, Omit<RefusalRow, 'RejectedOn'> {
  type: 'msgRejection'
  schoolId: string
  at: Date
}
export const Refusals = kind('AuditLog', { type: 'msgRejection' }, 'schoolId', shaped<Refusal>())
