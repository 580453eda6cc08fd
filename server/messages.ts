import { isDeepStrictEqual } from 'node:util'
import type { MessagePublications } from '../contract/messages.ts'
import { signedIn } from './core/access.ts'
import type { Publishers } from './core/live.ts'
import type { WriteRules } from './core/writes.ts'

export const publications: Publishers<MessagePublications> = {
  messagesApproveNew: signedIn(({ asker: { userId, role } }) => {
    const waiting = { status: { $ne: 'Rejected' } }
    const approves = [
      ...(role?.primaryApprover ? (role.primaryApproverOf ?? []) : []),
      ...(role?.backupApprover ? (role.backupApproverOf ?? []) : []),
    ]
    const selector = {
      $or: [{ creationId: userId }, role?.superApprover ? waiting : { ...waiting, appr: { $in: approves } }],
    }
    return [{ cache: 'MessagesTemp', selector }]
  }),
}

export const writes: WriteRules = {
  // People say what they have read, and devices what they have arranged to show. The rest is the server's.
  Notifications: {
    update: {
      who: 'signedIn',
      allow: ({ asker }, notice, before) =>
        notice.userId === asker.userId &&
        isDeepStrictEqual({ ...notice, read: true, media: {} }, { ...before, read: true, media: {} }),
    },
  },
}
