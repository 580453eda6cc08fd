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
import type { Classyear as ClassRecord } from '../../contract/setup/classyear.ts'
import { Classyear } from '../core/caches.ts'
import { chekm, chekms, clsType, sopt } from '../core/helpers.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { type Tile, Tiles } from '../kit/Tiles.tsx'

/** The home of a class, a group or a bus route, and the ways to all that is about it. */
export default function ClsHome() {
  useSubscription('sklweb', state.sklweb)
  useSubscription('sklwebmini', state.sklweb)
  useSubscription('schools')
  const arrived = useSubscription('classesone', state.class)
  const of = Classyear.findOne(state.class)
  return (
    <div class="home-content">
      <h1 class="font-semibold text-lg">Menu</h1>
      {of ? <ClassCard of={of} /> : !arrived && <div class="skeleton h-41 rounded-box" />}
      <Tiles of={forEverybody(of)} />
      {of && (state.role === 'Teacher' || state.role === 'SchoolAdmin') && (
        <>
          <h2 class="home-heading">{_('clsHomeTile_24')}</h2>
          <Tiles of={forTeachers(of)} />
        </>
      )}
    </div>
  )
}

function ClassCard({ of }: { of: ClassRecord }) {
  const details = [
    [_('clsHomeDetail_1'), of._id],
    [_('clsHomeDetail_2'), of.typeOfClass],
    [_('clsHomeDetail_3'), of.classDescription],
    [_('clsHomeDetail_4'), of.status ? 'Active' : 'Not Active'],
    [_('clsHomeDetail_5'), of.year],
  ]
  return (
    <div class="card-box flex items-start gap-3">
      <div class="min-w-0 grow">
        <h2 class="mb-2 font-semibold">{[of.class1, of.section].filter(Boolean).join(' - ')}</h2>
        {details.map(([label, value]) => (
          <p key={label} class="wrap-anywhere text-sm">
            {label}: <b>{value}</b>
          </p>
        ))}
      </div>
      <img src={clsType(of.typeOfClass)} alt="" class="w-20 shrink-0" />
    </div>
  )
}

function forEverybody(of: ClassRecord | undefined): Tile[] {
  const notBus = of?.typeOfClass !== 'BusRoute'
  return [
    { icon: Info, lines: [_('clsHomeTile_31'), _('clsHomeTile_1')], href: '/clsInfo' },
    { icon: CalendarDays, lines: [_('clsHomeTile_4'), _('schlHomeTile_2')], href: '/clsEvent', when: sopt('ClsCal') },
    {
      icon: NotebookPen,
      lines: [_('clsHomeTile_35'), _('clsHomeTile_36')],
      href: '/clsGroupSmall',
      when: sopt('ClsHw') && chekm('homework') && notBus,
    },
    {
      icon: MessageSquare,
      lines: [_('clsHomeTile_31'), _('clsHomeTile_18')],
      href: '/msglistcls/Clear',
      when: sopt('ClsMsg'),
    },
    {
      icon: PencilLine,
      lines: [_('clsHomeTile_33'), _('clsHomeTile_19')],
      href: '/createmsgcls',
      when: sopt('ClsPen'),
    },
    {
      icon: MapPinned,
      lines: [_('clsDemo_2'), _('clsHomeTile_7')],
      href: '/clsDemo',
      when: sopt('ClsDemo') && chekm('cdemography') && notBus,
    },
    {
      icon: FolderOpen,
      lines: [_('clsDemo_2'), _('clsHomeTile_9')],
      href: '/clsResource',
      when: sopt('ClsRes') && chekm('resources') && notBus,
    },
    {
      icon: Images,
      lines: [_('clsHomeTile_34'), _('clsHomeTile_10')],
      href: '/clsTitbits',
      when: sopt('ClsNews') && chekm('titbits'),
    },
    {
      icon: CalendarRange,
      lines: [_('clsDemo_2'), _('clsHomeTile_11')],
      href: '/clsTimetable',
      when: sopt('ClsTime') && chekm('timetable') && notBus,
    },
    { icon: ClipboardList, lines: [_('clsDemo_2'), _('clsHomeTile_21')], href: '/clsplanner', when: notBus },
    { icon: Video, lines: [_('clsHomeTile_25'), _('clsHomeTile_29')], href: '/clsvconf', when: notBus },
    {
      icon: Lightbulb,
      lines: [_('clsDemo_2'), _('clsHomeTile_13')],
      href: '/clsWorklist',
      when: sopt('ClsCw') && chekm('classwork') && notBus,
    },
    {
      icon: BookOpenCheck,
      lines: [_('clsHomeTile_26'), _('clsHomeTile_28')],
      href: '/clsHomeWorkStdList',
      when: notBus,
    },
    {
      icon: FileQuestion,
      lines: [_('clsHomeTile_26'), _('clsHomeTile_281')],
      href: '/quizMainClsListStd',
      when: notBus,
    },
    {
      icon: Bus,
      lines: [_('schlHomeTile_21'), _('schlHomeTile_33')],
      href: '/clsGPSshow',
      when: sopt('ClsGps') && !!of?.status && !!of.busNo,
    },
  ]
}

function forTeachers({ typeOfClass }: ClassRecord): Tile[] {
  const notBus = typeOfClass !== 'BusRoute'
  const main = typeOfClass === 'Main'
  return [
    { icon: LayoutGrid, lines: [_('clsHomeTile_22'), _('clsHomeTile_23')], href: '/mgroup' },
    { icon: LayoutDashboard, lines: [_('clsHomeTile_31'), _('clsHomeTile_32')], href: '/clsDashboard' },
    {
      icon: BookOpen,
      lines: [_('clsHomeTile_8'), _('clsDemo_6')],
      href: '/clsDiary',
      when: sopt('ClsDiary') && sopt('optDiaryReports') && chekm('cdiary') && notBus,
    },
    {
      icon: Star,
      lines: [_('clsHomeTile_33'), _('clsHomeTile_14')],
      href: '/classReview',
      when: sopt('ClsIr') && main,
    },
    { icon: ClipboardCheck, lines: [_('clsHomeTile_15')], href: '/clsAbsence', when: sopt('ClsAbs') && notBus },
    {
      icon: Stethoscope,
      lines: [_('clsHomeTile_16'), _('clsHomeTile_161')],
      href: '/classMed',
      when: sopt('ClsMed') && main,
    },
    {
      icon: Award,
      lines: [_('clsHomeTile_17'), _('clsHomeTile_30')],
      href: '/classAward',
      when: sopt('ClsApp') && notBus,
    },
    {
      icon: Lightbulb,
      lines: [_('clsDemo_2'), _('clsHomeTile_13')],
      href: '/clsWorklistTeach',
      when: sopt('ClsCw') && chekm('classwork') && notBus,
    },
    { icon: BookOpenCheck, lines: [_('clsHomeTile_26'), _('clsHomeTile_28')], href: '/clsHomeWorkList', when: notBus },
    { icon: FileQuestion, lines: [_('clsHomeTile_26'), _('clsHomeTile_281')], href: '/quizMainClsList', when: notBus },
    { icon: Plane, lines: [_('clsHomeTile_20'), _('clsHomeTile_201')], href: '/clsLeaveApprovals' },
    { icon: HeartPulse, lines: [_('schlHomeTile_37'), _('schlHomeTile_42')], href: '/infirmClsList' },
    { icon: Smile, lines: ['Happiness', 'Report'], href: '/gdfhappyreport4' },
    { icon: UsersRound, lines: ['One on One', 'Meeting'], href: '/onemain' },
    { icon: CarFront, lines: ['Pick/Drop', 'Entry'], href: '/pickupcls' },
    { icon: KeyRound, lines: ['Access', 'Mgmt'], href: '/useridcls', when: chekms('AllowTeacherCreateId') },
    { icon: Wallet, lines: ['Cls Fee', 'Details'], href: '/clsfeerep', when: chekms('AllowTeacherCreateId') },
  ]
}
