/*
 * Lets teachers record medical events for the class in `state.class` and release them. An event
 * made with `Add` goes into the `StudentMed` cache, and the page splits the events of the class by
 * holder: those with the teacher can be edited, deleted or released, the rest can just be viewed.
 * `Add` and `Edit` share the schema and the teacher's fields, so a field added to
 * `fieldsOf.teacher` shows up in both.
 */
import { Pencil, Plus, Stethoscope } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { fieldsOf, holderOf, type MedicalEvent, MedicalEventSchema } from '../../../contract/health/events.ts'
import { withId } from '../../../contract/words.ts'
import { ownLists } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { studentChoices } from '../../core/school/classChoices.ts'
import { formatcls, ldatet } from '../../core/school/helpers.ts'
import { StudentMed } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { nameOf, newestFirst, Open, Section, SpecialNeed, Writers } from './EventCard.tsx'
import { EventLines } from './EventLines.tsx'
import { Release } from './Release.tsx'

/** The medical events of a class, as its teachers record and release them. */
export default function InfirmIns() {
  const asked = useSubscription('infirmClass', state.school, state.class)
  // Without a class no query is made, and both lists below get an empty array.
  const events = state.class ? StudentMed.find({ classId: state.class }, newestFirst) : []
  // Both sections use this one test, once as it is and once negated, so an event shows in exactly
  // one of them. When a release makes somebody else the holder, the event leaves the upper list
  // and loses its edit, delete and release buttons.
  const isNew = (event: MedicalEvent) => holderOf(event) === 'teacher'
  return (
    <Page
      title={_('infirmIns_1', 'Medical Events list')}
      icon={Stethoscope}
      about={formatcls(state.class)}
      actions={<Add />}
    >
      <Section title={_('infirmIns_3', 'Actionable Items - Please edit and release or delete it')}>
        <Cards of={events.filter(isNew)} asked={asked} empty="Nothing waits to be released.">
          {event => (
            <Event of={event}>
              <Edit of={event} />
              <DeleteButton label={_('infirmIns_11', 'Delete')} run={() => StudentMed.remove(event._id)} />
              <Release of={event} by="teacher" label={_('infirmIns_12', 'Release')} />
            </Event>
          )}
        </Cards>
      </Section>
      <Section title={_('infirmIns_16', 'Medical events List in Class')}>
        <Cards of={events.filter(event => !isNew(event))} asked={asked} empty="No event has been released.">
          {event => (
            <Event of={event}>
              <Open of={event} at="/infirmonecls" label={_('infirmIns_17', 'View')} />
            </Event>
          )}
        </Cards>
      </Section>
    </Page>
  )
}

/**
 * Shared by both lists, which differ in the buttons they pass as `children`. The text is cut after
 * five lines here; the full first report is shown in the `Edit` dialog.
 */
const Event = ({ of, children }: { of: MedicalEvent; children: ComponentChildren }) => (
  <RecordCard title={withId(of.studentName, of.studentDId)} name={nameOf(of)} actions={children}>
    <p class="line-clamp-5 font-medium">{of.shortDesc}</p>
    <SpecialNeed of={of} />
    <p>
      {_('infirmIns_7', 'To be seen by Inhouse Nurse or Doctor')}:{' '}
      {of.needToSeeDr ? _('infirmIns_13', 'Yes') : _('infirmIns_14', 'No')}
    </p>
    <Writers of={of} created={ldatet(of.createdDt)} at={_('infirmIns_15', 'At')} />
  </RecordCard>
)

/**
 * Serves as the form's `precheck`. It returns undefined if there is nothing to object to,
 * otherwise a message under the name of the field it belongs to.
 */
function objection() {
  // Missing lists and lists without an `empId` are treated alike: through the optional chaining
  // both give undefined, and so both lead to the objection.
  if (!ownLists()?.empId)
    return { studentId: 'Not able to find your employee Id. Must be a problem with data. Please contact Admin' }
}

/**
 * The student is chosen here and nowhere else, as `Edit` leaves `studentId` out. The school and
 * the class are not asked for but stamped from `state`, so a new event belongs to the class the
 * page is showing and matches its query by `classId`.
 */
const Add = () => (
  <FormButton
    label={_('infirmIns_2', 'Add')}
    icon={Plus}
    title="First Information Record of a Medical Event"
    wide
    stays
    schema={MedicalEventSchema}
    fields={['studentId', ...fieldsOf.teacher]}
    looks={{
      studentId: {
        choices: studentChoices(({ studentID }) => `Id:${studentID}`),
        missing: 'Cannot create Medical event without student name',
      },
      firstReport: { label: 'Describe in detail the Medical Problem' },
    }}
    precheck={objection}
    stamp={{ schoolID: state.school, classId: state.class }}
    save={event => StudentMed.insert(event)}
  />
)

/**
 * Offers the teacher's fields without the student, so an event cannot be moved to another child
 * from here. The children show whom it concerns and what is recorded so far, and `save` sends the
 * change to the event with this `_id`.
 */
const Edit = ({ of }: { of: MedicalEvent }) => (
  <FormButton
    label={_('infirmIns_10', 'Edit')}
    icon={Pencil}
    look="ghost"
    title="First Information Record of a Medical Event - Update"
    wide
    stays
    schema={MedicalEventSchema}
    fields={fieldsOf.teacher}
    record={of}
    save={change => StudentMed.update(of._id, change)}
  >
    <h3 class="font-semibold text-base">
      {withId(of.studentName, of.studentDId)} <i class="font-normal">{of.classDisplay}</i>
    </h3>
    <p>{of.shortDesc}</p>
    <Html of={of.firstReport} />
    <Details
      of={[
        ['Special Need:', of.specialNeed],
        ['Reported by:', withId(of.creationBy, of.creationId)],
        ['Reported Dt:', ldatet(of.createdDt)],
      ]}
    />
    <EventLines of={of} names={['modified']} />
  </FormButton>
)
