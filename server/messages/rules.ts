import { canAccessClass, management, membershipsWith, servesClass, staff } from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { studentOffice } from '../../contract/attendance/roles.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isMember, servingIn } from '../../contract/classes/stays.ts'
import { markupOf } from '../../contract/markup.ts'
import type { Meant } from '../../contract/meant.ts'
import { mayApprove } from '../../contract/messages/approval.ts'
import { actingLine, approvalKey, audiencesOf, kindsFor, recipientsIn } from '../../contract/messages/audiences.ts'
import { LastTold, Notices, PublishedMessages, Refusals, WaitingMessages } from '../../contract/messages/kinds.ts'
import { correctable, type Message } from '../../contract/messages/message.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { isOfMessage } from '../../contract/messages/ofMessage.ts'
import { refusal } from '../../contract/messages/refusal.ts'
import { saidIn, titleOf } from '../../contract/messages/wording.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { Campaigns } from '../../contract/wellbeing/kinds.ts'
import { classCard, onRoll } from '../classes/cards.ts'
import { notify } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import { type Context, Refused, wrong, wrote } from '../core/rights/access.ts'
import { tellWriter } from '../core/rights/corrections.ts'
import { seen } from '../core/rights/reads.ts'
import { rule } from '../core/rights/rules.ts'
import { created, writerOf } from '../core/rights/writer.ts'
import { assertStored } from '../core/wire/files.ts'
import { takeAwardsOf } from '../diary/praise.ts'
import { awaits } from '../wellbeing/campaigns/rules.ts'
import { namesOfAsked } from './approvers.ts'
import { post, tellThatItIsGone } from './messages.ts'
import { assertSends } from './phones.ts'
import { addresseesOf, isOfStaff, mayReadComment, mayReadMessage, owns, readersOfComment } from './readers.ts'
import { refusalOf } from './refusals.ts'

/** Whether somebody may write as this, in this class. For the school speak those who run it or approve all its messages. */
const acts: Record<string, (role: UsrRole, classId: string) => boolean> = {
  SchoolAdmin: ({ admin, seniorMgmt, superApprover }) => !!(admin || seniorMgmt || superApprover),
  Teacher: (role, classId) => servesClass(role, classId),
  Parent: (role, classId) => !!role.parent && canAccessClass(role, classId),
  Student: (role, classId) => !!role.student && canAccessClass(role, classId),
}

/** Whether the person is called so: in one of their classes, as "from Parent of Diya in Class 2 A", or for the school. */
function isOwnLine(role: UsrRole, acting: string, line = '', school?: School) {
  const { classtlist = [], classlist = [] } = role.alist?.addInfo ?? {}
  const lines =
    acting === 'SchoolAdmin'
      ? ['Admin', school?.schoolName]
      : (acting === 'Teacher' ? classtlist : classlist).map(of => actingLine(acting, of, school?.currYear))
  return lines.includes(line.replace(/^from /, ''))
}

/** Whoever is named in one of these fields gets the message, so it may fill only the one of its audience. */
function keepsToAudience(message: Message, school: string) {
  const { msgFor = '', msgSchool } = message
  const lists = Object.values(recipientsIn).filter(field => message[field]?.length)
  return (
    lists.every(field => field === recipientsIn[msgFor]) && (!msgSchool || (msgFor === 'Admin' && msgSchool === school))
  )
}

function mayWrite({ asker: { role }, store }: Context, message: Message) {
  const {
    msgRole = '',
    msgFor = '',
    msgType = '',
    msgFrom,
    appr,
    msgClass = [],
    msgStudent = [],
    msgTeacher = [],
  } = message
  if (!role || !Object.hasOwn(acts, msgRole)) return false
  const isNote = msgRole === 'SchoolAdmin' && msgFor === 'Class'
  const school = store.get(Schools, role.schoolId)
  if (!isNote && !audiencesOf(msgRole, school).includes(msgFor)) return false
  // The school pays for text messages and calls.
  if (msgRole !== 'SchoolAdmin' && msgType && !Object.hasOwn(kindsFor(msgRole, msgFor), msgType)) return false
  if (!role.admin && !isOwnLine(role, msgRole, msgFrom, school)) return false
  if (!keepsToAudience(message, role.schoolId)) return false
  // Such a message belongs to no class.
  if (approvalKey(msgFor, role.schoolId) === role.schoolId)
    return appr === role.schoolId && (msgRole !== 'SchoolAdmin' || acts.SchoolAdmin!(role, ''))

  const aClass = store.get(Classes, appr)
  return (
    !!aClass &&
    acts[msgRole]!(role, aClass._id) &&
    msgClass.every(id => id === aClass._id) &&
    msgStudent.every(id => isMember(aClass, id)) &&
    msgTeacher.every(id => servingIn(aClass).some(each => each.teacherID === id))
  )
}

/** What a message says and for whom, as against what it gets on its way. */
const written = [
  'msgType',
  'msgFor',
  'msgFrom',
  'msgRole',
  'msgClass',
  'msgClass2',
  'msgTeacher',
  'msgSchool',
  'stdTeachMsg',
  'chkStdAll',
  'validFrom',
  'validTo',
  'targetDate',
  'msgSubject',
  'message',
  'sms',
  'smsmsg',
  'vtype',
  'vl',
  'avl',
  'badge',
  'attachURL',
  'audioURL',
  'appr',
  'apprType',
  'test',
  'msgComment',
  'creationId',
  'creationBy',
  'creationUrl',
  'creationDate',
] as const

/** Not every reader sees all of them. */
const addressees = ['msgFor1', 'msgStudent', 'msgStudent1'] as const

/** What changes while a message waits. */
const editable = [...correctable, 'status', 'statusDesc'] as const

/** Comments go where their message goes. */
function reads(context: Context, message: Message) {
  if (!message.parent) return mayReadMessage(context, message)
  const main = context.store.get(PublishedMessages, message.parent)
  return !!main && mayReadMessage(context, main) && mayReadComment(context, message, main)
}

const decides = ({ asker }: Context, message: Message) =>
  message.status !== 'Rejected' && mayApprove(asker.role, message)
const isNewlyRefused = (message: Message, before?: Message) =>
  message.status === 'Rejected' && before?.status !== 'Rejected'

/** What was taken back, hidden or moved out of somebody's sight since is no news any more. */
function isThere(context: Context, notice: InAppNotice) {
  const { about, data } = notice
  // Who may open it isn't thereby asked by it, and for who manages it that takes long to work out.
  if (about?.cache === Campaigns.cache) {
    const campaign = context.store.get(Campaigns, about.id)
    return !!campaign && context.is('signedIn') && awaits(context, campaign)
  }
  const record = about && context.everything.get(about.cache, about.id)
  if (about && !(record && seen(context, about.cache, record))) return false
  if (!isOfMessage(notice)) return true
  // For whom a message is never changes, though each of its readers is noted on it.
  const message = context.everything.unwatched.get(PublishedMessages, data.post!.msgid)
  return !!message && mayReadMessage(context, message)
}

/** With a message goes all that came of it. */
function forget(context: Context, message: Message, meant?: Meant) {
  const store = context.everything
  const { _id: parent } = message
  const comments = store.find(PublishedMessages, { parent })
  for (const { _id } of comments) store.remove(PublishedMessages, _id)
  for (const { _id } of store.find(WaitingMessages, { parent })) store.remove(WaitingMessages, _id)
  const told = takeBackNews(store, parent)
  const by = owns(context, message) ? 'its writer' : 'the school'
  const answered = comments.filter(each => each.creationId !== message.creationId)
  for (const { creationId, comment } of answered)
    notify(store, [creationId], {
      schoolId: message.school!,
      text: `${titleOf(message)}: deleted by ${by}, and with it your ${titleOf({ comment })}`,
    })
  const know = answered.map(each => each.creationId)
  if (!message.parent && meant !== 'change') {
    for (const { _id } of store.find(Notices, { courier: 'inAppMsgR', 'data.post.msgid': parent }))
      store.remove(Notices, _id)
    tellThatItIsGone(store, message, know, told)
  }
  takeAwardsOf(store, message)
}

export const rules = [
  // Who writes for the school chooses among its classes and their students.
  rule(Classes, {
    read: [{ who: ['superApprover'], fields: [...classCard, 'classDescription', ...onRoll, 'studentList.doj'] }],
  }),

  rule(PublishedMessages, {
    // Who has read a message is for those who manage the school; who likes it, for nobody else.
    read: [
      {
        who: 'signedIn',
        if: reads,
        fields: [...written, 'parent', 'comment', 'apprId', 'creationDateChg', 'cnt', 'readers'],
        partly: (context, message) => ({
          ...addresseesOf(context, message),
          likes: message.likes?.filter(id => id === context.asker.userId),
        }),
      },
      { who: management, fields: ['readl'] },
    ],
    derived: {
      readers: ({ everything, is }, message) =>
        message.parent ? undefined : readersOfComment(everything, message, !is(staff)),
    },
    follow(context, message, before, meant) {
      if (before && !message) forget(context, before, meant)
    },
  }),

  rule(WaitingMessages, {
    read: [
      { who: 'signedIn', if: wrote },
      { who: 'signedIn', if: decides },
    ],
    insert: [{ who: 'signedIn', if: mayWrite, fields: [...written, ...addressees] }],
    update: [
      { who: 'signedIn', if: owns, fields: editable },
      { who: 'signedIn', if: decides, fields: editable },
    ],
    remove: [{ who: 'signedIn', if: owns }],
    derived: {
      approvers: (context, message) =>
        wrote(context, message) && !message.status ? namesOfAsked(context.everything, message) : undefined,
      readers({ everything }, comment) {
        const message = comment.parent ? everything.get(PublishedMessages, comment.parent) : undefined
        return message && readersOfComment(everything, message, !isOfStaff(comment))
      },
    },
    // Approvers refuse, and writers send again.
    check(context, message, before) {
      const { status, statusDesc } = message
      if (!before && context.asker.userId) {
        assertSends(context.everything, message)
        assertStored([...(message.attachURL ?? []).map(each => each.src), message.audioURL])
      }
      if (!before || (status === before.status && statusDesc === before.statusDesc)) return
      if (!(status === 'Rejected' ? decides(context, before) : wrote(context, before) && !status && !statusDesc))
        throw new Refused()
    },
    stamp(context, message, before) {
      const { user, picture } = writerOf(context)
      if (!before) return { ...created(context), creationUrl: picture }
      if (!isNewlyRefused(message, before)) return {}
      const [, reason] = message.statusDesc?.match(/^Reason: (.*) by:/s) ?? []
      if (!reason?.trim()) throw wrong('You need to write something!')
      return { statusDesc: refusal(reason, user.username, new Date()) }
    },
    follow(context, message, before) {
      if (!message) return
      if (before) {
        const { school: schoolId, creationId: writer } = before
        tellWriter(context, { schoolId, writer, was: markupOf(saidIn(before)), is: markupOf(saidIn(message)) })
        // Refused, it waits with nobody; sent again, it isn't refused, and is news for whoever has refused it.
        if (message.status !== before.status) takeBackNews(context.everything, message._id)
      }
      if (!message.status && (!before || before.status === 'Rejected')) post(context, message)
      if (isNewlyRefused(message, before))
        context.store.put(Refusals, refusalOf(message, writerOf(context).name, new Date()))
    },
  }),

  // Never sent, but a notice of what holds is there for as long as its reader has to do with whom it is about.
  rule(LastTold, {
    read: [
      {
        who: 'signedIn',
        if: ({ asker, everything, isOwnStudent, isEmployee }, { whose }) =>
          isOwnStudent(whose) ||
          isEmployee(whose) ||
          membershipsWith(asker.role, everything.get(Students, whose)).length > 0,
      },
      // They call the roll, too.
      { who: studentOffice },
    ],
  }),

  rule(Notices, {
    read: [
      { who: 'anyone', if: (context, notice) => notice.userId === context.asker.userId && isThere(context, notice) },
    ],
    // People say what they have read, and devices what they have arranged to show.
    update: [{ who: 'signedIn', if: ({ asker }, notice) => notice.userId === asker.userId, fields: ['read', 'media'] }],
  }),
]
