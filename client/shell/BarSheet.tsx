import { CalendarDays, KeyRound, LayoutDashboard, LogOut, MessageSquare, UserPen } from 'lucide-preact'
import { sopt } from '../core/helpers.ts'
import { signOut } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { _ } from '../core/texts/index.ts'
import { type Tile, Tiles } from '../kit/Tiles.tsx'

const menus = {
  user: (): Tile[] => [
    { icon: UserPen, lines: ['Update User', 'Profile'], onPress: () => slidePanel.showPanel('userProfile') },
    { icon: KeyRound, lines: ['Change Password'], href: '/change-password' },
  ],
  quick: (): Tile[] => [
    { icon: MessageSquare, lines: [_('schlHomeTile_5'), 'HW,CW'], href: '/msglist/Clear', when: sopt('Messages') },
    { icon: CalendarDays, lines: [_('schlHomeTile_2'), 'Events,Holidays'], href: '/futureevents' },
    { icon: LayoutDashboard, lines: [_('schlHomeTile_3'), 'Summary Info'], href: '/dash1', when: sopt('Calendar') },
    { icon: LogOut, lines: ['Logout'], onPress: signOut },
  ],
}
export type BarMenu = keyof typeof menus

/** The menu that rises from the bottom bar. */
export default function BarSheet({ open, onClose }: { open: BarMenu | undefined; onClose: () => void }) {
  if (!open) return null
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the tiles within are buttons and links of their own
    // biome-ignore lint/a11y/noStaticElementInteractions: any press on the sheet closes it
    <div class="bar-sheet" onClick={onClose}>
      <Tiles of={menus[open]()} />
    </div>
  )
}
