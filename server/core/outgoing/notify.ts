import { type Role, rolesOf } from '../../../contract/access.ts'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../../contract/accounts/user.ts'
import { EmployeeDays, EmployeeLeaves } from '../../../contract/attendance/kinds.ts'
import { forDateOf } from '../../../contract/attendance/staff.ts'
import { takeDay } from '../../../contract/attendance/staffLeave.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { today } from '../../../contract/days.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { type ClassesOrStudents, childrenMeant, withNames } from '../../../contract/messages/addressees.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import type { InAppNotice, NoticePage } from '../../../contract/messages/notice.ts'
import { noMessage } from '../../../contract/messages/ofMessage.ts'
import { personOf } from '../../../contract/people/contacts.ts'
import { addressesIn, familyReach, ownWays } from '../../../contract/people/reach.ts'
import type { Student } from '../../../contract/people/student.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { groupBy, sum } from '../../../contract/sums.ts'
import { counted } from '../../../contract/words.ts'
import type { Records } from '../records/records.ts'
import { isLookedInto, phonesOf, wasHereLately } from '../signIn/signIns.ts'
import { send } from './outbox.ts'
import { sendsShort } from './shortMessages.ts'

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
  at?: Date
}

export const noticeId = (userId: string, message: string) => `${userId}-${message}`

/**
 * Tells people something: in the application, and by a push to their phones. Answers how many that reaches. An account that
 * nobody uses finds it there one day, and doesn't count.
 */
export function notify(store: Records, userIds: readonly (string | undefined)[], notice: Notice): number {
  const { schoolId, text, from, message, isApart, opens, about, concerns, at = new Date() } = notice
  const told = [...new Set(userIds.flatMap(id => id || []))].map(userId => {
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

/** What somebody has said on class work is news of its own, though it opens that work. */
export const newsOn = (store: Records, record: RecordId) =>
  store.find(Notices, {
    courier: 'inAppMsg',
    $or: [
      { 'about.id': record },
      { 'about.id': null, 'data.post.opens.record': record },
      { 'data.post.msgid': record },
    ],
  })

/** The same for what waits. Whoever has this notice of the record has it once, however often it is passed on. */
export function notifyOnce(
  store: Records,
  userIds: readonly string[],
  notice: Notice & Required<Pick<Notice, 'about'>>,
) {
  const same = newsOn(store, notice.about.id).filter(each => each.data.post?.msg === notice.text)
  return notify(
    store,
    userIds.filter(id => !same.some(each => each.userId === id)),
    notice,
  )
}

/** For news that no longer hold: whoever is told anew has the newest alone. Answers who had been told, if anybody. */
export function takeBackNews(store: Records, record: RecordId) {
  const told = newsOn(store, record)
  for (const { _id } of told) store.remove(Notices, _id)
  return told.length ? told.map(notice => notice.userId) : undefined
}

/** Whoever was told of something hears that it holds no more, unless that one has taken it back. Answers who that is. */
export function tellTakenBack(
  store: Records,
  record: RecordId,
  notice: Notice,
  concerns: (userId: string) => boolean = () => true,
) {
  const told = takeBackNews(store, record) ?? []
  const concerned = told.filter(userId => userId !== store.by?.asker.userId && concerns(userId))
  notify(store, concerned, { ...notice, text: `Taken back: ${notice.text}` })
  return concerned
}

/** What is called otherwise now is so in the news of it, too. */
export function renameNews(store: Records, record: RecordId, was: string, is: string) {
  if (was === is) return
  for (const { _id, data } of newsOn(store, record))
    store.update(Notices, _id, { set: { 'data.post.msg': data.post!.msg.replace(was, () => is) } })
}

/** Whether an employee is absent for the whole of a day: as it was recorded, or else by approved leave. */
export const isAbsent = (store: Records, teacherId: string, day = today()) =>
  store.first(EmployeeDays, { teacherId, forDate: forDateOf(day) })?.absence ??
  takeDay(store.find(EmployeeLeaves, { teacherId, status: 'approved' }), day)

/** Whether somebody sees to what comes today: signed in somewhere, and not absent. */
function isThere(store: Records, userId: string) {
  const employee = store.first(RoleRecords, { userId })?.alist?.addInfo?.empIdf
  return isLookedInto(store.get(Accounts, userId)) && !(employee && isAbsent(store, employee))
}

export const inUse = (store: Records, userIds: readonly string[]) =>
  userIds.filter(id => isLookedInto(store.get(Accounts, id)))

/** The same for the families of some students. */
export const notifyFamilies = (store: Records, students: readonly RecordId[], notice: Notice) =>
  notify(
    store,
    students.flatMap(id => familyOf(store, id)),
    { ...notice, concerns: { students } },
  )

// Whom to tell. Students, classes and employees go by the ids of their records; the answers are user ids.

const users = (roles: UsrRole[]) => roles.map(role => role.userId)

type Member = 'parent' | 'student'
const family = (roles: UsrRole[], only?: Member) => users(roles.filter(role => !only || role[only]))

/** The student and the parents, or only one side. */
export const familyOf = (store: Records, student: string, only?: Member) =>
  family(store.find(RoleRecords, { 'alist.addInfo.stdlistKey': student }), only)

/** Where a code can go that shows which of a student's contacts somebody is: to what one of them has alone. */
export const codeWays = (store: Records, { schoolID, contact = [] }: Student) =>
  contact.flatMap(each =>
    ownWays(each, contact)
      .filter(way => way.includes('@') || sendsShort(store, schoolID))
      .map(value => ({ value, label: `${value} (${each.name || each.relation})` })),
  )

/**
 * Whether an account speaks for the parents of a student: the school knows who of them it is, or that it is an employee's. Others may
 * be in the hands of the student. Where no code could show who it is, the account is believed.
 */
export function isKnownParent(store: Records, userId: string, student: Student) {
  const role = store.first(RoleRecords, { userId, 'alist.addInfo.stdlistKey': student._id })
  const isKnown = () => !!personOf(store.get(Accounts, userId), student) || !codeWays(store, student).length
  return !!role?.parent && (!!role.employee || isKnown())
}

/**
 * By which ways the parents of a student can be reached: each of them works, today. Short messages cost money: they go to the first
 * contact whom neither the own user id nor the own address reaches.
 */
export function waysTo(store: Records, student: Student) {
  const parents = inUse(store, familyOf(store, student._id, 'parent'))
  const users = parents.filter(id => wasHereLately(store.get(Accounts, id)) && isKnownParent(store, id, student))
  const here = new Set<unknown>(users.map(id => personOf(store.get(Accounts, id), student)))
  const { mails } = familyReach(student)
  const { mobiles } = familyReach(
    student,
    each => here.has(each) || addressesIn(each.mailID).some(mail => mails.includes(mail)),
  )
  return { users, mails, mobiles: sendsShort(store, student.schoolID) ? mobiles : [] }
}

/** For whoever has to call a family that nothing else reaches. */
export function numbersOf(student: Partial<Student>) {
  const { contact = [], accessEnded = [] } = student
  const landlines = contact.flatMap(({ _id = '', phoneNo = '' }) =>
    /\d/.test(phoneNo) && !accessEnded.includes(_id) ? phoneNo : [],
  )
  const { mobiles } = familyReach(student)
  return (mobiles.length ? mobiles : landlines).join(', ') || 'its number isn’t known here'
}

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

/** Where none of the first is there, the others hear of it too. */
export const orAlso = (store: Records, first: string[], others: () => string[]) =>
  first.some(id => isThere(store, id)) ? first : [...new Set([...first, ...others()])]
