import { isDeepStrictEqual } from 'node:util'
import { management } from '../../contract/access.ts'
import { merged } from '../../contract/merged.ts'
import { proposedFor } from '../../contract/people/contacts.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { addressesIn, familyReach, openWays, reachOf } from '../../contract/people/reach.ts'
import type { ContactSchema, Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { familyOf, holdersOf, notify, waysTo } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { newId, type Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { signatureOf } from '../core/rights/writer.ts'

/** People keep their ids for as long as they are on the list. Whoever is new there gets one. */
export function identified(contacts: readonly ContactSchema[] | undefined, before: readonly ContactSchema[] = []) {
  const known = new Set(before.map(each => each._id))
  return contacts?.map(each => (each._id && known.delete(each._id) ? each : { ...each, _id: newId() }))
}

type Contacts = Pick<Student, 'contact' | 'studentMobileNo' | 'mailID'>

const contactsIn = ({ contact = [], studentMobileNo, mailID }: Contacts): Contacts => ({
  contact,
  studentMobileNo,
  mailID,
})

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

/**
 * Who a student's contacts are, and how they are reached, is the office's word. What a family or a teacher would change waits for
 * it: one parent could else silence the other or sign as that one, and a slip of the pen would give a stranger the child's
 * messages.
 */
export function contactsAfter(context: Context, student: Student, before: Student): Partial<Student> {
  const [then, waiting] = [contactsIn(before), before.proposed]
  const known = [...then.contact!, ...(waiting?.contact ?? [])]
  const given = contactsIn({ ...student, contact: identified(student.contact, known) })
  const isOffice = context.is(management)
  const wanted = waiting && (student.proposed || !isOffice) ? merged(then, given, contactsIn(waiting)) : given
  const kept = isOffice
    ? given
    : {
        ...then,
        contact: then.contact!.map(each => ({
          ...given.contact!.find(({ _id }) => _id === each._id),
          ...identity(each),
        })),
      }
  if (signOf(wanted) === signOf(kept)) return { ...kept, proposed: undefined }
  const by =
    isOffice || signOf(given) === signOf(then) ? waiting?.by : signatureOf(context.everything, context.asker.userId!)
  return { ...kept, proposed: { ...wanted, by } }
}

/** Whoever has lost the access stays on the list while others share an address with that person: codes would go there again. */
export function assertClosed(student: Student, before: Student) {
  const gone = before.contact?.filter(
    ({ _id = '' }) => before.accessEnded?.includes(_id) && !student.contact?.some(each => each._id === _id),
  )
  const way = reachOf(gone).find(each => openWays(student).includes(each))
  if (way)
    throw wrong(
      `${gone!.map(each => each.name).join(', ')} would get codes at ${way} again, though the access has ended. Please leave that person among the contacts, or take ${way} off the others’ too.`,
    )
}

/** Tells the office and the rest of the family at once when somebody wants to change the contacts, or nobody can be reached. */
export function tellOfContacts(context: Context, student: Student, before: Student) {
  const { everything: store, asker } = context
  const { _id, schoolID: schoolId, proposed } = student
  const [name, opens] = [studentCalled(student), { page: 'student', student: _id } as const]
  const admins = holdersOf(store, schoolId, ['admin'])
  const isOther = !isDeepStrictEqual(
    ...([student, before].map(each => [each.accessEnded, familyReach(each)]) as [unknown, unknown]),
  )
  if (isOther && student.status && !isReached(store, student))
    notify(store, admins, {
      schoolId,
      text: `Nobody of the family of ${name} can be reached any more. Please enter a number or an address.`,
      opens,
    })
  if (!proposed || context.is(management) || isDeepStrictEqual(proposed, before.proposed)) return
  const text = `${proposed.by} wants to change the contacts of ${name}: ${proposedFor(student).join('; ')}. They stay as they are until the office confirms it.`
  const others = familyOf(store, _id, 'parent').filter(id => id !== asker.userId)
  notify(store, [...others, ...admins], { schoolId, text, opens })
  const left = addressesIn(...(proposed.contact ?? []).map(each => each.mailID))
  send(store, {
    by: 'mail',
    to: familyReach(student).mails.filter(each => !left.includes(each)),
    subject: store.get(Schools, schoolId)?.schoolName ?? schoolId,
    body: `${proposed.by} wants to take this address off the contacts of your child. The school’s messages go on to it until the office confirms that. If it is not right, please tell the office.`,
  })
}

const isReached = (store: Records, student: Student) => Object.values(waysTo(store, student)).some(each => each.length)
