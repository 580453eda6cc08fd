import { is } from 'valibot'
import { isOperator } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { mailAddress, passwordProblem, type User, usernameProblem } from '../../contract/accounts/user.ts'
import { personOf } from '../../contract/people/contacts.ts'
import { Students } from '../../contract/people/kinds.ts'
import { addressesIn, endedWays, reachOf } from '../../contract/people/reach.ts'
import type { Person } from '../../contract/people/userIds.ts'
import { notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'
import { hashPassword } from '../core/signIn/passwords.ts'
import { openedBy, rolesFor } from './owners.ts'
import { isStaff } from './roleLists.ts'

/** How an account is found and opened: by its user name, its mail addresses and its password. */

export const accountCalled = (store: Records, userId: string) => store.get(Accounts, userId)?.username ?? userId

/** Addresses are kept in small letters. */
export const byAddress = (store: Records, email: string) =>
  store.first(Accounts, { 'emails.address': email.toLowerCase() })

/**
 * An address is its owner's, whoever has taken it for a user name. "Principal" would pass for "principal", but names of older
 * accounts may be alike.
 */
export const holderOfName = (store: Records, nameOrEmail: string) =>
  byAddress(store, nameOrEmail) ??
  store.first(Accounts, { username: nameOrEmail }) ??
  store.first(Accounts, { username: { $alike: nameOrEmail } })

/** Anybody can sign up under anybody's address. It isn't theirs before they have confirmed it, or a school knows them. */
const isStranger = (user: User) =>
  !user.profile?.schoolID && !isOperator(user) && !user.emails?.some(each => each.verified)

/** The fields of a form, of which some may be empty. */
type Given = readonly (string | undefined)[]

/**
 * What an account is called and how it is mailed, unless somebody else has that name or an address. What an office has entered is
 * known to be the person's. Any other address gets no link for a new password before it was confirmed.
 */
function naming(store: Records, username: string, given: Given, isKnown: boolean, own?: User) {
  const problem = usernameProblem(username)
  if (problem) throw wrong(problem)
  const addresses = given.flatMap(each => each?.toLowerCase() || [])
  if (!addresses.every(each => is(mailAddress, each))) throw wrong('Invalid email')
  const others = (name: string) => [holderOfName(store, name) ?? []].flat().filter(each => each._id !== own?._id)
  if (others(username).length) throw wrong('Username already exists.')
  if (!addresses.flatMap(others).every(each => isKnown && isStranger(each))) throw wrong('Email already exists.')
  const emails = addresses.map(address => {
    const [before, holder] = [own?.emails?.find(known => known.address === address), byAddress(store, address)]
    // A stranger who had signed up with it loses it.
    if (holder && !before)
      store.update(Accounts, holder._id, { set: { emails: holder.emails!.filter(known => known.address !== address) } })
    return { address, verified: isKnown || !!before?.verified }
  })
  return { username, ...(emails.length && { emails }) }
}

type NewAccount = { username: string; emails?: Given; profile?: User['profile'] }

/** It can't be signed in to before it has a password. */
export const addAccount = (store: Records, { username, emails = [], profile }: NewAccount, isKnown = false) =>
  store.put(Accounts, { profile, ...naming(store, username, emails, isKnown), contactIds: {}, createdAt: new Date() })

/** A misspelt id keeps all that was written under it. */
export const renameAccount = (store: Records, user: User, username: string, email: string, isKnown: boolean) =>
  void store.update(Accounts, user._id, { set: naming(store, username, [email], isKnown, user) })

/** The addresses at which the person is known to read the mails. */
export const confirmedIn = (emails: User['emails'] = []) => emails.flatMap(each => (each.verified ? each.address : []))

/** What is stored of a new password. Hashing takes a while: do it before the change begins. */
export function hashOfNew(password: string) {
  const problem = passwordProblem(password)
  if (problem) throw wrong(problem)
  return hashPassword(password)
}

/** Sets a password that the person has chosen, and nobody else knows. */
export const choosePassword = (store: Records, userId: string, hash: string) =>
  void store.update(Accounts, userId, {
    set: { 'services.password': hash },
    unset: ['profile.resetpwd', 'services.reset', 'services.ended'],
  })

/** Sets a password that somebody else knows: at the first sign-in with it, the person has to choose another. */
export const givePassword = (store: Records, userId: string, hash: string, givenBy?: string) =>
  void store.update(Accounts, userId, {
    set: {
      'services.password': hash,
      'services.givenBy': givenBy,
      'services.signIns': [],
      'profile.resetpwd': true,
    },
    unset: ['services.reset', 'services.ended'],
  })

/**
 * Whose mail address has changed on the school's record signs in with the new one, and gets the links for a new password there: somebody
 * else may read the former mailbox by now. Only an administrator's word opens the account of an employee.
 */
export function followAddresses(store: Records, person: Person, before: Person) {
  for (const role of rolesFor(store, person)) {
    const user = store.need(Accounts, role.userId)
    const ownerOn = (record: Person) => ('studentID' in record && !role.student ? personOf(user, record) : record)
    const [was, now] = [before, person].map(each => addressesIn(ownerOn(each)?.mailID)) as [string[], string[]]
    const former = user.emails?.find(({ address }) => was.includes(address) && !now.includes(address))
    const address = now.find(each => !was.includes(each))
    // No school says where an operator's links go.
    if (!former || !address || byAddress(store, address) || isOperator(user)) continue
    const verified = !isStaff(role) || !!store.by?.is(['admin'])
    const emails = user.emails!.map(each => (each === former ? { address, verified } : each))
    store.update(Accounts, user._id, { set: { emails }, unset: ['services.reset', 'services.verify'] })
    const text = `The school has ${address} as your mail address now. Your user id ${user.username} has it too, in place of ${former.address}.`
    const toConfirm = verified
      ? ''
      : ' Please confirm it on the page of your profile: before that, no mail can help you when you forget your password.'
    notify(store, [user._id], { schoolId: person.schoolID!, text: text + toConfirm })
  }
}

/**
 * Whether a link for a new password reaches the owner of the account: the address was confirmed or the school has it of that parent,
 * and nobody reads it whose access has ended.
 */
export function isReadByOwner(store: Records, user: User, address: string) {
  const role = store.first(RoleRecords, { userId: user._id })
  const students = openedBy(role).map(id => store.need(Students, id))
  const known = role && !isStaff(role) ? reachOf(students.flatMap(each => personOf(user, each) ?? [])) : []
  return (
    [...confirmedIn(user.emails), ...known].includes(address) &&
    !students.some(each => endedWays(each).includes(address))
  )
}
