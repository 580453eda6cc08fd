import { MessageSquare } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import { formatDay } from '../../../contract/days.ts'
import type { Selector } from '../../../contract/query.ts'
import { displayName } from '../../core/person/session.ts'
import { formatcls, ldate, ldatet } from '../../core/school/helpers.ts'
import { WrkFlw } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { RecordCard } from '../../kit/Cards.tsx'
import { Dot } from '../../kit/Dot.tsx'

/** Requests for leave by the day on which they came: the newest first (-1), or the oldest (1). */
export const leaveRequests = (selector: Selector<StudentLeaveRequest>, order: 1 | -1) =>
  WrkFlw.find({ ...selector, type: 'studentLeave' }, { sort: { creationDate: order } })

const colours = { applied: 'orange', approved: 'lightgreen' }

interface Props {
  of: StudentLeaveRequest
  title: string
  /** Among the waiting requests of all classes, the class tells more than the status. */
  namesClass?: boolean
  /** What can be done about it. */
  actions: ComponentChildren
}

/** A student's request for leave, and what has been said about it. */
export const LeaveCard = ({ of, title, namesClass, actions }: Props) => (
  <RecordCard
    title={title}
    name={`${title}, ${formatDay(of.leaveStartDate)}`}
    status={namesClass && <Badge>{formatcls(of.cls)}</Badge>}
    actions={actions}
  >
    <p class="text-base-content/70">
      Created on {ldate(of.creationDate)}
      {of.creationBy && ` by ${of.creationBy}`}
    </p>
    <p>
      {_('clsLeaveApprovals_2', 'From')} <b>{formatDay(of.leaveStartDate)}</b> {_('clsLeaveApprovals_3', 'to')}{' '}
      <b>{formatDay(of.leaveEndDate)}</b>
    </p>
    <p>Reason: {of.leaveNote}</p>
    {of.ackNote && <p>Acknowledge note: {of.ackNote}</p>}
    {!namesClass && (
      <p class="flex items-center gap-1.5">
        {_('clsLeaveApprovals_4', 'Status')}: {of.leaveStatus} <Dot colour={colours[of.leaveStatus]} />
      </p>
    )}
    {!!of.comment?.length && (
      <div>
        <b>{_('clsLeaveApprovals_5', 'Comments')}:</b>
        {of.comment.map(({ commentedBy, comment, commentDateTime }, index) => (
          <p key={index}>
            {commentedBy} : {comment} : {_('clsLeaveApprovals_6', 'on')} {ldatet(commentDateTime)}
          </p>
        ))}
      </div>
    )}
  </RecordCard>
)

/** Of the reason and of every note. Parents tend to forget that the child is among them. */
export const readers = 'Read by the student, the parents and the school.'

export const outcome = { done: ['Done!', 'Done.'], toast: true } as const

export const askingNote = (title: string) =>
  asking.text(title, {
    text: readers,
    label: 'send a note:',
    placeholder: 'send a note',
  })

export const CommentOn = ({ _id }: StudentLeaveRequest) => (
  <ActionButton
    label="Comment"
    icon={MessageSquare}
    look="ghost"
    ask={askingNote('Add comment!')}
    run={text => call('addCommentL', _id, text, displayName())}
    {...outcome}
  />
)
