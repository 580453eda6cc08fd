/*
 * Describes the small forms that each change a part of an application, and shows one of them by
 * name in a dialog. An entry of `forms` holds title, grouped fields and button text, and may add a
 * note or a step. `ApplicationForm` passes the entry's fields through `asked` with the school's
 * options, saves the change to `Admissions` and then sends the step if there is one.
 */
import {
  type Application,
  type ApplicationField,
  schemaAdmis,
  sections,
} from '../../contract/admissions/application.ts'
import type { StepName } from '../../contract/admissions/stages.ts'
import { classesOpenIn } from '../../contract/setup/switches.ts'
import { Admissions } from '../core/service/caches.ts'
import { FormDialog } from '../kit/form/FormDialog.tsx'
import { asked, optionsOf, sendStep } from './application.ts'

interface Form {
  title: string
  /**
   * Group headings with the fields under them, in the shape that `asked` takes.
   */
  fields: Record<string, readonly ApplicationField[]>
  submit: string
  note?: string
  /** Taken once the fields are saved. */
  step?: StepName
}

/**
 * Takes ready-made groups, whereas `stage` below takes loose fields and puts them into a single
 * group.
 */
const section = (title: string, fields: Form['fields']): Form => ({ title, fields, submit: 'Save' })
const stage = (title: string, ...fields: ApplicationField[]): Form => ({
  title,
  fields: { '': fields },
  submit: 'Insert',
})

/**
 * `satisfies` checks the entries but keeps their keys, so `FormName` stays a union of the real
 * names; an annotation would turn it into any string. Where an entry spreads `stage(...)`, its own
 * properties come after the spread, so `payment` replaces the button text 'Insert'. Both schedule
 * forms send the same step and differ in their fields.
 */
const forms = {
  student: section('Student Details', { '': sections.student }),
  contact: section('Contact Details', { '': ['contactNumber', 'contactEmail'] }),
  parents: section('Parent Details', { "Father's Details": sections.father, "Mother's Details": sections.mother }),
  transport: section('Transport Details', { '': sections.transport, 'Hostel Details': sections.hostel }),
  medical: section('Medical Details', { '': sections.medical }),

  schedule: {
    ...stage('Schedule Interview', 'interviewDateTime', 'interviewTeacher', 'interviewDocs'),
    step: 'schedule',
  },
  scheduleDate: { ...stage('Schedule Interview', 'interviewDateTime'), step: 'schedule' },
  interview: stage(
    'Enter Interview Status and Fee Details to be Paid',
    'interviewInternalNotes',
    'paymentDetails',
    'paymentAmount',
    'paymentDateTime',
  ),
  verification: stage('Documents and Payments Verification', 'notesForDocs', 'paymentReceiptNo', 'feePaidDateTime'),
  payment: {
    ...stage('Fee Paid Details', 'paymentReceiptNoParent'),
    submit: 'Insert/Update',
    note: 'Please enter Fee paid details. Enter as much details as possible so that we can easily verify if the payment has come to our account. Enter Date, Bank, reference number and amount as mandatory',
  },
  note: stage('Communication to Parent', 'othComm'),
  documents: stage('Supporting Documents', 'attachURLMulti'),
} satisfies Record<string, Form>

export type FormName = keyof typeof forms

/** One of the forms that change an application. It belongs to the screen: the button that opened it may go with the save. */
export function ApplicationForm({ name, of, onClose }: { name: FormName; of: Application; onClose: () => void }) {
  // The annotation as `Form` allows `note` and `step` to be read from entries that don't have
  // them.
  const { title, fields, submit, note, step }: Form = forms[name]
  const options = optionsOf(of.schoolId)
  // Width is counted from the entry's own fields, before `asked` sees them: `contact` has two and
  // is wide, `scheduleDate` has one and is narrow, `note` has one and is wide by name.
  return (
    <FormDialog
      title={title}
      submit={submit}
      onClose={onClose}
      stays
      wide={Object.values(fields).flat().length > 1 || name === 'note'}
      schema={schemaAdmis}
      record={of}
      fields={asked(options, fields)}
      looks={{
        applicationForClass: { choices: classesOpenIn(options) },
        contactNumber: { label: 'Contact Number' },
        contactEmail: { label: 'Contact Email' },
      }}
      done={step ? 'Updated' : 'Success'}
      save={async change => {
        // The fields come first: if this rejects, the step isn't sent, so an application can't
        // move on without its details.
        await Admissions.update(of._id, change)
        if (step) await sendStep(of, step)
      }}
    >
      {note}
    </FormDialog>
  )
}
