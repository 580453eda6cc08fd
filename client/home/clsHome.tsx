import {
  Award,
  BookOpen,
  BookOpenCheck,
  Bus,
  CalendarDays,
  CalendarRange,
  CarFront,
  ClipboardCheck,
  ClipboardList,
  FileQuestion,
  FolderOpen,
  HeartPulse,
  Images,
  Info,
  KeyRound,
  LayoutDashboard,
  LayoutGrid,
  Lightbulb,
  MapPinned,
  MessageSquare,
  NotebookPen,
  PencilLine,
  Plane,
  Smile,
  Star,
  Stethoscope,
  UsersRound,
  Video,
  Wallet,
} from 'lucide-preact'
import { teaching } from '../../contract/access.ts'
import type { Classyear as ClassRecord } from '../../contract/classes/classyear.ts'
import { isStaff, signature } from '../core/person/acting.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { headingOf } from '../core/school/classInContext.ts'
import { shows } from '../core/school/features.ts'
import { Classyear } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { orPlaceholder } from '../kit/Photo.tsx'
import { Arrived } from '../kit/states.tsx'
import { type Tile, Tiles } from '../kit/Tiles.tsx'
import { useClassPictures } from './classPictures.ts'

/** Of all these, what a bus route has. */
const ofRoutes = [
  '/clsInfo',
  '/clsEvent',
  '/msglistcls/Clear',
  '/createmsgcls',
  '/clsTitbits',
  '/clsGPSshow',
  '/mgroup',
  '/clsDashboard',
  '/clsLeaveApprovals',
  '/infirmClsList',
  '/gdfhappyreport4',
  '/onemain',
  '/pickupcls',
  '/useridcls',
  '/clsfeerep',
]

/** The home of a class, a group or a bus route, and the ways to all that is about it. */
export default function ClsHome() {
  useSubscription('sklwebmini', state.school)
  useSubscription('schools')
  const asked = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  const hasThis = ({ href = '' }: Tile) => aClass?.typeOfClass !== 'BusRoute' || ofRoutes.includes(href)
  return (
    <div class="home-content">
      <h1 class="font-semibold text-lg">Menu</h1>
      {aClass ? <ClassCard of={aClass} /> : <Arrived of={asked} />}
      <Tiles of={forEverybody(aClass).filter(hasThis)} />
      {aClass && isStaff() && (
        <>
          <h2 class="home-heading">{_('clsHomeTile_24', 'Teacher Options')}</h2>
          <Tiles of={forTeachers(aClass).filter(hasThis)} />
        </>
      )}
    </div>
  )
}

function ClassCard({ of }: { of: ClassRecord }) {
  const pictureOf = useClassPictures([of])
  const details = [
    [_('clsHomeDetail_1', 'Id'), of._id],
    [_('clsHomeDetail_2', 'Type'), of.typeOfClass],
    [_('clsHomeDetail_3', 'Description'), of.classDescription],
    [_('clsHomeDetail_4', 'Status'), of.status ? 'Active' : 'Not Active'],
    [_('clsHomeDetail_5', 'Year'), of.year],
  ]
  return (
    <div class="card-box flex items-start gap-3">
      <div class="min-w-0 grow">
        <h2 class="mb-2 font-semibold">{headingOf(of)}</h2>
        {details.map(([label, value]) => (
          <p key={label} class="wrap-anywhere text-sm">
            {label}: <b>{value}</b>
          </p>
        ))}
      </div>
      <img src={pictureOf(of.typeOfClass, of.classbadgeId)} alt="" onError={orPlaceholder} class="w-20 shrink-0" />
    </div>
  )
}

function forEverybody(aClass: ClassRecord | undefined): Tile[] {
  return [
    { icon: Info, lines: [_('clsHomeTile_31', 'Group'), _('clsHomeTile_1', 'Info')], href: '/clsInfo' },
    {
      icon: CalendarDays,
      lines: [_('clsHomeTile_4', 'Future Event'), _('schlHomeTile_2', 'Calendar')],
      href: '/clsEvent',
    },
    {
      icon: NotebookPen,
      lines: [_('clsHomeTile_35', 'HW,Today'), _('clsHomeTile_36', 'in class')],
      href: '/clsGroupSmall',
      when: shows('classNotes'),
    },
    {
      icon: MessageSquare,
      lines: [_('clsHomeTile_31', 'Group'), _('clsHomeTile_18', 'Messages')],
      href: '/msglistcls/Clear',
    },
    {
      icon: PencilLine,
      lines: [_('clsHomeTile_33', 'Write'), _('clsHomeTile_19', 'Write Msg!')],
      href: '/createmsgcls',
      when: !!signature.value,
    },
    { icon: MapPinned, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_7', 'Demography')], href: '/clsDemo' },
    { icon: FolderOpen, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_9', 'Resources')], href: '/clsResource' },
    { icon: Images, lines: [_('clsHomeTile_34', 'Photos'), _('clsHomeTile_10', 'News')], href: '/clsTitbits' },
    { icon: CalendarRange, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_11', 'TimeTable')], href: '/clsTimetable' },
    { icon: ClipboardList, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_21', 'Planner')], href: '/clsplanner' },
    { icon: Video, lines: [_('clsHomeTile_25', 'Video'), _('clsHomeTile_29', 'Conf')], href: '/clsvconf' },
    { icon: Lightbulb, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_13', 'VaziDudez')], href: '/clsWorklist' },
    {
      icon: BookOpenCheck,
      lines: [_('clsHomeTile_26', 'Online'), _('clsHomeTile_28', 'Assignment')],
      href: '/clsHomeWorkStdList',
    },
    {
      icon: FileQuestion,
      lines: [_('clsHomeTile_26', 'Online'), _('clsHomeTile_281', 'Assessment')],
      href: '/quizMainClsListStd',
    },
    {
      icon: Bus,
      lines: [_('schlHomeTile_21', 'Bus'), _('schlHomeTile_33', 'Tracking')],
      href: '/clsGPSshow',
      when: !!aClass?.status && !!aClass.busNo,
    },
  ]
}

function forTeachers({ typeOfClass }: ClassRecord): Tile[] {
  const main = typeOfClass === 'Main'
  return [
    { icon: LayoutGrid, lines: [_('clsHomeTile_22', 'Group/Class'), _('clsHomeTile_23', 'Menu')], href: '/mgroup' },
    {
      icon: LayoutDashboard,
      lines: [_('clsHomeTile_31', 'Group'), _('clsHomeTile_32', 'Dashboard')],
      href: '/clsDashboard',
    },
    { icon: BookOpen, lines: [_('clsHomeTile_8', 'Diary'), _('clsDemo_6', 'Summary')], href: '/clsDiary' },
    {
      icon: Star,
      lines: [_('clsHomeTile_33', 'Write'), _('clsHomeTile_14', 'Reviews')],
      href: '/classReview',
      when: main,
    },
    { icon: ClipboardCheck, lines: [_('clsHomeTile_15', 'Take Attendance')], href: '/clsAbsence' },
    {
      icon: Stethoscope,
      lines: [_('clsHomeTile_16', 'Medical'), _('clsHomeTile_161', 'Details')],
      href: '/classMed',
      when: main,
    },
    { icon: Award, lines: [_('clsHomeTile_17', 'Appreciate'), _('clsHomeTile_30', 'Award')], href: '/classAward' },
    { icon: Lightbulb, lines: [_('clsDemo_2', 'Class'), _('clsHomeTile_13', 'VaziDudez')], href: '/clsWorklistTeach' },
    {
      icon: BookOpenCheck,
      lines: [_('clsHomeTile_26', 'Online'), _('clsHomeTile_28', 'Assignment')],
      href: '/clsHomeWorkList',
    },
    {
      icon: FileQuestion,
      lines: [_('clsHomeTile_26', 'Online'), _('clsHomeTile_281', 'Assessment')],
      href: '/quizMainClsList',
    },
    {
      icon: Plane,
      lines: [_('clsHomeTile_20', 'Leave'), _('clsHomeTile_201', 'Approval')],
      href: '/clsLeaveApprovals',
    },
    {
      icon: HeartPulse,
      lines: [_('schlHomeTile_37', 'Medical'), _('schlHomeTile_42', 'Event List')],
      href: '/infirmClsList',
    },
    { icon: Smile, lines: ['Happiness', 'Report'], href: '/gdfhappyreport4' },
    { icon: UsersRound, lines: ['One on One', 'Meeting'], href: '/onemain' },
    { icon: CarFront, lines: ['Pick/Drop', 'Entry'], href: '/pickupcls' },
    { icon: KeyRound, lines: ['Access', 'Mgmt'], href: '/useridcls' },
    { icon: Wallet, lines: ['Cls Fee', 'Details'], href: '/clsfeerep', when: allowed(teaching) },
  ]
}
