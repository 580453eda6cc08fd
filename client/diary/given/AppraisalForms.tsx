/*
 * Offers two side panels around the same form: one gives a new record to a student of the class,
 * the other corrects a record that exists. The caller decides the title and which fields show and
 * how, while the schema and the saving are settled here. New records are inserted into
 * StudentAppr, and changes are written there under the record's id.
 */
import type { ComponentChildren } from 'preact'
import { dateOf } from '../../../contract/days.ts'
import { type Appraisal, AppraisalForm } from '../../../contract/diary/appraisals.ts'
import { state } from '../../core/person/state.ts'
import { StudentAppr } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { type FormProps, RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { About } from './GivenParts.tsx'

/**
 * What a caller may set on the form. Whatever the panels set after spreading it wins.
 */
type Form = Pick<FormProps<typeof AppraisalForm, undefined>, 'fields' | 'looks' | 'start'>

const said = { done: ['success', 'Record has been posted'] as const }

/** Appreciations and awards are described in plain words. */
export const citation = { label: 'Describe/Citation', input: 'lines', rows: 5 } as const

/** A side panel that gives to one student of the class after the other. */
export const NewAppraisal = ({ title, start, ...form }: Form & { title: string }) => (
  <Page title={title}>
    <Card>
      <RecordForm
        {...form}
        {...said}
        schema={AppraisalForm}
        about={[state.class]}
        start={day => ({ observationDate: dateOf(day), ...start })}
        stamp={{ schoolID: state.school, classId: state.class }}
        save={given => StudentAppr.insert(given)}
        below={
          <p class="text-base-content/70 text-sm">
            The family sees it only once you press the eye (“Show”) on its card.
          </p>
        }
        submit="Insert"
      />
    </Card>
  </Page>
)

interface Editing {
  title: string
  /**
   * A function of the record, so that the fields may depend on what is being corrected. There is
   * no `start`, since the form begins with the record itself.
   */
  form: (of: Appraisal) => Omit<Form, 'start'>
  /** What can't be changed, beyond whom it is about. */
  fixed?: (of: Appraisal) => ComponentChildren
}

export interface Chosen {
  /**
   * The id by which the record is both subscribed to and found in the cache.
   */
  record: string
}

/** A side panel that corrects the chosen record. */
export function EditAppraisal({ record, title, form, fixed }: Editing & Chosen) {
  const asked = useSubscription('studentapprS', record)
  // Finds nothing until the record has arrived. Until then Missing is shown with the state of the
  // subscription, and neither `form` nor `fixed` is called, so both can rely on having a record.
  const of = StudentAppr.findOne(record)
  return (
    <Page title={title}>
      {of ? (
        <>
          <About of={of} />
          {fixed?.(of)}
          <Card>
            <RecordForm
              {...form(of)}
              {...said}
              schema={AppraisalForm}
              record={of}
              save={change => StudentAppr.update(of._id, change)}
              submit="Update"
            />
          </Card>
        </>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
