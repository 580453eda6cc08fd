import { MessageSquareText } from 'lucide-preact'
import { ldate } from '../../core/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Notes, RowContent, row } from './NoteParts.tsx'

/** Stands to the left of an open review note. */
export default function StdReviews() {
  return (
    <StudentPage title={_('stdReviews_0', 'Reviews')} icon={MessageSquareText}>
      <Notes of="Review">
        {({ _id, msgSubject, creationDate }) => (
          <a class={row} href={`/stdShowreview/${_id}`}>
            <RowContent title={msgSubject}>
              {_('stdReviews_2', 'Review created on')} {ldate(creationDate)}
            </RowContent>
          </a>
        )}
      </Notes>
    </StudentPage>
  )
}
