/*
 * Records one family's visit to a parent-teacher meeting. The page waits for the attendance
 * record, then Visit shows the student's details and a form over that record. On saving, the
 * change passes through withOwnRemarks before it reaches the collection, and the panel closes
 * afterwards.
 */
import { type SchoolPtmAttendance, VisitSchema } from '../../../contract/meetings/ptm.ts'
import { withheld } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ownLists } from '../../core/person/own.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { posted } from './forms.ts'
import { withOwnRemarks } from './remarks.ts'

/** Whether a student's family came, who did, and what the teachers remarked. */
export default function PtmSchoolUpdAns({ id }: { id: string }) {
  const asked = useSubscription('ptmSchoolUpdAns', id)
  const record = SchoolPtm.findOne({ _id: id, recType: 'Student' })
  // A record alone isn't enough: another subscription may have put it in the cache already, so the
  // form also waits for asked.ready. The key gives each record its own Visit, so that entries for
  // one student don't stay in the form of the next.
  return (
    <Page title={_('ptmSchoolUpdAns_1', 'Update Status')}>
      {record && asked.ready ? <Visit key={record._id} of={record} /> : <Missing of={asked} />}
    </Page>
  )
}

function Visit({ of: record }: { of: SchoolPtmAttendance }) {
  // teach can be absent when no teacher has remarked yet; the save then hands withOwnRemarks an
  // empty list.
  const { _id, studentName, studentID, teach } = record
  // Only a null or absent contactList shows as withheld; an empty one stays as it is. A new remark
  // starts with the user's own empId as teacherID, if ownLists() has one.
  return (
    <>
      <h2 class="font-semibold">
        {studentName} ({studentID})
      </h2>
      <Details
        sparse
        of={[
          [_('ptmSchoolUpdAns_2', 'Class'), record.mainClass],
          [_('ptmSchoolUpdAns_3', 'Other'), record.otherGroups],
          [_('ptmSchoolUpdAns_4', 'Contact'), record.contactList ?? withheld],
        ]}
      />
      <RecordForm
        schema={VisitSchema}
        record={record}
        looks={{
          reportTime: { label: _('ptmSchoolUpdAns_5', 'Reported Time') },
          ptcAttend: { label: _('ptmSchoolUpdAns_6', 'Attended PTC ?') },
          whoAttend: { label: _('ptmSchoolUpdAns_7', 'Who has come for the meeting?') },
          guardian: { label: _('ptmSchoolUpdAns_8', 'Please mention Guardian, if accompanied') },
          'teach.teacherID': { start: ownLists()?.empId },
          whoApp: { label: _('ptmSchoolUpdAns_9', 'Mobile App is installed on') },
        }}
        submit={_('ptmSchoolUpdAns_10', 'Update')}
        save={change => SchoolPtm.update(_id, withOwnRemarks(change, teach ?? []))}
        after={() => slidePanel.closePanel()}
        {...posted}
      />
    </>
  )
}
