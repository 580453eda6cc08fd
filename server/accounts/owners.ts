import { management } from '../../contract/access.ts'
import { noContact, type OpenOwner, type OwnerChoices } from '../../contract/accounts/ids.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import { ownersAmong, personOf } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { addressesIn, numbersIn, reachOf } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { familyOf, holdersOf, notify } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { sendShort } from '../core/outgoing/shortMessages.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Context, type Handlers, managers, wrong } from '../core/rights/access.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { endGivenPasswords } from './credentials.ts'
import { accountCalled, hasEnded, isClosed, ownerId, studentKeysOf, studentsOf } from './members.ts'
import { rebuildRoleList } from './roleLists.ts'

/**
 * A family's account belongs to the student, or to one of the student's contacts, by id. It is known from the code that went to
 * that contact, from the office, or from the person at the first sign-in.
 */

/** Of all accounts of the family, also those that don't open the student's pages. */
const rolesFor = (store: Records, { _id, schoolID: schoolId, studentID: id }: Student) =>
  store
    .find(RoleRecords, { schoolId, $or: [{ parentOf: id }, { studentId: id }] })
    .filter(role => studentKeysOf(role).includes(_id))

/** The office sees on a record's page which accounts are for it: a wrong number there may have let in a stranger. */
export const idsOfStudent = ({ is, store }: Context, student: Student) =>
  is(management)
    ? rolesFor(store, student).map(role => ({
        ...idOf(store, role),
        type: role.student ? student._id : (personOf(store.get(Accounts, role.userId), student)?._id ?? ''),
      }))
    : []
export const idsOfEmployee = ({ is, store }: Context, { _id }: Teacher) =>
  is(['admin']) ? store.find(RoleRecords, { 'alist.addInfo.empIdf': _id }).map(role => idOf(store, role)) : []
const idOf = (store: Records, { userId }: UsrRole) => ({ userId, username: accountCalled(store, userId) })

export function noteOwner(store: Records, userId: string, student: Student, contactId: string) {
  const user = store.need(Accounts, userId)
  store.update(Accounts, userId, { set: { contactIds: { ...user.contactIds, [student._id]: contactId } } })
  followOwners(store, student)
}

/** The students of an account of whom nobody has said which contact it belongs to, or whose list no longer has that one. */
function openStudents(store: Records, user: User) {
  const role = store.first(RoleRecords, { userId: user._id })
  if (!role?.parent) return []
  const isOpen = (each: Student) => user.contactIds?.[each._id] !== '' && !personOf(user, each)
  return studentsOf(store, role).filter(each => each.status && each.contact?.length && isOpen(each))
}

/**
 * Whom the owner of an account is asked to be: one of those as whom nobody has an account. Nobody is asked twice, or where nobody is
 * left. Where somebody has lost the access, the office says it.
 */
function ownChoices(store: Records, user: User, student: Student): OwnerChoices[] {
  if (user.contactIds?.[student._id] || hasEnded(student)) return []
  const taken = rolesFor(store, student).map(role => ownerId(store, role, student._id))
  const choices = ownersAmong({ ...student, contact: student.contact?.filter(each => !taken.includes(each._id)) })
  // The last one is "None of these".
  return choices.contacts.length > 1 ? [choices] : []
}

/** The same for each of the account's students. */
function allChoices(store: Records, userId: string | undefined) {
  const user = store.get(Accounts, userId)
  return user ? openStudents(store, user).flatMap(each => ownChoices(store, user, each)) : []
}

/** People say for themselves who they are, once. The others of the family hear of it, and whoever they say it is. */
export function sayWho(store: Records, userId: string, said: readonly (readonly [student: string, contact: string])[]) {
  const choices = allChoices(store, userId)
  for (const [id, contactId] of said) {
    const chosen = choices.find(each => each.student === id)?.contacts.find(each => each.value === contactId)
    if (!chosen) throw wrong('Somebody else has an account as this person. Please ask the school’s office.')
    const student = store.need(Students, id)
    const isNone = chosen.value === noContact.value
    noteOwner(store, userId, student, isNone ? userId : contactId)
    const others = familyOf(store, id, 'parent').filter(each => each !== userId)
    const schoolId = student.schoolID
    const whose = isNone ? `somebody who is none of the contacts of ${studentCalled(student)}` : chosen.label
    const text = `${accountCalled(store, userId)} is the user id of ${whose}. If that is not right, please tell the office.`
    const office = isNone ? holdersOf(store, schoolId, ['admin']) : []
    notify(store, [...others, ...office], { schoolId, text, opens: { page: 'student', student: id } })
    const { mailID, mobileNo } = student.contact?.find(each => each._id === contactId) ?? {}
    const to = addressesIn(mailID)
    send(store, { by: 'mail', to, subject: store.need(Schools, schoolId).schoolName ?? schoolId, body: text })
    if (!to.length) sendShort(store, schoolId, { by: 'sms', to: numbersIn(mobileNo), body: text })
  }
}

// The end of an access

/** What an account opens, and by which addresses its password is renewed, follows from whose it is, and whose access has ended. */
export function followOwners(store: Records, student: Student) {
  const closed = reachOf(student.contact?.filter(each => student.accessEnded?.includes(each._id!)))
  for (const role of rolesFor(store, student)) {
    rebuildRoleList(store, role)
    const user = store.need(Accounts, role.userId)
    if (!user.emails || isClosed(store, role, student)) continue
    // An address that the office has entered for this contact needs no confirmation. By one that is also that of somebody without
    // access, a link for the new password would reach that one.
    const known = reachOf([personOf(user, student) ?? {}])
    const shared = user.emails.find(each => each.verified && closed.includes(each.address))
    const emails = user.emails.map(({ address, verified }) => ({
      address,
      verified: (verified || known.includes(address)) && !closed.includes(address),
    }))
    store.update(Accounts, user._id, { set: { emails } })
    if (shared)
      notify(store, [user._id], {
        schoolId: student.schoolID,
        text: `The school sends nothing more to ${shared.address}: somebody whose access has ended may read it too. Please tell the office another address of yours.`,
        opens: { page: 'student', student: student._id },
      })
  }
}

/** Whoever loses an access with the roles or with the account can't get it back by a code. Only the office gives it again. */
export function endAccess(store: Records, before: UsrRole, now?: Partial<UsrRole>) {
  const user = store.get(Accounts, before.userId)
  // An id that nobody has used belongs to nobody yet.
  if (!isUsed(user)) return
  for (const student of studentsOf(store, before).filter(each => !studentKeysOf(now).includes(each._id))) {
    const owner = ownerId(store, before, student._id)
    if (owner === undefined)
      throw wrong(
        `Nobody has said yet which contact of ${studentCalled(student)} uses ${user!.username}. The office can say it on the student’s page: then that person’s messages end too.`,
      )
    if (owner) store.update(Students, student._id, { addToSet: { accessEnded: owner } })
  }
  const { schoolId, employee, employeeId = '' } = before
  if (!employee || (now?.employee && now.employeeId === employeeId)) return
  endGivenPasswords(store, schoolId, employeeId)
  noteEmployee(store, `${schoolId}-${employeeId}`, true)
}

/** Roles give the student and the employee whose they are the access again. A parent's end is taken back on the student's page. */
export function giveAccess(store: Records, role: Partial<UsrRole>) {
  if (role.employee) return noteEmployee(store, `${role.schoolId}-${role.employeeId}`, false)
  const students = studentsOf(store, role)
  const [ended] = students
  if (!ended || !students.every(each => each.accessEnded?.includes(ownerId(store, role, each._id) ?? ''))) return
  if (!role.student)
    throw wrong(
      `The access of ${personOf(store.get(Accounts, role.userId), ended)?.name ?? accountCalled(store, role.userId!)} to ${studentCalled(ended)} has ended. Please press “Give access again” on the student’s page first. Who is no longer listed there needs a new user id.`,
    )
  store.update(Students, ended._id, { set: { accessEnded: ended.accessEnded!.filter(id => id !== ended._id) } })
}

function noteEmployee(store: Records, id: string, accessEnded: boolean) {
  if (store.get(Employees, id)) store.update(Employees, id, { set: { accessEnded } })
}

export const methods: Handlers = {
  whoAmI: anyone(({ everything, asker }) => allChoices(everything, asker.userId)),

  sayWho: anyone(({ everything, asker }, said) => sayWho(everything, asker.userId ?? '', said)),

  openOwners: managers(({ store, school }, of) =>
    store
      .find(Accounts, { 'profile.schoolID': school()._id }, { sort: { username: 1 } })
      .flatMap((user): OpenOwner[] => {
        const { _id: userId, username = '' } = user
        return openStudents(store, user)
          .filter(each => isUsed(user) || hasEnded(each))
          .filter(each => (of ? [username, each._id].includes(of) : !ownChoices(store, user, each).length))
          .map(student => ({ userId, username, ...ownersAmong(student) }))
      }),
  ),

  setOwner: managers(({ store, studentOf }, userId, studentId, contactId) => {
    const student = studentOf(studentId)
    const isNone = contactId === noContact.value
    if (!isNone && !student.contact?.some(each => each._id === contactId))
      throw wrong('This person is no longer among the contacts.')
    store.need(Accounts, userId)
    noteOwner(store, userId, student, isNone ? '' : contactId)
    const opensNothing = student.accessEnded?.includes(contactId)
    return `The user id is known now.${opensNothing ? ` It opens nothing of ${studentCalled(student)}: that person’s access has ended.` : ''}`
  }),
}
