/*
 * Lists the unread in-app notices on a card, ten at a time. Each notice becomes a line, and
 * addressOf decides what pressing it does: with an address it is a link, otherwise a button that
 * only marks the notice as read. Both ways go through markRead, while the bin beside the line
 * updates the notice directly. The list is drawn from the Notifications cache and holds no copy of
 * its own.
 */
import { useSignal } from '@preact/signals'
import { Trash2 } from 'lucide-preact'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { noticePages } from '../../contract/messages/notice.ts'
import { isOfMessage } from '../../contract/messages/ofMessage.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { ldate } from '../core/school/helpers.ts'
import { Notifications } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Card } from '../kit/Page.tsx'
import { asRead, markRead } from './seen.ts'

const atOnce = 10

/** The newest messages that the signed-in person has yet to read. */
export function Hello() {
  // Grows by ten with each press: of 23 unread notices 10 show, then 20, then all, and the button
  // goes.
  const shown = useSignal(atOnce)
  // Finds all unread ones, newest first. The badge counts the whole result, not just the lines on
  // show.
  const unread = Notifications.find({ courier: 'inAppMsg', read: false }, { sort: { timestamp: -1 } })
  return (
    <Card
      title={
        <span class="flex flex-wrap items-center gap-2">
          {_('notifications_0', 'New Messages')}
          {unread.length > 0 && <span class="badge badge-error badge-sm text-white">{unread.length}</span>}
          <a class="link link-primary ml-auto font-normal text-sm" href="/msglist/Clear">
            Click for all Msgs
          </a>
        </span>
      }
    >
      {unread.length ? (
        <>
          <ul class="-mx-2">
            {unread.slice(0, shown.value).map(notice => (
              <Line key={notice._id} notice={notice} />
            ))}
          </ul>
          {unread.length > shown.value && (
            <Button look="ghost" class="justify-self-start" onClick={() => (shown.value += atOnce)}>
              Load more..
            </Button>
          )}
        </>
      ) : (
        <p class="text-base-content/70">{_('notifications_1', 'No New Messages')}</p>
      )}
    </Card>
  )
}

/** Where it leads: to its message, or to the page that shows what it tells of. */
function addressOf(notice: InAppNotice) {
  // A notice may come without a post. Then msgid is '' and opens is undefined, so unless it
  // belongs to a message it has no address.
  const { msgid = '', opens } = notice.data.post ?? {}
  if (isOfMessage(notice)) return `/msglist/One/?id=${encodeURIComponent(msgid)}`
  if (!opens) return undefined
  // What is left in `about` after page and record are taken out travels along as further details
  // of the link.
  const { page, record, ...about } = opens
  const path = noticePages[page]
  // The record goes into the path if that has a place for it, and among the other details if not.
  // A page with :record therefore relies on opens.record being there.
  return path.includes(':record') ? linkTo(path, record!, about) : linkTo(path, { ...about, record })
}

function Line({ notice }: { notice: InAppNotice }) {
  // The fallback keeps a notice without a post from breaking the list: its line is empty but can
  // still be removed.
  const { cdate, from, msg } = notice.data.post ?? { msg: '' }
  // Also decides how much text shows. A notice that leads somewhere is cut to six lines, as the
  // rest can be read there; one that leads nowhere shows whole.
  const address = addressOf(notice)
  const content = (
    <>
      <span class={`whitespace-pre-line ${address ? 'line-clamp-6' : ''}`}>{msg}</span>
      {cdate && (
        <small class="text-base-content/70">
          {ldate(cdate)}
          {from && ` - from ${from}`}
        </small>
      )}
    </>
  )
  const look = 'grid min-w-0 grow rounded-field px-2 py-1.5 text-left hover:bg-base-200'
  return (
    <li class="flex items-center">
      {address ? (
        <a class={look} href={address} onClick={() => markRead(notice)}>
          {content}
        </a>
      ) : (
        <button
          type="button"
          class={look}
          onClick={() => {
            // There is no page to go to, so the toast explains what the press has done.
            markRead(notice)
            toast.info('removing message from list', 'Info')
          }}
        >
          {content}
        </button>
      )}
      <ActionButton
        icon={Trash2}
        bare
        label={`Remove from the list: ${msg}`}
        run={() => Notifications.update(notice._id, asRead)}
        done={['Info', 'Removed from the list']}
        failed=""
        toast
      />
    </li>
  )
}
