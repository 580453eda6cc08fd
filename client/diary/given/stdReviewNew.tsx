/*
 * Shows a student's latest reviews below a button that opens the meeting notes panel. StudentPage
 * provides the student and Newest the list.
 */
import { FileText, MessageSquareText } from 'lucide-preact'
import { withId } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { _ } from '../../core/texts/index.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Newest } from './Newest.tsx'

/**
 * Asks for the same kind of record as the last list on the badges page, but through a different
 * subscription, so a change to one doesn't reach the other. The panel gets the student's `_id` to
 * work with and a ready-made name to display.
 */
export default function StdReviewNew() {
  return (
    <StudentPage title={_('stdReviews_0', 'Reviews')} icon={MessageSquareText}>
      {({ _id: id, studentID, studentName }) => (
        <>
          <FaceButton
            look="soft"
            class="justify-self-start"
            icon={FileText}
            label="View Meeting Notes"
            onClick={() => slidePanel.showPanel('oneMainViewStd', { id, name: withId(studentName, studentID, 'Id:') })}
          />
          <Newest msgType="InternalDiary" by="studentotherApprR" title={_('stdBadges_9', 'Reviews/Feedback Given')} />
        </>
      )}
    </StudentPage>
  )
}
