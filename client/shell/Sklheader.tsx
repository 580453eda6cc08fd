/*
 * Draws the top bar, whose buttons follow from the account, the route and the width of the screen.
 * The school's name and the menu button both open one Drawer, which holds the personal menu for
 * somebody signed in and the guest menu for a visitor. Parts that only signed-in people need come
 * through late(), so that the bar can stand before their code is there.
 */
import { useSignal } from '@preact/signals'
import { ChevronLeft, House, Menu } from 'lucide-preact'
import { inPhone, leaveApp } from '../core/device/index.ts'
import { askToNotify, mayAskToNotify } from '../core/device/notify.ts'
import { SmallScreen, WideScreen } from '../core/navigation/route.ts'
import { back, routeName } from '../core/navigation/router.ts'
import { signature } from '../core/person/acting.ts'
import { allowed, displayName, school, signOut, user } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { SklWeb } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { strength } from '../core/service/probe.ts'
import { Html } from '../kit/Html.tsx'
import { late } from '../kit/late.tsx'
import { Signal } from '../kit/Signal.tsx'
import { Drawer } from './Drawer.tsx'
import { SignInOut } from './SignInOut.tsx'
import { ToTop } from './ToTop.tsx'

/** The main top bar, in the school's colour. */
export default function Sklheader() {
  // The Drawer exists only while this is true; its onClose sets it back.
  const open = useSignal(false)
  const web = SklWeb.findOne({ sklID: state.school })
  // Back and Home need an account and a named route. An empty route name ends the test early, and
  // names that begin with a.: are left out.
  const within = !!account.value && !!routeName() && !routeName().startsWith('a.:')
  // The first name that isn't empty wins: short name, school record, bare id, fixed text. With ??
  // in place of || an empty short name would leave the button blank.
  const name = web?.sklNameShort || school()?.schoolName || state.school || 'Orbilane'
  // On a screen that isn't wide, somebody signed in finds Logout in the Drawer instead of the bar,
  // while a visitor keeps Login in the bar at any width. Overlaycls stays mounted as long as there
  // is an account and hides itself.
  return (
    <header class="top-bar">
      {within && (
        <button type="button" class="bar-button" aria-label="Back" onClick={back}>
          <ChevronLeft />
        </button>
      )}
      {within && !SmallScreen.value && (
        <a class="bar-button" aria-label="Home" href="/">
          <House size={20} />
        </a>
      )}
      <button type="button" class="bar-link min-w-0 px-2 font-semibold" onClick={() => (open.value = true)}>
        <Html class="truncate" of={name} />
      </button>
      <span class="grow" />
      <ToTop />
      {strength.value < 2 && (
        <span class="late px-2">
          <Signal />
        </span>
      )}
      {account.value && WideScreen.value && <BarMenus />}
      {(WideScreen.value || !account.value) && <SignInOut />}
      <button type="button" class="bar-button" aria-label="Menu" onClick={() => (open.value = true)}>
        <Menu />
      </button>
      {open.value && (
        <Drawer onClose={() => (open.value = false)}>{account.value ? <PersonalMenu /> : <GuestMenu />}</Drawer>
      )}
      {account.value && <Overlaycls />}
    </header>
  )
}

/** A good part of the office's work: too much to bring to a phone that has no room for it. */
const BarMenus = late(() => import('./BarMenus.tsx'), { quiet: true })

// Visitors have no use for these.
const Overlaycls = late(() => import('./Overlaycls.tsx'), { quiet: true })
/**
 * Photo is a named export, so the import is wrapped to give late() a default one. The skeleton has
 * the size-20 of the picture, which keeps the entries below from jumping when it arrives.
 */
const Photo = late(async () => ({ default: (await import('../kit/Photo.tsx')).Photo }), {
  Meanwhile: () => <span class="skeleton size-20 rounded-full" />,
  quiet: true,
})

const GuestMenu = () => (
  <>
    <Entry href="/">Home</Entry>
    <Entry href="/sign-in">Login</Entry>
  </>
)

/**
 * Admin depends on allowed([]), the same test that everywhere.ts uses for an operator. The user's
 * record is read with ?. because the account can be set before the record is there.
 */
const PersonalMenu = () => (
  <>
    <div class="grid justify-items-center gap-2 border-base-300 border-b pt-3 pb-4 text-center">
      <Photo of={user.value?.profile?.picture} name={displayName()} class="size-20 rounded-full text-2xl" />
      <div>
        <b>{displayName()}</b> ({user.value?.username})
      </div>
      {signature.value && <small>{signature.value}</small>}
    </div>
    <Entry href="/">Home</Entry>
    <Entry href="/change-password">Change Password</Entry>
    {allowed([]) && <Entry href="/adminDash">Admin</Entry>}
    <Entry href="/setlang">Set Language</Entry>
    {mayAskToNotify() && (
      <button type="button" class="menu-entry" onClick={askToNotify}>
        Allow Notifications
      </button>
    )}
    <Entry href="/support">Support</Entry>
    <button type="button" class="menu-entry" onClick={signOut}>
      Logout
    </button>
    {inPhone && (
      <button type="button" class="menu-entry" onClick={leaveApp}>
        Exit
      </button>
    )}
  </>
)

const Entry = ({ href, children }: { href: string; children: string }) => (
  <a class="menu-entry" href={href}>
    {children}
  </a>
)
