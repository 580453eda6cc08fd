import { management } from '../../contract/access.ts'
import { notKnown, type OpenOwner, type Owner } from '../../contract/accounts/ids.ts'
import { Accounts, OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User, UsrRole } from '../../contract/accounts/user.ts'
import type { OfficeRequest } from '../../contract/accounts/workflow.ts'
import { ownersAmong, personOf } from '../../contract/people/contacts.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { addressesIn, endedWays, reachOf } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Selector } from '../../contract/query.ts'
import { familyOf, notify, usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, Refused, wrong } from '../core/rights/access.ts'
import { update } from '../core/rights/writes.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { byAddress, confirmedIn, endGivenPasswords } from './credentials.ts'
import {
  accountCalled,
  hasEnded,
  isOpen,
  openedBy,
  openStudents,
  ownerId,
  studentKeysOf,
  studentsLost,
  studentsOf,
} from './members.ts'
import { assignRoles, isFree, rebuildRoleList } from './roleLists.ts'

/**
 * A family's account belongs to the student, or to one of the student's contacts, by id. It is known from the code that went to
 * that contact, or from the office. Until then it signs as “Parent of …”.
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
        ...idOf(store, role, student._id),
        type: role.student ? student._id : (personOf(store.get(Accounts, role.userId), student)?._id ?? ''),
      }))
    : []
export const idsOfEmployee = ({ is, store }: Context, employee: Teacher) =>
  is(['admin']) ? idsFor(store, employee) : []
export const idsFor = (store: Records, { _id }: Teacher) =>
  store.find(RoleRecords, { 'alist.addInfo.empIdf': _id }).map(role => idOf(store, role, _id))
const idOf = (store: Records, { userId }: UsrRole, record: string) => ({
  userId,
  username: accountCalled(store, userId),
  way: store.get(Accounts, userId)?.letInBy?.[record],
})

export function noteOwner(store: Records, userId: string, { _id }: Student, contactId: string | undefined) {
  const { [_id]: _, ...others } = store.need(Accounts, userId).contactIds ?? {}
  store.update(Accounts, userId, { set: { contactIds: contactId ? { ...others, [_id]: contactId } : others } })
  if (contactId) takeUpRequests(store, userId, { persons: contactId })
  for (const role of store.find(RoleRecords, { userId })) rebuildRoleList(store, role)
}

/**
 * What was written under a deleted id still counts as that employee's own. What was asked of the office goes on under the person's
 * next id, which then hears of the answer.
 */
export function keepWritings(store: Records, role: UsrRole) {
  const employee = role.employee && store.get(Employees, `${role.schoolId}-${role.employeeId}`)
  if (employee) store.update(Employees, employee._id, { addToSet: { formerIds: role.userId } })
  const persons = studentKeysOf(role).flatMap(id => ownerId(store, role, id) || [])
  for (const { _id } of store.find(OfficeRequests, { creationId: role.userId }))
    store.update(OfficeRequests, _id, { set: { persons } })
}

function takeUpRequests(store: Records, creationId: string, whose: Selector<OfficeRequest>) {
  for (const { _id } of store.find(OfficeRequests, whose))
    store.update(OfficeRequests, _id, { set: { creationId }, unset: ['persons'] })
}

// The end of an access

/**
 * An end closes the accounts of that person, and for the time being those of which nobody knows whose they are. The other parents may
 * share an address with that person, or have told a password.
 */
export function followEnds(store: Records, student: Student, before: Student) {
  const { _id, accessEnded = [], contact = [] } = student
  const gone = contact.filter(each => accessEnded.includes(each._id!) && !before.accessEnded?.includes(each._id!))
  const roles = rolesFor(store, student)
  const childs = roles.flatMap(role => (role.student ? accountCalled(store, role.userId) : []))
  const andChilds = childs.length ? ` The same goes for that of ${childs.join(', ')}, the child’s own user id.` : ''
  for (const role of roles) {
    rebuildRoleList(store, role)
    const owner = personOf(store.get(Accounts, role.userId), student)
    if (!gone.length || !role.parent || !openedBy(role).includes(_id) || accessEnded.includes(owner?._id ?? ''))
      continue
    const shared = reachOf(owner && [owner]).filter(way => reachOf(gone).includes(way))
    const news = owner
      ? `Whoever knows your password still gets in with it, so please change it.${andChilds}${shared.length ? ` The school sends nothing more to ${shared.join(', ')}: please tell the office another one of yours.` : ''}`
      : 'Until the school knows that it isn’t yours, your user id opens nothing there: please choose the school again and press “Use an access code”, or ask the office.'
    notify(store, [role.userId], {
      schoolId: student.schoolID,
      text: `The access of ${owner ? gone.map(each => each.name).join(', ') : 'somebody of the family'} to ${studentCalled(student)} has ended. ${news}`,
      ...(owner && { opens: { page: 'student', student: _id } }),
    })
  }
}

/**
 * Whose mail address the office has changed signs in with the new one, and gets the links for a new password there: somebody else may
 * read the former mailbox by now.
 */
export function followAddresses(store: Records, student: Student, before: Student) {
  for (const { userId } of rolesFor(store, student)) {
    const user = store.need(Accounts, userId)
    const [was, now] = [before, student].map(each => addressesIn(personOf(user, each)?.mailID)) as [string[], string[]]
    const former = user.emails?.find(({ address }) => was.includes(address) && !now.includes(address))
    const address = now.find(each => !was.includes(each))
    if (!former || !address || byAddress(store, address)) continue
    const emails = user.emails!.map(each => (each === former ? { address, verified: true } : each))
    store.update(Accounts, userId, { set: { emails }, unset: ['services.reset', 'services.verify'] })
    const text = `The school has ${address} as your mail address now. Your user id ${user.username} has it too, in place of ${former.address}.`
    notify(store, [userId], { schoolId: student.schoolID, text })
  }
}

/**
 * Whether a link for a new password reaches the owner of the account: the address was confirmed or the school has it of that person,
 * and nobody reads it whose access has ended.
 */
export function isReadByOwner(store: Records, user: User, address: string) {
  const students = openedBy(store.first(RoleRecords, { userId: user._id })).map(id => store.need(Students, id))
  const known = reachOf(students.flatMap(each => personOf(user, each) ?? []))
  return (
    [...confirmedIn(user.emails), ...known].includes(address) &&
    !students.some(each => endedWays(each).includes(address))
  )
}

/** Whoever loses an access with the roles or with the account can't get it back by a code. Only the office gives it again. */
export function endAccess(store: Records, before: UsrRole, now?: Partial<UsrRole>) {
  const user = store.get(Accounts, before.userId)
  // An id that nobody has used belongs to nobody yet.
  if (!isUsed(user)) return
  for (const student of studentsOf(store, before).filter(each => !studentKeysOf(now).includes(each._id))) {
    const owner = ownerId(store, before, student._id)
    // Nobody gets a code for a student who has left.
    if (owner === undefined && student.status)
      throw wrong(
        `Nobody knows yet which contact of ${studentCalled(student)} uses ${user!.username}. Please press “End access” on the student’s page at the person whom you mean, or say there who uses it.`,
      )
    if (owner) store.update(Students, student._id, { addToSet: { accessEnded: owner } })
  }
  const { schoolId, employee, employeeId = '' } = before
  if (!employee || (now?.employee && now.employeeId === employeeId)) return
  endGivenPasswords(store, schoolId, employeeId)
  noteEmployee(store, `${schoolId}-${employeeId}`, true)
}

/** Gives an account its roles. Parents hear at once who else can see their child's pages, and employees who else is taken for them. */
export function admit(store: Records, role: Omit<UsrRole, '_id' | 'oDate'>, way = 'as the school has entered it') {
  const { userId } = role
  const before = store.first(RoleRecords, { userId })
  giveAccess(store, role)
  assignRoles(store, { ...role, oDate: new Date() })
  const username = accountCalled(store, userId)
  const now = store.first(RoleRecords, { userId })
  tellEmployee(
    store,
    now,
    before,
    `${username} is a user id of yours from now on, ${way}. If you don’t know it, please tell the office.`,
  )
  tellParents(store, userId, studentsLost(now, before), name =>
    role.student
      ? `${username} is the user id of ${name} from now on, ${way}. If somebody else uses it, please tell the office.`
      : `${username} can see the pages of ${name} from now on, ${way}. If you don’t know who that is, please tell the office.`,
  )
}

/** Tells an employee's other accounts of one that has become, or is no longer, that one's. Answers whether it is so. */
export function tellEmployee(store: Records, role: UsrRole | undefined, other: UsrRole | undefined, text: string) {
  const employee = role?.alist?.addInfo?.empIdf
  if (!employee || other?.alist?.addInfo?.empIdf === employee) return false
  const others = usersOfEmployee(store, employee).filter(each => each !== role.userId)
  notify(store, others, { schoolId: role.schoolId, text })
  return true
}

export function tellParents(store: Records, userId: string, students: string[], textOn: (name: string) => string) {
  for (const id of students) {
    const student = store.need(Students, id)
    const others = familyOf(store, id, 'parent').filter(each => each !== userId)
    const opens = { page: 'student', student: id } as const
    notify(store, others, { schoolId: student.schoolID, text: textOn(studentCalled(student)), opens })
  }
}

/** Roles give the student and the employee whose they are the access again. A parent's end is taken back on the student's page. */
function giveAccess(store: Records, role: Omit<UsrRole, '_id' | 'oDate'>) {
  const { userId, schoolId } = role
  if (role.employee) {
    const employee = `${schoolId}-${role.employeeId}`
    takeUpRequests(store, userId, { creationId: { $in: store.get(Employees, employee)?.formerIds ?? [] } })
    return noteEmployee(store, employee, false)
  }
  const students = studentsOf(store, role)
  if (role.student) {
    for (const { _id, accessEnded } of students) {
      takeUpRequests(store, userId, { persons: _id })
      if (accessEnded) store.update(Students, _id, { set: { accessEnded: accessEnded.filter(id => id !== _id) } })
    }
    return
  }
  const hasNone = students.every(each => each.accessEnded?.includes(ownerId(store, role, each._id) ?? ''))
  if (students[0] && hasNone)
    throw wrong(
      `The access of ${personOf(store.get(Accounts, userId), students[0])?.name ?? accountCalled(store, userId)} to ${studentCalled(students[0])} has ended. Please press “Give access again” on the student’s page first. Who is no longer listed there needs a new user id.`,
    )
}

function noteEmployee(store: Records, id: string, accessEnded: boolean) {
  if (store.get(Employees, id)) store.update(Employees, id, { set: { accessEnded } })
}

/** The accounts that a school looks after: those of its people, and of those who have asked it for access. */
export function accountBy({ store, everything }: Context, userId: string): User {
  const user = everything.get(Accounts, userId)
  if (!user) throw wrong('This account no longer exists.')
  if (store.get(Accounts, userId)) return user
  const elsewhere = everything.first(RoleRecords, { userId })
  if (elsewhere && !isFree(elsewhere)) throw wrong('This account belongs to another school.')
  if (!store.first('WrkFlw', { creationId: userId })) throw new Refused()
  return user
}

/** Whose an account is among these students' contacts, for as long as it makes a difference and nobody has said it. */
const openIn = (user: User, students: Student[]): OpenOwner[] =>
  students
    .filter(each => isOpen(user, each) && (isUsed(user) || hasEnded(each)))
    .map(each => ({ userId: user._id, username: user.username ?? '', ...ownersAmong(each) }))

/** The office's word on whose an account is. Answers that person, or nobody where the office doesn't know it. */
export function sayOwner({ everything, is }: Context, userId: string, student: Student, contactId: string) {
  if (!is(management)) throw new Refused()
  const owner = student.contact?.find(each => each._id === contactId)
  if (!owner && contactId !== notKnown.value) throw wrong('This person is no longer among the contacts.')
  noteOwner(everything, userId, student, owner?._id)
  return owner
}

/** What the office was asked before an access changes. */
export function sayOwners(context: Context, owners: readonly Owner[] = []) {
  for (const { userId, student, contact } of owners)
    sayOwner(context, accountBy(context, userId)._id, context.studentOf(student), contact)
}

export const methods: Handlers = {
  openOwners: managers(({ store, school }, of) =>
    store
      .find(Accounts, { 'profile.schoolID': school()._id }, { sort: { username: 1 } })
      .flatMap(user => openIn(user, openStudents(store, user)))
      .filter(each => !of || [each.username, each.student].includes(of)),
  ),

  openOwnersFor: managers((context, userId, students) =>
    openIn(
      userId ? accountBy(context, userId) : { _id: '', createdAt: new Date() },
      students.map(id => context.studentOf(id)),
    ),
  ),

  setOwner: managers((context, userId, studentId, contactId) => {
    const student = context.studentOf(studentId)
    const owner = sayOwner(context, accountBy(context, userId)._id, student, contactId)
    if (!owner) return 'A code has to show whose this user id is.'
    const opensNothing = student.accessEnded?.includes(contactId)
    return `This is the user id of ${owner.name}.${opensNothing ? ` It opens nothing of ${studentCalled(student)}: that person’s access has ended.` : ''}`
  }),

  endAccess: managers((context, student, contact, owners) => {
    sayOwners(context, owners)
    update(context, Students, context.studentOf(student)._id, { addToSet: { accessEnded: contact } })
  }),
}
