import { type Role, rolesOf } from '../../../contract/access.ts'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { today } from '../../../contract/days.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { type ClassesOrStudents, childrenMeant, withNames } from '../../../contract/messages/addressees.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import type { InAppNotice, NoticePage } from '../../../contract/messages/notice.ts'
import { noMessage } from '../../../contract/messages/ofMessage.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { groupBy, sum } from '../../../contract/sums.ts'
import { counted } from '../../../contract/words.ts'
import type { Records } from '../records/records.ts'
import { phonesOf } from '../signIn/signIns.ts'
import { send } from './outbox.ts'
import { inUse, isThere, orAlso } from './presence.ts'

export interface Notice {
  schoolId: string
  text: string
  from?: string
  /** The message that it opens. Nobody gets two notices of one message, unless this one tells something apart from it. */
  message?: string
  isApart?: boolean
  /** What it opens otherwise. */
  opens?: NoticePage
  /** The record that it tells of, for as long as that is there to be seen. */
  about?: InAppNotice['about']
  /** The classes or students that it concerns: who has several children here reads which of them. */
  concerns?: ClassesOrStudents
  /** Who knows it already, and isn't told. */
  but?: readonly (string | undefined)[]
  at?: Date
}

/** One about a student: it says which to everybody who reads it, and opens that one's page. */
export interface StudentNotice extends Omit<Notice, 'schoolId' | 'text' | 'concerns'> {
  student: Pick<Student, '_id' | 'schoolID'> & { studentName?: string; studentID?: string }
  text: (child: string) => string
}

export function worded(notice: Notice | StudentNotice): Notice {
  if (!('student' in notice)) return notice
  const { student, text, opens, ...more } = notice
  const page = opens && { ...opens, student: student._id }
  return { ...more, schoolId: student.schoolID, text: text(studentCalled(student)), opens: page }
}

export const noticeId = (userId: string, message: string) => `${userId}-${message}`

/**
 * Tells people something: in the application, and by a push to their phones. Answers how many that reaches. An account that
 * nobody uses finds it there one day, and doesn't count.
 */
export function notify(store: Records, userIds: readonly (string | undefined)[], given: Notice | StudentNotice) {
  const { schoolId, text, from, message, isApart, opens, about, concerns, but, at = new Date() } = worded(given)
  const told = [...new Set(userIds)].flatMap(userId => {
    if (!userId || but?.includes(userId)) return []
    const role = concerns && store.first(RoleRecords, { userId })
    const children = role ? childrenMeant(role, concerns) : []
    return { userId, msg: withNames(children, text), student: children.length === 1 ? children[0]!.id : undefined }
  })
  for (const { userId, msg, student } of told)
    store.put(Notices, {
      _id: message && !isApart ? noticeId(userId, message) : undefined,
      userId,
      schoolId,
      ...(about && { about }),
      courier: 'inAppMsg',
      read: false,
      timestamp: at,
      data: {
        post: {
          msgid: message ?? noMessage,
          ...(opens && { opens: { ...opens, ...(student && { student }) } }),
          msg,
          from,
          cdate: at,
        },
      },
    })
  const subject = from ?? store.get(Schools, schoolId)?.schoolName ?? ''
  return sum([...groupBy(told, each => each.msg)], ([body, to]) => {
    const users = to.map(each => each.userId)
    return push(store, inUse(store, users), subject, body)
  })
}

/** To the phones on which these people are signed in. The push service knows each by an id. */
export function push(store: Records, to: readonly string[], subject: string, body: string) {
  const phones = to.flatMap(id => phonesOf(store.get(Accounts, id)))
  return send(store, { by: 'push', to, headers: { Phones: phones.join(', ') }, subject, body })
}

/** What whoever has sent it is told of that. */
export const toldOf = (told: number) =>
  told
    ? `${counted(told, 'person was', 'people were')} notified.`
    : 'Nobody whom it concerns is signed in, so nobody was notified.'

/** Who has other children here reads which of them it is about. */
export function notifyFamilies(store: Records, students: readonly RecordId[], notice: Notice) {
  const families = students.flatMap(id => familyOf(store, id))
  return notify(store, families, { ...notice, concerns: { students } })
}

// Whom to tell. Students, classes and employees go by the ids of their records; the answers are user ids.

const users = (roles: UsrRole[]) => roles.map(role => role.userId)

/** The student and the parents, or only one side. */
export const familyOf = (store: Records, student: string, only?: 'parent' | 'student') =>
  users(store.find(RoleRecords, { 'alist.addInfo.stdlistKey': student }).filter(role => !only || role[only]))

/** All who are in a class, group or bus route today. Who joins next week isn't told that the bus has started. */
export const studentsIn = (store: Records, classId: string) =>
  presentOn(store.need(Classes, classId), today()).flatMap(({ _id }) => _id ?? [])

/** Its teachers and drivers. */
export const staffOf = (store: Records, classId: string) =>
  users(store.find(RoleRecords, { 'alist.addInfo.classtlistKey': classId }))

export const usersOfEmployee = (store: Records, employee: string | undefined) =>
  employee ? users(store.find(RoleRecords, { 'alist.addInfo.empIdf': employee })) : []

export const rolesIn = (store: Records, schoolId: string, wanted: readonly Role[]) =>
  store.find(RoleRecords, { schoolId }).filter(role => rolesOf(role).some(held => wanted.includes(held)))

/**
 * Who has one of these roles. Where none of them is there, the administrators look after what waits too. `but` are those whom it
 * isn't for, whatever their role.
 */
export function holdersOf(store: Records, schoolId: string, wanted: readonly Role[], but: readonly string[] = []) {
  const holders = (roles: readonly Role[]) => users(rolesIn(store, schoolId, roles)).filter(id => !but.includes(id))
  return orAlso(store, holders(wanted), () => holders(['admin']))
}

/** Those of these roles of which nobody is there. */
export const deserted = (store: Records, schoolId: string, roles: readonly Role[]) =>
  roles.filter(role => !users(rolesIn(store, schoolId, [role])).some(id => isThere(store, id)))

/** Tells the administrators what they have to see to under “Manage UserIds”. */
export const tellKeepersOfIds = (store: Records, schoolId: string, text: string, but: readonly string[] = []) =>
  notify(store, holdersOf(store, schoolId, ['admin'], but), { schoolId, text, opens: { page: 'userIds' } })
