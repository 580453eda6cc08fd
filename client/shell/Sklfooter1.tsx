import { signal } from '@preact/signals'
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

const open = signal<'user' | 'quick' | undefined>(undefined)
const toggle = (menu: 'user' | 'quick') => {
  open.value = open.value === menu ? undefined : menu
}
const close = () => {
  open.value = undefined
}

/** The bottom bar: the few ways that a thumb takes most. */
export default function Sklfooter1() {
  if (!SklWeb.findOne({ sklID: state.sklweb })) return null
  const signedIn = !!account.value
  return (
    <>
      {open.value && (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the tiles within are buttons and links of their own
        // biome-ignore lint/a11y/noStaticElementInteractions: any press on the sheet closes it
        <div class="bar-sheet" onClick={close}>
          <Tiles of={open.value === 'user' ? userMenu() : quickMenu()} />
        </div>
      )}
      <nav class="bottom-bar" aria-label="Shortcuts">
        <BarTile icon={House} label="Home" href="/" active={place.value.path === '/'} />
        {signedIn && <BarTile icon={User} label="User" onPress={() => toggle('user')} />}
        {signedIn &&
          (state.gdf ? (
            <BarTile icon={HeartHandshake} label="Help" due onPress={openCheckIn} />
          ) : (
            <BarTile icon={LayoutDashboard} label="Dashboard" href="/dash1" active={place.value.path === '/dash1'} />
          ))}
        <BarTile icon={LifeBuoy} label="Support" href="/support" active={place.value.path === '/support'} />
        {signedIn ? (
          <BarTile icon={Zap} label="Quick Menu" onPress={() => toggle('quick')} />
        ) : (
          <BarTile icon={LogIn} label="Login" href="/sign-in" />
        )}
      </nav>
    </>
  )
}

interface BarTileProps {
  icon: LucideIcon
  label: string
  active?: boolean
  /** A dot that asks for attention. */
  due?: boolean
  href?: string
  onPress?: () => void
}

function BarTile({ icon: Icon, label, active, due, href, onPress }: BarTileProps) {
  const content = (
    <>
      <span class="relative">
        <Icon size={20} />
        {due && <span class="status status-warning absolute -top-1 -right-2 animate-ping" />}
      </span>
      {label}
    </>
  )
  return onPress ? (
    <button type="button" onClick={onPress}>
      {content}
    </button>
  ) : (
    <a href={href} onClick={close} aria-current={active ? 'page' : undefined}>
      {content}
    </a>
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
