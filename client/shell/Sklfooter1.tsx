/*
 * Draws the bottom bar from the account, the address, a pending notice and the cached record of
 * the school. A tile is a link that marks itself when its page is open. A bar menu pairs a button
 * with a popover, whose tiles come with the late code of BottomMenu.
 */
import type { LucideIcon } from 'lucide-preact'
import { HeartHandshake, House, LayoutDashboard, LifeBuoy, LogIn, User, Zap } from 'lucide-preact'
import { useId } from 'preact/hooks'
import { address } from '../core/navigation/router.ts'
import { state } from '../core/person/state.ts'
import { SklWeb } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { pending } from '../core/work/notices.ts'
import { late } from '../kit/late.tsx'
import type { MenuName } from './BottomMenu.tsx'

/** Visitors have no use for it. */
const BottomMenu = late(() => import('./BottomMenu.tsx'))

/** The bottom bar: the few ways that a thumb takes most. */
export default function Sklfooter1() {
  // Without a cached record for the school in state there is no bar at all.
  if (!SklWeb.findOne({ sklID: state.school })) return null
  // Signed in, User and Quick Menu join the bar. pending.value is both the condition and the press
  // handler: while it is set, Help with its dot takes the place of Dashboard.
  const signedIn = !!account.value
  return (
    <nav class="bottom-bar" aria-label="Shortcuts">
      <BarTile icon={House} label="Home" href="/" />
      {signedIn && <BarMenu icon={User} label="User" of="user" />}
      {signedIn &&
        (pending.value ? (
          <button type="button" onClick={pending.value}>
            <span class="relative">
              <HeartHandshake size={20} />
              <span class="status status-error absolute -top-1 -right-2 animate-pulse" />
            </span>
            Help
          </button>
        ) : (
          <BarTile icon={LayoutDashboard} label="Dashboard" href="/dash1" />
        ))}
      <BarTile icon={LifeBuoy} label="Support" href="/support" />
      {signedIn ? (
        <BarMenu icon={Zap} label="Quick Menu" of="quick" />
      ) : (
        <BarTile icon={LogIn} label="Login" href="/sign-in" />
      )}
    </nav>
  )
}

interface BarTileProps {
  icon: LucideIcon
  label: string
}

/**
 * Only the exact path marks a tile: at /support Support is the current page, at /support/x no tile
 * is.
 */
const BarTile = ({ icon: Icon, label, href }: BarTileProps & { href: string }) => (
  <a href={href} aria-current={address.value.path === href ? 'page' : undefined}>
    <Icon size={20} />
    {label}
  </a>
)

/** Opens a menu of tiles above the bar. */
function BarMenu({ icon: Icon, label, of }: BarTileProps & { of: MenuName }) {
  // Ties the button to its own popover, since the bar holds two of these menus.
  const id = useId()
  return (
    <>
      <button type="button" popovertarget={id}>
        <Icon size={20} />
        {label}
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the tiles within are buttons and links of their own */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: any press on it closes it */}
      <div id={id} popover="auto" class="bottom-menu" onClick={event => event.currentTarget.hidePopover()}>
        <BottomMenu of={of} />
      </div>
    </>
  )
}
