/*
 * Answers the calls with which a school changes accounts and roles: giving a role, setting a
 * password, renaming, deleting and ending a contact's access to a student. The wrapper around a
 * handler says who may call it, and for the three calls open to teachers managedAccount then
 * decides whose account it may be. Refusals are thrown, mostly ahead of the first write. Where
 * access is lost, what hangs on the old role is settled by endAccess while that role can still be
 * read, and only then is the role replaced or removed. The publication shows an administrator one
 * account with its role.
 */
import { isOperator, rolesOf, teaching } from '../../contract/access.ts'
import type { Owner } from '../../contract/accounts/ids.ts'
import { Accounts, ListedUsers, RoleRecords } from '../../contract/accounts/kinds.ts'
import { type User, uschema } from '../../contract/accounts/user.ts'
import { lackingOf } from '../../contract/check.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { notify, tellKeepersOfIds } from '../core/outgoing/notify.ts'
import { send } from '../core/outgoing/outbox.ts'
import { admin, type Context, type Handlers, managers, only, Refused, refuseFor, wrong } from '../core/rights/access.ts'
import { assertStill, update } from '../core/rights/writes.ts'
import { isUsed } from '../core/signIn/signIns.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { admit, endAccess, undoSlip, whatEnds } from './access.ts'
import { keepsIdsOf } from './classIds.ts'
import { accountCalled, confirmedIn, givePassword, hashOfNew, renameAccount } from './credentials.ts'
import { keepWritings } from './formerIds.ts'
import { accountBy } from './members.ts'
import { noteOwner, sayOwner } from './openOwners.ts'
import { openedBy, studentsOf } from './owners.ts'
import { isStaff } from './roleLists.ts'

/** Whether an account is a family's and nothing else, with a child whose ids the asker looks after. */
function isOfPupil(context: Context, user: User) {
  // An account without a role record gives false. So does one whose role isStaff accepts, even if
  // it opens children too, which keeps a colleague who is also a parent out of a teacher's hands.
  // Of several children, one whose ids the asker keeps is enough.
  const role = context.store.first(RoleRecords, { userId: user._id })
  return !!role && !isStaff(role) && openedBy(role).some(id => keepsIdsOf(context, id))
}

/**
 * An account whose password and life are in the asker's hands: for administrators those of their school, for teachers those
 * of their classes' families. The operator's are nobody else's business.
 */
export function managedAccount(context: Context, username: string): User {
  const user = context.store.first(Accounts, { username })
  // Anybody but an administrator gets the same refusal for an unknown name as for an account
  // outside their classes, so the answer doesn't tell whether the name exists. The next line can
  // therefore name the missing user to administrators alone.
  if (!context.is(['admin']) && !(user && isOfPupil(context, user))) throw new Refused()
  if (!user) throw wrong(`There is no user ${username} in the school.`)
  // This stands after the administrators' way in, so it holds for them too.
  if (isOperator(user)) throw new Refused()
  if (user._id === context.asker.userId) throw wrong(`Nothing is changed: ${username} is your own account.`)
  return user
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

/** What the office was asked before an access changes. */
function sayOwners(context: Context, owners: readonly Owner[] = []) {
  // Without owners the loop has nothing to do, so callers can pass on an argument that was left
  // out.
  for (const { userId, student, contact } of owners)
    sayOwner(context, accountBy(context, userId)._id, context.studentOf(student), contact)
}

export const methods: Handlers = {
  endAccess: managers((context, student, contact, owners) => {
    // What was said about owners is recorded before the contact's access ends. Adding with
    // addToSet leaves a single entry when the same contact is ended twice.
    sayOwners(context, owners)
    update(context, Students, context.studentOf(student)._id, { addToSet: { accessEnded: contact } })
  }),

  checkIdAdd: admin((context, userId) => void accountBy(context, userId)),

  whatEnds: admin(({ store, everything }, usernames, now) => {
    // A name without an account yields an empty list, which flatMap drops. Two names of which one
    // is unknown give one id, not an error.
    const ids = usernames.flatMap(username => store.first(Accounts, { username })?._id ?? [])
    return whatEnds(everything, store.find(RoleRecords, { userId: { $in: ids } }), now)
  }),

  'users.roleUpdate': admin((context, given, was, meant, owners) => {
    // Which record it is follows from the account.
    const { _id, ...role } = given
    // The role is checked without its _id, which was taken off above and is not used further on.
    refuseFor(lackingOf(uschema, role))
    if (!context.store.get(Schools, role.schoolId)) throw new Refused()
    // An administrator can save their own role as long as it keeps admin. Dropping it takes a
    // second administrator, so nobody locks themselves out with this call.
    if (role.userId === context.asker.userId && !role.admin)
      throw wrong('Only another administrator can take this role from you.')
    const user = accountBy(context, role.userId)
    const before = context.store.first(RoleRecords, { userId: user._id })
    // The caller sends along the role as they saw it. It is compared with the present record
    // before anything is written, so that two people editing one role don't overwrite each other
    // unnoticed.
    assertStill(context, before, was)
    // A first role has to contain something. With an earlier record an empty role passes, since
    // that is how everything is taken away.
    if (!before && !rolesOf(role).length) throw wrong(`Nothing is changed: please choose whose id ${user.username} is.`)
    sayOwners(context, owners)
    // In a real change endAccess gets the old and the new role and runs before admit writes the
    // new one. For a slip it is left out, and undoSlip runs after admit instead, with the old
    // role.
    if (before && meant !== 'slip') endAccess(context.everything, before, role)
    if (role.admin && !before?.admin)
      tellAdministrators(context, `made ${user.username} an administrator of the school`)
    admit(context.everything, role)
    if (before && meant === 'slip') undoSlip(context.everything, before)
  }),

  resetUsrInSchool: only(teaching).prepared(async (before, [password, again], username) => {
    // This runs before the slow hashing, so a refused asker is turned away at once. The returned
    // function asks managedAccount again, because account and rights may have changed while the
    // hash was made.
    managedAccount(before, username)
    if (password !== again) throw wrong("Passwords don't match")
    const hash = await hashOfNew(password)
    return context => {
      const user = managedAccount(context, username)
      // The account is looked at before the new password is stored, and the person is told if they
      // have used the id. An unused one changes without a message.
      if (isUsed(user)) tellOfChange(context, user, 'the password of your user id')
      givePassword(context.store, user._id, hash, context.asker.userId)
      // A teacher may have given it to anybody, or use it. A code shows again who it is.
      if (context.is(['admin'])) return
      // After a teacher's reset, the owner noted for every student that the role opens is set to
      // undefined, so it is open again whose id this is.
      for (const student of studentsOf(context.everything, context.everything.first(RoleRecords, { userId: user._id })))
        noteOwner(context.everything, user._id, student, undefined)
    }
  }),

  renameUsrInSchool: only(teaching)((context, username, next, email) => {
    // The new name is trimmed before it is compared with the old one. From parent to "parent "
    // with another address gives the text about the mail address. If both change, the message
    // speaks of the user name alone, since that is what the person needs to sign in.
    const user = managedAccount(context, username)
    const name = next.trim()
    renameAccount(context.everything, user, name, email.trim(), context.is(['admin']))
    // It doesn't name the new address: the former one may have been mistyped, and a stranger reads this.
    const what =
      name === username ? 'the mail address of your user id' : `your user id: please sign in as ${name} from now on`
    tellOfChange(context, user, what)
  }),

  deleteUsrInSchool: only(teaching)((context, username, meant = 'slip', owners) => {
    const { everything } = context
    const user = managedAccount(context, username)
    sayOwners(context, owners)
    const userId = user._id
    // An administrator deletes without further notice. When a teacher deletes an id that has been
    // in use, the administrators hear of it, and this is said while the account still exists.
    if (!context.is(['admin']) && isUsed(user))
      tellAdministrators(context, `deleted the user id ${username}, which a family has been using`)
    // The role is read up front because endAccess and keepWritings need it and the loop below
    // removes the user's UsrRole documents. A slip, which is also the default, skips endAccess,
    // but the writings are kept either way.
    const role = everything.first(RoleRecords, { userId })
    if (role) {
      if (meant !== 'slip') endAccess(everything, role)
      keepWritings(everything, role)
    }
    // These documents are found by the user's id and removed one by one, with meant passed along.
    // The account itself goes last.
    for (const cache of ['UsrRole', 'Notifications'] as const)
      for (const { _id } of everything.find(cache, { userId })) everything.remove(cache, _id, meant)
    everything.remove(ListedUsers, userId)
    everything.remove(Accounts, userId)
    return `The user id ${username} is deleted.`
  }),
}

export const publications: Publishers = {
  singleuserDataID: admin((context, userId) => {
    // The id from the caller goes through accountBy first, and both lists use the id of the
    // account found. Of the account just the user name is sent.
    const { _id } = accountBy(context, userId)
    return [records(Accounts, { _id }, { fields: ['username'], open: true }), records(RoleRecords, { userId: _id })]
  }),
}
