/*
 * Subscribes to one staff meeting by its id and hands the cached record to MeetingPanel.
 */
import { withId } from '../../../contract/words.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { OneOnOneStaff } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { MeetingPanel } from './MeetingPanel.tsx'

export default function OneMainStaffUpd({ id }: { id: string }) {
  const asked = useSubscription('oneononeStaffRec', state.school, id)
  const meeting = OneOnOneStaff.findOne(id)
  // For a meeting about the user, keptIn is undefined and the panel gets no collection; for others
  // it gets OneOnOneStaff. Before the record arrives, staffIdKey counts as undefined.
  const isAboutOneself = meeting?.staffIdKey === ownEmployee()
  return (
    <MeetingPanel
      meeting={meeting}
      name={withId(meeting?.staffName, meeting?.staffId, 'Id:')}
      readers="The employee can read this as soon as the meeting is completed."
      asked={asked}
      keptIn={isAboutOneself ? undefined : OneOnOneStaff}
    />
  )
}
