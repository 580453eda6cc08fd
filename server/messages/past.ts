import { may, rolesOf, schoolside } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type AnyDay, momentOn } from '../../contract/days.ts'
import type { Standing } from '../../contract/messages/addressees.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { Students } from '../../contract/people/kinds.ts'
import { noticeId } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { once } from '../core/rights/access.ts'

/** Messages that came to somebody as a member of a class, or of the school, can still be read after leaving it. */

interface Former {
  /** The class or the school. */
  of: string
  /** Set for who was a student there and got only what went to students. The staff reads all that its classes get. */
  as?: 'Students'
  /** The start of the day of leaving, as a time. */
  until: number
}

const childrenIn = (store: Records, { alist }: UsrRole) =>
  alist?.addInfo?.stdlistKey?.flatMap(id => store.get(Students, id) ?? []) ?? []

export function standingOf(store: Records, role: UsrRole): Standing {
  const children = childrenIn(store, role)
  const places = children.flatMap(({ currClasses = [] }) => currClasses)
  return {
    hasChildHere: children.some(child => child.status),
    joins: places.flatMap(({ classId, from, showHide }) => (from && classId && !showHide ? classId : [])),
  }
}

/** Whether somebody was only here as a parent or a student, and the children have left. */
export const isFormer = (store: Records, role: UsrRole, roles = rolesOf(role)) =>
  !!role.alist?.addInfo?.stdlistKey?.length && !may(roles, schoolside) && !standingOf(store, role).hasChildHere

export const isFormerFamily = once(({ store, asker: { role, roles } }) => !!role && isFormer(store, role, roles))

const startOf = (day: AnyDay | undefined, unknown: number) => (day ? momentOn(day).getTime() : unknown)

function leftByChildren(store: Records, role: UsrRole): Former[] {
  return childrenIn(store, role).flatMap(({ _id, status, dol, oldClasses = [] }) => {
    const classes = oldClasses.flatMap(({ classId = '', showHide }) => {
      const aClass = store.get(Classes, classId)
      const line = aClass?.studentList?.find(each => each._id === _id)
      // A line that has gone without a trace was a mistake; a class that is deleted gets no more messages.
      const until = aClass && !line ? 0 : startOf(line?.dol, Infinity)
      return (aClass ? aClass.hideClass : showHide) ? [] : { of: classId, until }
    })
    const school = status ? [] : [{ of: role.schoolId, until: startOf(dol, 0) }]
    return [...classes, ...school].map(each => ({ ...each, as: 'Students' as const }))
  })
}

function leftAsStaff(store: Records, { alist }: UsrRole): Former[] {
  const { empIdf, classtlistKey = [] } = alist?.addInfo ?? {}
  if (!empIdf) return []
  return store.find(Classes, { 'classTeacher._id': empIdf, _id: { $nin: classtlistKey } }).map(aClass => ({
    of: aClass._id,
    until: startOf(aClass.classTeacher!.find(each => each._id === empIdf)!.dol, Infinity),
  }))
}

const formerOf = (store: Records, role: UsrRole) => [...leftByChildren(store, role), ...leftAsStaff(store, role)]

const wentTo = ({ msgSchool, msgClass, stdTeachMsg }: Message, { of, as }: Former) =>
  (msgSchool === of || msgClass?.includes(of)) && (!as || stdTeachMsg?.includes(as))

const cameBefore = ({ creationDateChg }: Message, { until }: Former) => Number(creationDateChg) < until

/** Tells whether a message came while the person was still there. */
export function gotEarlier(store: Records, role: UsrRole) {
  const former = formerOf(store, role)
  // A day of leaving has no hour, and may be noted late. Whoever was told of a message was there for it.
  const wasTold = ({ _id }: Message) => !!store.get(Notices, noticeId(role.userId, _id))
  return (message: Message) =>
    former.some(each => wentTo(message, each) && (cameBefore(message, each) || wasTold(message)))
}

/** Tells of a notice whether nothing else shows that its reader was still there when the message came. */
export function provesPresence(store: Records) {
  const known = new Map<string, Former[]>()
  return ({ userId, data }: InAppNotice) => {
    const message = store.get(PublishedMessages, data.post?.msgid)
    const role = message && store.first(RoleRecords, { userId })
    if (!role) return false
    const former = known.get(userId) ?? formerOf(store, role)
    known.set(userId, former)
    return former.some(each => wentTo(message, each) && !cameBefore(message, each))
  }
}
