/*
 * Builds the home of the class in context: its card, the tiles for everybody and, for staff, a
 * second set of tiles. forEverybody() and forTeachers() list the tiles in page order with the
 * conditions that belong to each one; hasThis() then thins out both sets for a bus route. The
 * general tiles are drawn even before the class record arrives, while the card and the staff tiles
 * wait for it.
 */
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
import { shows } from '../core/school/features.ts'
import { Classyear } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Arrived } from '../kit/states.tsx'
import { type Tile, Tiles, tile } from '../kit/Tiles.tsx'
import { ClassCard } from './ClassCard.tsx'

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
  // The state of this subscription is kept, unlike that of the two above, because Arrived takes
  // the place of the card while there is no record.
  const asked = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  // Tiles are held against ofRoutes for a bus route only: /clsDemo is not in that list, so a main
  // class keeps the tile and a route loses it. Before the record is here the kind is undefined and
  // every tile passes. A new tile meant for routes needs its address in ofRoutes too, spelled
  // exactly as in its tile() call, or it will be missing there without any error.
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

/**
 * Must cope with an undefined class, as it is called before the record has come. The last argument
 * of tile(), where given, is the condition for showing it. Bus tracking needs both a truthy status
 * and a bus number: busNo 'V1' with status false gives false, and so does a class not yet loaded.
 * It does not ask for the kind, so a class of another kind with a bus number has the tile too.
 */
function forEverybody(aClass: ClassRecord | undefined): Tile[] {
  // The writing tile hangs on signature, which has a value only for someone who can sign in this
  // class; the !! makes a plain true or false of it.
  return [
    tile(Info, '/clsInfo', [_('clsHomeTile_31', 'Group'), _('clsHomeTile_1', 'Info')]),
    tile(CalendarDays, '/clsEvent', [_('clsHomeTile_4', 'Future Event'), _('schlHomeTile_2', 'Calendar')]),
    tile(
      NotebookPen,
      '/clsGroupSmall',
      [_('clsHomeTile_35', 'HW,Today'), _('clsHomeTile_36', 'in class')],
      shows('classNotes'),
    ),
    tile(MessageSquare, '/msglistcls/Clear', [_('clsHomeTile_31', 'Group'), _('clsHomeTile_18', 'Messages')]),
    tile(
      PencilLine,
      '/createmsgcls',
      [_('clsHomeTile_33', 'Write'), _('clsHomeTile_19', 'Write Msg!')],
      !!signature.value,
    ),
    tile(MapPinned, '/clsDemo', [_('clsDemo_2', 'Class'), _('clsHomeTile_7', 'Demography')]),
    tile(FolderOpen, '/clsResource', [_('clsDemo_2', 'Class'), _('clsHomeTile_9', 'Resources')]),
    tile(Images, '/clsTitbits', [_('clsHomeTile_34', 'Photos'), _('clsHomeTile_10', 'News')]),
    tile(CalendarRange, '/clsTimetable', [_('clsDemo_2', 'Class'), _('clsHomeTile_11', 'TimeTable')]),
    tile(ClipboardList, '/clsplanner', [_('clsDemo_2', 'Class'), _('clsHomeTile_21', 'Planner')]),
    tile(Video, '/clsvconf', [_('clsHomeTile_25', 'Video'), _('clsHomeTile_29', 'Conf')]),
    tile(Lightbulb, '/clsWorklist', [_('clsDemo_2', 'Class'), _('clsHomeTile_13', 'VaziDudez')]),
    tile(BookOpenCheck, '/clsHomeWorkStdList', [_('clsHomeTile_26', 'Online'), _('clsHomeTile_28', 'Assignment')]),
    tile(FileQuestion, '/quizMainClsListStd', [_('clsHomeTile_26', 'Online'), _('clsHomeTile_281', 'Assessment')]),
    tile(
      Bus,
      '/clsGPSshow',
      [_('schlHomeTile_21', 'Bus'), _('schlHomeTile_33', 'Tracking')],
      !!aClass?.status && !!aClass.busNo,
    ),
  ]
}

/**
 * Called only once the record is here, since it takes the kind straight out of it. The conditions
 * below are not the only ones: clsHome.test.tsx expects a driver on a bus route to see neither
 * /gdfhappyreport4 nor /useridcls, although ofRoutes has both and neither has a condition here.
 */
function forTeachers({ typeOfClass }: ClassRecord): Tile[] {
  // Reviews and medical details are for main classes. A group of kind 'Sport' gets false for those
  // two and keeps the others, such as attendance and the diary.
  const main = typeOfClass === 'Main'
  // The fee tile depends on what the person is allowed, not on the kind of class. On a bus route
  // it has to pass ofRoutes as well.
  return [
    tile(LayoutGrid, '/mgroup', [_('clsHomeTile_22', 'Group/Class'), _('clsHomeTile_23', 'Menu')]),
    tile(LayoutDashboard, '/clsDashboard', [_('clsHomeTile_31', 'Group'), _('clsHomeTile_32', 'Dashboard')]),
    tile(BookOpen, '/clsDiary', [_('clsHomeTile_8', 'Diary'), _('clsDemo_6', 'Summary')]),
    tile(Star, '/classReview', [_('clsHomeTile_33', 'Write'), _('clsHomeTile_14', 'Reviews')], main),
    tile(ClipboardCheck, '/clsAbsence', [_('clsHomeTile_15', 'Take Attendance')]),
    tile(Stethoscope, '/classMed', [_('clsHomeTile_16', 'Medical'), _('clsHomeTile_161', 'Details')], main),
    tile(Award, '/classAward', [_('clsHomeTile_17', 'Appreciate'), _('clsHomeTile_30', 'Award')]),
    tile(Lightbulb, '/clsWorklistTeach', [_('clsDemo_2', 'Class'), _('clsHomeTile_13', 'VaziDudez')]),
    tile(BookOpenCheck, '/clsHomeWorkList', [_('clsHomeTile_26', 'Online'), _('clsHomeTile_28', 'Assignment')]),
    tile(FileQuestion, '/quizMainClsList', [_('clsHomeTile_26', 'Online'), _('clsHomeTile_281', 'Assessment')]),
    tile(Plane, '/clsLeaveApprovals', [_('clsHomeTile_20', 'Leave'), _('clsHomeTile_201', 'Approval')]),
    tile(HeartPulse, '/infirmClsList', [_('schlHomeTile_37', 'Medical'), _('schlHomeTile_42', 'Event List')]),
    tile(Smile, '/gdfhappyreport4', ['Happiness', 'Report']),
    tile(UsersRound, '/onemain', ['One on One', 'Meeting']),
    tile(CarFront, '/pickupcls', ['Pick/Drop', 'Entry']),
    tile(KeyRound, '/useridcls', ['Access', 'Mgmt']),
    tile(Wallet, '/clsfeerep', ['Cls Fee', 'Details'], allowed(teaching)),
  ]
}
