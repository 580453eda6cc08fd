/*
 * Carries a message from waiting for approval to being read, and settles who sees it at each
 * stage. A message lies in MessagesTemp until an approver calls addMessages, which moves it to
 * Messages and announces it to those it is addressed to. The same selectors serve as filters for
 * the publications and, through matcher, as tests on a single message, so what people are offered
 * to approve and what they may approve stay in step.
 */
import { isDeepStrictEqual } from 'node:util'
import { management, may } from '../contract/access.ts'
import { addressedTo, concerning, type MessageMethods, type MessagePublications } from '../contract/messages.ts'
import { matcher, type Selector } from '../contract/query.ts'
import type { Message } from '../contract/records/message.ts'
import type { UsrRole } from '../contract/records/user.ts'
import { type Asker, type Handlers, Refused, signedIn } from './core/access.ts'
import type { Publishers } from './core/live.ts'
import type { Records } from './core/store.ts'
import type { WriteRules } from './core/writes.ts'

/** People read what concerns them and what they approved, teachers also what their classes get. Management reads all. */
export function readableBy({ userId, role, roles }: Asker): Selector {
  // An empty selector sets no condition and so matches all messages.
  if (may(roles, ['superApprover', ...management])) return {}
  if (!role) return { creationId: userId }
  // Without classes the list is empty, and $in with an empty list matches nothing.
  const ofClasses = { msgClass: { $in: role.alist?.addInfo?.classtlistKey ?? [] } }
  return { $or: [concerning(role), { apprId: userId }, ofClasses] }
}

/** What waits for a person's approval. */
function approvedBy(role: UsrRole | undefined): Selector {
  const waiting = { status: { $ne: 'Rejected' } }
  if (role?.superApprover) return waiting
  // A list of keys counts only while its flag is on, so a backup approver who is switched off
  // keeps the list without effect.
  const keys = [
    ...(role?.primaryApprover ? (role.primaryApproverOf ?? []) : []),
    ...(role?.backupApprover ? (role.backupApproverOf ?? []) : []),
  ]
  return { ...waiting, appr: { $in: keys } }
}

/** Tells everybody whom a message is for. */
export function announce(store: Records, message: Message) {
  const { _id, msgSubject, sms, creationId, creationBy, creationDate, creationDateChg } = message
  // The sender is passed over. The id joins user and message, so a person with two matching roles
  // gets one notification, the later put replacing the earlier.
  for (const role of store.find('UsrRole', { schoolId: message.school }))
    if (role.userId !== creationId && matcher(addressedTo(role))(message))
      store.put('Notifications', {
        _id: `${role.userId}-${_id}`,
        userId: role.userId,
        schoolId: role.schoolId,
        courier: 'inAppMsg',
        read: false,
        timestamp: creationDateChg ?? new Date(),
        data: { post: { msgid: _id, msg: msgSubject || sms || '', from: creationBy, cdate: creationDate } },
      })
}

export const methods: Handlers<MessageMethods> = {
  addMessages: signedIn(({ store, asker }, id) => {
    const waiting = store.get('MessagesTemp', id)
    // A missing message and one that is not the asker's to approve end in the same refusal, so the
    // answer does not tell which it was.
    if (!waiting || !matcher(approvedBy(asker.role))(waiting)) throw new Refused()
    store.remove('MessagesTemp', id)
    // The spread keeps the _id from MessagesTemp. apprId is what later lets the approver read the
    // message through readableBy.
    const message = store.put('Messages', { ...waiting, apprId: asker.userId, creationDateChg: new Date() })
    if (!message.parent) announce(store, message)
  }),
}

/**
 * cls only narrows what readableBy allows, as both stand under $and. The limit is 30 when missing,
 * zero or not a number, and otherwise held between 1 and 1000: -5 gives 1, 5000 gives 1000.
 */
export const publications: Publishers<MessagePublications> = {
  messagesApproveNew: signedIn(({ asker: { userId, role } }) => [
    { cache: 'MessagesTemp', selector: { $or: [{ creationId: userId }, approvedBy(role)] } },
  ]),
  messages: signedIn(({ asker }, { cls, limit }) => [
    {
      cache: 'Messages',
      selector: { $and: [readableBy(asker), { parent: null }, cls ? { $or: [{ msgClass: cls }, { appr: cls }] } : {}] },
      order: { sort: { creationDateChg: -1 }, limit: Math.min(Math.max(Number(limit) || 30, 1), 1000) },
    },
  ]),
}

export const writes: WriteRules = {
  // People say what they have read, and devices what they have arranged to show. The rest is the server's.
  Notifications: {
    update: {
      who: 'signedIn',
      // read and media are set alike on both sides before comparing, so they may differ freely
      // while a change to anything else makes the comparison fail.
      allow: ({ asker }, notice, before) =>
        notice.userId === asker.userId &&
        isDeepStrictEqual({ ...notice, read: true, media: {} }, { ...before, read: true, media: {} }),
    },
  },
}
