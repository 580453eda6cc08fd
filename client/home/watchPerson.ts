import { effect, untracked } from '@preact/signals'
import { place } from '../core/navigation/router.ts'
import { atHome } from '../core/person/context.ts'
import { displayName, usrRole } from '../core/person/session.ts'
import { setState, state } from '../core/person/state.ts'
import { School } from '../core/service/caches.ts'
import { Subs } from '../core/service/subscriptions.ts'

/** Addresses at which nothing is chosen yet. */
const homes = ['/', '/schlHome', '/dash1', '/TRRR']

/** Keeps up what other screens are told about the person: at home in the base role, and everywhere by name and school. */
export function watchPerson() {
  effect(() => {
    const base = atHome(usrRole.value)
    if (homes.includes(place.value.route?.path ?? '')) setState({ ...base, msgrange: 30 })
    else if (!untracked(() => state.role)) setState(base)
  })
  // Every page waits for the school: it is asked for while the page's code is still on its way.
  effect(() => {
    if (usrRole.value) Subs.subscribe('sklweb', usrRole.value.schoolId)
  })
  effect(() => {
    setState({ name: displayName() })
    const record = School.findOne(usrRole.value?.schoolId)
    if (!record) return
    const { schoolName, ownUrl, ownUrlLink } = record
    setState({ schoolName, schoolurl: !!ownUrl, ...(ownUrl && { schoolurllink: ownUrlLink }) })
  })
}
