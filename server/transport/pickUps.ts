/*
 * Keeps the list of persons who may collect a child, and tells those concerned when it changes.
 * pickR1 enters a person and changePerson switches or deletes one. Both ask wardOf first whether
 * the asker may decide, and tell the news through tellOf. endPickUps and resumePickUps follow a
 * parent's role instead: the first switches off whom that parent has named and marks them
 * `lapsed`, the second switches on again just those with the mark.
 */
import type { UsrRole } from '../../contract/accounts/user.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { PickUpPersons } from '../../contract/transport/kinds.ts'
import type { PickUpPerson } from '../../contract/transport/pickUps.ts'
import { accountCalled } from '../accounts/credentials.ts'
import { ownerId, studentsLost } from '../accounts/owners.ts'
import { tellFamily } from '../core/outgoing/finding.ts'
import { holdersOf, notify, type StudentNotice } from '../core/outgoing/notify.ts'
import { isKnownParent } from '../core/outgoing/reach.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, Refused, sharedClassesOf, signedIn, wrong } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { created, modified } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/** Who may collect a child. */

/** The family, and whoever hands the child over: in a class, or at a bus. */
export function concernedWith(context: Context, studentId: string) {
  // A function, so that the student is read only for a gpsadmin whom none of the checks before has
  // let in.
  const rides = () => context.store.get(Students, studentId)?.currClasses?.some(each => each.type === 'BusRoute')
  return (
    familyFinds(context, 'pickUps', studentId) ||
    context.opensStudent(studentId, 'staff') ||
    sharedClassesOf(context, studentId).length > 0 ||
    (context.is(['gpsadmin']) && rides())
  )
}

export function assertConcerned(context: Context, studentId: string) {
  if (!concernedWith(context, studentId)) throw new Refused()
}

export const rules = [
  rule(PickUpPersons, {
    read: [{ who: 'signedIn', if: (context, person) => concernedWith(context, person.studentID) }],
  }),
]

/** The student, for those who say who may collect the child. The child is not among them. */
function wardOf(context: Context, studentId: string) {
  const { is, studentOf, everything, asker } = context
  // An admin passes both checks. A parent must first have the feature for this child, and only
  // then reads the hint about being known, so others get a plain refusal.
  if (!is(['admin']) && !(is(['parent']) && familyFinds(context, 'pickUps', studentId))) throw new Refused()
  const ward = studentOf(studentId)
  if (!is(['admin']) && !isKnownParent(everything, asker.userId!, ward))
    throw wrong(
      'The school doesn’t know yet which of the parents you are. Please have a code sent to you on your home page, or ask the office.',
    )
  return ward
}

/** The school hands the child over by this list, so the family hears of each change, and whoever else has to know. */
export function tellOf(store: Records, student: Student, text: StudentNotice['text'], besides: string[] = []) {
  const notice = { student, text, opens: { page: 'pickUps' } } as const
  // The asker and those in `besides` are left out here, and the latter get the same notice by the
  // next call. So nobody in `besides` is told twice.
  tellFamily(store, 'pickUps', { ...notice, but: [store.by?.asker.userId, ...besides] })
  notify(store, besides, notice)
}

/**
 * Switches a person on or off, or deletes him. With wasActive the new status follows from what the
 * caller passes, not from what is stored: two changes with wasActive true both end in false, where
 * without it the second would switch him on again.
 */
export function changePerson(
  context: Context,
  id: string,
  studentId: string,
  action: 'change' | 'delete',
  wasActive?: boolean,
) {
  const { store, asker } = context
  const ward = wardOf(context, studentId)
  const { pickup, studentID, modiId } = store.need(PickUpPersons, id)
  // The two ids arrive separately. Without this, the right to decide for one child would reach a
  // person named for another.
  if (studentID !== ward._id) throw new Refused()
  const status = action === 'change' && !(wasActive ?? pickup.status)
  const changed = modified(context)
  // A decision made by hand clears `lapsed`, so resumePickUps won't overturn it later.
  if (action === 'delete') store.remove(PickUpPersons, id)
  else store.update(PickUpPersons, id, { set: { 'pickup.status': status, ...changed }, unset: ['lapsed'] })
  // The update above is written even when the status stays the same, but nobody is told. Deleting
  // a person who was already off is silent, too.
  if (status === pickup.status) return
  // Whoever had decided otherwise hears of it too. That may be the office.
  const decided = modiId && modiId !== asker.userId ? [modiId] : []
  const text = (child: string) =>
    `${pickup.pickPersonName} may ${status ? `collect ${child} again` : `no longer collect ${child}`}. Changed by ${changed.modiBy}.`
  tellOf(context.everything, ward, text, decided)
}

const namesOf = (persons: PickUpPerson[]) => persons.map(each => each.pickup.pickPersonName).join(', ')

/** Whom the owner of an account has named, by this one or by an earlier one. */
function namedBy(store: Records, role: UsrRole, studentID: string) {
  // A person entered by account A for contact C is found for account B as well, once B belongs to
  // C. Without an owner the second condition is left out, so that it can't match persons who have
  // no contactId.
  const contactId = ownerId(store, role, studentID)
  const by = [{ creationId: role.userId }, ...(contactId ? [{ contactId }] : [])]
  return store.find(PickUpPersons, { studentID, $or: by })
}

/** Whom a parent has named goes with the access to the child, whichever way that ends. */
export function endPickUps(context: Context, role: UsrRole | undefined, before: UsrRole) {
  const { everything: store } = context
  const { userId, schoolId } = before
  for (const studentID of studentsLost(before, role)) {
    const ward = store.get(Students, studentID)
    // Persons already switched off stay as they are, without the mark, so a later return of access
    // doesn't switch them on.
    const named = namedBy(store, before, studentID).filter(each => each.pickup.status)
    if (!ward || !named.length) continue
    for (const { _id } of named) store.update(PickUpPersons, _id, { set: { 'pickup.status': false, lapsed: true } })
    const names = namesOf(named)
    const why = `${accountCalled(store, userId)}, who had entered this, has no access to the child any more.`
    const text = (child: string) => `No longer allowed to collect ${child}: ${names}. ${why}`
    tellOf(store, ward, text, holdersOf(store, schoolId, ['admin']))
  }
}

/** Who gets the access back has the same persons collect the child as before. */
export function resumePickUps(context: Context, role: UsrRole, before: UsrRole | undefined) {
  const { everything: store } = context
  // The arguments are the other way round than in endPickUps: what the new role has and the old
  // one lacked is what was gained.
  for (const studentID of studentsLost(role, before)) {
    const ward = store.get(Students, studentID)
    const lapsed = namedBy(store, role, studentID).filter(each => each.lapsed)
    if (!ward || !lapsed.length) continue
    for (const { _id } of lapsed)
      store.update(PickUpPersons, _id, { set: { 'pickup.status': true }, unset: ['lapsed'] })
    const why = `${accountCalled(store, role.userId)}, who had entered this, has access to the child again.`
    const text = (child: string) => `May collect ${child} again: ${namesOf(lapsed)}. ${why}`
    // The parent is named in `besides` too, and so is told even if he is the asker.
    tellOf(store, ward, text, [role.userId, ...holdersOf(store, role.schoolId, ['admin'])])
  }
}

export const methods: Handlers = {
  pickR1: signedIn((context, { _id, schoolId, studentId, creationDate, oDate, ...person }) => {
    // School and child are taken from the ward, not from what was sent. The _id and both dates
    // sent are dropped.
    const ward = wardOf(context, studentId)
    const entered = created(context)
    context.store.put(PickUpPersons, {
      schoolId: ward.schoolID,
      studentID: ward._id,
      pickup: { ...person, status: true },
      contactId: ownerId(context.everything, context.asker.role!, ward._id),
      ...entered,
    })
    const text = (child: string) =>
      `${person.pickPersonName} may collect ${child} from now on. Entered by ${entered.creationBy}.`
    tellOf(context.everything, ward, text)
  }),
}

export const publications: Publishers = {
  studentotherP: signedIn((context, studentID) => {
    assertConcerned(context, studentID)
    // Whose access has ended decides too.
    return [records(PickUpPersons, { studentID }), records(Students, { _id: studentID })]
  }),
}
