/*
 * Shows the student in context as a card, with tiles below that lead to the pages about that
 * student. StdHome opens the subscriptions and reads the record from the cache, StudentCard draws
 * it, and ways builds the tiles. Card and tiles hang on different things: the card on a cached
 * record, the tiles on the subscription being free of an error. The tiles can therefore be used
 * while the record is still on its way.
 */
import {
  Award,
  BookOpen,
  CalendarCheck,
  CarFront,
  ChartLine,
  ClipboardCheck,
  FolderOpen,
  Info,
  MessageSquareText,
  Ruler,
  Stethoscope,
  Trophy,
  Users,
  Wallet,
} from 'lucide-preact'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student as StudentRecord } from '../../../contract/people/student.ts'
import { isStaff } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Points } from '../../kit/Badge.tsx'
import { Details } from '../../kit/Details.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { useOpen } from '../../kit/DialogButton.tsx'
import { orPlaceholder, Photo } from '../../kit/Photo.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type Tile, Tiles } from '../../kit/Tiles.tsx'
import { Awards, currentBadges } from '../Achievements.tsx'

/** The home of a student, and the ways to all that is about the student. */
export default function StdHome() {
  useSubscription('schools')
  // The account can be null, and the fallback passes that on as undefined, the same as leaving the
  // argument out.
  useSubscription('classes1', account.value ?? undefined)
  const asked = useSubscription('studentone', state.student)
  const student = Student.findOne(state.student)
  // A student found in the cache is shown whatever the subscription says; Arrived takes the card's
  // place when there is none. An error removes the tiles but not a card that can still be drawn.
  return (
    <div class="home-content">
      <h1 class="font-semibold text-lg">{_('stdHome_0', 'Student Menu')}</h1>
      {student ? <StudentCard of={student} /> : <Arrived of={asked} />}
      {asked.error === undefined && <Tiles of={ways()} />}
    </div>
  )
}

function StudentCard({ of }: { of: StudentRecord }) {
  // Holds whether the awards dialog is open. The dialog is rendered only while shown is true, so
  // its list of awards isn't built before somebody asks for it.
  const awards = useOpen()
  const { points, picture, currBadges = [], house } = of
  // Two lists are in use from here on. The button shows what currentBadges returns, the dialog
  // everything in currBadges: with five awards of which two are returned, there are two small
  // pictures and five entries in the dialog. If none is returned there is no button either.
  const current = currentBadges(currBadges)
  // The house picture needs a badgeUrl; a house without one is treated like no house and gets the
  // general picture. Pictures that fail to load are handed to orPlaceholder. The row for the other
  // id becomes false when the record has none, so no empty row is passed on.
  return (
    <div class="card-box grid gap-3">
      <div class="flex items-center gap-3">
        <Photo of={picture} name={studentCalled(of)} class="size-16 rounded-full text-lg" />
        <h2 class="min-w-0 grow font-semibold">
          {studentCalled(of)} <Points of={points} />
        </h2>
        {house?.badgeUrl ? (
          <figure class="shrink-0 text-center text-xs">
            <img src={house.badgeUrl} alt={house.badgeDesc ?? ''} class="mx-auto size-12" onError={orPlaceholder} />
            <figcaption>{_('stdHome_8', 'House')}</figcaption>
          </figure>
        ) : (
          <img src="/std.png" alt="" class="size-12 shrink-0" />
        )}
      </div>
      <Details
        of={[
          [_('stdHome_1', 'Student Id'), of.studentID],
          [_('stdHome_2', 'Admission No'), of.admissionNo],
          !!of.otherID && [_('stdHome_3', 'Other Id'), of.otherID],
          [_('stdHome_4', 'Status'), of.status ? 'Active' : 'Not Active'],
        ]}
      />
      {current.length > 0 && (
        <button
          type="button"
          class="flex min-h-10 flex-wrap items-center gap-1.5 justify-self-start"
          aria-label={_('stdHome_5', 'Awards & Badges')}
          onClick={awards.open}
        >
          {current.map(({ badgeUrl }, index) => (
            <img key={index} src={badgeUrl} alt="" class="size-7" onError={orPlaceholder} />
          ))}
        </button>
      )}
      {awards.shown && (
        <Dialog
          title={
            <span class="flex items-center gap-2">
              <Trophy size={20} class="text-accent" />
              {_('stdHome_5', 'Awards & Badges')}
            </span>
          }
          onClose={awards.close}
        >
          <Awards of={currBadges} on={_('stdHome_6', 'Awarded on')} />
        </Dialog>
      )}
    </div>
  )
}

function ways(): Tile[] {
  // The list is built at each render and not once for the module, because its texts come from the
  // translation function and one tile depends on who is acting at that moment. That tile, the
  // internal reviews, carries the answer in when. No link names a student, so the target pages
  // have to take the student from the context.
  return [
    { icon: Award, lines: [_('stdHome_24', 'Achievements'), _('stdHome_25', 'Awards')], href: '/stdBadges' },
    { icon: MessageSquareText, lines: [_('stdHome_9', 'Reviews'), _('stdHome_26', 'Feedback')], href: '/stdReviews' },
    { icon: ChartLine, lines: [_('stdHome_27', 'Results'), _('stdHome_28', 'Scores')], href: '/stdResults' },
    {
      icon: CalendarCheck,
      lines: [_('stdHome_29', 'Attendance'), _('stdHome_30', 'Apply Leave')],
      href: '/stdAttendence',
    },
    { icon: Info, lines: [_('stdHome_31', 'Student'), _('stdHome_32', 'Info')], href: '/stdInfo' },
    { icon: Wallet, lines: [_('stdHome_33', 'Fees'), _('stdHome_32', 'Info')], href: '/stdFeeInfo' },
    { icon: CarFront, lines: [_('stdHome_34', 'Pickup'), _('stdHome_32', 'Info')], href: '/pickShow' },
    { icon: BookOpen, lines: [_('stdHome_31', 'Student'), _('stdHome_35', 'Diary')], href: '/stdDiary' },
    { icon: Ruler, lines: [_('stdHome_36', 'Size & Uniform'), _('stdHome_37', 'ordering')], href: '/uniformentry' },
    { icon: FolderOpen, lines: [_('stdHome_31', 'Student'), _('stdHome_38', 'Resources')], href: '/resourcesStudent' },
    { icon: Stethoscope, lines: [_('stdHome_39', 'Medical')], href: '/infirmStd' },
    {
      icon: ClipboardCheck,
      lines: [_('stdHome_40', 'Internal'), _('stdHome_9', 'Reviews')],
      href: '/stdInternal',
      when: isStaff(),
    },
    { icon: Users, lines: ['PTM', 'Status'], href: '/ptmStdRep' },
  ]
}
