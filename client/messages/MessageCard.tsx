/*
 * Shows a published message as a card with its head, body, comments and a row of actions.
 * MessageCard runs useComments once and shares the typed text and the send task between the box
 * under the comments and the Post Comment dialog. Each action is a small component that keeps its
 * own dialog or task, and who may see it is decided in the card. Liking, deleting and posting to
 * Telegram go to the service through call.
 */
import { useSignal } from '@preact/signals'
import { BellPlus, Eye, type LucideIcon, MessageCircle, PenLine, Send, ThumbsUp, Trash2 } from 'lucide-preact'
import type { ButtonHTMLAttributes } from 'preact'
import { useRef } from 'preact/hooks'
import { management } from '../../contract/access.ts'
import { mayTakeDown } from '../../contract/messages/approval.ts'
import { mayComment } from '../../contract/messages/comments.ts'
import type { Message } from '../../contract/messages/message.ts'
import { counted } from '../../contract/words.ts'
import { acting } from '../core/person/acting.ts'
import { allowed, school, usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { account, call } from '../core/service/connection.ts'
import { asking, useAction } from '../core/work/actions.ts'
import { useTask } from '../core/work/tasks.ts'
import { Dialog } from '../kit/Dialog.tsx'
import { useOpen } from '../kit/DialogButton.tsx'
import { late } from '../kit/late.tsx'
import { NoData } from '../kit/states.tsx'
import { CommentBox, CommentList, readersOfAnswer, useComments } from './Comments.tsx'
import { MessageBody } from './MessageBody.tsx'
import { calledIn, MessageHead } from './MessageHead.tsx'
import { unreadNotice, useSeen } from './seen.ts'
import { askingToTakeBack } from './takingBack.ts'

/**
 * Loaded when first drawn, which is not before someone presses Remind.
 */
const Reminder = late(() => import('./Reminder.tsx'))

/** A published message, and what its readers do with it. */
export function MessageCard({ of: message }: { of: Message }) {
  // The ref from useSeen sits on the body alone, not on the whole card with its actions and
  // comments.
  const body = useSeen(message)
  // The mark stays while the card does: reading the message must not take it away under one's eyes.
  const isNew = useRef(false)
  // With ||= the mark can turn from false to true but never back, even once the notice is no
  // longer unread.
  isNew.current ||= !!unreadNotice(message._id)
  const { published, waiting, typing, send } = useComments(message)
  // Comments start unfolded. The button that folds them shows only to those who may write, and
  // only when something is published.
  const folded = useSignal(false)
  const mayWrite = mayComment(message, acting.value, school())
  return (
    <article class="card-box grid grid-cols-1 gap-3" aria-label={calledIn(message)}>
      <MessageHead of={message} isNew={isNew.current} />
      <div ref={body} class="grid grid-cols-1 gap-3">
        <MessageBody of={message} />
      </div>
      <div class="-mx-2 flex flex-wrap justify-end border-base-300 border-t pt-1">
        <Like of={message} />
        {allowed(['admin']) && <Viewed of={message} />}
        {(message.creationId === account.value || mayTakeDown(usrRole.value, message)) && (
          <Delete of={message} comments={published.length} />
        )}
        <Remind of={message} />
        {allowed(management) && message.sms && <ToChannel text={message.sms} />}
        {mayWrite && (
          <Action icon={PenLine} onClick={() => writeComment(message, typing, send)}>
            Post Comment
          </Action>
        )}
      </div>
      {mayWrite && published.length > 0 && (
        <Action
          icon={MessageCircle}
          class="-my-2 -ml-1 justify-self-start"
          aria-expanded={!folded.value}
          onClick={() => {
            folded.value = !folded.value
          }}
        >
          Comment <Count of={published.length} />
        </Action>
      )}
      {!folded.value && <CommentList published={published} waiting={waiting} />}
      {mayWrite && <CommentBox of={message} typing={typing} send={send} />}
    </article>
  )
}

/**
 * `rest` comes after the fixed attributes, so a caller can add aria-pressed or onClick. `class` is
 * taken out first, or it would replace the common look.
 */
const Action = ({
  icon: Icon,
  class: place = '',
  children,
  ...rest
}: Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'icon'> & { icon: LucideIcon }) => (
  <button
    type="button"
    class={`btn btn-ghost gap-1 px-1 font-normal text-xs aria-pressed:text-primary sm:px-2 sm:text-sm ${place}`}
    {...rest}
  >
    <Icon size={18} class="max-sm:size-4" />
    {children}
  </button>
)

const Count = ({ of }: { of: number }) => <span class="badge badge-soft badge-sm">{of}</span>

function Like({ of: { _id, cnt = 0, likes } }: { of: Message }) {
  // likes may be missing on a message that nobody has liked, which counts as not mine.
  const mine = !!likes?.includes(account.value!)
  /** Shows before the school has counted it, and no longer when the school refuses. */
  const wanted = useSignal<boolean | undefined>(undefined)
  // Wishes first and asks afterwards: the button changes at once, and the finally block hands the
  // display back to the record whether the call succeeds or fails.
  const like = useTask(async () => {
    wanted.value = !mine
    try {
      // `mine` is the state before the press, so the same call serves both for giving a like and
      // for taking it back.
      await call('addLikes', { id: _id, userl: account.value! }, mine)
    } finally {
      wanted.value = undefined
    }
  })
  const liked = wanted.value ?? mine
  // Takes one's own like out of cnt and puts the wanted one in. With cnt 5 and no like of mine, a
  // press shows 5 + 1 - 0 = 6. When the record arrives with 6 and my like in it, 6 + 1 - 1 is
  // still 6, so nothing is counted twice.
  const count = cnt + Number(liked) - Number(mine)
  return (
    <Action icon={ThumbsUp} aria-pressed={liked} onClick={like}>
      Like {count > 0 && <Count of={count} />}
    </Action>
  )
}

/**
 * readl is the list of readers on the message itself, so opening the dialog asks the service for
 * nothing.
 */
function Viewed({ of: { readl = [] } }: { of: Message }) {
  const dialog = useOpen()
  return (
    <>
      <Action icon={Eye} onClick={dialog.open}>
        Viewed
      </Action>
      {dialog.shown && (
        <Dialog title="Viewed by!" onClose={dialog.close}>
          {readl.length ? (
            <ul class="grid gap-2">
              {readl.map(reader => (
                <li key={reader}>{reader}</li>
              ))}
            </ul>
          ) : (
            <NoData>Nobody yet</NoData>
          )}
        </Dialog>
      )}
    </>
  )
}

function Remind({ of }: { of: Message }) {
  const dialog = useOpen()
  return (
    <>
      <Action icon={BellPlus} onClick={dialog.open}>
        Remind
      </Action>
      {dialog.shown && <Reminder of={of} onClose={dialog.close} />}
    </>
  )
}

/**
 * The kinds of message that give something to a student or colleague, which goes when the message
 * is deleted.
 */
const gives = { Badge: 'badge', Reco: 'award' } as const

function Delete({ of: { _id, msgType }, comments }: { of: Message; comments: number }) {
  // Undefined for the other kinds, whatever msgType holds. The cast only lets them be looked up.
  const given = gives[msgType as keyof typeof gives]
  // filter(Boolean) drops a missing gift and a count of 0. A Badge message with comments names
  // both, joined by "and"; a plain one without comments passes no warning on.
  const withIt = [given && `the ${given} that it has given`, comments && counted(comments, 'comment')].filter(Boolean)
  const remove = useAction({
    ask: askingToTakeBack(withIt.length ? `With it you delete ${withIt.join(' and ')}.` : undefined),
    run: meant => call('msgdel1', { id: _id, userl: account.value! }, meant),
    done: ['Deleted!', 'Message has been deleted.'],
    toast: true,
  })
  return (
    <Action icon={Trash2} onClick={remove}>
      Delete
    </Action>
  )
}

async function chooseChannel() {
  // If the channels can't be fetched, the dialog still opens, with an empty list.
  const channels = await call('getListOfApi', state.school!).catch(() => ({}))
  // The service answers with an object from channel to label. The key is what gets chosen and
  // sent, the label is what people read.
  const choices = Object.entries<string>(channels).map(([value, label]) => ({ value, label }))
  const words = { placeholder: 'Select Channel', confirm: 'Send', missing: 'You need to select' }
  return asking.choice('Select Telegram Channel', choices, words)()
}

function ToChannel({ text }: { text: string }) {
  const post = useAction({
    ask: chooseChannel,
    // Gets the channel that chooseChannel ended with, since useAction hands the answer of `ask` to
    // `run`.
    run: channel => call('sendToTelegramApi', state.school!, text, channel),
    done: 'Posted to Telegram Channel',
    toast: true,
  })
  return (
    <Action icon={Send} onClick={post}>
      Send to Telegram
    </Action>
  )
}

async function writeComment(of: Message, typing: { value: string }, send: () => unknown) {
  // Starts with what already stands in the comment box, so a comment begun there can be finished
  // here.
  const text = await asking.text('Post Comment', {
    type: 'textarea',
    text: readersOfAnswer(of),
    value: typing.value,
    placeholder: 'Type your comment here...',
    confirm: 'Post!',
  })()
  // Without a text nothing is sent, and what stood in the box stays there.
  if (!text) return
  // Has to come before send, which takes no text of its own but reads this value.
  typing.value = text
  void send()
}
