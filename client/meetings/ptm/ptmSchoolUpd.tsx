import { SchoolPtm } from '../../core/caches.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { meetingForm } from './forms.ts'

export default function PtmSchoolUpd() {
  useSubscription('ptmSchoolList')
  return (
    <Page title="Edit PTM">
      <RecordForm
        {...meetingForm}
        record={SchoolPtm.findOne({ _id: state.ssele, recType: 'Main' })}
        submit="Update"
        save={(change, { _id }) => SchoolPtm.update(_id, change)}
      />
    </Page>
  )
}
