import { isStrangerTo, school, signOutHere } from '../person/session.ts'
import { ask } from '../work/notices.ts'
import type { Place, Route } from './route.ts'
import { go } from './router.ts'

/** Only the way in counts: whoever signs in at such a page, or in another tab meanwhile, stays signed in. */
let admitted: Place | undefined
let asked: Place | undefined

/**
 * For the page on which one signs in to the school that its address names. Whoever is signed in to another school is asked:
 * signing out here ends it in all tabs, with what was half written there.
 */
export const toSignIn = (route: Route): Route => ({
  ...route,
  show: at => {
    if (!isStrangerTo(at.about.school!)) admitted = at
    if (admitted === at) return route.show(at)
    if (asked !== at) {
      asked = at
      const text = `You are signed in to ${school()?.schoolName ?? 'another school'}. What isn’t saved there is lost, in all tabs.`
      const question = { title: 'Sign out to sign in here?', text, confirm: 'Sign out', cancel: 'Cancel', danger: true }
      void ask(question)
        .then(yes => yes && signOutHere())
        .then(left => left || go('/', { replace: true }))
    }
    return undefined
  },
})
