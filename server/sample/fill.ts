/*
 * Builds the sample schools in the store and later tells who can sign in. Both go by the password
 * in the settings: filling gives its hash to every account and application, and the message tests
 * it against what the accounts hold.
 */
import { Accounts } from '../../contract/accounts/kinds.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { today } from '../../contract/days.ts'
import { signIns } from '../accounts/sample.ts'
import type { Store } from '../core/records/store.ts'
import { hashPassword, saltOf, servicesOf } from '../core/signIn/passwords.ts'
import { samples } from '../samples.ts'
import { settings } from '../settings.ts'
import { storeSampleFiles } from './files.ts'
import { buildSample } from './sample.ts'

/** Fills an empty store with the sample schools, relative to today. */
export async function fillSample(store: Store) {
  storeSampleFiles()
  // Hashed once and before the change, whose steps then run without waiting; the accounts so share
  // one hash.
  const password = await hashPassword(settings.password)
  await store.change(() => {
    buildSample(store, samples, { today: today(), size: settings.students })
    for (const user of store.find(Accounts))
      store.update(Accounts, user._id, { set: { 'services.password': password } })
    for (const { _id } of store.find(Applications)) store.update(Applications, _id, { set: { formPass: password } })
  })
}

/** For whoever starts the server: a school that was there before has passwords of its own. */
export async function whoCanSignIn(store: Store) {
  const { password } = settings
  const storedOf = (username: string) => servicesOf(store.first(Accounts, { username })).password
  // An account without a stored password adds no salt, and a salt that several accounts share is
  // hashed with only once.
  const salts = new Set(signIns.flatMap(username => saltOf(storedOf(username)) ?? []))
  const hashes = await Promise.all([...salts].map(salt => hashPassword(password, salt)))
  const open = signIns.filter(username => hashes.some(hash => hash === storedOf(username)))
  // An empty list gives an empty text, which leads to the second message.
  const names = new Intl.ListFormat('en-GB', { type: 'disjunction' }).format(open)
  return names
    ? `Sign in as ${names}.\nThe password is ${password} for all of them.`
    : 'Its sign-ins have the password with which the school was made.'
}
