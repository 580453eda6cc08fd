/*
 * Lists the open leave requests of one class, the oldest first, with buttons to approve each or
 * comment on it. Requests and students arrive by separate subscriptions and are joined here by the
 * student's id. Once a request's status is no longer 'applied', it falls out of the query and so
 * out of the list.
 */
import { ThumbsUp } from 'lucide-preact'
import type { StudentLeaveRequest } from '../../contract/attendance/leave.ts'
import { Student } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { displayName } from '../core/session.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { Button } from '../kit/Button.tsx'
import { Loading, NoData } from '../kit/states.tsx'
import { CommentOn, LeaveCard, LeaveCards, leaveRequests, useNote } from './LeaveCard.tsx'

/** The leave that students of the class in context ask for, until somebody approves it. */
export function ClsLeaveApprovalsExt() {
  const requested = useSubscription('studLvRqsts', state.sklweb, state.class)
  const known = useSubscription('studentsbasic', state.class)
  const waiting = { schoolID: state.sklweb, cls: state.class, leaveStatus: 'applied' }
  // A request is left out until its student is in the cache, because the card's title needs the
  // student's number and name.
  const requests = leaveRequests(waiting, 1).flatMap(request => {
    const student = Student.findOne(request.studentID)
    return student ? { request, student } : []
  })
  // Loading shows only while a class is chosen and at least one subscription is pending; without a
  // class there is nothing to wait for. Requests that can already be joined are shown without
  // waiting.
  if (!requests.length) return state.class && !(requested && known) ? <Loading /> : <NoData />
  return (
    <LeaveCards>
      {requests.map(({ request, student }) => (
        <LeaveCard
          key={request._id}
          of={request}
          title={`${student.studentID} - ${student.studentName}`}
          actions={
            <>
              <Approve {...request} />
              <CommentOn {...request} />
            </>
          }
        />
      ))}
    </LeaveCards>
  )
}

function Approve({ _id }: StudentLeaveRequest) {
  // useNote calls this only with trimmed text that isn't blank, so approving always takes a note.
  const approve = useNote('Acknowledge Leave Request!', note => call('approveStudLeave', _id, note, displayName()))
  return (
    <Button look="soft" {...approve}>
      <ThumbsUp size={18} /> Approve
    </Button>
  )
}
