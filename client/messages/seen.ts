import { useEffect, useRef } from 'preact/hooks'
import type { Message } from '../../contract/messages/message.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { Notifications } from '../core/service/caches.ts'
import { account, question } from '../core/service/connection.ts'

/** Whose reading of which message the school has been told since the page was loaded. */
const reported = new Set<string>()

/** Kinds that nobody has to have read. */
const unreported = ['Mail', 'Absent']

export const unreadNotice = (id: string) =>
  Notifications.find({ courier: 'inAppMsg', read: false, 'data.post.msgid': id })[0]

export const asRead = { set: { read: true, media: { onsite: { sent: true } } } }

/** For whoever only reads, and has asked for nothing: where it fails, the notice waits for the next reading. */
export const markRead = (notice: InAppNotice) => Notifications.note(notice._id, asRead).catch(console.warn)

function markSeen({ _id, msgType = '' }: Message) {
  const receipt = `${account.value} ${_id}`
  if (!reported.has(receipt) && !unreported.includes(msgType)) {
    reported.add(receipt)
    // Told again the next time that the message is in view.
    question('updWhoRead', { id: account.value!, mid: _id }).catch(() => reported.delete(receipt))
  }
  const notice = unreadNotice(_id)
  if (notice) void markRead(notice)
}

/** Half of it, or as much as half of the screen holds. */
const isInView = ({ intersectionRatio, intersectionRect, rootBounds }: IntersectionObserverEntry) =>
  intersectionRatio >= 0.5 || intersectionRect.height >= (rootBounds?.height ?? innerHeight) / 2

/** How long something stays in view before it counts as seen, rather than scrolled past. */
const glance = 700

/** For the element that shows a message: marks the message as read once a person has seen it. */
export function useSeen(message: Message) {
  const element = useRef<HTMLDivElement>(null)
  // Of a new comment there is one while the message is being read.
  const isNews = !!unreadNotice(message._id)
  useEffect(() => {
    let timer = 0
    const observer = new IntersectionObserver(
      entries => {
        clearTimeout(timer)
        if (isInView(entries.at(-1)!)) timer = window.setTimeout(() => markSeen(message), glance)
      },
      { threshold: [0.1, 0.25, 0.5, 0.75, 1] },
    )
    observer.observe(element.current!)
    return () => {
      clearTimeout(timer)
      observer.disconnect()
    }
  }, [message._id, isNews])
  return element
}
