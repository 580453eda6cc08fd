import { isDeepStrictEqual } from 'node:util'
import { is } from 'valibot'
import { rolesOf } from '../../contract/access.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import {
  mailAddress,
  passwordProblem,
  type RoleClass,
  type RoleList,
  type Tie,
  type User,
  type UsrRole,
} from '../../contract/accounts/user.ts'
import { atWorkIn, type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { runningFirst } from '../../contract/classes/years.ts'
import { dayOf, isWithin, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { asAddress } from '../../contract/people/reach.ts'
import type { studentClsSchema } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { isToCome } from '../classes/members/stays.ts'
import { holdersOf, notify } from '../core/outgoing/notify.ts'
import { limitLettersTo, send } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Context, type Handlers, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { guesserOf, noteDevice } from '../core/signIn/devices.ts'
import { attemptFrom, guess } from '../core/signIn/limits.ts'
import { hashPassword, hashToken, isPassword, newToken, servicesOf, usable } from '../core/signIn/passwords.ts'
import { address } from '../settings.ts'
import { accountCalled } from './members.ts'

const hour = 3_600_000

/** Addresses are kept in small letters. */
const byAddress = (store: Records, email: string) => store.first(Accounts, { 'emails.address': email.toLowerCase() })

/** "Principal" would pass for "principal". */
const plainName = (username: string) => username.normalize('NFKC').toLowerCase()

/** An address is its owner's, whoever has taken it for a user name. Names of older accounts may differ by capitals alone. */
const holderOfName = (store: Records, nameOrEmail: string) =>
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

/** For what is asked before the school's doors open: also of those who have to choose a new password first. */
function ownAccount({ everything, asker }: Context) {
  const user = everything.get(Accounts, asker.userId)
  if (!user) throw new Refused()
  return user
}

/** The role record as it is kept, wherever an operator is. */
const ownRole = (context: Context) => context.everything.first(RoleRecords, { userId: ownAccount(context)._id })

/** What is kept of a new password. It takes a while, so ask before the change. */
export function hashOfNew(password: string) {
  const problem = passwordProblem(password)
  if (problem) throw wrong(problem)
  return hashPassword(password)
}

function setPassword(store: Records, userId: string, hash: string) {
  store.update(Accounts, userId, { set: { 'services.password': hash }, unset: ['services.reset'] })
}

/** Who gives a family its password or mail address, unless that is the office. */
export const giverIn = ({ is, asker }: Context) => (is(['admin']) ? undefined : asker.userId)

/** What somebody else has chosen, and knows, is good for one sign-in: there the person chooses another. */
export function givePassword(store: Records, userId: string, hash: string, givenBy?: string) {
  setPassword(store, userId, hash)
  store.update(Accounts, userId, { set: { 'profile.resetpwd': true, 'services.givenBy': givenBy } })
  endSignIns(store, userId)
}

/**
 * A teacher who leaves may know how to sign in as the families to whom she has given passwords. One that nobody has used yet,
 * or that was used where she alone of the staff signs in, is good no longer. Who knows the others, the office has to ask.
 */
export function endGivenPasswords(store: Records, schoolId: string, giver: User) {
  const { _id: givenBy, username } = giver
  const isColleague = ({ _id: userId }: User) => userId !== givenBy && !!store.first(RoleRecords, { userId })?.employee
  const own = servicesOf(giver).devices?.filter(
    device => !store.find(Accounts, { 'services.devices': device }).some(isColleague),
  )
  const isHers = (family: User) =>
    servicesOf(family).givenBy === givenBy &&
    (family.profile?.resetpwd || servicesOf(family).devices?.some(device => own?.includes(device)))
  const hers = { $or: [{ 'services.givenBy': givenBy }, { 'services.addressBy': givenBy }] }
  const families = store.find(Accounts, hers, { sort: { username: 1 } })
  if (!families.length) return
  for (const { _id } of families.filter(isHers)) {
    store.update(Accounts, _id, { unset: ['services.password'] })
    endSignIns(store, _id)
  }
  const names = families.map(each => each.username).join(', ')
  notify(store, holdersOf(store, schoolId, ['admin']), {
    schoolId,
    text: `${username} no longer works at the school, and had given these families their passwords or mail addresses: ${names}. Please give them new ones under “Manage UserIds”. Passwords that nobody had used yet, or that were used on a device of ${username}’s own, have ended, and so have addresses that nobody had confirmed.`,
    opens: { page: 'userIds' },
  })
}

/** A misspelt id keeps all that was written under it. */
export function renameAccount(store: Records, user: User, username: string, email: string) {
  const emails = email ? [email.toLowerCase()] : []
  const problem = accountProblem(store, username, emails, user)
  if (problem) throw wrong(problem)
  for (const address of emails) if (byAddress(store, address)?._id !== user._id) giveUpAddress(store, address)
  const isNew = emails.some(address => !user.emails?.some(each => each.address === address))
  store.update(Accounts, user._id, {
    set: {
      username,
      'services.name': plainName(username),
      ...(isNew && { emails: [{ address: emails[0]!, verified: false }] }),
    },
  })
  if (store.get(ListedUsers, user._id)) store.update(ListedUsers, user._id, { set: { username } })
}

/** A new password goes to whoever reads the mails of an address. So its entry by somebody else isn't kept from the person. */
export function tellOfAddress(context: Context, { _id, username }: User, former: User['emails'] = []) {
  const { everything: store, asker } = context
  const address = store.need(Accounts, _id).emails?.[0]?.address
  if (!address || former.some(each => each.address === address)) return
  store.update(Accounts, _id, { set: { 'services.addressBy': giverIn(context) } })
  const by = accountCalled(store, asker.userId!)
  const text = `${by} has entered ${address} as the mail address of ${username}: new passwords for this id can be sent there. If you don’t know the address, please tell the school’s office.`
  const { _id: schoolId, schoolName: subject = schoolId } = context.school()
  notify(store, [_id], { schoolId, text })
  // It may have been a slip, and a stranger's.
  const body = `${by} has entered another mail address for your user id. If that is not right, please tell the school’s office.`
  send(store, { by: 'mail', to: former.map(each => each.address), subject, body })
}

const endSignIns = (store: Records, userId: string) =>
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

/** What strangers may not take, though a school could give it to somebody. */
function assertFree(store: Records, username: string, email: string | undefined) {
  if (email && isTaken(store, email)) throw wrong('Email already exists.')
  if (asAddress(username) && asAddress(username) !== asAddress(email))
    throw wrong('A user name can be no mail address but your own. Please enter it as your address too.')
}

function giveUpAddress(store: Records, address: string) {
  const holder = byAddress(store, address)
  if (holder)
    store.update(Accounts, holder._id, { set: { emails: holder.emails!.filter(each => each.address !== address) } })
}

/** Adds an account, unless somebody else has its name or one of its addresses. */
export function addAccount(
  store: Records,
  account: { username: string; emails: string[] } & Partial<Omit<User, 'emails'>>,
) {
  const { emails, ...user } = account
  const problem = accountProblem(store, user.username, emails)
  if (problem) throw wrong(problem)
  for (const email of emails) giveUpAddress(store, email.toLowerCase())
  return store.put(Accounts, {
    ...user,
    services: { ...servicesOf(user as User), name: plainName(user.username) },
    emails: emails.map(email => ({ address: email.toLowerCase(), verified: false })),
    createdAt: new Date(),
  })
}

/** Mails a link that proves, for one day, that the person reads the mails of this address. */
export function sendToken(
  { everything, connection }: Context,
  typed: string,
  kind: 'reset' | 'verify',
  mail: { subject: string; path: string; text: string },
) {
  attemptFrom(connection.address, 'mail')
  // As it is stored. What was typed may only look like it, and be somebody else's.
  const email = typed.trim().toLowerCase()
  limitLettersTo(email)
  const user = byAddress(everything, email)
  if (!user) return
  const token = newToken()
  const sent = { hash: hashToken(token), email, until: new Date(Date.now() + 24 * hour) }
  everything.update(Accounts, user._id, { set: { [`services.${kind}`]: [...usable(servicesOf(user)[kind]), sent] } })
  const body = `${mail.text}\n\n${address()}${mail.path}?token=${token}`
  send(everything, { by: 'mail', to: email, subject: mail.subject, body })
}

/** The account for which a link was mailed, and the address, while that is the account's. */
function holderOf(store: Records, kind: 'reset' | 'verify', token: string) {
  const hash = hashToken(token)
  const user = store.first(Accounts, { [`services.${kind}.hash`]: hash })
  const email = usable(servicesOf(user)[kind]).find(each => each.hash === hash)?.email
  if (!user?.emails?.some(each => each.address === email)) throw wrong('This link no longer works. Ask for a new one.')
  return { user, email }
}

/** Only a password that the person has chosen ends a forced change. */
function choosePassword(store: Records, userId: string, hash: string) {
  setPassword(store, userId, hash)
  store.update(Accounts, userId, { unset: ['profile.resetpwd'] })
}

export const methods: Handlers = {
  signIn: anyone.prepared(async ({ everything, connection }, name, password) => {
    const user = holderOfName(everything, name)
    const from = guesserOf(connection, servicesOf(user).devices)
    const forget = guess(`sign in from ${from} as ${user?._id ?? name.slice(0, 100)}`, 20)
    if (!(await isPassword(password, servicesOf(user).password)) || !user) throw wrong('Login forbidden')
    forget()
    return () => {
      // The password may have been replaced while it was being compared.
      if (servicesOf(everything.get(Accounts, user._id)).password !== servicesOf(user).password)
        throw wrong('Login forbidden')
      noteDevice(everything, user._id, connection.device)
      connection.signIn(user._id)
    }
  }),

  signUp: anyone.prepared(async ({ everything, connection }, { username, email, password }) => {
    attemptFrom(connection.address, 'sign up')
    const services = { password: await hashOfNew(password) }
    return () => {
      assertFree(everything, username.trim(), email)
      connection.signIn(
        addAccount(everything, { username: username.trim(), emails: email ? [email] : [], services })._id,
      )
    }
  }),

  signOut: anyone(({ connection }) => connection.signOut()),

  changePassword: anyone.prepared(async (context, old, next) => {
    const user = ownAccount(context)
    const forget = guess(`change the password of ${user._id}`, 20)
    if (!(await isPassword(old, servicesOf(user).password))) throw wrong('The present password is not right.')
    forget()
    if (user.profile?.resetpwd && next.normalize() === old.normalize())
      throw wrong('Please choose another password than the present one.')
    const hash = await hashOfNew(next)
    return now => {
      choosePassword(now.everything, ownAccount(now)._id, hash)
      now.connection.signOutElsewhere()
    }
  }),

  forgotPassword: anyone((context, email) =>
    sendToken(context, email, 'reset', {
      subject: 'Your new password',
      path: '/reset-password',
      text: 'Open this address to set a new password. It works for one day.',
    }),
  ),

  resetPassword: anyone.prepared(async ({ everything, connection }, token, password) => {
    holderOf(everything, 'reset', token)
    const hash = await hashOfNew(password)
    return () => {
      const { _id } = holderOf(everything, 'reset', token).user
      choosePassword(everything, _id, hash)
      everything.update(Accounts, _id, { unset: ['services.givenBy'] })
      // Whoever else knew the old password is signed out everywhere.
      endSignIns(everything, _id)
      connection.signIn(_id)
    }
  }),

  verifyEmail: anyone(({ everything }, token) => {
    const { user, email } = holderOf(everything, 'verify', token)
    const emails = user.emails?.map(each => (each.address === email ? { ...each, verified: true } : each))
    everything.update(Accounts, user._id, { set: { emails }, unset: ['services.verify'] })
  }),

  sendVerificationEmail: anyone((context, email) =>
    sendToken(context, email, 'verify', {
      subject: 'Is this your address?',
      path: '/verify-email',
      text: 'Open this address to confirm that mails reach you here.',
    }),
  ),

  wasDone: signedIn((context, presses) => presses.some(press => context.connection.wasDone(press))),

  userschool: anyone(context => {
    const role = ownRole(context)
    return role ? { schl: role.schoolId } : '0'
  }),

  resetUserPwdFlg: anyone(context => {
    if (ownAccount(context).profile?.resetpwd) throw wrong('Please choose a new password first.')
  }),

  usrAList: signedIn(context => {
    const role = ownRole(context)
    if (role) rebuildRoleList(context.everything, role)
  }),
}

// Roles

/** Whether the account is still for this child, or this employee. */
export const holds = (
  { student, studentId, parent, parentOf, employee, employeeId }: Partial<UsrRole>,
  { as, id }: Tie,
) =>
  ({
    student: student && studentId === id,
    parent: parent && parentOf?.includes(id),
    employee: employee && employeeId === id,
  })[as]

/** Stores who a person is in a school: the flags, the role assignments that follow from them, and the role list. */
export function assignRoles(store: Records, role: Omit<UsrRole, '_id'> & { _id?: string }) {
  const before = store.first(RoleRecords, { userId: role.userId })
  const ties = (role.ties ?? (before?.schoolId === role.schoolId ? before.ties : undefined))?.filter(tie =>
    holds(role, tie),
  )
  const saved = store.put(RoleRecords, { ...role, ...(ties && { ties }), _id: before?._id ?? role._id })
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

export function listAsChanged(store: Records, user: User, role: Omit<UsrRole, '_id' | 'userId'>) {
  const { schoolId, oDate, student, parent, employee, admin, studentId, parentOf, employeeId } = role
  const roles = { student, parent, employee, admin, studentId, parentOf, employeeId }
  store.put(ListedUsers, { _id: user._id, username: user.username ?? '', schoolId, oDate, ...roles })
}

/** Whether an account is only a family's, and its children have all left that school. Then the next one may have it. */
export const isFree = (role: UsrRole) =>
  rolesOf(role).every(each => each === 'student' || each === 'parent') &&
  !!role.alist?.addInfo?.stdlist?.every(each => each.left)

/** Whether nobody has chosen if this is a teacher's account. People write their own designation, so that doesn't tell. */
export const isAsListed = ({ ties = [] }: UsrRole) => ties.some(tie => tie.asListed)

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
  const teacher = isAsListed(role) ? teaches(store, role) : role.teacher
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
