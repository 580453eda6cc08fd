import { signal } from '@preact/signals'
import { management, staff } from '../../contract/access.ts'
import { inPhone } from '../core/device/index.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { fromPath, type Place, pair, type Route, split, type View } from '../core/navigation/route.ts'
import { allowed, mayOpenClass, personKnown, usrRole } from '../core/person/session.ts'
import { clearState, setState, state } from '../core/person/state.ts'
import { School } from '../core/service/caches.ts'
import { account, offline } from '../core/service/connection.ts'
import { Subs } from '../core/service/subscriptions.ts'

const home = () => split('schlHome', 'dash1', 'schlHome')

const takeSchool = ({ query: { s } }: Place) => {
  if (s) setState({ school: s.toUpperCase() })
}

/** Whether a visitor's start still waits for the school's record, which may send the visitor elsewhere. */
const patient = signal(true)

/** A visitor's start: the pages of the school whose code is known, else the sign-in. */
function visitorStart(): View | string | undefined {
  const code = state.school
  if (!code) return '/sign-in2'
  if (inPhone) return { layout: 'basicLayout5', regions: { main: 'skllogin' } }
  const arrived = Subs.subscribe('sklweb', code).ready.value
  const school = School.findOne(code)
  if (!school && !arrived && patient.value && navigator.onLine) return undefined
  // The sign-in needs no code that may be out of reach.
  if (!school && (arrived || offline.value)) return '/sign-in'
  const { ownUrl, ownUrlLink = '' } = school ?? {}
  // It may be another page of ours.
  if (ownUrl && /^\/\w/.test(ownUrlLink)) return ownUrlLink
  if (ownUrl && /^https?:/i.test(ownUrlLink) && ownUrlLink.split('/')[2] !== location.host) {
    location.replace(ownUrlLink)
    return undefined
  }
  return school?.optSklMini ? linkTo('/b/:id', code) : linkTo('/a/:id', code)
}

const freshList = { ssele: undefined, toggleStatus: false }

export const routes: Route[] = [
  {
    path: '/',
    who: 'anyone',
    enter: at => {
      patient.value = true
      setTimeout(() => {
        patient.value = false
      }, 3000)
      if (account.value) {
        setState({ cfrm: false, cfrm2: false, mchk: inPhone || state.mchk })
        // Home is the person's own school, whichever school's pages came before.
        const own = usrRole.value?.schoolId
        if (own && !allowed([])) setState({ school: own })
        clearState('class')
      } else if (account.value === null) {
        takeSchool(at)
        clearState('employee', 'schoolName', 'rolep', 'role', 'rolec', 'class')
      }
    },
    show: () => {
      if (account.value === null) return visitorStart()
      if (!personKnown.value) return home()
      return state.noprofile ? '/noprofile' : home()
    },
  },
  {
    path: '/TRRR',
    who: 'anyone',
    enter: at => account.value === null && takeSchool(at),
    show: () => {
      if (account.value !== null) return home()
      return state.school ? { layout: 'basicLayout21', regions: { main: 'skllogin' } } : '/sign-in2'
    },
  },
  { path: '/home', who: 'anyone', show: () => '/' },
  pair('/schlHome', { left: 'schlHome', screen: 'schlEvent', small: 'schlHome', otherwise: 'home' }),
  pair('/dash1', { left: 'schlHome', screen: 'dash1', otherwise: 'home' }),
  pair('/schlDemo', { left: 'schlHome', screen: 'schlDemo', feature: 'schoolDemography' }),
  pair('/clsList', { left: 'schlHome', screen: 'clsList', who: management, set: freshList }),
  pair('/clsOList', { left: 'schlHome', screen: 'clsOList', who: management, set: freshList }),

  {
    path: '/clsHome/:_id',
    otherwise: 'home',
    // What names a class and what works on it go by different keys.
    set: fromPath('class', 'rolec'),
    show: ({ params }) => (mayOpenClass(params._id) ? split('clsHome', 'clsEvent', 'clsHome') : '/'),
  },
  pair('/clsHome', { left: 'clsHome', screen: 'clsEvent', small: 'clsHome' }),
  pair('/clsInfo', { left: 'clsHome', screen: 'clsInfo' }),
  pair('/clsDashboard', { left: 'clsHome', screen: 'clsDash', who: staff }),
  pair('/clsTitbits', { left: 'clsHome', screen: 'clsTitbits', feature: 'classNews' }),
  pair('/clsImage', { left: 'clsHome', screen: 'clsImage', feature: 'classNews' }),
  pair('/clsDemo', { left: 'clsHome', screen: 'clsDemo', feature: 'classDemography' }),
  pair('/stdGallery', { left: 'stdHome', screen: 'stdGallery' }),
]
