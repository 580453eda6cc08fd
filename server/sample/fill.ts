import { Accounts } from '../../contract/accounts/kinds.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { today } from '../../contract/days.ts'
import type { Store } from '../core/records/store.ts'
import { hashPassword } from '../core/signIn/passwords.ts'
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
