/*
 * Subscribes to one student meeting by its id and hands the cached record to MeetingPanel,
 * together with the collection that keeps it.
 */
import { withId } from '../../../contract/words.ts'
import { state } from '../../core/person/state.ts'
import { hiddenHere } from '../../core/school/features.ts'
import { OneOnOne } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { MeetingPanel } from './MeetingPanel.tsx'

export default function OneMainUpd({ id }: { id: string }) {
  const asked = useSubscription('oneononeRec', state.school, id)
  const meeting = OneOnOne.findOne(id)
  // A text from hiddenHere takes precedence; the sentence about the family is used only when it
  // returns null or undefined.
  return (
    <MeetingPanel
      meeting={meeting}
      name={withId(meeting?.studentName, meeting?.studentId, 'Id:')}
      readers={hiddenHere('reviews') ?? 'The family can read this as soon as the meeting is completed.'}
      asked={asked}
      keptIn={OneOnOne}
    />
  )
}
