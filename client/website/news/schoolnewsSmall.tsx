/*
 * Shows the current newsletter above a list of archived ones, each opened in a dialog from a
 * button that bears its description. The current text comes from the session's school and the
 * archive from SchoolOther, so each card has a subscription of its own and reports its own state
 * when empty.
 */
import { Newspaper } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { CurrentNewsletter, Newsletter } from './Newsletter.tsx'

/** The current newsletter, and the earlier ones. */
export default function SchoolnewsSmall() {
  const current = useSubscription('schoolA')
  const archive = useSubscription('newsArch', state.school)
  // Newest first, and narrowed to newsletters of this school by type and schoolID. The field is
  // spelt differently from the schoolId of the news records.
  const archived = SchoolOther.find({ type: 'newsletter', schoolID: state.school }, { sort: { createdDt: -1 } })
  return (
    <Page title={_('schoolnews_0', 'School Newsletter')} icon={Newspaper}>
      <Card>
        <CurrentNewsletter asked={current} />
      </Card>
      <Card title="Archived Newsletters">
        {!archived.length && <Missing of={archive} />}
        <ul class="flex flex-wrap gap-2">
          {archived.map(({ _id, desc, content }) => (
            <li key={_id}>
              <DialogButton light wide look="soft" class="wrap-anywhere h-auto min-h-10" label={desc} title={desc}>
                {() => <Newsletter of={content} />}
              </DialogButton>
            </li>
          ))}
        </ul>
      </Card>
    </Page>
  )
}
