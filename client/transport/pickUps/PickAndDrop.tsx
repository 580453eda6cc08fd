/*
 * Puts a Pick and a Drop button beside a student, each opening a dialog with the form that fits
 * the place, a bus route or a class. Below the form stands what is already recorded for today, and
 * Drop also lists who may collect the child. The forms get the same student and class or route as
 * the lists, so that all parts of a dialog speak of one child. Deeds that have not been sent yet
 * stand beside the buttons, where each can be taken back.
 */
import { ChevronDown, ChevronUp, Undo2 } from 'lucide-preact'
import { isRoute } from '../../../contract/classes/classyear.ts'
import { dayAt, today } from '../../../contract/days.ts'
import { isOfKind } from '../../../contract/kind.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { Passages } from '../../../contract/transport/pickUps.ts'
import { ldatet, ldatetime } from '../../core/school/helpers.ts'
import { StudentAbs } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { takeBack, unsentOf } from '../../core/work/deeds.ts'
import { IconButton } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Arrived } from '../../kit/states.tsx'
import { type About, Alighting, Arriving, Boarding, Leaving } from './PassingForms.tsx'
import { Person, personsOf, usePersonsFor } from './Person.tsx'
import { TakeBack } from './TakeBack.tsx'

/** Records that a student comes or goes: at a bus, or in class. */
export function PickAndDrop(about: About) {
  const atBus = isRoute(about.of)
  // In class this is false, so the titles fall back to the wording for how the child came or went
  // home. At a bus both dialogs carry the one register title.
  const register = atBus && _('gpsshow_36', 'Pickup/Drop Register')
  const Going = atBus ? Alighting : Leaving
  // Unsent deeds are looked up by the student's id, so a row shows only its own. Taking one back
  // passes the id of the deed itself along with pickBack, which tells apart two deeds for the same
  // child.
  return (
    <div class="flex flex-wrap items-center gap-1.5 max-sm:flex-col">
      <DialogButton
        look="soft"
        class="px-2.5"
        icon={ChevronUp}
        label={_('gpsshow_25', 'Pick')}
        title={register || 'Pickup Details(How student came to School/Class Today)'}
      >
        {close => (
          <>
            {atBus ? <Boarding {...about} close={close} /> : <Arriving {...about} close={close} />}
            <Recorded {...about} />
          </>
        )}
      </DialogButton>
      <DialogButton
        look="soft"
        class="px-2.5"
        icon={ChevronDown}
        label={_('gpsshow_26', 'Drop')}
        title={register || 'Drop Details(How Student went back home)'}
      >
        {close => (
          <>
            <Going {...about} close={close} />
            <Persons {...about} />
            <Recorded {...about} />
          </>
        )}
      </DialogButton>
      {unsentOf('pickChg', about.student._id).map(deed => (
        <span key={deed._id} class="flex items-center text-error text-sm max-sm:flex-col">
          {deed.what} {timeOf(new Date(deed.dt))}: not sent yet
          <IconButton
            icon={Undo2}
            label="Take back"
            onClick={() => takeBack(deed, 'pickBack', deed.args[1], deed._id)}
          />
        </span>
      ))}
    </div>
  )
}

/**
 * An unsent deed may be from an earlier day, so the format depends on whether its day is today's.
 */
const timeOf = (at: Date) => (dayAt(at) === today() ? ldatetime : ldatet)(at)

/** Also who no longer may, in red: whoever hands the child over has to know. */
function Persons({ student, of }: About) {
  // The subscription is for the whole class or route, while the cache is read for one student.
  // Arrived gets the state of the former, so that an empty list can be told from one still on its
  // way.
  const asked = usePersonsFor(of._id)
  const persons = personsOf(student._id)
  return (
    <section class="mt-5 grid gap-2">
      <h3 class="font-semibold text-sm">
        {_('gpsshow_56', 'List of people who can pick the student')} for {studentCalled(student)}
      </h3>
      <Arrived of={asked} rows={1}>
        {persons.length
          ? persons.map(person => <Person key={person._id} of={person} />)
          : _('gpsshow_57', '---None defined---')}
      </Arrived>
    </section>
  )
}

/** What is on record of the child for today, where it can be taken back. */
function Recorded({ student }: About) {
  const day = today()
  // Its state is not used: the section stays away until a passage is in the cache. The hook has to
  // stand before the early return below, since hooks must run in the same order at each drawing.
  useSubscription('pickcsr', student._id)
  // The cache holds other kinds of records too, so the filter keeps only passages, which is also
  // what TakeBack expects. The oldest comes first, so the list reads in the order of the day.
  const passages = StudentAbs.find({ studentId: student._id, recordDt: day }, { sort: { createdDt: 1 } }).filter(each =>
    isOfKind(Passages, each),
  )
  if (!passages.length) return null
  return (
    <section class="mt-5">
      <h3 class="font-semibold text-sm">Recorded today for {studentCalled(student)}</h3>
      <ul>
        {passages.map(each => (
          <li key={each._id} class="flex min-h-10 items-center gap-2">
            <span class="grow">
              {ldatetime(each.createdDt)} {each.info}
            </span>
            <TakeBack of={each} />
          </li>
        ))}
      </ul>
    </section>
  )
}
