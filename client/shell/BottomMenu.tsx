import { CalendarDays, HeartHandshake, KeyRound, LayoutDashboard, LogOut, MessageSquare, UserPen } from 'lucide-preact'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { signOut } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { answered } from '../core/work/notices.ts'
import { type Tile, Tiles } from '../kit/Tiles.tsx'

const menus = {
  user: (): Tile[] => [
    { icon: UserPen, lines: ['Update User', 'Profile'], onPress: () => slidePanel.showPanel('userProfile') },
    { icon: KeyRound, lines: ['Change Password'], href: '/change-password' },
    { icon: HeartHandshake, lines: ['Correct', 'Check-in'], onPress: answered.value, when: !!answered.value },
  ],
  quick: (): Tile[] => [
    {
      icon: MessageSquare,
      lines: [_('schlHomeTile_5', 'Messages'), 'HW,CW'],
      href: '/msglist/Clear',
      when: shows('messages'),
    },
    { icon: CalendarDays, lines: [_('schlHomeTile_2', 'Calendar'), 'Events,Holidays'], href: '/futureevents' },
    {
      icon: LayoutDashboard,
      lines: [_('schlHomeTile_3', 'Dashboard'), 'Summary Info'],
      href: '/dash1',
      when: shows('dashboard'),
    },
    { icon: LogOut, lines: ['Logout'], onPress: signOut },
  ],
}
export type MenuName = keyof typeof menus

/** What rises from the bottom bar. */
export default function BottomMenu({ of }: { of: MenuName }) {
  return <Tiles of={menus[of]()} />
}
