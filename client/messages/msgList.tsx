/*
 * Draws one page of messages from the shared `feed` value, which holds the scope, the filter and a
 * message to open. The same values go two ways: to the service as a subscription with a limit that
 * can grow, and to the cache as a query made by `listed`. The result of the query goes to both the
 * pager and the list.
 */
import { Funnel, MessageSquare } from 'lucide-preact'
import { acting } from '../core/person/acting.ts'
import { allowed } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'
import { Messages } from '../core/service/caches.ts'
import { account } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { further } from '../core/work/pager.ts'
import { useOpen } from '../kit/DialogButton.tsx'
import { late } from '../kit/late.tsx'
import { Page } from '../kit/Page.tsx'
import { FeedPager } from '../kit/Pager.tsx'
import { feed, listed } from './feed.ts'
import { MessageList, myMessages } from './MessageList.tsx'

const Filter = late(() => import('./Filter.tsx'))

/**
 * Both the subscription and the query start from this number. With `further` at 40 the service is
 * asked for 100.
 */
const first = 60

/** The published messages of the school, or of the class in context, with the newest first. */
export default function MsgList() {
  const { ofClass, opened, filter } = feed.value
  const choosing = useOpen()
  // The filter is spread last, so a key of its own would replace one of the same name above it.
  const asked = useSubscription('messages', {
    cls: ofClass ? state.class : undefined,
    role: acting.value,
    limit: first + further.value,
    ...filter,
  })
  // Asked for by itself, since it may be older than the newest 60 or fall outside of the filter.
  useSubscription('messagesID', opened)
  const paged = myMessages.find(listed(feed.value, state.school!, state.class, account.value!), {
    itemsPerPage: 20,
    first,
    sort: { creationDateChg: -1 },
  })
  return (
    <Page
      title={_('msglist_1', 'Messages')}
      icon={MessageSquare}
      about={ofClass && formatcls(state.class)}
      actions={
        // On a phone all of it has to fit beside the title.
        <div class="-mr-2 flex flex-wrap items-center justify-end text-sm">
          <FeedPager of={paged} />
          {allowed(['superApprover', 'admin', 'teacher']) && (
            <button
              type="button"
              class={`btn btn-ghost btn-square ${filter.mtype === 'Clear' ? 'text-base-content/70' : 'text-error'}`}
              aria-label="Filter Message"
              onClick={choosing.open}
            >
              <Funnel size={20} />
            </button>
          )}
        </div>
      }
    >
      {choosing.shown && <Filter onClose={choosing.close} />}
      <MessageList first={Messages.findOne(opened)} of={paged} asked={asked} />
    </Page>
  )
}
