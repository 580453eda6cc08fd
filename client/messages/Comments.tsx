/*
 * Loads, lists and writes the comments on a message. useComments is the source of it all: it finds
 * the published and the waiting comments, keeps the text being typed and offers the task that
 * sends it. CommentList draws the first two, and CommentBox edits and sends the rest. The caller
 * runs the hook once and hands its parts to both, so that another way of writing, such as the
 * dialog in MessageCard, shares the same text.
 */
import type { ComponentChildren } from 'preact'
import { useId } from 'preact/hooks'
import { mayTakeDown } from '../../contract/messages/approval.ts'
import { commentOn } from '../../contract/messages/comments.ts'
import type { Message } from '../../contract/messages/message.ts'
import { displayName, usrRole } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { ldatet } from '../core/school/helpers.ts'
import { Messages, MessagesTemp } from '../core/service/caches.ts'
import { account, call } from '../core/service/connection.ts'
import { useKept } from '../core/work/entry.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { DeleteButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Photo } from '../kit/Photo.tsx'
import { Named } from '../kit/whose.tsx'
import { Typed } from './Typed.tsx'

/**
 * Without a promised _id, a waiting comment has to be keyed by its place in the list.
 */
type Comment = Omit<Message, '_id'>

/** The comments on a message: the published ones, and those of one's own that nobody has approved yet. */
export function useComments(message: Message) {
  // Kept under the message's _id, so each message has a text of its own and two open boxes don't
  // mix.
  const typing = useKept(['comment', message._id], '')
  const send = useTask(
    async () => {
      // Taken before the call, because the person may go on typing while it runs. typing.stored
      // then gets the text exactly as it was when sending began, spaces included, while the
      // service gets the trimmed one.
      const typed = typing.value
      const comment = typed.trim()
      const writer = { creationId: account.value!, creationBy: displayName() }
      // parent and comment stand after the spread, so they win over fields of the same name from
      // commentOn.
      await call('addComment', { ...commentOn(message, comment, writer, usrRole.value), parent: message._id, comment })
      typing.stored(typed)
    },
    {
      entry: typing,
      done: ['', `Your comment has been posted${shows('approvalFirst') ? ' for moderator review' : ''}`],
    },
  )
  // Oldest first, for both lists, so a conversation reads downwards.
  const order = { sort: { creationDate: 1 } } as const
  // Limited to the signed-in person by creationId: nobody sees here what others have waiting.
  // Rejected comments are dropped, as they no longer wait for anything.
  const waiting: Comment[] = MessagesTemp.find({ parent: message._id, creationId: account.value }, order).filter(
    ({ status }) => status !== 'Rejected',
  )
  return {
    published: Messages.find({ parent: message._id }, order),
    waiting,
    typing,
    send,
  }
}

export function CommentList({ published, waiting }: Pick<ReturnType<typeof useComments>, 'published' | 'waiting'>) {
  // Nothing is drawn without comments, which spares screen readers an empty list called Comments.
  if (!published.length && !waiting.length) return null
  return (
    <ul class="grid max-h-[300px] gap-3 overflow-y-auto" aria-label="Comments">
      {published.map(comment => (
        <Line key={comment._id} of={comment}>
          {(comment.creationId === account.value || mayTakeDown(usrRole.value, comment)) && (
            <DeleteButton
              bare
              label="Delete comment"
              run={() => call('msgdel1', { id: comment._id, userl: account.value! })}
              done="Comment has been deleted."
              toast
            />
          )}
        </Line>
      ))}
      {waiting.map((comment, index) => (
        <Line key={`waiting ${index}`} of={comment} waits />
      ))}
    </ul>
  )
}

/** Records list the children of a parent as code does. */
export const signatureOf = ({ msgFrom = 'NA' }: Comment) =>
  msgFrom === 'NA'
    ? ''
    : msgFrom
        .replace(/[[\]"]/g, '')
        .replaceAll(',', ', ')
        .trim()

function Line({ of, waits, children }: { of: Comment; waits?: boolean; children?: ComponentChildren }) {
  // Text that still looks like code is tidied first: '["A","B"]' becomes 'A, B'. A missing msgFrom
  // or 'NA' gives '', and then the words " as ..." are left out.
  const signature = signatureOf(of)
  return (
    <Named as="li" name={`${of.creationBy}: ${of.comment}`} class="flex gap-2">
      <Photo of={of.creationUrl} name={of.creationBy ?? ''} class="size-[30px] rounded-full text-xs" />
      <div class="min-w-0 grow text-sm">
        <Typed of={of.comment} />
        <p class="text-base-content/70 text-xs">
          <i>
            {of.creationBy}
            {signature && ` as ${signature}`} at {ldatet(of.creationDate)}
          </i>
        </p>
        {waits && <span class="badge badge-soft badge-sm">Waits for approval</span>}
      </div>
      {children}
    </Named>
  )
}

/** Said beside a comment: people tend to think that the writer alone reads it. */
export const readersOfAnswer = ({ readers }: Message) => readers && `Read by ${readers}`

type BoxProps = Pick<ReturnType<typeof useComments>, 'typing' | 'send'> & { of: Message }

export function CommentBox({ of, typing: text, send }: BoxProps) {
  const id = useId()
  // Runs for the button and for Enter alike, as both submit the form. Without preventDefault the
  // browser would send the form itself and load the page anew.
  const post = (event: Event) => {
    event.preventDefault()
    // Three cases: ' hi ' is sent, '   ' brings the hint, and an empty box does nothing at all.
    if (text.value.trim()) void send()
    else if (text.value) toast.info('You need to enter something before posting')
  }
  return (
    <form class="field" onSubmit={post}>
      <label for={id} class="sr-only">
        Write Comment...
      </label>
      <div class="flex gap-2">
        <input
          id={id}
          class="input"
          aria-describedby={`${id}-readers`}
          placeholder="Write Comment..."
          autocomplete="off"
          value={text.value}
          onInput={event => {
            // Writes straight into the kept text, which is where send reads from.
            text.value = event.currentTarget.value
          }}
        />
        <Button type="submit" look="soft" busy={send.busy}>
          Post!
        </Button>
      </div>
      <p id={`${id}-readers`} class="text-base-content/70 text-xs">
        {readersOfAnswer(of)}
      </p>
    </form>
  )
}
