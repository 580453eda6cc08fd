import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { User } from '../../contract/accounts/user.ts'
import { asAddress } from '../../contract/people/reach.ts'
import { tellKeepersOfIds } from '../core/outgoing/notify.ts'
import { limitLettersTo, send } from '../core/outgoing/outbox.ts'
import type { Records } from '../core/records/records.ts'
import { anyone, type Context, type Handlers, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { guesserOf, noteDevice } from '../core/signIn/devices.ts'
import { attemptFrom, countGuess } from '../core/signIn/limits.ts'
import { hashToken, isPassword, newToken, servicesOf, usable } from '../core/signIn/passwords.ts'
import { address } from '../settings.ts'
import { addAccount, byAddress, choosePassword, hashOfNew, holderOfName, isReadByOwner } from './credentials.ts'
import { rebuildRoleList } from './roleLists.ts'

/** The ways into an account: signing up and in, and its passwords. */

const hour = 3_600_000

/** The asker's account, also while the person has to choose a new password before anything else. */
function ownAccount({ everything, asker }: Context) {
  const user = everything.get(Accounts, asker.userId)
  if (!user) throw new Refused()
  return user
}

/** The role record as it is kept, wherever an operator is. Whose access has ended has none. */
function ownRole(context: Context) {
  const { _id: userId } = ownAccount(context)
  return context.asker.role && context.everything.first(RoleRecords, { userId })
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
  if (kind === 'reset' && !isReadByOwner(everything, user, email)) return askOffice(everything, user, email)
  const token = newToken()
  const sent = { hash: hashToken(token), email, until: new Date(Date.now() + 24 * hour) }
  everything.update(Accounts, user._id, { set: { [`services.${kind}`]: [...usable(servicesOf(user)[kind]), sent] } })
  const body = `${mail.text}\n\n${address()}${mail.path}?token=${token}`
  send(everything, { by: 'mail', to: email, subject: mail.subject, body })
}

/** Nobody knows whether it is the person who reads the mails there: a letter may be wrong in it. */
function askOffice(store: Records, { username, profile }: User, email: string) {
  const schoolId = profile?.schoolID
  if (!schoolId) return
  const text = `Somebody has forgotten the password of ${username}. No link was sent: ${email} is not confirmed as that person’s address. If the person asks you, please give a new password under “Manage UserIds”.`
  tellKeepersOfIds(store, schoolId, text)
}

/** The account for which a link was mailed, and the address, while that is the account's. */
function holderOf(store: Records, kind: 'reset' | 'verify', token: string) {
  const hash = hashToken(token)
  const user = store.first(Accounts, { [`services.${kind}.hash`]: hash })
  const email = usable(servicesOf(user)[kind]).find(each => each.hash === hash)?.email
  if (!user?.emails?.some(each => each.address === email)) throw wrong('This link no longer works. Ask for a new one.')
  return { user, email }
}

/** The account, if that is its password. Nobody may guess at it for long. */
async function withPassword(user: User | undefined, password: string, guessing: string, refusal: string) {
  const forget = countGuess(guessing, 20)
  if (!(await isPassword(password, servicesOf(user).password)) || !user) throw wrong(refusal)
  forget()
  return user
}

export const methods: Handlers = {
  signIn: anyone.prepared(async ({ everything, connection }, name, password) => {
    const called = holderOfName(everything, name)
    const from = guesserOf(connection, servicesOf(called).devices)
    const guessing = `sign in from ${from} as ${called?._id ?? name.slice(0, 100)}`
    const user = await withPassword(called, password, guessing, 'Login forbidden')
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
    const hash = await hashOfNew(password)
    if (asAddress(username) && asAddress(username) !== asAddress(email))
      throw wrong('A user name can be no mail address but your own. Please enter it as your address too.')
    return () => {
      const { _id } = addAccount(everything, { username: username.trim(), emails: [email] })
      choosePassword(everything, _id, hash)
      connection.signIn(_id)
    }
  }),

  signOut: anyone(({ connection }, token) => connection.signOut(token)),
  pushId: anyone(({ connection }, id) => connection.reachAt(id)),

  changePassword: anyone.prepared(async (context, old, next) => {
    const user = ownAccount(context)
    await withPassword(user, old, `change the password of ${user._id}`, 'The present password is not right.')
    if (user.profile?.resetpwd && next.normalize() === old.normalize())
      throw wrong('Please choose another password than the present one.')
    const hash = await hashOfNew(next)
    return now => {
      choosePassword(now.everything, user._id, hash)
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
      // Whoever else knew the old password is signed out everywhere.
      everything.update(Accounts, _id, { set: { 'services.signIns': [] }, unset: ['services.givenBy'] })
      connection.signIn(_id)
    }
  }),

  // Where somebody has mistyped the address, its owner can have the letter sent, but doesn't know the password.
  verifyEmail: anyone.prepared(async ({ everything }, token, password) => {
    const { user } = holderOf(everything, 'verify', token)
    await withPassword(user, password, `confirm an address of ${user._id}`, 'The password is not right.')
    return now => {
      const { user, email } = holderOf(now.everything, 'verify', token)
      if (user.profile?.resetpwd) throw wrong('Please sign in and choose a password of your own first.')
      const emails = user.emails?.map(each => (each.address === email ? { ...each, verified: true } : each))
      now.everything.update(Accounts, user._id, { set: { emails }, unset: ['services.verify'] })
    }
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
