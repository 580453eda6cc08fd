import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { contactsIn } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { reachOf } from '../../contract/people/reach.ts'
import type { ContactSchema, Proposal, Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/records.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { identified } from '../people/contacts.ts'
import { confirmedIn } from './credentials.ts'
import { noteOwner } from './openOwners.ts'
import { studentsOf } from './owners.ts'

/**
 * Takes over what was stored before accounts belonged to persons, once for each record: there, whoever had lost the access would have
 * it again, and a father would sign as the mother. What fits one contact alone is noted as that one's; the office is asked for the rest.
 */

/** By numbers and addresses: those that a teacher had entered, and those of accounts whose access had ended. */
type EarlierStudent = Student & {
  unconfirmed?: string[]
  familyEntered?: unknown
  proposed?: Proposal
  barred?: { contacts: string[] }[]
}
const earlierFields = ['unconfirmed', 'familyEntered', 'barred', 'proposed'] as const
type EarlierEmployee = Teacher & { barred?: unknown[] }
type EarlierRole = UsrRole & { ties?: { id: string; contact: string; asListed?: boolean }[] }

const among = (people: readonly ContactSchema[], ways: readonly string[]) =>
  people.filter(each => reachOf([each]).some(way => ways.includes(way)))

function takeOver(
  store: Records,
  { unconfirmed = [], familyEntered, barred = [], proposed, ...student }: EarlierStudent,
) {
  const contact = identified(student.contact, student.contact) ?? []
  const open = unconfirmed.length ? { ...contactsIn({ ...student, contact }), by: 'A teacher' } : proposed
  const lost = barred.flatMap(each => each.contacts)
  const accessEnded = among(contact, lost).map(each => each._id!)
  store.put(Students, {
    ...student,
    contact: contact.map(({ mobileNo, mailID, ...each }) => ({
      ...each,
      ...(!among([{ mobileNo }], unconfirmed).length && { mobileNo }),
      ...(!among([{ mailID }], unconfirmed).length && { mailID }),
    })),
    ...(open && { proposals: [open] }),
    ...(accessEnded.length && { accessEnded }),
  })
}

/** An account is that contact's alone to whose number or address a code went, or whose address it has confirmed. */
function findOwners(store: Records, { ties = [], ...role }: EarlierRole) {
  const { userId } = role
  const user = store.need(Accounts, userId)
  store.put(RoleRecords, { ...role, ...(ties.some(each => each.asListed) && { asListed: true }) })
  for (const student of role.parent ? studentsOf(store, role) : []) {
    const ways = ties.flatMap(each => (each.id === student.studentID ? each.contact : []))
    const [owner, another] = among(student.contact ?? [], [...ways, ...confirmedIn(user.emails)])
    if (owner && !another) noteOwner(store, userId, student, owner._id!)
    // Whoever had lost the access had no account any more.
    else if (student.accessEnded && isUsed(user)) noteOwner(store, userId, student, userId)
  }
}

export function daily({ withoutRules: store }: Records) {
  for (const student of store.find(Students) as EarlierStudent[])
    if (earlierFields.some(field => student[field]) || student.contact?.some(each => !each._id))
      takeOver(store, student)
  for (const { barred, ...employee } of store.find(Employees) as EarlierEmployee[])
    if (barred) store.put(Employees, { ...employee, accessEnded: barred.length > 0 })
  for (const { _id } of store.find(Accounts, { contactIds: null })) {
    store.update(Accounts, _id, { set: { contactIds: {} } })
    const role = store.first(RoleRecords, { userId: _id })
    if (role) findOwners(store, role)
  }
  // These accounts are among the open owners now.
  for (const { _id } of store.find(OfficeRequests, { wrkType: 'Contact' })) store.remove(OfficeRequests, _id)
}
