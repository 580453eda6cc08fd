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
  const accounts = signIns.flatMap(username => store.first(Accounts, { username }) ?? [])
  const salts = new Set(accounts.map(each => saltOf(servicesOf(each).password)))
  const hashes = await Promise.all([...salts].map(salt => hashPassword(password, salt)))
  const open = accounts.flatMap(each => (hashes.includes(servicesOf(each).password ?? '') ? each.username : []))
  return open.length
    ? `Sign in as ${open.join(', ')}.\nThe password is ${password} for all of them.`
    : 'Its sign-ins have the password with which the school was made.'
}
