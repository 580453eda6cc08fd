/*
 * Holds the words and picture names of the product page, apart from its markup. The entries are
 * plain strings or tuples that aboutOrbilane.tsx unpacks by position, so the order inside a tuple
 * matters as much as the order of the entries. The page also uses a title, text or picture name as
 * the key of each list item, so these must differ within a list.
 */
import {
  Award,
  BookOpenCheck,
  CalendarDays,
  ChartLine,
  CreditCard,
  Globe,
  GraduationCap,
  IdCard,
  type LucideIcon,
  Megaphone,
  MessageSquare,
  Users,
  Wallet,
} from 'lucide-preact'

/**
 * Also spread into longer tuples below, which put an icon or a picture in front of the same title
 * and text.
 */
type Titled = [title: string, text: string]

/**
 * Whole sentences without a title. Each gets a tick in front of it on the page.
 */
export const advantages = [
  'One sign-in for all of a family’s children',
  'Made for the phone, and at home on a desk',
  'Messages are approved before they are published',
  'Everybody sees what is theirs, and nothing else',
  'Changes show at once on every open screen',
  'No server for the school to buy or look after',
]

/**
 * The order is the numbering: "Setup" becomes 1 and "Create" becomes 4. A fifth entry would be
 * numbered 5 and begin a second row on wide screens.
 */
export const steps: Titled[] = [
  ['Setup', 'We open your school under a code of its own, with its first administrator.'],
  ['Configure', 'Load classes, students and staff from a spreadsheet, and switch on what you need.'],
  ['Connect', 'Give teachers, parents and students their sign-ins, a whole class at a time.'],
  ['Create', 'Write the first message, set the first homework and put up your website.'],
]

/**
 * Stacked beside a tall picture of a phone, so the length of this list decides how well the two
 * halves balance.
 */
export const benefits: Titled[] = [
  [
    'Time for teaching',
    'Attendance takes a few taps, and a notice is written once for all. The school can keep its mind on the lessons.',
  ],
  [
    'Everything in one place',
    'Messages, homework, results, fees and buses share the same records, so nothing is typed twice.',
  ],
  ['Ready within a day', 'The lists that your office keeps already are enough to begin with.'],
]

/**
 * The first part is the icon component itself and not a rendered element, so the page decides on
 * its size.
 */
export const features: [icon: LucideIcon, ...Titled][] = [
  [Globe, 'Website and mobile presence', 'Public pages that your own office keeps up to date.'],
  [BookOpenCheck, 'Flip learning and assignments', 'Read at home, hand in online, discuss in class.'],
  [Users, 'Groups and class management', 'Classes, clubs and bus routes, each with its own menu.'],
  [Wallet, 'Fee management', 'Instalments, reminders, receipts and reports that agree.'],
  [CalendarDays, 'Calendar management', 'Holidays, events and timetables, with reminders.'],
  [Award, 'Badge and rewards management', 'Notice good work, and let the family know.'],
  [GraduationCap, 'Student management', 'One record from admission to the last day.'],
  [ChartLine, 'Results management', 'Marks, report cards and how the class has done.'],
  [Megaphone, 'Campaigns and surveys', 'Ask the whole school, and see the answers come in.'],
  [MessageSquare, 'Communication management', 'The core of it all: the right message to the right people.'],
  [IdCard, 'Staff management', 'The directory, attendance and leave of your employees.'],
  [CreditCard, 'Payment gateway', 'Families pay from their phone instead of in a queue.'],
]

/**
 * The picture is a file name without folder or ending: 'messages' is loaded from
 * /product/messages.webp. What it shows becomes the alternative text for those who can't see it.
 * The position counts too, as every second entry has its text on the right on wide screens.
 */
export const statements: [picture: string, shows: string, ...Titled][] = [
  [
    'messages',
    'The messages of a parent',
    'No note gets lost in a school bag.',
    'What the school writes is on the family’s phone a moment later, and the school sees who has read it.',
  ],
  [
    'website',
    'A school’s public website',
    'Your school, in its own colours.',
    'The website, the sign-in page and the app carry your name, your pictures and your news.',
  ],
]

/**
 * Shown inside q elements, around which browsers set quotation marks, so the texts carry none of
 * their own.
 */
export const reasons = [
  'Parents hear it from the school, and not from a chat group.',
  'Teachers spend their minutes on children instead of lists.',
  'The office and the family look at the same figures.',
  'Students find their homework where they left it.',
  'The principal sees the whole school on one page.',
  'You begin with what you need, and add the rest later.',
]

/**
 * Named like the pictures of the statements, so 'results' stands for /product/results.webp. A new
 * entry needs its picture in that folder.
 */
export const slides: [picture: string, shows: string][] = [
  ['attendance', 'A student’s attendance'],
  ['results', 'A student’s results'],
  ['calendar', 'The school’s calendar'],
]

/**
 * Each entry becomes a slide of its own with a "Find out more" button below the text.
 */
export const notices: Titled[] = [
  [
    'Your own name on the web and in the stores',
    'Your school can have its own domain name, and its own phone app in the stores.',
  ],
  [
    'On the web and on the phone',
    'Orbilane is a web app and a phone app. Ask us for prices, and for sign-ins to a demonstration school.',
  ],
]
