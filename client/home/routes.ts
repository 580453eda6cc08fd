import { School } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { inPhone } from '../core/device/index.ts'
import { type Place, pair, type Route, SmallScreen, type View } from '../core/router.ts'
import { mayOpenClass, personKnown } from '../core/session.ts'
import { clearState, setState, state } from '../core/state.ts'
import { isBuilt } from '../screens.ts'

const home = (): View =>
  SmallScreen.value
    ? { layout: 'basicLayout5', regions: { main: 'schlHome' } }
    : { layout: 'basicLayout4', regions: { left: 'schlHome', right: 'dash1' } }

const takeSchool = ({ query: { s } }: Place) => {
  if (s) setState({ sklweb: s.toUpperCase(), school: s.toUpperCase() })
}

/** A visitor's start: the pages of the school whose code is known, else the sign-in. */
function visitorStart(): View | string {
  const code = state.sklweb
  if (!code) return '/sign-in2'
  if (inPhone) return { layout: 'basicLayout5', regions: { main: 'skllogin' } }
  if (!isBuilt('skl2')) return '/sign-in'
  return School.findOne(code)?.optSklMini ? `/b/${code}` : `/a/${code}`
}

export const routes: Route[] = [
  {
    path: '/',
    enter: at => {
      if (account.value) {
        setState({ cfrm: false, cfrm2: false, mchk: inPhone || state.mchk })
        clearState('class')
      } else if (account.value === null) {
        takeSchool(at)
        clearState('teacher', 'schoolName', 'rolep', 'role', 'rolec', 'class')
      }
    },
    show: () => {
      if (account.value === null) return visitorStart()
      if (!personKnown.value) return home()
      return state.noprofile ? '/noprofile' : home()
    },
  },
  { path: '/home', show: () => '/' },
  {
    path: '/clsHome/:_id',
    who: 'signedIn',
    otherwise: 'home',
    set: ({ params }) => ({ class: params._id }),
    show: ({ params }) => {
      if (!mayOpenClass(params._id)) return '/'
      return SmallScreen.value
        ? { layout: 'basicLayout5', regions: { main: 'clsHome' } }
        : { layout: 'basicLayout4', regions: { left: 'clsHome', right: 'clsEvent' } }
    },
  },
  pair('/clsHome', { left: 'clsHome', screen: 'clsEvent', small: 'clsHome', who: 'signedIn' }),
]
