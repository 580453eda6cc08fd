import { addDays, momentOn, today } from '../../contract/days.ts'
import { assignRoles } from '../accounts/accounts.ts'
import { hashPassword } from '../core/passwords.ts'
import type { Store } from '../core/store.ts'
import { announce } from '../messages/messages.ts'
import { settings } from '../settings.ts'
import { refreshCampaigns } from '../wellbeing/wellbeing.ts'
import { storeSampleFiles } from './files.ts'
import { buildSample } from './sample.ts'

/** The sign-ins that people are told about; the sample school has more. */
export const signIns =
  'operator, principal, teacher, parent, student, driver, nurse, doctor, librarian, finance, counsellor, admissions ' +
  'or newcomer'

/** Fills an empty store with the sample schools, relative to today. */
export async function fillSample(store: Store) {
  const sample = buildSample({ today: today(), size: settings.students })
  storeSampleFiles()
  const password = await hashPassword(settings.password)
  await store.change(() => {
    for (const [cache, records] of sample) for (const record of records) store.put(cache, record)
    for (const user of store.find('Users')) store.update('Users', user._id, { set: { 'services.password': password } })
    for (const role of store.find('UsrRole')) assignRoles(store, role)
    // With the role lists that came of it.
    for (const role of store.find('UsrRole')) refreshCampaigns(store, role)
    // Older messages were read long ago, and homework on the day that it was set.
    const lately = { $gt: momentOn(addDays(today(), -5)) }
    const homework = ['HomeWork', 'TodayInClass']
    for (const message of store.find('Messages', { creationDateChg: lately, msgType: { $nin: homework } }))
      announce(store, message)
  })
}
