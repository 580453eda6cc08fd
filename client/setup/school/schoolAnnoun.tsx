/*
 * Lets the school's newsletter be edited, archived under a title, and looked up again later. The
 * current text is a field of the school's record, while archived ones are separate SchoolOther
 * records of type 'newsletter'. Editing goes through the school form, archiving through a server
 * call, and deleting through the cache.
 */
import { Archive, Eye, Newspaper } from 'lucide-preact'
import type { SchlNewsletter } from '../../../contract/setup/newsletters.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Html } from '../../kit/Html.tsx'
import { SchoolPage, SchoolText } from './SchoolPage.tsx'

/** The current newsletter, and the earlier ones. */
export default function SchoolAnnoun() {
  const asked = useSubscription('newsArch', state.school)
  // Newest first. The subscription's state is handed to the cards along with this list.
  const news = SchoolOther.find({ type: 'newsletter', schoolID: state.school }, { sort: { createdDt: -1 } })
  // The title typed into the question is all that is sent. Changes in the form that are not yet
  // saved are therefore not part of the call.
  const archive = (
    <ActionButton
      label="Archive Current"
      icon={Archive}
      look="soft"
      ask={asking.text('Give a title to the archive', { text: 'It keeps the newsletter that everybody reads now.' })}
      run={title => call('newsArch', title)}
      done={['Archived!', 'Newsletter Archived.']}
    />
  )
  return (
    <SchoolPage title="School Newsletter" icon={Newspaper} actions={archive}>
      {of => (
        <>
          <SchoolText of={of} field="announce" />
          <h2 class="font-semibold">Archived Newsletters</h2>
          <Cards of={news} asked={asked} empty="No newsletter is archived yet.">
            {one => <Archived of={one} />}
          </Cards>
        </>
      )}
    </SchoolPage>
  )
}

/**
 * The content is given to the dialog as a function, so it is built when the dialog calls for it
 * and not for every card in the list. The delete button is drawn only for those allowed as admin.
 */
const Archived = ({ of }: { of: SchlNewsletter }) => (
  <RecordCard
    title={of.desc}
    actions={
      <>
        <DialogButton label="View" icon={Eye} look="ghost" title={of.desc} light wide>
          {() => <Html of={of.content} />}
        </DialogButton>
        {allowed(['admin']) && (
          <DeleteButton run={() => SchoolOther.remove(of._id)} done="Newsletter has been deleted." />
        )}
      </>
    }
  >
    <p class="text-base-content/70">{ldate(of.createdDt)}</p>
  </RecordCard>
)
