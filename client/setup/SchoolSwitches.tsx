/*
 * Shows a dialog in which the features of one school are switched on and off. The groups of
 * switches are turned once into the form's fields and labels; SchoolSwitches then waits for the
 * stored options, and Switches edits them. While no school is chosen there is only what the caller
 * puts above, and a button to close.
 */
import type { ComponentChildren } from 'preact'
import { useMemo } from 'preact/hooks'
import { switchesInUse } from '../../contract/setup/features.ts'
import {
  allShown,
  OptionFields,
  type SchoolOpt as Options,
  type Switch,
  switchGroups,
} from '../../contract/setup/switches.ts'
import { SchoolOpt } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton } from '../kit/DialogButton.tsx'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Arrived } from '../kit/states.tsx'

interface Props {
  title: string
  /** Of the school; none while it is still to be chosen. */
  code: string | undefined
  onClose: () => void
  /** Stands above the switches. */
  children?: ComponentChildren
}

/**
 * Under each heading the names of its switches, in the order of switchGroups.
 */
const fields = Object.fromEntries(
  Object.entries(switchGroups).map(([heading, names]) => [heading, Object.keys(names) as Switch[]]),
)
/**
 * Pairs of name and label. These switches stay in the form; only their labels change.
 */
const unused = Object.values(switchGroups).flatMap(names =>
  Object.entries(names).filter(([name]) => !switchesInUse.has(name)),
)
const looks = Object.fromEntries(unused.map(([name, label]) => [name, { label: `${label} (not in use)` }]))

/** The features of one school. */
export function SchoolSwitches({ title, code, onClose, children }: Props) {
  const asked = useSubscription('adminSchool')
  return (
    <Dialog title={title} onClose={onClose} light={false} wide actions={!code && <CloseButton />}>
      {children && <div class="mb-4">{children}</div>}
      {code && (
        <Arrived of={asked}>
          <Switches key={code} of={code} />
        </Arrived>
      )}
    </Dialog>
  )
}

/**
 * Keyed by the code, so choosing another school starts a new form and carries over nothing typed
 * for the last one.
 */
function Switches({ of: code }: { of: string }) {
  // Looked up only inside Arrived: options still on their way would look like a school that has
  // none.
  const stored = SchoolOpt.findOne({ schoolId: code })
  // A school without stored options starts from allShown, with its code as the id. The memo keeps
  // that record the same object between drawings until a stored one appears.
  const record = useMemo((): Options => stored ?? { _id: code, schoolId: code, ...allShown }, [stored])
  // With a stored record only the change is sent. Otherwise the whole record is inserted with the
  // changed switches laid over it, so the untouched ones are stored too.
  return (
    <RecordForm
      schema={OptionFields}
      fields={fields}
      looks={looks}
      record={record}
      about={[code]}
      save={change => (stored ? SchoolOpt.update(stored._id, change) : SchoolOpt.insert({ ...record, ...change.set }))}
      submit="Update"
      reset="Reset"
      beside={<CloseButton />}
    />
  )
}
