/*
 * Shows the form for a new parent-teacher meeting and inserts the result.
 */
import { state } from '../../core/person/state.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { meetingForm } from './forms.ts'

export default function PtmSchoolIns() {
  // recType and schoolID follow the spread, so they win over form values; the lists find meetings
  // by both.
  return (
    <Page title="Add PTM">
      <RecordForm
        {...meetingForm}
        about={[state.school]}
        submit="Insert"
        save={meeting => SchoolPtm.insert({ ...meeting, recType: 'Main', schoolID: state.school })}
      />
    </Page>
  )
}
