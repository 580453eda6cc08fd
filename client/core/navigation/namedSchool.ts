import { isStrangerTo, school, signOutHere } from '../person/session.ts'
import { School } from '../service/caches.ts'
import { Subs } from '../service/subscriptions.ts'
import { ask, toast } from '../work/notices.ts'
import type { Address, Route } from './route.ts'
import { go } from './router.ts'

/** For a page whose address names a school: whoever belongs to another one and mistypes it gets home. */
export const ofNamedSchool = (route: Route): Route => ({
  ...route,
  show: at => {
    const code = at.about.school!
    if (!isStrangerTo(code)) return route.show(at)
    if (!Subs.subscribe('sklwebmini', code).ready.value) return undefined
    if (School.findOne(code)) return route.show(at)
    toast.error(`There is no school with the code ${code}.`, 'Error!')
    return '/'
  },
})

/** The address that was opened without a question: whoever signs in there, or in another tab meanwhile, isn't asked afterwards. */
let admitted: Address | undefined
let asked: Address | undefined

/**
 * For the page on which one signs in to the school that its address names. Whoever is signed in to another school is asked:
 * signing out here ends it in all tabs, with what was half written there.
 */
export const toSignIn = (route: Route): Route =>
  ofNamedSchool({
    ...route,
    show: at => {
      if (!isStrangerTo(at.about.school!)) admitted = at
      if (admitted === at) return route.show(at)
      if (asked !== at) {
        asked = at
        const text = `You are signed in to ${school()?.schoolName ?? 'another school'}. What isn’t saved there is lost, in all tabs.`
        const question = {
          title: 'Sign out to sign in here?',
          text,
          confirm: 'Sign out',
          cancel: 'Cancel',
          danger: true,
        }
        void ask(question)
          .then(yes => yes && signOutHere())
          .then(left => left || go('/', { replace: true }))
      }
      return undefined
    },
  })
