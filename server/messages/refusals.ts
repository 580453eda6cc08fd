/*
 * Turns a refused message into a record that copies its words, so that later changes to the
 * message don't touch it, and lists such records by school and period, the latest first.
 */
import { addDays, momentOn } from '../../contract/days.ts'
import { Refusals } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import type { Refusal } from '../../contract/messages/refusal.ts'
import { wordsOf } from '../../contract/messages/wording.ts'
import { askersClock } from '../core/outgoing/clock.ts'
import { assertPeriod, type Handlers, managers } from '../core/rights/access.ts'

/** What stays of a refusal: the message itself may be corrected, sent again or deleted. */
export const refusalOf = (message: Omit<Message, '_id'>, by: string, at: Date): Omit<Refusal, '_id'> => ({
  type: 'msgRejection',
  schoolId: message.school!,
  at,
  rejectedBy: by,
  creationBy: message.creationBy ?? '',
  MessageSubject: message.msgSubject ?? '',
  Message: wordsOf(message),
  Messagetype: message.msgType ?? '',
  Description: message.statusDesc ?? '',
})

export const methods: Handlers = {
  msgRejRep: managers((context, schoolId, from, to) => {
    assertPeriod(from, to)
    // Both days count in full: the upper bound is the start of the day after `to`, and is itself
    // left out. The same day given twice covers that one day.
    const at = { $gte: momentOn(from), $lt: momentOn(addDays(to, 1)) }
    const refusals = context.store.find(Refusals, { schoolId, at }, { sort: { at: -1 } })
    return {
      rejDetail: refusals.map(({ _id, type: _type, schoolId: _school, at, ...row }) => ({
        RejectedOn: askersClock(context)(at),
        ...row,
      })),
    }
  }),
}
