import { type Role, rolesOf } from '../../../contract/access.ts'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import { today } from '../../../contract/days.ts'
import { type InAppNotice, type NoticePage, noMessage } from '../../../contract/messages/notice.ts'
import { Classes, presentOn } from '../../../contract/setup/classyear.ts'
import type { Records } from '../records/store.ts'
import { send } from './outbox.ts'

interface Notice {
  schoolId: string
  text: string
  from?: string
  /** The message that it opens. Nobody gets two notices of one message. */
  message?: string
  /** What it opens otherwise. */
  opens?: NoticePage
  /** The record that it tells of, for as long as that is there to be seen. */
  about?: InAppNotice['about']
  at?: Date
}

export const noticeId = (userId: string, message: string) => `${userId}-${message}`

/** Tells people something: in the application, and by a push to their phones. Answers how many they are. */
export function notify(store: Records, userIds: readonly (string | undefined)[], notice: Notice): number {
  const { schoolId, text, from, message, opens, about, at = new Date() } = notice
  const to = [...new Set(userIds.flatMap(id => id || []))]
  for (const userId of to)
    store.put('Notifications', {
      _id: message && noticeId(userId, message),
      userId,
      schoolId,
      ...(about && { about }),
      courier: 'inAppMsg',
      read: false,
      timestamp: at,
      data: { post: { msgid: message ?? noMessage, ...(opens && { opens }), msg: text, from, cdate: at } },
    })
  return send(store, { by: 'push', to, subject: from ?? store.get('School', schoolId)?.schoolName ?? '', body: text })
}

// Whom to tell. Students, classes and employees go by the ids of their records; the answers are user ids.

const users = (roles: UsrRole[]) => roles.map(role => role.userId)

type Member = 'parent' | 'student'
const family = (roles: UsrRole[], only?: Member) => users(roles.filter(role => !only || role[only]))

/** The student and the parents, or only one side. */
export const familyOf = (store: Records, student: string, only?: Member) =>
  family(store.find('UsrRole', { 'alist.addInfo.stdlistKey': student }), only)

/** The same for all who are in a class, group or bus route today. Who joins next week isn't told that the bus has started. */
export const familiesIn = (store: Records, classId: string, only?: Member) =>
  presentOn(store.need(Classes, classId), today()).flatMap(({ _id = '' }) => familyOf(store, _id, only))

/** Its teachers and drivers. */
export const staffOf = (store: Records, classId: string) =>
  users(store.find('UsrRole', { 'alist.addInfo.classtlistKey': classId }))

export const usersOfEmployee = (store: Records, employee: string) =>
  users(store.find('UsrRole', { 'alist.addInfo.empIdf': employee }))

const rolesIn = (store: Records, schoolId: string, wanted: readonly Role[]) =>
  store.find('UsrRole', { schoolId }).filter(role => rolesOf(role).some(held => wanted.includes(held)))

/** Who has one of these roles. Where the school has nobody, its administrators look after what waits. */
export function holdersOf(store: Records, schoolId: string, wanted: readonly Role[]) {
  const holders = rolesIn(store, schoolId, wanted)
  return users(holders.length ? holders : rolesIn(store, schoolId, ['admin']))
}
