/*
 * Lets a school set when and for which classes it takes applications, and previews the effect
 * while the form is being edited. One draft is shared by the form and the preview below it, so the
 * preview follows unsaved changes. Saving updates the existing options or inserts the first ones,
 * and replacing an academic year that was already set requires a reason.
 */
import { SlidersHorizontal } from 'lucide-preact'
import type { Change } from '../../contract/change.ts'
import { meanings } from '../../contract/meant.ts'
import {
  admissionFields,
  classesOpenIn,
  OptionFields,
  type SchoolOpt as SchoolOptRecord,
  whyClosed,
} from '../../contract/setup/switches.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { state } from '../core/person/state.ts'
import { shows } from '../core/school/features.ts'
import { SchoolOpt } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { asking } from '../core/work/actions.ts'
import { type Draft, useDraft } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived } from '../kit/states.tsx'
import { optionsOf } from './application.ts'

/**
 * Saves changes to existing options. Returning false means that nothing was written.
 */
async function update({ _id }: SchoolOptRecord, change: Change<SchoolOptRecord>, saw: SchoolOptRecord | undefined) {
  // True when a year was set before and the change either sets or removes it. Setting the first
  // year doesn't count: with no earlier year, the reason isn't asked for.
  const isOtherYear = !!saw?.admitYear && ('admitYear' in (change.set ?? {}) || change.unset?.includes('admitYear'))
  const meant = isOtherYear ? await asking.meant('Why does the academic year change?', meanings.admission)() : undefined
  // A change of year without a reason stops the whole save, including any other fields edited with
  // it.
  if (isOtherYear && !meant) return false
  await SchoolOpt.update(_id, change, saw, meant)
}

/** What the admission page tells whoever opens it today, with the form as it stands. */
function VisitorsFind({ by }: { by: Draft }) {
  // The draft as it is being typed, treated as a full record by the cast alone, so fields can
  // still be missing.
  const of = by.record.value as unknown as SchoolOptRecord
  // The school-wide switch is looked at first: with the menu off, open dates and classes make no
  // difference to a visitor.
  const why = shows('admissionsMenu') ? whyClosed(of) : 'the school has no admissions switched on'
  return (
    <p role="status" class={`rounded-field p-3 text-sm ${why ? 'bg-warning/15' : 'bg-base-200'}`}>
      {why
        ? `With these options, visitors read today that admissions are closed: ${why}.`
        : `With these options, visitors can apply today for: ${classesOpenIn(of).join(', ')}.`}
    </p>
  )
}

/** When the school takes applications, for which classes, what it asks and what it tells. */
export default function AdmissionOption() {
  const schoolId = state.school!
  const subscription = useSubscription('schoolAdmitOpts', schoolId)
  const options = optionsOf(schoolId)
  const draft = useDraft()
  // Shared by both cases below, so they differ just in what they start from and how they save. A
  // first record starts with the school's id, by which it is found again later.
  const form = {
    schema: OptionFields,
    fields: admissionFields,
    draft,
    below: <VisitorsFind by={draft} />,
    submit: 'Update',
  }
  return (
    <Page
      title="Admission Options"
      icon={SlidersHorizontal}
      actions={
        <a class="btn btn-soft" href={linkTo('/applyadmission/:id', schoolId)}>
          Admission page
        </a>
      }
    >
      <Card>
        <Arrived of={subscription}>
          {options ? (
            <RecordForm {...form} record={options} save={(change, saw) => update(options, change, saw)} />
          ) : (
            <RecordForm {...form} start={{ schoolId }} save={first => SchoolOpt.insert(first)} />
          )}
        </Arrived>
      </Card>
    </Page>
  )
}
