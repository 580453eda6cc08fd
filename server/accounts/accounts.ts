import { isDeepStrictEqual } from 'node:util'
import { is } from 'valibot'
import { rolesOf } from '../../contract/access.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import {
  mailAddress,
  passwordProblem,
  type RoleClass,
  type RoleList,
  type User,
  type UsrRole,
} from '../../contract/accounts/user.ts'
import { atWorkIn, type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { runningFirst } from '../../contract/classes/years.ts'
import { dayOf, isWithin, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import type { studentClsSchema } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { isToCome } from '../classes/members/stays.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { hashPassword, servicesOf } from '../core/signIn/passwords.ts'

/** Addresses are kept in small letters. */
export const byAddress = (store: Records, email: string) =>
  store.first(Accounts, { 'emails.address': email.toLowerCase() })

/** "Principal" would pass for "principal". */
const plainName = (username: string) => username.normalize('NFKC').toLowerCase()

/** An address is its owner's, whoever has taken it for a user name. Names of older accounts may differ by capitals alone. */
export const holderOfName = (store: Records, nameOrEmail: string) =>
  byAddress(store, nameOrEmail) ??
  store.first(Accounts, { username: nameOrEmail }) ??
  store.first(Accounts, { 'services.name': plainName(nameOrEmail) })

export const isTaken = (store: Records, name: string) => !!holderOfName(store, name)

/** Anybody can sign up under anybody's address. It isn't theirs before they have confirmed it, or a school knows them. */
const isStranger = ({ profile, roles, emails }: User) =>
  !profile?.schoolID && !roles?.length && !emails?.some(each => each.verified)

/** For accounts that were stored without their plain name. */
export function daily(store: Records) {
  for (const { _id, username } of store.find(Accounts, { 'services.name': null }))
    if (username) store.update(Accounts, _id, { set: { 'services.name': plainName(username) } })
}

/** What is kept of a new password. It takes a while, so ask before the change. */
export function hashOfNew(password: string) {
  const problem = passwordProblem(password)
  if (problem) throw wrong(problem)
  return hashPassword(password)
}

function setPassword(store: Records, userId: string, hash: string) {
  store.update(Accounts, userId, { set: { 'services.password': hash }, unset: ['services.reset'] })
}

/** What the person has chosen ends a forced change, and nobody else knows it. */
export function choosePassword(store: Records, userId: string, hash: string) {
  setPassword(store, userId, hash)
  store.update(Accounts, userId, { unset: ['profile.resetpwd', 'services.givenBy'] })
}

/** Who gives a family its password, unless that is the office. */
export const giverIn = ({ is, asker }: Context) => (is(['admin']) ? undefined : asker.userId)

/** What somebody else has chosen, and knows, is good for one sign-in: there the person chooses another. */
export function givePassword(store: Records, userId: string, hash: string, givenBy?: string) {
  setPassword(store, userId, hash)
  store.update(Accounts, userId, { set: { 'profile.resetpwd': true, 'services.givenBy': givenBy } })
  endSignIns(store, userId)
}

/** A teacher who leaves knows the passwords that she has given, until their families have changed them. */
export function endGivenPasswords(store: Records, schoolId: string, { _id: givenBy, username }: User) {
  const families = store.find(Accounts, { 'services.givenBy': givenBy }, { sort: { username: 1 } })
  if (!families.length) return
  for (const { _id } of families) {
    store.update(Accounts, _id, { unset: ['services.password', 'services.givenBy'] })
    endSignIns(store, _id)
  }
  notify(store, holdersOf(store, schoolId, ['admin']), {
    schoolId,
    text: `${username} no longer works at the school. These families had not changed the passwords that ${username} had given them, so they have ended: ${families.map(each => each.username).join(', ')}. Please give them new ones under “Manage UserIds”.`,
    opens: { page: 'userIds' },
  })
}

/** A misspelt id keeps all that was written under it. */
export function renameAccount(store: Records, user: User, username: string, email: string, verified: boolean) {
  const emails = email ? [email.toLowerCase()] : []
  const problem = accountProblem(store, username, emails, user)
  if (problem) throw wrong(problem)
  for (const address of emails) if (byAddress(store, address)?._id !== user._id) giveUpAddress(store, address)
  const isConfirmed = (address: string) => user.emails?.some(each => each.address === address && each.verified)
  store.update(Accounts, user._id, {
    set: {
      username,
      'services.name': plainName(username),
      ...(email && { emails: emails.map(address => ({ address, verified: verified || !!isConfirmed(address) })) }),
    },
  })
  if (store.get(ListedUsers, user._id)) store.update(ListedUsers, user._id, { set: { username } })
}

/** Only there is it known that the person reads the mails. */
export const confirmedIn = (emails: User['emails'] = []) => emails.flatMap(each => (each.verified ? each.address : []))

export const endSignIns = (store: Records, userId: string) =>
  void store.update(Accounts, userId, { set: { 'services.signIns': [] } })

/** Why there can't be a new account of this name and these addresses, or why one can't have them in place of its own. */
export function accountProblem(store: Records, username: string, emails: string[], own?: User) {
  if (username.length < 5) return 'The user name needs at least 5 characters.'
  // Lists of user names are parted at commas: "a,b" would stand for two other people.
  if (username.length > 100 || /[,\p{Cc}]/u.test(username)) return 'A user name is one short line without commas.'
  if (!emails.every(email => is(mailAddress, email))) return 'Invalid email'
  const isOthers = (name: string) => !!holderOfName(store, name) && holderOfName(store, name)?._id !== own?._id
  if (isOthers(username)) return 'Username already exists.'
  if (emails.some(email => isOthers(email) && !isStranger(holderOfName(store, email)!))) return 'Email already exists.'
  return undefined
}

function giveUpAddress(store: Records, address: string) {
  const holder = byAddress(store, address)
  if (holder)
    store.update(Accounts, holder._id, { set: { emails: holder.emails!.filter(each => each.address !== address) } })
}

/**
 * Adds an account, unless somebody else has its name or one of its addresses. What an office has entered is known to be the
 * person's. Any other address gets no link for a new password before it was confirmed.
 */
export function addAccount(
  store: Records,
  account: { username: string; emails: string[] } & Partial<Omit<User, 'emails'>>,
  verified = false,
) {
  const { emails, ...user } = account
  const problem = accountProblem(store, user.username, emails)
  if (problem) throw wrong(problem)
  for (const email of emails) giveUpAddress(store, email.toLowerCase())
  return store.put(Accounts, {
    ...user,
    services: { ...servicesOf(user as User), name: plainName(user.username) },
    emails: emails.map(email => ({ address: email.toLowerCase(), verified })),
    contactIds: {},
    createdAt: new Date(),
  })
}

// Roles

/** Stores who a person is in a school: the flags, the role assignments that follow from them, and the role list. */
export function assignRoles(store: Records, role: Omit<UsrRole, '_id'> & { _id?: string }) {
  const before = store.first(RoleRecords, { userId: role.userId })
  const saved = store.put(RoleRecords, { ...role, _id: before?._id ?? role._id })
  const user = store.get(Accounts, role.userId)
  if (user) {
    const elsewhere = (user.roles ?? []).filter(each => each.scope !== role.schoolId && each.scope !== before?.schoolId)
    const here = rolesOf(saved).map(name => ({ role: name, scope: saved.schoolId }))
    const set = { roles: [...elsewhere, ...here], 'profile.schoolID': saved.schoolId }
    // An account that an operator gives to another school loses its roles. This one has just been given them.
    store.withoutRules.update(Accounts, user._id, { set })
    listAsChanged(store, user, saved)
  }
  rebuildRoleList(store, saved)
}

/** A record without roles would still belong to the school and get its messages. The account stays the school's. */
export function withdrawRoles(store: Records, user: User) {
  for (const role of store.find(RoleRecords, { userId: user._id })) store.remove(RoleRecords, role._id)
  store.update(Accounts, user._id, { set: { roles: user.roles?.filter(each => !each.scope) ?? [] } })
  const schoolId = user.profile?.schoolID
  if (schoolId) listAsChanged(store, user, { schoolId, oDate: new Date() })
  else store.remove(ListedUsers, user._id)
}

export function listAsChanged(store: Records, user: User, role: Omit<UsrRole, '_id' | 'userId'>) {
  const { schoolId, oDate, student, parent, employee, admin, studentId, parentOf, employeeId } = role
  const roles = { student, parent, employee, admin, studentId, parentOf, employeeId }
  store.put(ListedUsers, { _id: user._id, username: user.username ?? '', schoolId, oDate, ...roles })
}

/** Whether an account is only a family's, and its children have all left that school. Then the next one may have it. */
export const isFree = (role: UsrRole) =>
  rolesOf(role).every(each => each === 'student' || each === 'parent') &&
  !!role.alist?.addInfo?.stdlist?.every(each => each.left)

/** Whether the school has given the employee a main class to teach. */
const teaches = (store: Records, { schoolId, employeeId }: UsrRole) =>
  store
    .find(Classes, { 'classTeacher._id': `${schoolId}-${employeeId}`, status: true, typeOfClass: 'Main' })
    .flatMap(atWorkIn)
    .some(
      each => each.teacherID === employeeId && ['Teacher', 'Class-Teacher', 'Coordinator'].includes(each.headTeacher!),
    )

/** Gathers whom and what the user's roles reach: own record or children, their classes, the classes served. */
export function rebuildRoleList(store: Records, role: UsrRole) {
  const teacher = role.asListed ? teaches(store, role) : role.teacher
  if (teacher !== role.teacher) return assignRoles(store, { ...role, teacher })
  const addInfo = roleList(store, role)
  if (!isDeepStrictEqual(role.alist?.addInfo, addInfo))
    store.update(RoleRecords, role._id, { set: { 'alist.addInfo': addInfo } })
}

function roleList(store: Records, role: UsrRole): RoleList {
  const key = (id: string) => `${role.schoolId}-${id}`
  const ids = role.student && role.studentId ? [role.studentId] : role.parent ? (role.parentOf ?? []) : []
  const students = ids.flatMap(id => store.get(Students, key(id)) ?? [])
  const entry = (one: Classyear): RoleClass => ({
    id: one._id,
    desc: one.classDescription ?? className(one),
    type: one.typeOfClass ?? '',
    classNo: className(one),
    ...(one.year && { year: one.year }),
    ...(one.classbadgeId && { classbadgeId: one.classbadgeId }),
  })
  const { currYear = '' } = store.get(Schools, role.schoolId) ?? {}
  // A class that is running is a family's from the child's first day there. One that has yet to begin gathers them before.
  const isToBegin = ({ validStDt, year = '' }: Classyear) => year > currYear || !isWithin(today(), validStDt, undefined)
  const theirs = ({ classId, showHide, from }: studentClsSchema) => {
    const aClass = showHide ? undefined : store.get(Classes, classId)
    return aClass && (!from || isToBegin(aClass)) ? [aClass] : []
  }
  const classlist = students.flatMap(student =>
    (student.currClasses ?? [])
      .flatMap(theirs)
      .map(one => ({ ...entry(one), studentId: student._id, studentName: studentCalled(student) })),
  )
  const employee = role.employee && role.employeeId ? store.get(Employees, key(role.employeeId)) : undefined
  const classes =
    employee || role.driverOf
      ? store.find(Classes, { schoolID: role.schoolId, status: true }, { sort: { class1: 1, section: 1 } })
      : []
  const served = runningFirst(classes, currYear).filter(
    one =>
      (employee && atWorkIn(one).some(each => each._id === employee._id)) ||
      (employee && one.busDriver?.includes(employee.teacherID)) ||
      one._id === role.driverOf,
  )
  return {
    student: !!role.student,
    parent: !!role.parent,
    teacher: !!role.teacher,
    stdlist: students.map(student => ({
      id: student._id,
      studentName: studentCalled(student),
      picture: student.picture ?? '',
      left: !student.status,
      ...(isToCome(student) && { from: dayOf(student.doj!) }),
    })),
    stdlistKey: students.map(student => student._id),
    classlist,
    classlistKey: [...new Set(classlist.map(each => each.id))],
    classtlist: served.map(one => ({ ...entry(one), section: one.section ?? '' })),
    classtlistKey: served.map(one => one._id),
    sId: [role.schoolId, ...served.map(one => one._id)],
    ...(employee && {
      empId: employee.teacherID,
      empIdf: employee._id,
      empName: employee.teacherName,
      empurl: employee.picture_url?.src ?? '',
    }),
  }
}
