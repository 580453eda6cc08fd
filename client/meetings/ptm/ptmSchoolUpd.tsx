import { state } from '../../core/person/state.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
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
