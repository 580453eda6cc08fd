import { isDeepStrictEqual } from 'node:util'
import { canAccessClass, management, may, servesClass } from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { addressedTo } from '../../contract/messages/addressees.ts'
import { actingLine, approvalKey, audiencesOf } from '../../contract/messages/audiences.ts'
import { filtered } from '../../contract/messages/filter.ts'
import type { Message } from '../../contract/messages/message.ts'
import { refusal } from '../../contract/messages/refusal.ts'
import { matcher, type Selector } from '../../contract/query.ts'
import { type Context, type Handlers, Refused, signedIn, wrong } from '../core/access.ts'
import type { Publishers } from '../core/live.ts'
import { notify } from '../core/notify.ts'
import type { Records } from '../core/store.ts'
import { created, writerOf } from '../core/writer.ts'
import type { WriteRules } from '../core/writes.ts'
import { readableBy } from './readers.ts'
import { refusalOf } from './refusals.ts'
import { titleOf } from './wording.ts'

// Approval

const recognitions = [
  { value: 'Academics', label: 'Academics' },
  { value: 'Sports', label: 'Sports' },
  { value: 'Arts', label: 'Music, dance and art' },
  { value: 'Community', label: 'Helping others' },
]

const approves = (role: UsrRole | undefined) => [
  ...(role?.primaryApprover ? (role.primaryApproverOf ?? []) : []),
  ...(role?.backupApprover ? (role.backupApproverOf ?? []) : []),
]

const mayApprove = ({ role, roles }: Context['asker'], { appr }: Message) =>
  may(roles, ['superApprover']) || approves(role).includes(appr)

function waitingFor({ store, asker }: Context, id: string) {
  const message = store.get('MessagesTemp', id)
  if (!message) throw wrong('This message no longer waits: it was published or deleted.')
  if (!mayApprove(asker, message)) throw new Refused()
  return message
}

/** Tells everybody for whom a published message is meant, but not its writer. */
export function announce(store: Records, message: Message) {
  const { _id, school = '', creationId, creationBy, creationDateChg } = message
  const readers = store
    .find('UsrRole', { schoolId: school })
    .filter(role => role.userId !== creationId && matcher(addressedTo(role))(message))
    .map(role => role.userId)
  notify(store, readers, {
    schoolId: school,
    text: titleOf(message),
    from: creationBy,
    message: _id,
    at: creationDateChg,
  })
}

export const methods: Handlers = {
  sclCommon: signedIn(() => recognitions),

  addMessages: signedIn((context, id) => {
    const { store, asker } = context
    const { status, statusDesc: _, sappr: __, ...message } = waitingFor(context, id)
    if (status === 'Rejected') throw wrong('This message was rejected meanwhile.')
    if (message.parent && !store.get('Messages', message.parent)) throw wrong('The message of this comment is gone.')
    const published = store.put('Messages', { ...message, apprId: asker.userId, creationDateChg: new Date() })
    store.remove('MessagesTemp', id)
    if (!message.parent) announce(store, published)
  }),

  rMsgNotify: signedIn((context, id, reason) => {
    const message = waitingFor(context, id)
    const { creationId = '', school = '', status } = message
    if (status !== 'Rejected') throw wrong('This message has not been rejected.')
    notify(context.store, [creationId], {
      schoolId: school,
      text: `Not approved: ${titleOf(message)}. ${reason}`,
    })
  }),
}

// Reading

const newestFirst = { creationDateChg: -1 } as const

/** Who has read a message is for those who manage the school; who likes it, for nobody else. */
const shownTo =
  ({ userId, roles }: Context['asker']) =>
  ({ readl, likes, ...message }: Message): Message => ({
    ...message,
    ...(may(roles, management) && { readl }),
    likes: likes?.filter(id => id === userId),
  })

const readable = ({ asker }: Context, selector: Selector, limit?: number) => ({
  cache: 'Messages' as const,
  selector: { $and: [readableBy(asker), selector] },
  order: limit === undefined ? undefined : { sort: newestFirst, limit: Math.min(limit || 30, 1000) },
  show: shownTo(asker),
})

function commentsOn(context: Context, messages: string[]) {
  const { selector } = readable(context, { _id: { $in: messages } })
  const parents = context.store.find('Messages', selector).map(message => message._id)
  return [{ cache: 'Messages' as const, selector: { parent: { $in: parents } } }]
}

export const publications: Publishers = {
  messagesApproveNew: signedIn(({ asker: { userId, role } }) => {
    const waiting = { status: { $ne: 'Rejected' } }
    const mine = role?.superApprover ? waiting : { ...waiting, appr: { $in: approves(role) } }
    return [{ cache: 'MessagesTemp', selector: { $or: [{ creationId: userId }, mine] } }]
  }),
  messages: signedIn((context, { cls, limit, ...filter }) => {
    const { userId = '', role } = context.asker
    return [
      readable(context, filtered(filter, role?.schoolId ?? '', userId), limit),
      ...(cls ? [readable(context, { $or: [{ msgClass: cls }, { appr: cls }] }, limit)] : []),
    ]
  }),
  messagesID: signedIn((context, id) => (id ? [readable(context, { _id: id })] : [])),
  messagesAnnounce: signedIn((context, { limit }) => [
    readable(context, { msgSchool: context.asker.role?.schoolId ?? '' }, limit),
  ]),
  getComments: signedIn((context, message) => commentsOn(context, [message])),
  getCommentsList: signedIn(commentsOn),
}

// Writing

/** Whether somebody may write as this, in this class. */
const acts: Record<string, (role: UsrRole, classId: string) => boolean> = {
  SchoolAdmin: role => !!role.admin,
  Teacher: (role, classId) => servesClass(role, classId),
  Parent: (role, classId) => !!role.parent && canAccessClass(role, classId),
  Student: (role, classId) => !!role.student && canAccessClass(role, classId),
}

/** Whether this is what the person is called in one of their classes: "from Parent of Diya in Class 2 A". */
function isOwnLine(role: UsrRole, acting: string, line = '') {
  const { classtlist = [], classlist = [] } = role.alist?.addInfo ?? {}
  const lines = (acting === 'Teacher' ? classtlist : classlist).map(of => actingLine(acting, of))
  return lines.includes(line.replace(/^from /, ''))
}

function mayWrite({ asker: { role }, store }: Context, message: Message) {
  const { msgRole = '', msgFor = '', msgFrom, appr, msgClass = [], msgStudent = [], msgTeacher = [] } = message
  if (!role || !Object.hasOwn(acts, msgRole)) return false
  const isNote = msgRole === 'SchoolAdmin' && msgFor === 'Class'
  if (!isNote && !audiencesOf(msgRole, store.get('School', role.schoolId)).includes(msgFor)) return false
  if (!role.admin && !isOwnLine(role, msgRole, msgFrom)) return false
  // Such a message belongs to no class.
  if (approvalKey(msgFor, role.schoolId) === role.schoolId)
    return appr === role.schoolId && (msgRole !== 'SchoolAdmin' || !!role.admin)

  const of = store.get('Classyear', appr)
  return (
    !!of &&
    acts[msgRole]!(role, of._id) &&
    msgClass.every(id => id === of._id) &&
    msgStudent.every(id => of.studentList?.some(each => each.studentID === id)) &&
    msgTeacher.every(id => of.classTeacher?.some(each => each.teacherID === id))
  )
}

/** What a message gets on its way, and never from its writer. */
const later = ['parent', 'comment', 'status', 'statusDesc', 'apprId', 'sappr', 'creationDateChg'] as const

/** What can be corrected while a message waits. */
const editable = { targetDate: 0, msgSubject: 0, message: 0, comment: 0, status: 0, statusDesc: 0 }

export const writes: WriteRules = {
  MessagesTemp: {
    insert: {
      who: 'signedIn',
      allow: (context, message) => later.every(name => message[name] === undefined) && mayWrite(context, message),
      stamp: context => ({
        ...created(context),
        creationUrl: writerOf(context).picture,
        school: context.asker.role!.schoolId,
      }),
    },
    // Approvers refuse, writers send again, and both correct.
    update: {
      who: 'signedIn',
      allow: ({ asker }, message, before) => {
        const isOwn = message.creationId === asker.userId
        const approver = mayApprove(asker, message) && before?.status !== 'Rejected'
        if (!isDeepStrictEqual({ ...message, ...editable }, { ...before, ...editable })) return false
        if (message.status === before?.status) return (isOwn || approver) && message.statusDesc === before?.statusDesc
        return message.status === 'Rejected' ? approver : isOwn && !message.status && !message.statusDesc
      },
      stamp: ({ asker, everything }, message, before) => {
        const { status, statusDesc = '' } = message
        if (status !== 'Rejected' || before?.status === status) return {}
        const [, reason] = statusDesc.match(/^Reason: (.*) by:/s) ?? []
        if (!reason?.trim()) throw wrong('You need to write something!')
        const { username = '', profile } = everything.get('Users', asker.userId)!
        const now = new Date()
        const line = { statusDesc: refusal(reason, username, now) }
        everything.put('AuditLog', refusalOf({ ...message, ...line }, profile?.userName || username, now))
        return line
      },
    },
    remove: { who: 'signedIn', allow: ({ asker }, message) => message.creationId === asker.userId },
  },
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
