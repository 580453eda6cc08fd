import { useEffect, useRef } from 'preact/hooks'
import type { Message } from '../../contract/messages/message.ts'
import type { Asked } from '../core/service/answers.ts'
import { Messages } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { type PagedSoFar, Paginator } from '../core/work/pager.ts'
import { FeedPager } from '../kit/Pager.tsx'
import { Missing } from '../kit/states.tsx'
import { MessageCard } from './MessageCard.tsx'

/** The feed and the announcements of the school keep to the same page. */
export const myMessages = new Paginator(Messages)

interface Props {
  of: PagedSoFar<Message>
  /** The subscription that brings them. */
  asked: Asked
  /** Stands above the others on every page. */
  first?: Message
}

/** One page of published messages with their comments. */
export function MessageList({ of: paged, asked, first }: Props) {
  const list = useRef<HTMLDivElement>(null)
  const { page } = paged
  const rows = first ? [first, ...paged.rows.filter(message => message !== first)] : paged.rows
  useSubscription('getCommentsList', rows.map(message => message._id).sort())
  useSubscription('messagesApproveNew')

  const before = useRef(page)
  useEffect(() => {
    if (before.current !== page) list.current!.scrollIntoView()
    before.current = page
  }, [page])

  return (
    <div ref={list} class="grid grid-cols-1 gap-4">
      {rows.map(message => (
        <MessageCard key={message._id} of={message} />
      ))}
      {!rows.length && <Missing of={asked} />}
      <FeedPager of={paged} />
    </div>
  )
}
