/*
 * Draws the tiles of the menu that the bottom bar asks for. Each menu is a function called while
 * drawing, so the texts, the school's features and `answered` are read at that time and not once
 * when the module loads.
 */
import { CalendarDays, HeartHandshake, KeyRound, LayoutDashboard, LogOut, MessageSquare, UserPen } from 'lucide-preact'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { signOut } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { _ } from '../core/texts/index.ts'
import { answered } from '../core/work/notices.ts'
import { type Tile, Tiles, tile } from '../kit/Tiles.tsx'

const menus = {
  // The check-in tile takes its press from answered.value, and its condition is false as long as
  // there is none.
  user: (): Tile[] => [
    { icon: UserPen, lines: ['Update User', 'Profile'], onPress: () => slidePanel.showPanel('userProfile') },
    tile(KeyRound, '/change-password', ['Change Password']),
    { icon: HeartHandshake, lines: ['Correct', 'Check-in'], onPress: answered.value, when: !!answered.value },
  ],
  // Messages and the dashboard depend on the school's features; the calendar and the logout carry
  // no condition.
  quick: (): Tile[] => [
    tile(MessageSquare, '/msglist/Clear', [_('schlHomeTile_5', 'Messages'), 'HW,CW'], shows('messages')),
    tile(CalendarDays, '/futureevents', [_('schlHomeTile_2', 'Calendar'), 'Events,Holidays']),
    tile(LayoutDashboard, '/dash1', [_('schlHomeTile_3', 'Dashboard'), 'Summary Info'], shows('dashboard')),
    { icon: LogOut, lines: ['Logout'], onPress: signOut },
  ],
}
/**
 * Drawn from the keys of `menus`, so a menu added there is a valid name at once.
 */
export type MenuName = keyof typeof menus

/** What rises from the bottom bar. */
export default function BottomMenu({ of }: { of: MenuName }) {
  return <Tiles of={menus[of]()} />
}
