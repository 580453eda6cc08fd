/*
 * Declares the addresses of the account forms, the requests and the user administration. The
 * account forms share `lastPage`: entering one notes where the person came from, and showing one
 * either redirects there or picks a layout. `pages` is a list of its own because entering a form
 * has to recognise the other forms.
 */
import { admin, superAdmin, teaching } from '../../contract/access.ts'
import { inPhone } from '../core/device/index.ts'
import { toSignIn } from '../core/navigation/namedSchool.ts'
import { inLayout, type LayoutName, page, pair, type Route, type RouteRules } from '../core/navigation/route.ts'
import { cameFrom } from '../core/navigation/router.ts'
import { newcomer, personKnown, signOut } from '../core/person/session.ts'
import { SklWeb } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { openInbox } from './requests/looking.ts'

/** Where a person goes on after an account form: the page that led to the forms, or home. */
let lastPage = '/'

/**
 * Splits at slashes and question marks: '/Sign-In/abc?x=1' gives 'sign-in', and '/' gives an empty
 * string. The address must begin with a slash, or there may be no second part and the call fails.
 */
const first = (address: string) => address.split(/[/?]/)[1]!.toLowerCase()

interface AccountPage extends RouteRules {
  screen: string
  /** For visitors alone. */
  signedOut?: boolean
  /** For people whom no school knows yet. */
  newcomers?: boolean
  /** The layout where no school's web page is known. */
  plain?: LayoutName
}

/** In the school's colours once its web page is known. */
const accountPage = (
  path: string,
  { screen, signedOut, newcomers, plain = 'basicLayout', ...rules }: AccountPage,
): Route => ({
  path,
  who: 'anyone',
  ...rules,
  enter: () => {
    const from = first(cameFrom())
    // Going from one form to another, say from sign-in to sign-up, leaves `lastPage` as it was, so
    // the page before the forms isn't forgotten. From '/reqaccess' the whole address is kept, from
    // '/a' only home.
    if (!pages.some(page => first(page.path) === from)) lastPage = publicPages.includes(from) ? '/' : cameFrom()
  },
  show: () => {
    const onward = inPhone && screen === 'inlogin' ? '/dash1' : lastPage
    // An account alone isn't enough to move on: until the person is known too, this gives neither
    // a redirect nor a layout.
    if (signedOut && account.value) return personKnown.value ? onward : undefined
    if (newcomers && !newcomer.value) return '/'
    // A string sends the person elsewhere, an object draws the page.
    return { layout: SklWeb.count() ? 'basicLayout1' : plain, regions: { main: screen } }
  },
})

/** Where visitors of a school start. Nobody signs in to come back to these. */
const publicPages = ['a', 'b', 'd']

/**
 * Entries without `who` are open to anyone, because the rules are spread over that default.
 * '/askAccess' isn't marked for newcomers, so people who already have access can ask for more.
 */
const pages: Route[] = [
  accountPage('/sign-in', { screen: 'inlogin', signedOut: true }),
  accountPage('/sign-in2', { screen: 'inlogin', signedOut: true, plain: 'basicLayout1' }),
  toSignIn(accountPage('/sign-in/:school', { screen: 'inlogin', signedOut: true })),
  accountPage('/sign-up', { screen: 'signup', signedOut: true }),
  accountPage('/forgot-password', { screen: 'forgotpassword' }),
  accountPage('/reset-password', { screen: 'resetpassword' }),
  accountPage('/change-password', { screen: 'changepassword', who: 'signedIn' }),
  accountPage('/verify-email', { screen: 'verifyemail' }),
  accountPage('/send-again', { screen: 'sendagain' }),
  accountPage('/privacy', { screen: 'privacy', signedOut: true }),
  accountPage('/terms-of-use', { screen: 'terms', signedOut: true }),
  accountPage('/noprofile', { screen: 'inlogin2', who: 'signedIn', newcomers: true, plain: 'basicLayout2' }),
  accountPage('/askAccess', { screen: 'inlogin3', who: 'signedIn', plain: 'basicLayout2' }),
]

/**
 * Only the list runs `openInbox`. Opening a single request doesn't, so the chosen period outlasts
 * the step from one to the other.
 */
export const routes: Route[] = [
  ...pages,
  inLayout('basicLayout', '/blocked', { screen: 'blocked', who: 'anyone' }),
  {
    path: '/logout',
    who: 'anyone',
    // Signing out belongs to entering; `show` then has nothing to do but lead home.
    enter: () => {
      signOut()
    },
    show: () => '/',
  },
  page('/contactFormTemplate', { screen: 'contactFormTemplate', who: 'anyone' }),
  pair('/userprofile', { left: 'schlHome', screen: 'userProfile', otherwise: 'home' }),
  pair('/useridcls', { left: 'clsHome', screen: 'clsaccesslist', feature: 'familyIds', who: teaching }),
  pair('/reqaccess', {
    left: 'schlHome',
    screen: 'schlReqAccesslist',
    feature: 'requests',
    enter: openInbox,
  }),
  pair('/reqaccessOne/:record', { left: 'schlReqAccesslist', screen: 'schlReqAccesslistOne' }),

  page('/maccess', { screen: 'menuAccess', who: admin }),
  page('/usersmgmt', { screen: 'schlUserList', who: admin }),
  page('/usersmgmtone', { screen: 'schlUserOneNew', who: admin }),
  page('/usrrep', { screen: 'usrrep', who: admin, otherwise: 'home' }),
  page('/usremprep', { screen: 'usremprep', who: admin, otherwise: 'home' }),
  page('/usrstdrep', { screen: 'usrstdrep', who: admin, otherwise: 'home' }),
  page('/usrclsrep', { screen: 'usrclsrep', who: admin, otherwise: 'home' }),

  page('/adminAuth', { screen: 'giveAuth', who: superAdmin, otherwise: 'home' }),
  page('/updUserl', { screen: 'updUserl', who: superAdmin, otherwise: 'home' }),
]
