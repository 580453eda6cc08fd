/*
 * Shows the form for an existing parent-teacher meeting and saves the change to the cached
 * collection.
 */
import { SchoolPtm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { meetingForm } from './forms.ts'

export default function PtmSchoolUpd({ id }: { id: string }) {
  useSubscription('ptmSchoolList')
  // The record is undefined until the subscription has brought it. The update takes its _id from
  // the record that the form hands back.
  return (
    <Page title="Edit PTM">
      <RecordForm
        {...meetingForm}
        record={SchoolPtm.findOne({ _id: id, recType: 'Main' })}
        submit="Update"
        save={(change, { _id }) => SchoolPtm.update(_id, change)}
      />
    </Page>
  )
}
