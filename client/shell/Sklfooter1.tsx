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
import type { ComponentChildren } from 'preact'
import { SklWeb } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { sopt } from '../core/helpers.ts'
import { go, place } from '../core/router.ts'
import { signOut } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'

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
          {open.value === 'user' ? <UserMenu /> : <QuickMenu />}
        </div>
      )}
      <nav class="bottom-bar" aria-label="Shortcuts">
        <BarTile icon={House} label="Home" href="/" active={place.value.path === '/'} />
        {signedIn && <BarTile icon={User} label="User" onPress={() => toggle('user')} />}
        {signedIn &&
          (state.gdf ? (
            <BarTile icon={HeartHandshake} label="Help" due onPress={() => slidePanel.showPanel('gdfMain')} />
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

const UserMenu = () => (
  <>
    <SheetTile icon={UserPen} title="Update User" text="Profile" onPress={() => slidePanel.showPanel('userProfile')} />
    <SheetTile icon={KeyRound} title="Change Password" onPress={() => go('/change-password')} />
  </>
)

const QuickMenu = () => (
  <>
    {sopt('Messages') && (
      <SheetTile icon={MessageSquare} title={_('schlHomeTile_5')} text="HW,CW" onPress={() => go('/msglist/Clear')} />
    )}
    <SheetTile
      icon={CalendarDays}
      title={_('schlHomeTile_2')}
      text="Events,Holidays"
      onPress={() => go('/futureevents')}
    />
    {sopt('Calendar') && (
      <SheetTile icon={LayoutDashboard} title={_('schlHomeTile_3')} text="Summary Info" onPress={() => go('/dash1')} />
    )}
    <SheetTile icon={LogOut} title="Logout" onPress={signOut} />
  </>
)

interface SheetTileProps {
  icon: LucideIcon
  title: ComponentChildren
  text?: string
  onPress: () => void
}

const SheetTile = ({ icon: Icon, title, text, onPress }: SheetTileProps) => (
  <button type="button" class="tile" onClick={onPress}>
    <span class="tile-icon">
      <Icon size={20} />
    </span>
    <b>{title}</b>
    {text && <small>{text}</small>}
  </button>
)
