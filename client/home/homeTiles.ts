/*
 * Builds the two lists of tiles for the homes: the quick ones, which follow the person's role
 * record, classes and notices, and the office ones, which follow roles and addresses. Conditions
 * travel with the tiles as `when` or as the last argument of `tile`; the lists themselves are not
 * cut down here. Both functions read signals and caches at the moment of the call, so they belong
 * in the drawing and their result is not to be kept. Where a tile cannot know its class or student
 * yet, it opens a slide panel for the choice instead of leading to an address.
 */
import {
  Bus,
  CalendarDays,
  CheckCheck,
  ClipboardCheck,
  DoorOpen,
  GraduationCap,
  HeartPulse,
  IdCard,
  Inbox,
  LayoutDashboard,
  LayoutGrid,
  Megaphone,
  MessageSquare,
  Newspaper,
  PencilLine,
  Phone,
  Plane,
  School,
  Shapes,
  User,
  Users,
  UsersRound,
  Video,
} from 'lucide-preact'
import { management, type Role } from '../../contract/access.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { withYear } from '../../contract/classes/years.ts'
import { inPhone } from '../core/device/index.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { SmallScreen } from '../core/navigation/route.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { allowed, school, user, usrRole } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { MessagesTemp, Notifications } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { type Tile, tile } from '../kit/Tiles.tsx'
import { dueSoon, otherNews, toAnswer, unreadMessages } from './counts.ts'
import { busesOf, withoutBuses } from './people.ts'

/**
 * Works before a role record is there as well: the lists fall back to empty ones and the flags to
 * false, so the tiles that depend on them carry a false condition.
 */
export function quickOptions(): Tile[] {
  const role = usrRole.value
  // `!!` matters, because a missing record would otherwise give undefined, which is also what a
  // tile without any condition has.
  const employee = !!role?.employee
  // Somebody in the office, say with `finance` alone, gets no tiles for groups or for tracking
  // buses, even with classes or routes in the lists.
  const inClasses = !!(role?.student || role?.parent || role?.teacher || role?.driver)
  const { classlist = [], classtlist = [] } = role?.alist?.addInfo ?? {}
  // Classes that the person serves come before those of the students. Bus routes are still among
  // them, which is why the two tiles below test differently: a driver whose one entry is a bus
  // route may write to it, but has no group to open.
  const groups = shows('groups') && inClasses ? [...classtlist, ...classlist] : []
  // Fetched once for three counts. An unread notice of the courier 'inAppMsg' counts either under
  // Messages or under Dashboard, never under both, since the two counts ask `isOfMessage` the
  // opposite way.
  const notices = Notifications.find()
  const campaigns = user.value?.profile?.camp
  // The address of the Call tile is put together even without a number, as `tel:undefined`, so its
  // condition `!!mobile` has to stay with it.
  const mobile = school()?.contact?.[0]?.mainContactMobile
  return [
    {
      icon: MessageSquare,
      lines: [_('schlHomeTile_5', 'Messages'), 'HW,CW'],
      href: '/msglist/Clear',
      count: unreadMessages(notices),
      when: shows('messages'),
    },
    {
      icon: CalendarDays,
      lines: [_('schlHomeTile_2', 'Calendar')],
      href: '/futureevents',
      count: dueSoon(notices, new Date()),
    },
    {
      icon: LayoutDashboard,
      lines: [_('schlHomeTile_3', 'Dashboard'), _('schlHomeTile_55', 'Summary Info')],
      href: '/dash1',
      count: otherNews(notices),
      when: shows('dashboard'),
    },
    {
      icon: Users,
      lines: [_('schlHomeTile_18', 'Groups/class'), _('schlHomeTile_21', 'Bus')],
      // Leads on to the home of the class chosen in the panel. The name has to match a panel that
      // `slidePanel` knows.
      onPress: () => slidePanel.showPanel('roleSelectCls'),
      when: withoutBuses(groups).length > 0,
    },
    {
      icon: PencilLine,
      lines: [_('schlHomeTile_19', 'Write'), 'Message'],
      // Bus routes count here, in step with the panel, which passes `buses` to its choice.
      onPress: () => slidePanel.showPanel('roleSelectClsMsgWrite'),
      when: groups.length > 0,
    },
    { icon: User, lines: [_('stdHome_0', 'Student Menu')], ...studentMenu(role) },
    {
      icon: CheckCheck,
      lines: [_('schlHomeTile_59', 'Check'), _('schlHomeTile_8', 'Approve')],
      href: '/approveMsg',
      count: MessagesTemp.count({ status: { $ne: 'Rejected' } }),
      when: shows('approval'),
    },
    tile(Inbox, '/reqaccess', [_('schlHomeTile_9', 'Request')]),
    tile(IdCard, '/staff', [_('schlHomeTile_13', 'Teacher/Staff'), 'List'], employee),
    tile(Video, '/ptmlink', [_('schlHomeTile_46', 'PTM')], employee),
    {
      icon: Megaphone,
      lines: ['Campaign', 'Survey'],
      href: '/campaignListRespond',
      count: toAnswer(campaigns),
      when: !!campaigns?.show,
    },
    tile(GraduationCap, '/schlStudentlist', [_('schlHomeTile_17', 'Students'), 'List'], employee),
    ...busesOf(role?.alist?.addInfo)
      .slice(0, 3)
      .map(({ id, classNo, year }, _index, buses) =>
        tile(
          Bus,
          linkTo('/clsGPSshowMain', { class: id }),
          [_('schlHomeTile_27', 'Track'), withYear(classNo, { year }, buses)],
          inClasses,
        ),
      ),
    tile(Phone, `tel:${mobile}`, [_('schlHomeTile_56', 'Call'), _('schlHomeTile_57', 'School')], !!mobile),
  ]
}

/** Straight to a student's home, by way of choosing one where there are several. */
function studentMenu(role: UsrRole | undefined): Partial<Tile> {
  // The result is spread into the tile and settles what a press does: no student hides the tile,
  // one such as 'GRN-S1' gives a direct link to that student's home, and two or more open the
  // panel.
  const [first, ...others] = role?.alist?.addInfo?.stdlist ?? []
  if (!first) return { when: false }
  if (others.length) return { onPress: () => slidePanel.showPanel('roleSelectStd') }
  return { href: linkTo('/stdHome/:id', first.id) }
}

/**
 * Whoever holds one of these roles is offered the Other Menu, on a wide screen and outside the
 * phone application. So 'finance' gets the tile and 'teacher' alone does not.
 */
const office: Role[] = [
  'schoolmgmt',
  'inventory',
  'admin',
  'gpsadmin',
  'finance',
  'leaveappr',
  'tailor',
  'admissions',
  'attendanceemp',
  'attendancestd',
]

/** What somebody has to do for the school besides. */
export const officeOptions = (): Tile[] => [
  tile(
    LayoutGrid,
    '/madmmenu',
    [_('schlHomeTile_36', 'Other Menu')],
    !inPhone && !SmallScreen.value && allowed(office),
  ),
  tile(
    GraduationCap,
    '/schlStudentlist',
    ['List', _('schlHomeTile_17', 'Students')],
    allowed([...management, 'receptionist']),
  ),
  tile(School, '/clsList', [_('schlHomeTile_31', 'List Classes')]),
  tile(Shapes, '/clsOList', [_('schlHomeTile_32', 'List Other'), _('schlHomeTile_40', 'Groups')]),
  tile(IdCard, '/staff', [_('schlHomeTile_13', 'Teacher/Staff')], allowed(['admin', 'superApprover'])),
  tile(PencilLine, '/createmsg', [_('schlHomeTile_19', 'Write')]),
  tile(Newspaper, '/schlNewsofday', [_('schlHomeTile_25', 'School News')]),
  tile(
    Bus,
    '/gpsa',
    [_('schlHomeTile_53', 'Track Bus'), _('schlHomeTile_58', 'GPS')],
    allowed(['gpsadmin', 'schoolmgmt']),
  ),
  tile(ClipboardCheck, '/emplAttendance', [_('schlHomeTile_22', 'Emp Attendance')]),
  tile(HeartPulse, '/infirmmain', [_('schlHomeTile_37', 'Medical'), _('schlHomeTile_42', 'Event List')]),
  tile(Plane, '/viewleavesapplications', ['Emp Leave', 'Approval']),
  tile(UsersRound, '/onemainstaff', ['One on One', 'Meeting']),
  tile(DoorOpen, '/gateRec', ['Gate', 'Register']),
]
