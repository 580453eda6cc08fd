/*
 * Lists the student's review notes as buttons. A click opens the note in a slide panel by its id,
 * where the awards list follows a link instead. A note without a subject is titled "Review".
 */
import { MessageSquareText } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ldate } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Notes, RowContent, row } from './NoteParts.tsx'

/**
 * The panel's name and the `record` key must match the screen and the prop it takes.
 */
const open = (id: string) => slidePanel.showPanel('stdShowreview', { record: id })

/** Stands to the left of an open review note. */
export default function StdReviews() {
  return (
    <StudentPage title={_('stdReviews_0', 'Reviews')} icon={MessageSquareText}>
      <Notes of="Review">
        {({ _id, msgSubject, creationDate }) => (
          <button type="button" class={row} onClick={() => open(_id)}>
            <RowContent title={msgSubject ?? 'Review'}>
              {_('stdReviews_2', 'Review created on')} {ldate(creationDate)}
            </RowContent>
          </button>
        )}
      </Notes>
    </StudentPage>
  )
}
