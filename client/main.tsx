import { bring } from './core/navigation/lateCode.ts'
import './main.css'
import { effect } from '@preact/signals'
import { options, render } from 'preact'
import { routes as accounts } from './accounts/routes.ts'
import { startClock } from './core/device/clock.ts'
import { inPhone } from './core/device/index.ts'
import { watchPrinting } from './core/device/paper.ts'
import { receivePrintPage } from './core/navigation/printing.ts'
import { go, startRouter, view, whole } from './core/navigation/router.ts'
import { slidePanel } from './core/navigation/slidePanel.ts'
import { afterSignOut } from './core/person/session.ts'
import { config } from './core/service/config.ts'
import { account, connect, hasEnded } from './core/service/connection.ts'
import { groundLData } from './core/service/deviceStore.ts'
import { startProbe } from './core/service/probe.ts'
import { whenIdle } from './core/work/idle.ts'
import { watchKeys } from './core/work/keys.ts'
import { watchTaps } from './core/work/taps.ts'
import { keepTranslatedCurrent } from './core/work/translated.ts'
import { routes as home } from './home/routes.ts'
import { watchPerson } from './home/watchPerson.ts'
import { Notices } from './kit/Notices.tsx'
import { loadScreens } from './screens.ts'
import { everywhere } from './shell/everywhere.ts'
import { Layout } from './shell/Layout.tsx'
import { publicPages } from './website/publicPages.ts'

function App() {
  return (
    <>
      {view.value && <Layout {...view.value} />}
      <Notices />
    </>
  )
}

startClock()
const isOwn = (href: unknown): href is string => typeof href === 'string' && /^\/(?!\/)/.test(href)

// Screens write where a link leads. That it says all that the next page is about is seen to here, for every link.
const before = options.vnode
options.vnode = vnode => {
  const link = vnode.type === 'a' && (vnode.props as { href?: unknown })
  if (link && isOwn(link.href)) link.href = whole(link.href)
  before?.(vnode)
}

// Before the page is drawn, so that the connection is being made meanwhile.
connect()
watchKeys()
watchTaps()
keepTranslatedCurrent()
// It may say by now that this takes long.
document.body.replaceChildren()
render(<App />, document.body)

const allRoutes = async () => (await import('./routes.ts')).routes

/** Whoever signs in wants these next. */
function bringHome() {
  void bring(allRoutes)
  void loadScreens(['schlHome', 'dash1'])
}

const load: typeof loadScreens = (screens, tell) => {
  if (screens.includes('inlogin')) whenIdle(bringHome)
  return loadScreens(screens, tell)
}

/** Starts what visitors have no use for, and stops it with the sign-out. */
const whileSignedIn = <Code,>(load: () => Promise<Code>, start: (code: Code, since: Date) => () => void) =>
  effect(() => {
    if (!account.value) return
    const since = new Date()
    const started = bring(load).then(code => start(code, since))
    return () => void started.then(stop => stop())
  })

// Visitors need these alone.
startRouter([...home, ...accounts, ...publicPages], allRoutes, load, everywhere)
receivePrintPage()
watchPrinting()
startProbe()
watchPerson()
whileSignedIn(
  () => import('./wellbeing/dailyCheckIn.ts'),
  ({ watchCheckIn }) => watchCheckIn(),
)
whileSignedIn(
  () => import('./messages/browserNotices.ts'),
  ({ watchNotices }, since) => watchNotices(since),
)
void groundLData.open()
if (inPhone)
  whileSignedIn(
    () => import('./home/phoneReminders.ts'),
    ({ watchReminders }) => watchReminders(),
  )
if (inPhone) void import('./core/device/phone.ts').then(({ startPhone }) => startPhone())
else if (import.meta.env.PROD)
  navigator.serviceWorker
    ?.register(`/sw.js?build=${config.commit}`)
    .catch(error => console.warn('No offline page:', error))

// The page of whoever has left isn't one to come back to. Whom the service signed out wants just that.
afterSignOut(next => go(next, { replace: !hasEnded }))

// Links within the application open without loading the page anew.
document.addEventListener('click', event => {
  const link = (event.target as Element).closest?.('a[href]')
  const href = link?.getAttribute('href')
  if (!isOwn(href) || event.defaultPrevented || event.button || event.metaKey || event.ctrlKey || event.shiftKey) return
  if (link!.hasAttribute('download') || link!.getAttribute('target')) return
  event.preventDefault()
  // It may lie over the very page that the link leads to.
  slidePanel.closePanel()
  go(href)
})
