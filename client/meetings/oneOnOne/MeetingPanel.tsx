/*
 * Shows one meeting with its facts and, if a keeper is given, the means to edit or delete it. The
 * panel knows no cache itself: changes go through keptIn, so the same panel serves meetings with
 * students and with employees. Without a keeper the title changes and the notes are shown as text
 * to read. MeetingPanel chooses between these, Changes holds the form, and Delete decides whether
 * removal is possible.
 */
import { Trash2 } from 'lucide-preact'
import type { Change } from '../../../contract/change.ts'
import { type Meeting, MeetingSchema, meetingProblem } from '../../../contract/meetings/oneOnOne.ts'
import { withId } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ldatet } from '../../core/school/helpers.ts'
import type { Asked } from '../../core/service/answers.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Details, Texts } from '../../kit/Details.tsx'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Html } from '../../kit/Html.tsx'
import { OutsideLink } from '../../kit/OutsideLink.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { appointment } from './forms.ts'

/**
 * Whoever opens the panel supplies the place where the meeting is stored. Both methods take the
 * meeting's _id and report their end through the promise.
 */
interface Keeper {
  update(id: string, change: Change<Meeting>): Promise<void>
  remove(id: string): Promise<void>
}

interface Props {
  /**
   * Undefined if no such meeting was found, in which case the panel shows 'No Record found' or the
   * state of the subscription.
   */
  meeting: Meeting | undefined
  /** The student or employee whom it is about. */
  name: string
  /** Who reads the notes beside those who keep them. */
  readers: string
  /**
   * While this is busy, the meeting stays hidden even if it is at hand, so the form is first drawn
   * when the answer has come.
   */
  asked: Asked
  /** Without it the meeting can only be read. */
  keptIn: Keeper | undefined
}

/** One meeting with a student or an employee: to read, move, complete or delete. */
export const MeetingPanel = ({ meeting, name, readers, asked, keptIn }: Props) => (
  <Page title={keptIn ? 'Update Meeting Info' : 'Meeting Info'}>
    {meeting && !asked.busy ? (
      <>
        <Details
          sparse
          of={[
            ['Name', name],
            ['Meeting Scheduled for', ldatet(meeting.startDtTime)],
            ['Meeting with', withId(meeting.creationBy, meeting.creationId, 'Id:')],
            ['Meeting Info', meeting.meetInfo],
            ['Meeting URL', meeting.meetingURL && <OutsideLink to={meeting.meetingURL} />],
            ['Status', meeting.status],
          ]}
        />
        {keptIn ? (
          <Changes meeting={meeting} readers={readers} keptIn={keptIn} />
        ) : (
          <Texts of={[['Meeting notes and actions', meeting.notes && <Html key="notes" of={meeting.notes} />]]} />
        )}
      </>
    ) : (
      <Missing of={asked}>No Record found</Missing>
    )}
  </Page>
)

/**
 * The question about a past time comes only if the meeting isn't completed, its start has changed
 * and the new start has gone by. Moving it from tomorrow to yesterday asks; editing the notes of
 * yesterday's meeting doesn't. The plus signs turn the dates into numbers, because two Date
 * objects with the same time would still count as different.
 */
const Changes = ({ meeting, readers, keptIn }: { meeting: Meeting; readers: string; keptIn: Keeper }) => (
  <>
    <div>
      <Delete of={meeting} keptIn={keptIn} />
    </div>
    <Card title="Edit Details">
      <RecordForm
        schema={MeetingSchema}
        record={meeting}
        fields={[...appointment, 'status', 'notes']}
        refuse={meetingProblem}
        looks={{ notes: { hint: readers } }}
        // Both sides are told of another time at once.
        ask={({ startDtTime, status }, before) =>
          status !== 'Completed' &&
          +startDtTime !== +before.startDtTime &&
          startDtTime < new Date() &&
          asking.sure(`In the past: ${ldatet(startDtTime)}.`, 'Yes, it was then')
        }
        save={change => keptIn.update(meeting._id, change)}
        submit="Update"
        reset="Reset"
        done="Noted. "
      />
    </Card>
  </>
)

/**
 * A completed meeting keeps its button, but pressing it only shows an error. The status is that of
 * the stored meeting, so choosing 'Completed' in the form has no effect here until it is saved.
 * For other meetings the panel closes after the removal, as its subject is gone.
 */
const Delete = ({ of, keptIn }: { of: Meeting; keptIn: Keeper }) =>
  of.status === 'Completed' ? (
    <FaceButton
      label="Delete Meeting"
      icon={Trash2}
      look="soft"
      onClick={() => toast.error('Cannot delete', 'Error!')}
    />
  ) : (
    <DeleteButton
      label="Delete Meeting"
      look="soft"
      warning="You should not delete if there are meetings notes. You will not be able to recover this!"
      run={() => keptIn.remove(of._id)}
      done="It has been deleted."
      after={() => slidePanel.closePanel()}
    />
  )
