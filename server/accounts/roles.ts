import { isOperator, rolesOf, teaching } from '../../contract/access.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import { type User, uschema } from '../../contract/accounts/user.ts'
import { lackingOf } from '../../contract/check.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { notify, tellKeepersOfIds } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import { admin, type Context, type Handlers, only, Refused, refuseFor, wrong } from '../core/rights/access.ts'
import { assertStill } from '../core/rights/writes.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { keepsIdsOf } from './classIds.ts'
import {
  confirmedIn,
  endGivenPasswords,
  givePassword,
  hashOfNew,
  renameAccount,
  resumeGivenPasswords,
} from './credentials.ts'
import { accountCalled, isStaff, openedBy, studentsOf } from './members.ts'
import { accountBy, admit, endAccess, keepWritings, noteOwner, sayOwners } from './owners.ts'
import { assignRoles, withdrawRoles } from './roleLists.ts'
import { undoSlip } from './strangers.ts'

/** Whether an account is a family's and nothing else, with a child whose ids the asker looks after. */
function isOfPupil(context: Context, user: User) {
  const role = context.store.first(RoleRecords, { userId: user._id })
  return !!role && !isStaff(role) && openedBy(role).some(id => keepsIdsOf(context, id))
}

/**
 * An account whose password and life are in the asker's hands: for administrators those of their school, for teachers those
 * of their classes' families. The operator's are nobody else's business.
 */
export function managedAccount(context: Context, username: string): User {
  const user = context.store.first(Accounts, { username })
  if (!context.is(['admin']) && !(user && isOfPupil(context, user))) throw new Refused()
  if (!user) throw wrong(`There is no user ${username} in the school.`)
  if (isOperator(user)) throw new Refused()
  if (user._id === context.asker.userId) throw wrong(`Nothing is changed: ${username} is your own account.`)
  return user
}

const administratorsBeside = (store: Records, schoolId: string, employeeId: string) =>
  store.find(RoleRecords, { schoolId, admin: true, employeeId: { $ne: employeeId } })

/** Otherwise managers could remove administrators by way of their records, and a school could lose its last one. */
export function assertMayLeave({ everything, asker, is }: Context, { schoolID = '', teacherID }: Teacher) {
  // Where the last day was noted in advance, this happens at night, when nobody can appoint another one.
  if (!asker.userId) return
  if (!everything.first(RoleRecords, { schoolId: schoolID, employeeId: teacherID, admin: true })) return
  if (!is(['admin'])) throw wrong('Only an administrator can make an administrator leave.')
  if (!administratorsBeside(everything, schoolID, teacherID).length)
    throw wrong('This is the school’s last administrator. Please appoint another one first.')
}

/**
 * What an account is for the school ends with the employment; a parent stays one. So does an administrator who has become
 * the last since the day of leaving was noted.
 */
export function endEmployment(store: Records, schoolId: string, employeeId: string) {
  const isNeeded = !administratorsBeside(store, schoolId, employeeId).length
  if (!isNeeded) endGivenPasswords(store, schoolId, employeeId)
  for (const { alist, ...role } of store.find(RoleRecords, { schoolId, employeeId })) {
    const { userId, admin, parent, parentOf } = role
    const user = store.get(Accounts, userId)
    if (!user || (admin && isNeeded)) continue
    store.update(Accounts, userId, { set: { worked: { ...role, oDate: new Date() } } })
    if (parent) assignRoles(store, { userId, schoolId, parent, parentOf, oDate: new Date() })
    else withdrawRoles(store, user)
  }
}

const formerAccounts = (store: Records, schoolId: string, employeeId: string) =>
  store.find(Accounts, { 'worked.schoolId': schoolId, 'worked.employeeId': employeeId })

/** Who is employed again gets another's work, perhaps: what the account may do is for the office to say. */
export function tellOfLostRoles(store: Records, { schoolID: schoolId = '', teacherID, teacherName }: Teacher) {
  const ids = formerAccounts(store, schoolId, teacherID).flatMap(each => each.username ?? [])
  if (!ids.length) return
  const text = `${teacherName} is at the school again. Please give ${ids.join(' and ')} its roles: until then it opens nothing of the school.`
  tellKeepersOfIds(store, schoolId, text)
}

/** An employment that ended by a slip goes on, unless the account has meanwhile become somebody else's or another school's. */
export function resumeEmployment(store: Records, schoolId: string, employeeId: string) {
  for (const { _id: userId, worked } of formerAccounts(store, schoolId, employeeId)) {
    const now = store.first(RoleRecords, { userId })
    if (now?.employee || (now && now.schoolId !== schoolId)) continue
    // Only an administrator makes one.
    const admin = worked!.admin && store.by?.is(['admin'])
    assignRoles(store, { ...worked!, admin, ...now })
  }
  resumeGivenPasswords(store, schoolId, employeeId)
}

/** The other administrators hear of it when somebody changes accounts in the school's name. */
const tellAdministrators = ({ everything: store, asker: { userId = '' }, school }: Context, did: string) =>
  tellKeepersOfIds(store, school()._id, `${accountCalled(store, userId)} has ${did}.`, [userId])

/** Whoever doesn't know of a new user name or password can't sign in any more. */
function tellOfChange({ everything: store, asker, school }: Context, { _id, emails }: User, what: string) {
  const { _id: schoolId, schoolName: subject = schoolId } = school()
  const text = `${accountCalled(store, asker.userId!)} has changed ${what}. If that is not right, please tell the school’s office.`
  notify(store, [_id], { schoolId, text })
  send(store, { by: 'mail', to: confirmedIn(emails), subject, body: text })
}

export const methods: Handlers = {
  checkIdAdd: admin((context, userId) => void accountBy(context, userId)),

  'users.roleUpdate': admin((context, given, was, meant, owners) => {
    // Which record it is follows from the account.
    const { _id, ...role } = given
    refuseFor(lackingOf(uschema, role))
    if (!context.store.get(Schools, role.schoolId)) throw new Refused()
    if (role.userId === context.asker.userId && !role.admin)
      throw wrong('Only another administrator can take this role from you.')
    const user = accountBy(context, role.userId)
    const before = context.store.first(RoleRecords, { userId: user._id })
    assertStill(context, before, was)
    sayOwners(context, owners)
    if (before && meant !== 'slip') endAccess(context.everything, before, role)
    if (role.admin && !before?.admin)
      tellAdministrators(context, `made ${user.username} an administrator of the school`)
    // Without a role record the operator would be in no school.
    if (rolesOf(role).length || isOperator(user)) admit(context.everything, role)
    else withdrawRoles(context.everything, user)
    if (before && meant === 'slip') undoSlip(context.everything, before)
  }),

  resetUsrInSchool: only(teaching).prepared(async (before, [password, again], username) => {
    managedAccount(before, username)
    if (password !== again) throw wrong("Passwords don't match")
    const hash = await hashOfNew(password)
    return context => {
      const user = managedAccount(context, username)
      if (isUsed(user)) tellOfChange(context, user, 'the password of your user id')
      givePassword(context.store, user._id, hash, context.asker.userId)
      // A teacher may have given it to anybody, or use it. A code shows again who it is.
      if (context.is(['admin'])) return
      for (const student of studentsOf(context.everything, context.everything.first(RoleRecords, { userId: user._id })))
        noteOwner(context.everything, user._id, student, undefined)
    }
  }),

  renameUsrInSchool: only(teaching)((context, username, next, email) => {
    const user = managedAccount(context, username)
    const name = next.trim()
    renameAccount(context.everything, user, name, email.trim(), context.is(['admin']))
    // It doesn't name the new address: the former one may have been mistyped, and a stranger reads this.
    const what =
      name === username ? 'the mail address of your user id' : `your user id: please sign in as ${name} from now on`
    tellOfChange(context, user, what)
  }),

  deleteUsrInSchool: only(teaching)((context, username, meant, owners) => {
    const { everything } = context
    const user = managedAccount(context, username)
    sayOwners(context, owners)
    const userId = user._id
    if (!context.is(['admin']) && isUsed(user))
      tellAdministrators(context, `deleted the user id ${username}, which a family has been using`)
    const role = everything.first(RoleRecords, { userId })
    if (role) {
      if (meant !== 'slip') endAccess(everything, role)
      keepWritings(everything, role)
    }
    for (const cache of ['UsrRole', 'Notifications'] as const)
      for (const { _id } of everything.find(cache, { userId })) everything.remove(cache, _id, meant)
    everything.remove(ListedUsers, userId)
    everything.remove(Accounts, userId)
    return `The user id ${username} is deleted.`
  }),
}

export const publications: Publishers = {
  singleuserDataID: admin((context, userId) => {
    const { _id } = accountBy(context, userId)
    return [records(Accounts, { _id }, { fields: ['username'], open: true }), records(RoleRecords, { userId: _id })]
  }),
}
