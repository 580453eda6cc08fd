import { isStrangerTo, signOutHere } from '../person/session.ts'
import { School } from '../service/caches.ts'
import { Subs } from '../service/subscriptions.ts'
import { toast } from '../work/notices.ts'
import type { Place, Route } from './route.ts'

/** Only the way in counts: whoever signs in at such a page, or in another tab meanwhile, stays signed in. */
let admitted: Place | undefined

/**
 * For the pages whose address names a school. They are for visitors and for its own people: whoever comes signed in to
 * another school is signed out, and stays at the address. A slip of the finger signs nobody out.
 */
export const ofNamedSchool = (route: Route): Route => ({
  ...route,
  show: at => {
    const code = at.about.school!
    if (!isStrangerTo(code)) admitted = at
    if (admitted === at) return route.show(at)
    if (!Subs.subscribe('sklwebmini', code).ready.value) return undefined
    if (School.findOne(code)) return void signOutHere()
    toast.error(`There is no school with the code ${code}.`, 'Error!')
    return '/'
  },
})
