/*
 * Shows the announcements of the school: a subscription asks for them and a query on the cache
 * lists them, both starting from 40.
 */
import { Megaphone } from 'lucide-preact'
import { state } from '../core/person/state.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { further } from '../core/work/pager.ts'
import { Page } from '../kit/Page.tsx'
import { MessageList, myMessages } from './MessageList.tsx'

const first = 40

/** The messages to the whole school, with the newest first. */
export default function SchlAnnounce() {
  const asked = useSubscription('messagesAnnounce', { limit: first + further.value })
  // The cache may hold messages from other pages too, so the query itself narrows them to this
  // school and to those without a parent.
  const paged = myMessages.find({ parent: null, msgSchool: state.school }, { sort: { creationDateChg: -1 }, first })
  return (
    <Page title={_('schlAnnounce_0', 'Announcements & Notifications')} icon={Megaphone}>
      <MessageList of={paged} asked={asked} />
    </Page>
  )
}
