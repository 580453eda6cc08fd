/*
 * Shows a waiting message through the same head and body whatever its kind, and adds a comment
 * block below only when the record has a `comment`. Such a record carries the subject and text of
 * the message commented on beside the comment itself, and PendingComment sets both out.
 */
import type { Message } from '../../contract/messages/message.ts'
import { ldatet } from '../core/school/helpers.ts'
import { Html } from '../kit/Html.tsx'
import { signatureOf } from './Comments.tsx'
import { MessageBody } from './MessageBody.tsx'
import { MessageHead } from './MessageHead.tsx'
import { Typed } from './Typed.tsx'

/** A message or comment that waits, as its readers would see it. */
export const PendingMessage = ({ of: message }: { of: Message }) => (
  <>
    <MessageHead of={message} />
    <MessageBody of={message} />
    {message.comment && <PendingComment of={message} />}
  </>
)

function PendingComment({ of }: { of: Message }) {
  // Both bylines below use this one pair. An empty signature drops the " as ..." part of the
  // first.
  const [posted, signature] = [ldatet(of.creationDate), signatureOf(of)]
  return (
    <div class="wrap-anywhere grid gap-2">
      <p>Comment for Message with Subject - {of.msgSubject}</p>
      <i class="text-base-content/70 text-sm">
        comment posted on {posted} by {of.creationBy}
        {signature && ` as ${signature}`}
      </i>
      <Html of={of.message} class="border-base-300 border-l-4 pl-3" />
      <h3 class="font-semibold">Comment :</h3>
      <Typed of={of.comment} />
      {of.readers && <p class="font-medium text-sm">Read by {of.readers} once it is approved</p>}
      <i class="text-base-content/70 text-sm">
        was posted on {posted} by {of.creationBy} {signature}
      </i>
    </div>
  )
}
