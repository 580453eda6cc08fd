import './main.css'
import { effect } from '@preact/signals'
import { render } from 'preact'
import { routes as accounts } from './accounts/routes.ts'
import { config } from './core/config.ts'
import { account, connect } from './core/connection.ts'
import { inPhone } from './core/device/index.ts'
import { groundLData } from './core/deviceStore.ts'
import { whenIdle } from './core/idle.ts'
import { receivePrintPage } from './core/printing.ts'
import { startProbe } from './core/probe.ts'
import { go, startRouter, view } from './core/router.ts'
import type { PageName } from './core/screens.ts'
import { afterSignOut } from './core/session.ts'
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

// First, so that the connection is being made while the page is drawn.
connect()
render(<App />, document.body)

/** Whoever signs in wants these next. */
function bringHome() {
  void import('./routes.ts')
  void loadScreens(['schlHome', 'dash1'])
}

function load(screens: PageName[]) {
  if (screens.includes('inlogin')) whenIdle(bringHome)
  return loadScreens(screens)
}

/** Starts what visitors have no use for, and stops it with the sign-out. Without a connection its code may not come. */
const whileSignedIn = (start: () => Promise<() => void>) =>
  effect(() => {
    if (!account.value) return
    const started = start().catch(console.warn)
    return () => void started.then(stop => stop?.())
  })

// Visitors need these alone.
startRouter([...home, ...accounts, ...publicPages], async () => (await import('./routes.ts')).routes, load, everywhere)
receivePrintPage()
startProbe()
watchPerson()
whileSignedIn(async () => (await import('./wellbeing/dailyCheckIn.ts')).watchCheckIn())
whileSignedIn(async () => {
  const since = new Date()
  return (await import('./messages/browserNotices.ts')).watchNotices(since)
})
void groundLData.open()
if (inPhone) void import('./core/device/phone.ts').then(({ startPhone }) => startPhone())
else if (import.meta.env.PROD)
  navigator.serviceWorker
    ?.register(`/sw.js?build=${config.commit}`)
    .catch(error => console.warn('No offline page:', error))

afterSignOut(go)

// Links within the application open without loading the page anew.
document.addEventListener('click', event => {
  const link = (event.target as Element).closest?.('a[href]')
  const href = link?.getAttribute('href') ?? ''
  if (
    !/^\/(?!\/)/.test(href) ||
    event.defaultPrevented ||
    event.button ||
    event.metaKey ||
    event.ctrlKey ||
    event.shiftKey
  )
    return
  if (link!.hasAttribute('download') || link!.getAttribute('target')) return
  event.preventDefault()
  go(href)
})
