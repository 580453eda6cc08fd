import { staff } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addressedTo, childrenOf, meantBy } from '../../contract/messages/addressees.ts'
import { mayApprove } from '../../contract/messages/approval.ts'
import { actsAsFamily } from '../../contract/messages/audiences.ts'
import { filtered } from '../../contract/messages/filter.ts'
import { PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { titleOf } from '../../contract/messages/wording.ts'
import { Students } from '../../contract/people/kinds.ts'
import { matcher, type Selector } from '../../contract/query.ts'
import { notify } from '../core/outgoing/notify.ts'
import { hasHeardLately } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { assertOn, finds } from '../core/rights/features.ts'
import { assertStill } from '../core/rights/writes.ts'
import { attempt } from '../core/signIn/limits.ts'
import { isLookedInto } from '../core/signIn/signIns.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { awardBy } from '../diary/praise.ts'
import { isApproved, namesOfAsked, tellApprovers } from './approvers.ts'
import { standingOf } from './past.ts'
import { sendToPhones } from './phones.ts'
import { filterable, isOfStaff, readingOf } from './readers.ts'

// Approval

const recognitions = [
  { value: 'Academics', label: 'Academics' },
  { value: 'Sports', label: 'Sports' },
  { value: 'Arts', label: 'Music, dance and art' },
  { value: 'Community', label: 'Helping others' },
]

/** Approvers go through all of it. Where there are none, it goes to every phone at once. */
const mostWaiting = { staff: 500, family: 50 }
const mostUnapproved = 20

/** What has been written waits for approval, where the school wants that; and nowhere without end. */
export function post(context: Context, message: Message) {
  const { store, asker, is } = context
  if (!finds(context, 'approvalFirst')) {
    if (!is(staff)) attempt(`message of ${asker.userId}`, mostUnapproved)
    return publish(context, message)
  }
  if (!isApproved(store, message))
    throw wrong('Nobody approves these messages yet. Please ask the school’s office to name somebody.')
  const most = mostWaiting[is(staff) ? 'staff' : 'family']
  if (store.count(WaitingMessages, { creationId: asker.userId }) > most)
    throw wrong(`You have ${most} messages and comments that wait for approval. Please wait, or delete one of them.`)
  tellApprovers(context.everything, message)
}

function publish({ store, everything }: Context, waiting: Message, apprId?: string) {
  const { _id, status: _, statusDesc: __, sappr: ___, ...message } = waiting
  const main = store.get(PublishedMessages, message.parent)
  if (message.parent && !main) throw wrong('The message of this comment is gone.')
  if (everything.get(PublishedMessages, _id)) throw wrong('Another message is published under this id.')
  const published = store.put(PublishedMessages, {
    _id,
    ...message,
    ...(apprId && { apprId }),
    creationDateChg: new Date(),
  })
  store.remove(WaitingMessages, _id)
  if (main) return tellOfComment(store, published, main)
  tellOfUnreached(store, published, announce(store, published))
  awardBy(store, published)
}

function waitingFor({ store, asker }: Context, id: string) {
  const message = store.get(WaitingMessages, id)
  if (!message) throw wrong('This message no longer waits: it was published or deleted.')
  if (!mayApprove(asker.role, message)) throw new Refused()
  return message
}

/** Says what the feed says beside the name: "Deepa Krishnan, Parent of Ishaan Krishnan in Class 5 A". */
function withLine(name = '', from: string) {
  const line = from.replace(/^from /, '')
  return line.startsWith(name) ? line : `${name}, ${line}`
}

/** Who has written or approved it has read it. */
const knowing = ({ creationId, apprId }: Message) => [creationId, apprId]

/**
 * A comment is for who wrote the message, and an answer for those who have commented, too. What families say to each other
 * isn't told to all the others.
 */
function tellOfComment(store: Records, comment: Message, message: Message) {
  const isAnswer = comment.creationId === message.creationId || isOfStaff(comment)
  const earlier = isAnswer ? store.find(PublishedMessages, { parent: message._id }) : []
  const concerned = [message, ...earlier].map(each => each.creationId)
  const readers = concerned.filter(userId => readingOf(store, userId)(message))
  notify(store, readers, {
    schoolId: message.school!,
    text: `New comment on: ${titleOf(message)}`,
    message: message._id,
    about: { cache: PublishedMessages.cache, id: comment._id },
    but: knowing(comment),
  })
}

/**
 * Whom the school means when it writes to classes or to everybody, with those who are to come. Of hidden classes, the writer knew it
 * before.
 */
function groupsMeant(store: Records, { school: schoolID, msgRole, msgSchool, msgClass = [], stdTeachMsg }: Message) {
  if (actsAsFamily(msgRole) || !stdTeachMsg?.includes('Students')) return []
  if (msgSchool)
    return [{ name: 'the school', students: store.find(Students, { schoolID, status: true }).map(each => each._id) }]
  return store
    .find(Classes, { _id: { $in: msgClass }, hideClass: { $ne: true } })
    .map(of => ({ name: className(of), students: presentIn(of).flatMap(line => line._id ?? []) }))
}

/** Tells the writer for whom a message is though nobody can read it for them. */
function tellOfUnreached(store: Records, message: Message, readers: UsrRole[]) {
  const { _id, school = '', creationId, msgFor1, msgStudent = [], msgTeacher = [] } = message
  const tell = (why: string) =>
    notify(store, [creationId], { schoolId: school, text: `${why}: ${titleOf(message)}`, message: _id, isApart: true })
  const groups = groupsMeant(store, message)
  const empty = groups.filter(each => !each.students.length).map(each => each.name)
  if (empty.length) tell(`No student is in ${empty.join(', ')}, so this reaches no family there`)
  const reached = new Set(
    [...readers, ...store.find(RoleRecords, { userId: creationId })]
      .filter(role => isLookedInto(store.get(Accounts, role.userId)))
      .flatMap(role => [...childrenOf(role), role.employeeId]),
  )
  const members = [...new Set(groups.flatMap(each => each.students))]
  const chosen = [...msgStudent, ...msgTeacher]
  const missed = [...chosen, ...members].flatMap((id, index) => (reached.has(id) ? [] : (msgFor1?.[index] ?? id)))
  if (!missed.length) return
  const names = groups.map(each => each.name).join(', ')
  const ofGroup = members.length > 0 && ` students in ${names}, so messages like this don’t reach them`
  // From one message to the next, a class has the same families that nothing reaches.
  if (ofGroup && hasHeardLately(store, creationId, ofGroup)) return
  const people = missed.length > 5 ? `${missed.length} of the people whom you chose` : missed.join(', ')
  const whom = ofGroup ? `${missed.length} of ${members.length}${ofGroup}` : `${people}, so this doesn’t reach them`
  tell(`Nobody is signed in for ${whom}`)
}

/** Whom a published message reaches besides its writer. */
const readersOf = (store: Records, message: Message) =>
  store
    .find(RoleRecords, { schoolId: message.school })
    .filter(role => role.userId !== message.creationId)
    .filter(role => matcher(addressedTo(role, standingOf(store, role)))(message))

/** Tells everybody for whom a published message is meant and who hasn’t read it. */
export function announce(store: Records, message: Message) {
  const { _id, school = '', creationBy, creationDateChg, msgRole, msgFrom = '' } = message
  const readers = readersOf(store, message)
  sendToPhones(store, message, readers)
  const to = readers.map(role => role.userId)
  notify(store, to, {
    schoolId: school,
    text: titleOf(message),
    concerns: meantBy(message),
    from: actsAsFamily(msgRole) ? withLine(creationBy, msgFrom) : creationBy,
    message: _id,
    at: creationDateChg,
    but: knowing(message),
  })
  return readers
}

/**
 * "No school tomorrow" stands on telephones and in people's minds when it is gone from the feed. Whoever has commented on it may
 * `know` already.
 */
export function tellThatItIsGone(store: Records, message: Message, know: (string | undefined)[], told: string[] = []) {
  const text = `Taken back: ${titleOf(message)}`
  const readers = readersOf(store, message)
  sendToPhones(store, { ...message, comment: text, creationDateChg: new Date() }, readers)
  const had = [...told, ...readers.map(role => role.userId)]
  const but = [message.creationId, store.by?.asker.userId, ...know]
  notify(store, had, { schoolId: message.school!, text, concerns: meantBy(message), but })
}

export const methods: Handlers = {
  sclCommon: signedIn(() => recognitions),

  approversOf: signedIn((context, appr) => {
    if (!finds(context, 'approvalFirst')) return []
    const { everything, asker } = context
    return namesOfAsked(everything, { school: asker.role?.schoolId, appr, creationId: asker.userId })
  }),

  addMessages: signedIn((context, id, _now, was) => {
    const waiting = waitingFor(context, id)
    assertStill(context, waiting, was)
    if (waiting.status === 'Rejected') throw wrong('This message was rejected meanwhile.')
    publish(context, waiting, context.asker.userId)
  }),

  rMsgNotify: signedIn((context, id, reason) => {
    const message = waitingFor(context, id)
    const { creationId = '', school = '', status } = message
    if (status !== 'Rejected') throw wrong('This message has not been rejected.')
    notify(context.store, [creationId], {
      schoolId: school,
      text: `Not approved: ${titleOf(message)}. ${reason}`,
      opens: { page: 'approval' },
      about: { cache: WaitingMessages.cache, id },
    })
  }),
}

// Reading

const newest = (limit: number) => ({ sort: { creationDateChg: -1 }, limit: Math.min(limit || 30, 20_000) }) as const

const published = (conditions: Selector<Message>, limit: number) =>
  records(PublishedMessages, { $and: [{ parent: null }, conditions] }, newest(limit))

export const publications: Publishers = {
  messagesApproveNew: signedIn(() => [records(WaitingMessages)]),
  messages: signedIn((context, { cls, limit, ...filter }) => {
    const { userId = '', role } = context.asker
    const chosen = {
      ...filtered(filter, role?.schoolId ?? '', userId),
      ...(filter.mtype === 'Student' && filterable(context, filter.mstd)),
    }
    // What is written to a class, and to single people in it, are lists of their own: neither shortens the other.
    const lists = cls ? [{ msgClass: cls }, { appr: cls }] : [{}]
    return lists.map(list => published({ $and: [chosen, list] }, limit))
  }),
  messagesID: signedIn((_, id) => (id ? [records(PublishedMessages, { _id: id })] : [])),
  messagesAnnounce: signedIn((context, { limit }) => {
    assertOn(context, 'announcements')
    return [published({ msgSchool: context.school()._id }, limit)]
  }),
  getComments: signedIn((_, parent) => [records(PublishedMessages, { parent })]),
  getCommentsList: signedIn((_, parents) => [records(PublishedMessages, { parent: { $in: parents } })]),
}
