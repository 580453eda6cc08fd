import { signal } from '@preact/signals'
import type { LucideIcon } from 'lucide-preact'
import { HeartHandshake, House, LayoutDashboard, LifeBuoy, LogIn, User, Zap } from 'lucide-preact'
import { SklWeb } from '../core/caches.ts'
import { account } from '../core/connection.ts'
import { place } from '../core/router.ts'
import { state } from '../core/state.ts'
import { late } from '../kit/late.tsx'
import { openCheckIn } from '../wellbeing/index.ts'
import type { BarMenu } from './BarSheet.tsx'

const open = signal<BarMenu | undefined>(undefined)
const toggle = (menu: BarMenu) => {
  open.value = open.value === menu ? undefined : menu
}
const close = () => {
  open.value = undefined
}

const help = () => {
  close()
  openCheckIn()
}

/** Visitors have no use for it. */
const BarSheet = late(() => import('./BarSheet.tsx'))

/** The bottom bar: the few ways that a thumb takes most. */
export default function Sklfooter1() {
  if (!SklWeb.findOne({ sklID: state.sklweb })) return null
  const signedIn = !!account.value
  return (
    <>
      {signedIn && <BarSheet open={open.value} onClose={close} />}
      <nav class="bottom-bar" aria-label="Shortcuts">
        <BarTile icon={House} label="Home" href="/" active={place.value.path === '/'} />
        {signedIn && <BarTile icon={User} label="User" onPress={() => toggle('user')} />}
        {signedIn &&
          (state.gdf ? (
            <BarTile icon={HeartHandshake} label="Help" due onPress={help} />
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
