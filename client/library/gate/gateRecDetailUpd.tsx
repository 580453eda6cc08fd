/*
 * Shows what was noted about one gate entry and, beneath it, a form for the fields listed in
 * laterFields. The entry is looked up by id in GateRegister, after useRegister has asked for
 * today's entries, and the change is saved under the same _id.
 */
import { DoorOpen } from 'lucide-preact'
import { GateSchema, laterFields } from '../../../contract/library/gate.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ldatetime } from '../../core/school/helpers.ts'
import { GateRegister } from '../../core/service/caches.ts'
import { Details } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { useRegister } from './register.ts'

/** Completes an entry, as when the person leaves. */
export default function GateRecDetailUpd({ id }: { id: string }) {
  // This hook has to stay above the early return, as hooks must run in the same order at every
  // drawing.
  const { asked } = useRegister()
  const entry = GateRegister.findOne(id)
  if (!entry) return <Missing of={asked} />
  // For a 'Parent' the studentName is labelled 'Parent of:', for any other kind of person 'Student
  // Name:'.
  return (
    <Page title="Update a record" icon={DoorOpen}>
      <Details
        sparse
        of={[
          ['Staff Name:', entry.teacherName],
          ['Desc:', entry.desc],
          [entry.person === 'Parent' ? 'Parent of:' : 'Student Name:', entry.studentName],
          ['Meeting with:', entry.tomeet],
          ['Entered through Gate:', entry.gateNo],
          ['Entered at:', ldatetime(entry.creationDate)],
        ]}
      />
      <Card>
        <RecordForm
          schema={GateSchema}
          fields={laterFields}
          record={entry}
          save={change => GateRegister.update(entry._id, change)}
          after={() => slidePanel.closePanel()}
          submit="Update"
          reset="Reset"
        />
      </Card>
    </Page>
  )
}
