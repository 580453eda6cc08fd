/*
 * Shows the infirmary's events according to the role of the person at work. The first match in
 * `views` decides which form the edit button opens, whose waiting events are listed and which
 * others appear below. All of it comes from one query for the school; `holderOf` picks the waiting
 * events and `isListed` the rest. If both lists are empty, `Missing` takes their place.
 */
import { Pencil, Stethoscope } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { holderOf, type MedicalEvent } from '../../../contract/health/events.ts'
import { withId } from '../../../contract/words.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentMed } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Page } from '../../kit/Page.tsx'
import { usePages } from '../../kit/Pager.tsx'
import { Missing } from '../../kit/states.tsx'
import { nameOf, newestFirst, Open, Section, SpecialNeed, Writers } from './EventCard.tsx'
import { Release } from './Release.tsx'

/** Whoever has several of these roles gets the first one's view. */
const views = [
  { role: 'admin', name: 'Admin', form: undefined, isListed: () => true },
  { role: 'nurse', name: 'Nurse', form: '/infirmupd', isListed: (event: MedicalEvent) => event.relByNurse },
  { role: 'doctor', name: 'Doctor', form: '/infirmupdDr', isListed: (event: MedicalEvent) => event.relByDr },
] as const

/** The infirmary's work list: what waits, and what has been passed on. */
export default function InfirmMain() {
  const asked = useSubscription('infirmSchool', state.school)
  // `find` stops at the first role that is allowed, so the order of `views` matters: somebody who
  // is both nurse and doctor gets the nurse's view and with it `/infirmupd`. Without any of the
  // roles `view` is undefined, which the lines below have to allow for.
  const view = views.find(({ role }) => allowed([role]))
  const events = StudentMed.find({ schoolID: state.school }, newestFirst)
  // Needs a view with a form. The administrator's has none, so nothing waits there, and events in
  // the admin's hands appear in the lower list, which takes them all.
  const waiting = view?.form ? events.filter(event => holderOf(event) === view.role) : []
  // The nurse's list goes by `relByNurse` and the doctor's by `relByDr`, so an event stays listed
  // for the nurse after the doctor has released it too, as long as the nurse's flag is set.
  // Without a view the optional call gives undefined, which filters out each event and leaves the
  // list empty.
  const listed = usePages(
    events.filter(event => view?.isListed(event)),
    30,
  )
  return (
    <Page
      title={_('infirmMain_1', 'Medical Event List')}
      icon={Stethoscope}
      about={`${_('infirmMain_2', 'Role')}: ${view?.name ?? ''}`}
      actions={
        <>
          <a class="btn btn-soft" href="/infirmTests">
            {_('MedicalShow_5', 'Medical Test Info')}
          </a>
          <a class="btn btn-soft" href="/smedicalload">
            Load Medical Results
          </a>
        </>
      }
    >
      {view?.form && waiting.length > 0 && (
        <Section title="Actionable Items - Please edit and release it">
          <Cards of={waiting} asked={asked}>
            {event => (
              <Event of={event} full>
                <Open of={event} at={view.form} label="Edit" icon={Pencil} />
                <Open of={event} at="/infirmone" label="View" />
                <Release of={event} by={view.role} label="Release" />
              </Event>
            )}
          </Cards>
        </Section>
      )}
      {listed.rows.length > 0 && (
        <Section title="Medical events List">
          <Cards of={listed} asked={asked}>
            {event => (
              <Event of={event}>
                <Open of={event} at="/infirmone" label="View" />
              </Event>
            )}
          </Cards>
        </Section>
      )}
      {!waiting.length && !listed.rows.length && <Missing of={asked}>There are no medical events.</Missing>}
    </Page>
  )
}

/**
 * `full` adds the special need, which the waiting list asks for and the lower list leaves out. The
 * buttons come in as `children`, since edit and release belong just to events that wait.
 */
const Event = ({ of, full, children }: { of: MedicalEvent; full?: boolean; children: ComponentChildren }) => (
  <RecordCard
    title={withId(of.studentName, of.studentDId)}
    name={nameOf(of)}
    status={<i>{of.classDisplay}</i>}
    actions={children}
  >
    <p class="font-medium">{of.shortDesc}</p>
    {full && <SpecialNeed of={of} />}
    <Writers of={of} created={ldate(of.createdDt)} at="at" />
  </RecordCard>
)
