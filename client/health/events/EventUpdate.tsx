/*
 * Lets the nurse or the doctor write to an event, and supplies the parts from which the
 * administrator's dialog is built as well. `EventUpdate` finds the event by `state.record`, shows
 * it through `SoFar` and puts the form from `formOf` below. The role in `by` picks the fields from
 * `forms` and also the lines that `SoFar` shows.
 */
import { Stethoscope } from 'lucide-preact'
import type { Change } from '../../../contract/change.ts'
import {
  fieldsOf,
  holderOf,
  type MedicalEvent,
  MedicalEventSchema,
  visitFields,
  whereItIs,
} from '../../../contract/health/events.ts'
import { state } from '../../core/person/state.ts'
import { StudentMed } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { EventLines, visit } from './EventLines.tsx'

/**
 * The administrator's fields are grouped under headings, while the nurse and the doctor use flat
 * lists from the contract. The keys double as the type of `by`, so a new role here becomes a
 * permitted value there.
 */
const forms = {
  nurse: { fields: fieldsOf.nurse },
  doctor: { fields: fieldsOf.doctor },
  admin: {
    fields: {
      Status: ['needToSeeDr', 'relByTeach', 'isDrAdvice', 'relByNurse', 'relByDr', 'relToParent'],
      'Other Details': ['shortDesc', 'firstReport', ...visitFields, 'drReport'],
    },
    looks: { shortDesc: { label: 'Short Description' } },
  },
} as const

/**
 * `by` is the role of the person writing, which need not be the one whose hands the event is in.
 */
interface Props {
  of: MedicalEvent
  by: keyof typeof forms
}

/** The event as it is recorded so far. */
export const SoFar = ({ of, by }: Props) => (
  <div class="grid gap-3">
    <EventLines of={of} names={['student', 'class', 'description']} />
    <EventLines
      of={of}
      title="First Observations"
      names={['symptoms', 'specialNeeds', 'reportedBy', by === 'nurse' ? 'modifiedByStaff' : 'modified']}
    />
    {(by !== 'nurse' || of.drUId) && (
      <EventLines of={of} title="Nurse Observations" names={[...visit, 'nurseRelease']} />
    )}
    {of.drUId && <EventLines of={of} title="Doctor's Observations" names={['doctor', 'report', 'modifiedByDoctor']} />}
  </div>
)

/**
 * Meant to be spread into a form component. `looks` comes along just for the administrator, whose
 * entry is the one that has it.
 */
export const formOf = ({ of, by }: Props) => ({
  ...forms[by],
  schema: MedicalEventSchema,
  record: of,
  // Sends the change alone, not the whole record, to the event with this `_id`.
  save: (change: Change<MedicalEvent>) => StudentMed.update(of._id, change),
})

/** The page on which the nurse or the doctor writes, for as long as the event is in their hands. */
export function EventUpdate({ by, name }: { by: 'nurse' | 'doctor'; name: string }) {
  const asked = useSubscription('infirmone', state.school, state.record)
  const event = StudentMed.findOne(state.record)
  // Worked out from the event on each render, so that the form closes for a role once the event
  // has moved on. On the nurse's page a holder of "doctor" passes `whereItIs.doctor` as `closed`;
  // a holder of "nurse" passes undefined.
  const holder = event && holderOf(event)
  return (
    <Page title="Medical Event Update" icon={Stethoscope} about={`Role: ${name}`}>
      {event && holder ? (
        <>
          <Card>
            <SoFar of={event} by={by} />
          </Card>
          <Card>
            <RecordForm
              {...formOf({ of: event, by })}
              closed={holder === by ? undefined : whereItIs[holder]}
              submit="Update"
            />
          </Card>
        </>
      ) : (
        <NotThere of={asked} />
      )}
    </Page>
  )
}
