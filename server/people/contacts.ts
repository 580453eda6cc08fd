import { isDeepStrictEqual } from 'node:util'
import { management } from '../../contract/access.ts'
import type { Change } from '../../contract/change.ts'
import { today } from '../../contract/days.ts'
import { merged } from '../../contract/merged.ts'
import { type Contacts, changesOf, contactsIn, isStillOn, renewed } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { addressesIn, familyReach, openToStudent, openWays, reachOf } from '../../contract/people/reach.ts'
import type { ContactSchema, FamilyDetails, Proposal, Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { followEnds } from '../accounts/access.ts'
import { followAddresses } from '../accounts/credentials.ts'
import { idsOn } from '../accounts/userIds.ts'
import { lookAgain } from '../attendance/students/telling.ts'
import { familyOf, holdersOf, notify } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { waysTo } from '../core/outgoing/reach.ts'
import { newId, type Records } from '../core/records/records.ts'
import { type Context, type Handlers, once, signedIn, wrong } from '../core/rights/access.ts'
import { signatureOf } from '../core/rights/writer.ts'
import { update } from '../core/rights/writes.ts'
import { tellOthers } from './telling.ts'

/** People keep their ids for as long as they are on the list. Whoever is new there gets one. */
export function identified(contacts: readonly ContactSchema[] | undefined, before: readonly ContactSchema[] = []) {
  const known = new Set(before.map(each => each._id))
  return contacts?.map(each => (each._id && known.delete(each._id) ? each : { ...each, _id: newId() }))
}

/** What only the office changes of a contact: who it is, and how it is reached. */
const identity = ({ _id, name, relation, mobileNo, phoneNo, mailID }: ContactSchema) => ({
  _id,
  name,
  relation,
  mobileNo,
  phoneNo,
  mailID,
})

/** The same for two lists that say the same of everybody. */
const signOf = ({ contact = [], studentMobileNo: mobileNo, mailID }: Contacts) =>
  JSON.stringify([{ mobileNo, mailID }, ...contact].map(each => Object.values(identity(each)).map(text => text || '')))

/** The wishes that wait, as the contacts are now. What was meant for a person who is no longer there goes to nobody else. */
function stillWaiting(context: Context, waiting: readonly Proposal[], before: Student, now: Contacts) {
  if (!waiting.length) return []
  const known = { ...before, idWithAccess: idsOn(context, before) }
  const gone = before.contact?.filter(each => !isStillOn(now.contact, known, each))
  const unlessGone = (each: ContactSchema) => gone?.find(({ _id }) => _id === each._id) ?? each
  return waiting.map(each => {
    const wished = { ...contactsIn(each), contact: each.contact?.map(unlessGone) }
    return { ...each, ...merged(contactsIn(before), wished, now, { isStill: () => true }) }
  })
}

/**
 * Who a student's contacts are, and how they are reached, is the office's word. What a family or a teacher would change waits for
 * it: one parent could else silence the other or sign as that one, and a slip of the pen would give a stranger the child's
 * messages. Whoever sends another list has it in place of the own one that waits.
 */
export function contactsAfter(context: Context, student: Student, before: Student): Partial<Student> {
  const { userId } = context.asker
  const [then, waiting] = [contactsIn(before), student.proposals ?? []]
  const known = [before, ...waiting].flatMap(each => each.contact ?? [])
  const given = contactsIn({ ...student, contact: identified(student.contact, known) })
  const isOffice = context.is(management)
  const asItStands = (each: ContactSchema) => ({
    ...(given.contact!.find(({ _id }) => _id === each._id) ?? each),
    ...identity(each),
  })
  const kept = isOffice ? given : { ...then, contact: then.contact!.map(asItStands) }
  // Who takes a change back sends the list as it is.
  const isSent = !isOffice && (student.contact !== before.contact || signOf(given) !== signOf(then))
  const theirs = waiting.filter(each => !isSent || each.userId !== userId)
  const others = stillWaiting(context, theirs, before, kept)
  const own = isSent ? [{ ...given, userId, by: signatureOf(context.everything, userId!) }] : []
  const proposals = [...others, ...own].filter(each => signOf(each) !== signOf(kept))
  return { ...kept, proposals: proposals.length ? proposals : undefined }
}

/** Whoever has lost the access stays on the list while others share an address with that person: codes would go there again. */
function assertClosed(student: Student, before: Student) {
  const gone = before.contact?.filter(
    ({ _id = '' }) => before.accessEnded?.includes(_id) && !student.contact?.some(each => each._id === _id),
  )
  const way = reachOf(gone).find(each => [...openWays(student), ...openToStudent(student)].includes(each))
  if (way)
    throw wrong(
      `${gone!.map(each => each.name).join(', ')} would get codes at ${way} again, though the access has ended. Please leave that person among the contacts, or take ${way} off the others’ too.`,
    )
}

/** The office hears at once when nobody of the family can be reached any more, or somebody wants to change the contacts. */
export function contactsChanged(context: Context, student: Student, before: Student) {
  const { everything: store } = context
  const wasReached = isReached(store, before)
  assertClosed(student, before)
  if (!isDeepStrictEqual(student.accessEnded, before.accessEnded)) followEnds(store, student, before)
  followAddresses(store, student, before)
  // What a wrong number was told today goes to the right one, while it holds.
  lookAgain(store, [student._id], today())
  if (student.status && wasReached && !isReached(store, student))
    notify(store, holdersOf(store, student.schoolID, ['admin']), {
      student,
      text: child => `Nobody of the family of ${child} can be reached any more. Please enter a number or an address.`,
      opens: { page: 'student' },
    })
  if (context.is(management)) return tellOfDecision(context, student, before)
  tellOfProposal(context, student, before)
}

/** Whoever wanted the contacts changed hears what the office has made of it, and so do the parents who had read of it. */
function tellOfDecision({ everything: store }: Context, student: Student, before: Student) {
  const isOpen = ({ userId }: Proposal) => student.proposals?.some(each => each.userId === userId)
  for (const { by, userId } of before.proposals ?? []) {
    if (isOpen({ userId })) continue
    const outcome = signOf(student) === signOf(before) ? 'left the contacts as they were' : 'changed the contacts'
    notify(store, [userId, ...familyOf(store, student._id, 'parent')], {
      student,
      text: child => `${by} wanted to change the contacts of ${child}. The school’s office has ${outcome}.`,
      opens: { page: 'student' },
    })
  }
}

const waysOn = once(({ contact = [], studentMobileNo: mobileNo, mailID }: Student) =>
  reachOf([{ mobileNo, mailID }, ...contact]),
)

/**
 * Other records of a family on which stands what changes of one child's, with what they would say then. Whether it changes there is the
 * person's to say.
 */
export function elsewhere(context: Context, student: Student, change: FamilyDetails) {
  const { everything: store, opensStudent } = context
  const now = change.contact
  const isRenewed = !!now && signOf({ contact: now }) !== signOf({ contact: student.contact })
  const moved = (['address', 'loc'] as const).filter(
    field => student[field] && change[field] && student[field] !== change[field],
  )
  const ways = new Set(isRenewed || moved.length ? waysOn(student) : [])
  if (!ways.size) return []
  const family = store
    .find(Students)
    .filter(each => each._id !== student._id && waysOn(each).some(way => ways.has(way)))
  return family.flatMap(other => {
    if (other.schoolID !== student.schoolID || !other.status || !opensStudent(other._id)) return []
    const contacts = isRenewed ? renewed(other, student.contact, now) : other
    const isOther = signOf(contacts) !== signOf(other)
    const home = moved.filter(field => other[field] === student[field])
    const set = { ...(isOther && contacts), ...Object.fromEntries(home.map(field => [field, change[field]])) }
    const says = [
      ...(isOther ? changesOf(other, contacts) : []),
      ...home.map(field => (field === 'loc' ? 'the place on the map' : `${other.address} → ${change.address}`)),
    ]
    return says.length ? [{ student: other, set, says: says.join('; ') }] : []
  })
}

export const methods: Handlers = {
  renewFamily: signedIn((context, id, change, was, meant) => {
    const before = context.studentOf(id)
    const opened = idsOn(context, before).map(each => each.userId)
    const after = update(context, Students, id, change as Change<Student>, was, meant)
    const stillOpen = idsOn(context, after).map(each => each.userId)
    const strangers = opened.filter(each => !stillOpen.includes(each))
    const others = elsewhere(context, before, after).map(({ student, set, says }) => {
      const idWithAccess = idsOn(context, student).filter(each => !strangers.includes(each.userId))
      update(context, Students, student._id, { set: { ...set, ...(strangers.length && { idWithAccess }) } })
      return `${studentCalled(student)}: ${says}`
    })
    // The student may have a parent's number, where nobody else on the record has it.
    const { studentMobileNo, mailID } = renewed(after, before.contact, after.contact)
    if (studentMobileNo === after.studentMobileNo && mailID === after.mailID) return others
    update(context, Students, id, { set: { studentMobileNo, mailID } })
    return [...changesOf(after, { ...after, studentMobileNo, mailID }), ...others]
  }),
}

/** The rest of the family hears of it too, and whoever would get nothing any more. */
function tellOfProposal({ everything: store, asker }: Context, student: Student, before: Student) {
  const { _id, schoolID: schoolId } = student
  const [own, was] = [student, before].map(each => each.proposals?.find(({ userId }) => userId === asker.userId))
  if (!own || (was && signOf(was) === signOf(own))) return
  const told = [...familyOf(store, _id, 'parent'), ...holdersOf(store, schoolId, ['admin'])]
  const text = (child: string) =>
    `${own.by} wants to change the contacts of ${child}: ${changesOf(student, own).join('; ')}. They stay as they are until the office confirms it.`
  tellOthers(store, student, told, text)
  const isOn = (list: Contacts, mail: string) => addressesIn(...list.contact!.map(each => each.mailID)).includes(mail)
  send(store, {
    by: 'mail',
    // Who was told already isn't told again with each letter that is corrected.
    to: familyReach(student).mails.filter(each => !isOn(own, each) && (!was || isOn(was, each))),
    subject: store.get(Schools, schoolId)?.schoolName ?? schoolId,
    body: `${own.by} wants to take this address off the contacts of your child. The school’s messages go on to it until the office confirms that. If it is not right, please tell the office.`,
  })
}

const isReached = (store: Records, student: Student) => Object.values(waysTo(store, student)).some(each => each.length)
