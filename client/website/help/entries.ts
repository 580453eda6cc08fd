/*
 * Supplies the texts of the help guide, as one list of tiles for each of the home, class and
 * student menus. They are functions and not constants, so translations, the person's role, the
 * school's features and the unread count are read anew at each call. Only the home list depends on
 * who is asking. The entries just describe tiles and carry no link or action. One whose condition
 * is false stays in the list, and whoever renders the list has to leave it out.
 */
import {
  Award,
  BookOpen,
  BookOpenCheck,
  BookOpenText,
  CalendarCheck,
  CalendarDays,
  CalendarRange,
  CarFront,
  ChartLine,
  CheckCheck,
  Clapperboard,
  ClipboardCheck,
  ClipboardList,
  FolderOpen,
  Globe,
  IdCard,
  Images,
  Inbox,
  Info,
  LayoutDashboard,
  Lightbulb,
  type LucideIcon,
  MapPinned,
  MessageSquare,
  MessageSquareText,
  NotebookPen,
  PartyPopper,
  PencilLine,
  Plane,
  Ruler,
  Star,
  Stethoscope,
  ThumbsUp,
  User,
  Users,
  Video,
  Wallet,
} from 'lucide-preact'
import { isOfMessage } from '../../../contract/messages/ofMessage.ts'
import { usrRole } from '../../core/person/session.ts'
import { shows } from '../../core/school/features.ts'
import { Notifications } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'

/** A tile in the guide, under the icon that it has in its menu. */
export interface Entry {
  /**
   * The component itself and not an element, so the one who draws it sets the size.
   */
  icon: LucideIcon
  /**
   * Can join a translated part with a fixed one: “Messages” from the texts, followed by “HW, CW”.
   * The second argument of _ is the English wording that goes with the key.
   */
  title: string
  /**
   * A plain English string in all three lists; unlike many titles, it doesn't go through _.
   */
  text: string
  /**
   * Absent means shown, and only an explicit false hides the tile. A condition therefore has to
   * come out as a real boolean: undefined, left over from a missing role, would count as shown.
   * That is what the !! in the role tests below is for.
   */
  when?: boolean
  /**
   * Drawn as a badge on the icon. Absent and 0 look the same there: no badge.
   */
  count?: number
}

/**
 * Conditions join a feature of the school with the role of the person. With 'studentGuide' and
 * 'groups' both on, a parent gets the student and the class entries, and a teacher who is neither
 * parent nor student gets only the class one. Entries without a condition, such as PTM or
 * Facebook, are explained to everybody, so their texts have to say for whom or when they apply.
 */
export function homeMenu(): Entry[] {
  // Taken once for each call, so all conditions of one list judge by the same role. It may be
  // absent; the ?. below then leads to false conditions and not to an error.
  const role = usrRole.value
  // Student and parent count alike here, and the student and class entries both use this one
  // value, so they agree on who belongs to a family. Without a role it is false and not undefined.
  const inFamily = !!(role?.student || role?.parent)
  // The order here is the order in the guide. The class entry needs just one fitting role: for a
  // driver, inFamily and role.teacher may both fail, and role.driver still lets it through. The
  // unread count is taken in two steps, first the notifications with read false, then those that
  // isOfMessage accepts. With five unread and two of them turned down, the badge says 3. Only what
  // the client's cache holds is counted.
  return [
    {
      icon: Globe,
      title: _('schlHomeTile_info', 'Website'),
      text: 'The school’s public pages. Beside this tile, under “Know your School”, stand the announcements, the newsletter, the demography and the resources. Each stays empty until the school fills it.',
    },
    {
      icon: CalendarDays,
      title: 'Calendar, Events, Holidays',
      text: 'The school’s events and holidays and your own reminders, by day, week or month. The number on the tile counts the reminders of the next three days.',
      when: shows('dashboard'),
    },
    {
      icon: LayoutDashboard,
      title: 'Dashboard, Summary Info',
      text: 'What matters now, on one page: unread messages, the school’s news, the events of the next days, and surveys, memos and feedback requests that wait for your answer.',
    },
    {
      icon: MessageSquare,
      title: `${_('schlHomeTile_5', 'Messages')} HW, CW`,
      text: 'All messages that are meant for you: homework, class work, news, alerts, reminders, holidays, meetings and results. The number counts those that you have not read.',
      when: shows('messages'),
      count: Notifications.find({ read: false }).filter(isOfMessage).length,
    },
    {
      icon: User,
      title: _('schlHomeTile_23', 'Student!'),
      text: 'The tile “Student Menu” leads students and parents to all that is about the student. With several children at the school, you choose one first.',
      when: shows('studentGuide') && inFamily,
    },
    {
      icon: Users,
      title: `${_('schlHomeTile_7', 'Class/Group')} Bus`,
      text: 'Your classes, groups and bus routes. Each leads to its class menu.',
      when: shows('groups') && !!(inFamily || role?.teacher || role?.driver),
    },
    {
      icon: CheckCheck,
      title: `Check ${_('schlHomeTile_8', 'Approve')}`,
      text: 'Your messages that wait for approval: edit them, delete them, or send a rejected one again. Approvers publish or reject here what others have written.',
      when: shows('approval'),
    },
    {
      icon: Inbox,
      title: _('schlHomeTile_9', 'Request'),
      text: 'Ask the school’s office for something, such as a place in a class or group, an adjustment of fees or further access, and see what has become of it.',
      when: shows('requests'),
    },
    {
      icon: IdCard,
      title: _('schlHomeTile_13', 'Teacher/Staff'),
      text: 'The directory of the school’s staff, for employees.',
      when: shows('staffList') && !!role?.employee,
    },
    {
      icon: Video,
      title: 'PTM',
      text: 'Parent-teacher meetings. Employees find this tile on the home menu; families find “PTM Status” on the student menu.',
    },
    {
      icon: BookOpenText,
      title: 'School Handbook',
      text: 'What the school has written down about its rules and ways, a card for each topic. Employees have a “Staff Handbook” besides.',
    },
    { icon: PartyPopper, title: 'Events, Celebrations', text: 'The school’s events and celebrations.' },
    { icon: ThumbsUp, title: 'Facebook', text: 'Opens the school’s Facebook page, where it has one.' },
    { icon: Clapperboard, title: 'Youtube', text: 'Opens the school’s YouTube page, where it has one.' },
  ]
}

/**
 * No entry has a condition, so the whole class menu is explained to every role. Where a tile is
 * meant for teachers alone, the words “Teachers only” in its text are what tells the reader. Some
 * texts mention other tiles by name, such as “Online Assessment” or the student diary, so after
 * renaming a tile the texts have to be searched as well.
 */
export const classMenu = (): Entry[] => [
  {
    icon: Info,
    title: `Group ${_('clsHomeTile_1', 'Info')}`,
    text: 'The class’s description, its filled and maximum seats, its students by gender, who teaches which subject, and the lists of its students and staff.',
  },
  {
    icon: CalendarDays,
    title: `${_('clsHomeTile_4', 'Future Event')} Events`,
    text: 'The class’s coming holidays, events and reminders, in a calendar by day, week or month.',
  },
  {
    icon: NotebookPen,
    title: 'HW, Today in Class',
    text: 'The homework, past and coming, and what happened in class today, as the subject teachers entered it.',
  },
  {
    icon: MessageSquare,
    title: `Group ${_('clsHomeTile_18', 'Messages')}`,
    text: 'All messages of the class: attendance, homework, class work and news.',
  },
  {
    icon: PencilLine,
    title: `${_('clsHomeTile_19', 'Write Msg!')} Communicate`,
    text: 'Write a message. Where the school allows it, parents write to a teacher or to the management. A message reaches its readers once it is approved.',
  },
  {
    icon: MapPinned,
    title: `Class ${_('clsHomeTile_7', 'Demography')}`,
    text: 'A map of where the class’s students and teachers come from, drawn from the locations that they entered.',
  },
  {
    icon: FolderOpen,
    title: `Class ${_('clsHomeTile_9', 'Resources')}`,
    text: 'Sample papers, links and files, once a teacher has loaded them.',
  },
  {
    icon: Images,
    title: 'Photo News',
    text: 'The class’s picture gallery and its news, once its teachers have added them.',
  },
  {
    icon: CalendarRange,
    title: `Class ${_('clsHomeTile_11', 'TimeTable')}`,
    text: 'The week’s periods in a calendar, and above it what the class or the school has written about its hours.',
  },
  {
    icon: ClipboardList,
    title: `Class ${_('clsHomeTile_21', 'Planner')}`,
    text: 'What the teachers have planned for the class’s weeks and days.',
  },
  {
    icon: Lightbulb,
    title: `Class ${_('clsHomeTile_13', 'VaziDudez')}`,
    text: 'What the teachers have chosen for a subject, such as texts to read.',
  },
  {
    icon: BookOpen,
    title: `${_('clsHomeTile_8', 'Diary')} Summary`,
    text: 'Teachers only: observations on the students of the class. Families read them in the student diary, and teachers can enter a family’s input for it.',
  },
  {
    icon: Star,
    title: `Write ${_('clsHomeTile_14', 'Reviews')}`,
    text: 'Teachers only: feedback on a student’s behaviour, activities and studies. It stays within the school; parents don’t see it.',
  },
  {
    icon: ClipboardCheck,
    title: _('clsHomeTile_15', 'Take Attendance'),
    text: 'Teachers only: attendance for a whole day or for one subject. What was recorded can be corrected.',
  },
  {
    icon: Stethoscope,
    title: `Write ${_('clsHomeTile_16', 'Medical')}`,
    text: 'Teachers only: each student’s results of medical tests held at school. They can also be loaded from a spreadsheet.',
  },
  {
    icon: Award,
    title: `${_('clsHomeTile_17', 'Appreciate')} Student`,
    text: 'Teachers only: give a student a badge. It shows on the student’s menu and info for as long as it is current.',
  },
  {
    icon: Plane,
    title: `Leave, ${_('clsHomeTile_20', 'Leave')}`,
    text: 'Teachers only: approve or reject the leave that families have asked for.',
  },
  {
    icon: BookOpenCheck,
    title: 'Online Assignments',
    text: 'Teachers set and mark assignments here, and students hand in their answers. Tests have the tile “Online Assessment”.',
  },
  {
    icon: Video,
    title: 'Video Conference',
    text: 'The class’s coming online lessons and meetings, with their times. “Join Conf” takes you into one.',
  },
]

/**
 * Like the class menu, this list has no conditions and no counts, and reads neither role nor
 * features; a parent and a teacher get the same eleven entries. The last two titles are fixed
 * English, while the others go through _. Several icons, such as Award, Info and Stethoscope, also
 * stand in the class menu for other tiles, so an icon doesn't identify an entry across the lists.
 */
export const studentMenu = (): Entry[] => [
  {
    icon: Award,
    title: _('stdHome_10', 'Achievements Awards'),
    text: 'Recognitions, certificates, awards and prizes, and every badge that the student has received. The student’s menu and info show only the current badges.',
  },
  {
    icon: ChartLine,
    title: _('stdHome_12', 'Results Scores'),
    text: 'The results that the school has published, with the student’s standing and the class’s highest, average and lowest marks.',
  },
  {
    icon: CalendarCheck,
    title: _('stdHome_13', 'Attendance Apply Leave'),
    text: 'The student’s absences, and month by month as figures and a chart. Apply for leave here too.',
  },
  {
    icon: Info,
    title: _('stdHome_16', 'Student Info'),
    text: 'The student’s record, with contacts, allergies and photos. Families can edit it where the school allows that.',
  },
  {
    icon: Wallet,
    title: _('stdHome_17', 'Fee Info'),
    text: 'The total of the fees, what is outstanding, the payments made and their receipts.',
  },
  {
    icon: CarFront,
    title: _('stdHome_19', 'Pickup Info'),
    text: 'Who may collect the student, and when the student came and left, by bus or at the school.',
  },
  {
    icon: BookOpen,
    title: _('stdHome_20', 'Student Diary'),
    text: 'The teachers’ feedback on the student, and what the family says in return.',
  },
  {
    icon: Ruler,
    title: _('stdHome_23', 'Size & Uniform ordering'),
    text: 'Enter the student’s sizes, and order uniforms and accessories.',
  },
  {
    icon: FolderOpen,
    title: _('stdHome_21', 'Resources files'),
    text: 'Files about the student, such as copies of earlier records.',
  },
  {
    icon: MessageSquareText,
    title: 'Reviews, Feedback',
    text: 'The reviews of the student that teachers have shared with the family.',
  },
  {
    icon: Stethoscope,
    title: 'Medical',
    text: 'The student’s visits to the school’s nurse or doctor, and the results of medical tests.',
  },
]
