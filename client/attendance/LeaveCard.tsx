/*
 * Holds what the leave lists of a class and of a student share: the query for requests, the card
 * with its grid, and the buttons that ask for a note first. A list reads its requests with
 * leaveRequests, renders a LeaveCard for each and passes in its own buttons as actions. useNote
 * joins such a button to the question and to the task that sends the text.
 */
import { MessageSquare } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { StudentLeaveRequest } from '../../contract/attendance/leave.ts'
import type { Selector } from '../../contract/query.ts'
import { WrkFlw } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { ldate, ldatet, lday } from '../core/helpers.ts'
import { ask } from '../core/notices.ts'
import { displayName } from '../core/session.ts'
import { useTask } from '../core/tasks.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Dot } from '../kit/Dot.tsx'

/** Requests for leave by the day on which they came: the newest first (-1), or the oldest (1). */
export const leaveRequests = (selector: Selector, order: 1 | -1) =>
  WrkFlw.find({ ...selector, type: 'studentLeave' }, { sort: { creationDate: order } }).flatMap(request =>
    request.type ? request : [],
  )

export const LeaveCards = ({ children }: { children: ComponentChildren }) => (
  <div class="@container">
    <div class="grid @xl:grid-cols-2 items-start gap-3">{children}</div>
  </div>
)

/**
 * The keys are the values of leaveStatus. A further status needs its colour here, or the dot gets
 * undefined.
 */
const colours = { applied: 'orange', approved: 'lightgreen' }

interface Props {
  of: StudentLeaveRequest
  title: string
  /** What can be done about it. */
  actions: ComponentChildren
}

/** A student's request for leave, and what has been said about it. */
export const LeaveCard = ({ of, title, actions }: Props) => (
  <article class="card-box wrap-anywhere grid gap-1.5 text-sm" aria-label={title}>
    <h2 class="font-semibold text-base">{title}</h2>
    <p class="text-base-content/70">Created on {ldate(of.creationDate)}</p>
    <p>
      {_('clsLeaveApprovals_2', 'From')} <b>{lday(of.leaveStartDate)}</b> {_('clsLeaveApprovals_3', 'to')}{' '}
      <b>{lday(of.leaveEndDate)}</b>
    </p>
    <p>Reason: {of.leaveNote}</p>
    {of.ackNote && <p>Acknowledge note: {of.ackNote}</p>}
    <p class="flex items-center gap-1.5">
      {_('clsLeaveApprovals_4', 'Status')}: {of.leaveStatus} <Dot colour={colours[of.leaveStatus]} />
    </p>
    {!!of.comment?.length && (
      <div>
        <b>{_('clsLeaveApprovals_5', 'Comments')}:</b>
        {of.comment.map(({ commentedBy, comment, commentDateTime }, place) => (
          <p key={place}>
            {commentedBy} : {comment} : {_('clsLeaveApprovals_6', 'on')} {ldatet(commentDateTime)}
          </p>
        ))}
      </div>
    )}
    <footer class="flex flex-wrap justify-end gap-1">{actions}</footer>
  </article>
)

/**
 * Handed to useTask here and by the delete button of the student's list, so that both report in
 * the same words.
 */
export const outcome = { done: 'Done.', failed: 'Problem : ' }

/** For a button that asks for a note and sends it. Without one nothing happens. */
export function useNote(title: string, send: (note: string) => Promise<unknown>) {
  const sending = useTask(send, outcome)
  // Shaped like the props of Button, so that a caller can spread the result straight into one.
  return {
    busy: sending.busy,
    async onClick() {
      const question = { label: 'send a note:', placeholder: 'send a note' }
      // When ask gives no list of answers, the empty one stands in and the note becomes an empty
      // text.
      const [note = ''] = (await ask({ title, inputs: [question], cancel: 'Cancel' })) ?? []
      // Blank input sends nothing, and ' ok ' goes out as 'ok'. Waiting for the task keeps onClick
      // pending until the sending is over.
      if (note.trim()) await sending(note.trim())
    },
  }
}

/**
 * Takes a whole request though it needs only the _id, so that a list can spread its request into
 * it.
 */
export function CommentOn({ _id }: StudentLeaveRequest) {
  const comment = useNote('Add comment!', text => call('addCommentL', _id, text, displayName()))
  return (
    <Button look="ghost" {...comment}>
      <MessageSquare size={18} /> Comment
    </Button>
  )
}
