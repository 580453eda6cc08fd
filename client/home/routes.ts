/*
 * Declares the addresses of the school's and the class's home and decides where '/' leads. A
 * `show` answers with a view, with another address to go to, or with undefined while nothing is
 * settled. It reads signals such as `account` and `patient`, so its answer depends on what has
 * arrived by then. For a visitor, entering '/' starts a wait of three seconds, and `visitorStart`
 * holds back its answer no longer than that.
 */
import { signal } from '@preact/signals'
import { management, staff } from '../../contract/access.ts'
import { inPhone } from '../core/device/index.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { pair, type Route, split, type View } from '../core/navigation/route.ts'
import { mayOpenClass, newcomer, personKnown } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ownSite } from '../core/school/ownSite.ts'
import { School } from '../core/service/caches.ts'
import { account, offline } from '../core/service/connection.ts'
import { Subs } from '../core/service/subscriptions.ts'

const home = () => split('schlHome', 'dash1', 'schlHome')

/** Whether a visitor's start still waits for the school's record, which may send the visitor elsewhere. */
const patient = signal(true)

/** A visitor's start: the pages of the school whose code is known, else the sign-in. */
function visitorStart(): View | string | undefined {
  const code = state.school
  if (!code) return '/sign-in2'
  // The phone application shows its sign-in at once, without waiting for the school's record.
  if (inPhone) return { layout: 'basicLayout5', regions: { main: 'skllogin' } }
  const arrived = Subs.subscribe('sklweb', code).ready.value
  const school = School.findOne(code)
  // Waiting needs all four: no record, no answer yet, the three seconds not over and the browser
  // online. Once time is up without an answer, the last line leads to '/a/' with the code.
  if (!school && !arrived && patient.value && navigator.onLine) return undefined
  // The sign-in needs no code that may be out of reach.
  if (!school && (arrived || offline.value)) return '/sign-in'
  const own = school && ownSite(school)
  if (own?.startsWith('/')) return own
  // Without comparing hosts, a school's own site would keep sending the browser to itself.
  // `replace` keeps this page out of the history, so Back does not run into it again.
  if (own && new URL(own).host !== location.host) {
    location.replace(own)
    return undefined
  }
  return school?.optSklMini ? linkTo('/b/:id', code) : linkTo('/a/:id', code)
}

export const routes: Route[] = [
  {
    path: '/',
    who: 'anyone',
    enter: () => {
      // The signal outlives a visit, so each entry has to start the wait anew.
      patient.value = true
      setTimeout(() => {
        patient.value = false
      }, 3000)
    },
    show: () => {
      // Null alone means signed out; any other value goes on to the home, even before the person
      // is known.
      if (account.value === null) return visitorStart()
      if (!personKnown.value) return home()
      // Asked only once the person is known, so nobody is sent to '/noprofile' too early.
      return newcomer.value ? '/noprofile' : home()
    },
  },
  {
    path: '/TRRR',
    who: 'anyone',
    show: () => {
      if (account.value !== null) return home()
      return state.school ? { layout: 'basicLayout21', regions: { main: 'skllogin' } } : '/sign-in2'
    },
  },
  { path: '/home', who: 'anyone', show: () => '/' },
  pair('/schlHome', { left: 'schlHome', screen: 'schlEvent', small: 'schlHome', otherwise: 'home' }),
  pair('/dash1', { perhaps: 'record', left: 'schlHome', screen: 'dash1', otherwise: 'home' }),
  pair('/schlDemo', { left: 'schlHome', screen: 'schlDemo', feature: 'schoolDemography' }),
  pair('/clsList', { left: 'schlHome', screen: 'clsList', who: management }),
  pair('/clsOList', { left: 'schlHome', screen: 'clsOList', who: management }),

  {
    path: '/clsHome/:class',
    otherwise: 'home',
    // A class that is not open to the person leads back to the start, not to an empty page.
    show: ({ about }) => (mayOpenClass(about.class) ? split('clsHome', 'clsEvent', 'clsHome') : '/'),
  },
  pair('/clsHome', { left: 'clsHome', screen: 'clsEvent', small: 'clsHome' }),
  pair('/clsInfo', { left: 'clsHome', screen: 'clsInfo' }),
  pair('/clsDashboard', { left: 'clsHome', screen: 'clsDash', who: staff }),
  pair('/clsTitbits', { left: 'clsHome', screen: 'clsTitbits', feature: 'classNews' }),
  pair('/clsImage', { left: 'clsHome', screen: 'clsImage', feature: 'classGallery' }),
  pair('/clsDemo', { left: 'clsHome', screen: 'clsDemo', feature: 'classDemography' }),
  pair('/stdGallery', { left: 'stdHome', screen: 'stdGallery' }),
]
