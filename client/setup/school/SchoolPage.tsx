/*
 * Holds the shared frame and form for pages that edit the school's own record. SchoolPage fetches
 * the record and hands it to its children, SchoolFields edits chosen fields of it, and SchoolText
 * and textPage narrow that down to a single text.
 */
import type { LucideIcon } from 'lucide-preact'
import type { ComponentChildren, ComponentProps } from 'preact'
import { SchemasschoolForm, type School as SchoolRecord } from '../../../contract/setup/school.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { School } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { type FormProps, RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'

interface Props extends Omit<ComponentProps<typeof Page>, 'children'> {
  children: (of: SchoolRecord) => ComponentChildren
}

/** A page on which the school's own record is kept. It waits for the whole record: what all may see is only a part. */
export function SchoolPage({ children, ...page }: Props) {
  const asked = useSubscription('schools1', state.school)
  // Both conditions are needed. A record may be there before the subscription is ready, and a form
  // opened on that part would show fields as empty that do have a value.
  const of = school()
  return <Page {...page}>{of && asked.ready ? children(of) : <Missing of={asked} rows={6} />}</Page>
}

type TextField = 'announce' | 'schooltime' | 'schooldress'
type Form = FormProps<typeof SchemasschoolForm, SchoolRecord>
/**
 * What a caller may set. Only save is made optional here, because SchoolFields has one of its own.
 */
type Fields = Pick<Form, 'fields' | 'arrange' | 'refuse'> & Partial<Pick<Form, 'save'>>

/**
 * The caller's props are spread last, so a save given by the caller replaces the default, which
 * updates the School cache by the record's id.
 */
export const SchoolFields = ({ of, ...form }: Fields & { of: SchoolRecord }) => (
  <Card>
    <RecordForm
      schema={SchemasschoolForm}
      record={of}
      save={(change, { _id }) => School.update(_id, change)}
      submit="Update"
      done="Record updated"
      failed="Some problem with Data entered or System "
      {...form}
    />
  </Card>
)

/** One formatted text, which the page's heading names already. */
export const SchoolText = ({ of, field }: { of: SchoolRecord; field: TextField }) => (
  <div class="[&_.field>label]:sr-only">
    <SchoolFields of={of} fields={[field]} />
  </div>
)

/**
 * Makes a page component and is meant to be called once, at module level. Called during a render
 * it would give a new component each time, and Preact would mount the page afresh and lose what
 * was typed.
 */
export const textPage = (title: string, icon: LucideIcon, field: TextField) =>
  function TextPage() {
    return (
      <SchoolPage title={title} icon={icon}>
        {of => <SchoolText of={of} field={field} />}
      </SchoolPage>
    )
  }
