import { effect, untracked } from '@preact/signals'
import { School } from '../core/caches.ts'
import { atHome } from '../core/context.ts'
import { place } from '../core/router.ts'
import { displayName, usrRole } from '../core/session.ts'
import { setState, state } from '../core/state.ts'

/** Addresses at which nothing is chosen yet. */
const homes = ['/', '/schlHome', '/TRRR']

/** Keeps up what other screens are told about the person: at home in the base role, and everywhere by name and school. */
export function watchPerson() {
  effect(() => {
    const isHome = homes.includes(place.value.route?.path ?? '')
    const base = atHome(usrRole.value)
    untracked(() => {
      if (isHome || !state.role) setState(base)
    })
  })
  effect(() => {
    const record = School.findOne(usrRole.value?.schoolId)
    const name = displayName()
    untracked(() => {
      setState({ name })
      if (!record) return
      const { schoolName, ownUrl, ownUrlLink } = record
      setState({ schoolName, schoolurl: !!ownUrl, ...(ownUrl && { schoolurllink: ownUrlLink }) })
    })
  })
}
