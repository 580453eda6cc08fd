import { SklWeb } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { cameFrom, inLayout, type Place, pair, type Route, type RouteRules } from '../core/router.ts'
import { signOut } from '../core/session.ts'
import { clearState, state } from '../core/state.ts'

/** Where a person goes on after an account form: the page that led to the forms, or home. */
let lastPage = '/'

interface AccountPage extends RouteRules {
  screen: string
  /** For visitors alone. */
  signedOut?: boolean
}

/** In the school's colours once its web page is known, else in the plain layout. */
const accountPage = (path: string, { screen, signedOut, enter, ...rules }: AccountPage): Route => ({
  path,
  ...rules,
  subscribe: () => (state.sklweb ? [['sklwebmini', state.sklweb]] : []),
  enter: at => {
    if (!pages.some(page => page.path.split('/')[1] === cameFrom().split(/[/?]/)[1])) lastPage = cameFrom()
    enter?.(at)
  },
  show: () =>
    signedOut && account.value
      ? lastPage
      : { layout: SklWeb.count() ? 'basicLayout1' : 'basicLayout', regions: { main: screen } },
})

const atSchool = ({ params }: Place) => {
  state.sklweb = params._id!.toUpperCase()
}

const pages: Route[] = [
  accountPage('/sign-in', { screen: 'inlogin', signedOut: true }),
  accountPage('/sign-in2', { screen: 'inlogin', signedOut: true }),
  accountPage('/sign-in/:_id', { screen: 'inlogin', signedOut: true, enter: atSchool }),
  accountPage('/sign-up', { screen: 'signup', signedOut: true }),
  accountPage('/forgot-password', { screen: 'forgotpassword' }),
  accountPage('/reset-password', { screen: 'resetpassword' }),
  accountPage('/change-password', { screen: 'changepassword', who: 'signedIn' }),
  accountPage('/verify-email', { screen: 'verifyemail' }),
  accountPage('/send-again', { screen: 'sendagain' }),
]

export const routes: Route[] = [
  ...pages,
  inLayout('basicLayout', '/blocked', { screen: 'blocked' }),
  pair('/userprofile', { left: 'schlHome', screen: 'userProfile', who: 'signedIn', otherwise: 'home' }),
  {
    path: '/logout',
    enter: () => {
      clearState('teacher', 'school', 'schoolName', 'rolep', 'role', 'rolec')
      signOut()
    },
    show: () => '/',
  },
]
