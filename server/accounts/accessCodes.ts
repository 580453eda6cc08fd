import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import type { AccessRequest } from '../../contract/accounts/workflow.ts'
import { personOf } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { asAddress, asNumber, openToStudent, openWays, ownWays, reachOf } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { limitLettersTo, send } from '../core/outgoing/outbox.ts'
import { sendShort, sendsShort } from '../core/outgoing/shortMessages.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { attempt, attemptFrom } from '../core/signIn/limits.ts'
import { hashToken, newSecret, servicesOf, usable } from '../core/signIn/passwords.ts'
import { admit } from './access.ts'
import { noteOwner } from './openOwners.ts'
import { studentsOf } from './owners.ts'
import { isFree } from './roleLists.ts'

/**
 * Access without the office: the school has a person's number or address on record, and whoever gets the code that is
 * sent there is that person.
 */

const day = 86_400_000

export function sendCode({ everything, asker, connection }: Context, request: AccessRequest) {
  attempt(`code for ${asker.userId}`, 10)
  attemptFrom(connection.address, 'code')
  const { schoolID, emailCheck, mobileCheck, accessType } = request
  const sends = sendsShort(everything, schoolID)
  if (!emailCheck && !sends)
    throw wrong('This school sends no text messages. Please use your mail address, or ask the school in words.')
  const isStudent = accessType === 'opt3'
  // The code goes to the contact as it is compared with the records. What was typed may only look like it, and be somebody
  // else's.
  const [address, number] = [asAddress(emailCheck), sends ? asNumber(mobileCheck) : undefined]
  for (const contact of [address, number]) {
    if (!contact) continue
    limitLettersTo(contact)
    if (!roleBy(everything, schoolID, contact, isStudent)) continue
    const code = newSecret(8)
    const sent = { hash: hashToken(code), schoolId: schoolID, contact, isStudent, until: new Date(Date.now() + day) }
    const { access } = servicesOf(everything.get(Accounts, asker.userId))
    const body = `Your access code is ${code}. It works for one day. Give it to nobody: whoever enters it writes to the school as you.`
    everything.update(Accounts, asker.userId!, { set: { 'services.access': [...usable(access), sent] } })
    if (contact === address) send(everything, { by: 'mail', to: contact, subject: 'Your access code', body })
    else sendShort(everything, schoolID, { by: 'sms', to: contact, body, template: 'accesscode' })
    break
  }
  // The same words whether or not the school knows the contact: that is nobody else's business.
  return 'If the school has this contact on record, please check your mobile or mail for the access code. This you will have to enter in the next step.'
}

export function redeemCode({ everything, asker }: Context, { schoolID: schoolId, accessCode = '' }: AccessRequest) {
  const userId = asker.userId!
  const user = everything.need(Accounts, userId)
  const sent = usable(servicesOf(user).access).find(
    each => each.schoolId === schoolId && each.hash === hashToken(accessCode.toLowerCase()),
  )
  const role = sent && roleBy(everything, schoolId, sent.contact, sent.isStudent)
  if (!role) throw wrong('This code is not right, or works no longer. Please ask for a new one.')
  const way = sent.contact
  const known = everything.first(RoleRecords, { userId })
  const before = known && known.schoolId !== schoolId && isFree(known) ? undefined : known
  if (before && (before.schoolId !== schoolId || before.student || role.student))
    throw wrong('This code is for another account: yours is in use as somebody else’s.')

  const students = studentsOf(everything, { ...role, schoolId })
  const opened = [...students.map(each => each._id), ...(role.employee ? [`${schoolId}-${role.employeeId}`] : [])]
  const letInBy = { ...user.letInBy, ...Object.fromEntries(opened.map(id => [id, way])) }
  // The code has come by that address.
  const emails = user.emails?.map(each => ({ ...each, verified: each.verified || each.address === way }))
  everything.update(Accounts, userId, { set: { letInBy, ...(emails && { emails }) }, unset: ['services.access'] })

  const parentOf = [...new Set([...(before?.parentOf ?? []), ...(role.parentOf ?? [])])]
  // What an employee is in the school, only its administrators change.
  const gained = before?.employee ? { parent: before.parent || role.parent } : role
  admit(everything, { ...before, ...gained, parentOf, userId, schoolId }, `by the contact ${way}`)
  const children = role.parent ? students : []
  const unclear = children.filter(each => !knowsOwnerBy(everything, user, each, way)).map(studentCalled)
  return unclear.length
    ? `The school knows your family now, but not who of it you are (${unclear.join(', ')}): others have this contact too. Please have a code sent to a number or an address of yours alone, or ask the office.`
    : 'You have access now'
}

/** The account belongs to the contact to whom the code went. One that two share doesn’t tell which of them it is. */
function knowsOwnerBy(store: Records, user: User, student: Student, way: string) {
  const { contact = [] } = student
  const owner = personOf(user, student) ?? contact.find(each => ownWays(each, contact).includes(way))
  if (owner) noteOwner(store, user._id, student, owner._id!)
  return !!owner
}

const roleBy = (store: Records, schoolID: string, contact: string, isStudent: boolean) =>
  (isStudent ? studentBy : adultBy)(store, schoolID, contact)

/** Finds nobody where brothers and sisters share the number or address: the code would not say for whom of them it is. */
function studentBy(store: Records, schoolID: string, contact: string): Partial<UsrRole> | undefined {
  const found = store
    .find(Students, { schoolID, status: true })
    .filter(each => !each.accessEnded?.includes(each._id))
    .filter(each => openToStudent(each).includes(contact))
  return found.length === 1 ? { student: true, studentId: found[0]!.studentID } : undefined
}

function adultBy(store: Records, schoolID: string, contact: string): Partial<UsrRole> | undefined {
  const children = store.find(Students, { schoolID, status: true }).filter(each => openWays(each).includes(contact))
  const employees = store
    .find(Employees, { schoolID, status: true })
    .filter(each => !each.accessEnded && reachOf([each]).includes(contact))
  const employee = employees.length === 1 ? employees[0] : undefined
  if (!children.length && !employee) return undefined
  return {
    ...(children.length && { parent: true, parentOf: children.map(each => each.studentID) }),
    ...(employee && { employee: true, employeeId: employee.teacherID, ...chosenFor(store, employee) }),
  }
}

/** A second account of an employee gets what the office has chosen for the first. */
function chosenFor(store: Records, { schoolID, teacherID }: Teacher): Partial<UsrRole> {
  const chosen = store.find(RoleRecords, { schoolId: schoolID, employeeId: teacherID }).filter(each => !each.asListed)
  return chosen.length ? { teacher: chosen.some(each => each.teacher) } : { asListed: true }
}
