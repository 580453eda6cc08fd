import { is } from 'valibot'
import { isOperator } from '../../contract/access.ts'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { mailAddress, passwordProblem, type User } from '../../contract/accounts/user.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { isKnownParent, tellKeepersOfIds } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { wrong } from '../core/rights/access.ts'
import { hashPassword, servicesOf } from '../core/signIn/passwords.ts'
import { accountCalled, openStudents } from './members.ts'

/** How an account is found and opened: by its user name, its mail addresses and its password. */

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
  if (username.length < 5) throw wrong('The user name needs at least 5 characters.')
  // Lists of user names are parted at commas: "a,b" would stand for two other people.
  if (username.length > 100 || /[,\p{Cc}]/u.test(username)) throw wrong('A user name is one short line without commas.')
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

/** Whether the account may be anybody's: nobody has shown by a code which parent uses it. */
const isAnybodys = (store: Records, user: User) =>
  openStudents(store, user).some(student => !isKnownParent(store, user._id, student))

/** The accounts whose passwords an employee has given, or one of that one's accounts. */
function givenBy(store: Records, schoolId: string, employeeId: string, userId?: string) {
  const { formerIds = [] } = store.get(Employees, `${schoolId}-${employeeId}`) ?? {}
  const all = () => [...store.find(RoleRecords, { schoolId, employeeId }).map(each => each.userId), ...formerIds]
  const ids = userId ? [userId] : all()
  return store.find(Accounts, { 'services.givenBy': { $in: ids } }, { sort: { username: 1 } })
}

const mostNamed = 50
function namesOf(accounts: User[]) {
  const names = accounts.slice(0, mostNamed).map(each => each.username)
  const more = accounts.length - names.length
  return `${names.join(', ')}${more ? ` and ${more} more` : ''}`
}

/**
 * Whoever has no access any more must not sign in as somebody else either. The passwords that he has given end, unless they were
 * changed since. Of a teacher's families the office hears whose nobody has shown: he may have changed one himself. With a `stranger`, it was only that account which had been taken for the employee's.
 */
export function endGivenPasswords(store: Records, schoolId: string, employeeId: string, stranger?: string) {
  const { teacherName = employeeId } = store.get(Employees, `${schoolId}-${employeeId}`) ?? {}
  const name = stranger ? accountCalled(store, stranger) : teacherName
  const isOffice = !!store.first(RoleRecords, { schoolId, employeeId, admin: true })
  const given = givenBy(store, schoolId, employeeId, stranger).filter(each => servicesOf(each).password)
  const ended = given.filter(each => each.profile?.resetpwd)
  const changed = given.filter(each => !ended.includes(each))
  for (const user of ended)
    store.update(Accounts, user._id, {
      set: { 'services.signIns': [], 'services.ended': servicesOf(user).password },
      unset: ['services.password'],
    })
  const text = `${name} has no access any more, and knows the passwords of these user ids, so they have ended: ${namesOf(ended)}. Please give them new ones under “Manage UserIds”.`
  if (ended.length) tellKeepersOfIds(store, schoolId, text)
  const unproven = isOffice ? [] : changed.filter(each => isAnybodys(store, each))
  const question = `Nobody has shown by a code who uses these ids, which ${name} had given to families: ${namesOf(unproven)}. Please ask the families, and delete what isn’t theirs.`
  if (unproven.length) tellKeepersOfIds(store, schoolId, question)
}

/** For an end that was a slip. */
export function resumeGivenPasswords(store: Records, schoolId: string, employeeId: string) {
  const resumed = givenBy(store, schoolId, employeeId).filter(each => servicesOf(each).ended)
  for (const user of resumed)
    store.update(Accounts, user._id, {
      set: { 'services.password': servicesOf(user).ended },
      unset: ['services.ended'],
    })
  const text = `The former passwords of these user ids hold again: ${namesOf(resumed)}.`
  if (resumed.length) tellKeepersOfIds(store, schoolId, text)
}
