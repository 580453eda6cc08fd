import type { LucideIcon } from 'lucide-preact'
import {
  CalendarDays,
  HeartHandshake,
  House,
  KeyRound,
  LayoutDashboard,
  LifeBuoy,
  LogIn,
  LogOut,
  MessageSquare,
  User,
  UserPen,
  Zap,
} from 'lucide-preact'
import { useId } from 'preact/hooks'
import { SklWeb } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { sopt } from '../core/helpers.ts'
import { place } from '../core/router.ts'
import { signOut } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { type Tile, Tiles } from '../kit/Tiles.tsx'
import { openCheckIn } from '../wellbeing/index.ts'

/** The bottom bar: the few ways that a thumb takes most. */
export default function Sklfooter1() {
  if (!SklWeb.findOne({ sklID: state.sklweb })) return null
  const signedIn = !!account.value
  return (
    <nav class="bottom-bar" aria-label="Shortcuts">
      <BarTile icon={House} label="Home" href="/" />
      {signedIn && <BarMenu icon={User} label="User" of={userMenu()} />}
      {signedIn &&
        (state.gdf ? (
          <button type="button" onClick={openCheckIn}>
            <span class="relative">
              <HeartHandshake size={20} />
              <span class="status status-warning absolute -top-1 -right-2 animate-ping" />
            </span>
            Help
          </button>
        ) : (
          <BarTile icon={LayoutDashboard} label="Dashboard" href="/dash1" />
        ))}
      <BarTile icon={LifeBuoy} label="Support" href="/support" />
      {signedIn ? (
        <BarMenu icon={Zap} label="Quick Menu" of={quickMenu()} />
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

const BarTile = ({ icon: Icon, label, href }: BarTileProps & { href: string }) => (
  <a href={href} aria-current={place.value.path === href ? 'page' : undefined}>
    <Icon size={20} />
    {label}
  </a>
)

/** Opens a sheet of tiles above the bar. */
function BarMenu({ icon: Icon, label, of }: BarTileProps & { of: Tile[] }) {
  const id = useId()
  return (
    <>
      <button type="button" popovertarget={id}>
        <Icon size={20} />
        {label}
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the tiles within are buttons and links of their own */}
      {/* biome-ignore lint/a11y/noStaticElementInteractions: any press on the sheet closes it */}
      <div id={id} popover="auto" class="bar-sheet" onClick={event => event.currentTarget.hidePopover()}>
        <Tiles of={of} />
      </div>
    </>
  )
}

const userMenu = (): Tile[] => [
  { icon: UserPen, lines: ['Update User', 'Profile'], onPress: () => slidePanel.showPanel('userProfile') },
  { icon: KeyRound, lines: ['Change Password'], href: '/change-password' },
]

const quickMenu = (): Tile[] => [
  { icon: MessageSquare, lines: [_('schlHomeTile_5'), 'HW,CW'], href: '/msglist/Clear', when: sopt('Messages') },
  { icon: CalendarDays, lines: [_('schlHomeTile_2'), 'Events,Holidays'], href: '/futureevents' },
  { icon: LayoutDashboard, lines: [_('schlHomeTile_3'), 'Summary Info'], href: '/dash1', when: sopt('Calendar') },
  { icon: LogOut, lines: ['Logout'], onPress: signOut },
]
