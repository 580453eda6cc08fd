/*
 * Shows the school's current newsletter in a scrolling box of fixed height. The text itself is
 * read from the session's school; the subscription's state is passed along for when there is no
 * text.
 */
import { Newspaper } from 'lucide-preact'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { ScrollBox } from '../../kit/ScrollBox.tsx'
import { CurrentNewsletter } from './Newsletter.tsx'

/** The current newsletter alone. */
export default function Schoolnews() {
  const asked = useSubscription('schoolA')
  return (
    <Page title="School Newsletter" icon={Newspaper}>
      <Card>
        <ScrollBox label="Newsletter" class="h-145">
          <CurrentNewsletter asked={asked} />
        </ScrollBox>
      </Card>
    </Page>
  )
}
