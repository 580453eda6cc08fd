/*
 * Lists the student leave requests that still have the status 'applied', oldest first, with a
 * button to approve and one to comment. Two subscriptions, for requests and for students, cover
 * either the class in context or, with wholeSchool, all classes. Each request is then joined to
 * its student from the cache to give the card its title. A request leaves the list once its status
 * is no longer 'applied'.
 */
import { ThumbsUp } from 'lucide-preact'
import type { StudentLeaveRequest } from '../../../contract/attendance/leave.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { askingNote, CommentOn, LeaveCard, leaveRequests, outcome } from './LeaveCard.tsx'

/** The leave that students ask for, until somebody approves it: of the class in context, or of the whole school. */
export function ClsLeaveApprovalsExt({ wholeSchool }: { wholeSchool?: boolean }) {
  const classId = wholeSchool ? 'ALL' : state.class
  const requested = useSubscription('studLvRqsts', state.school, classId)
  const known = useSubscription('studentsbasic', classId)
  // Spreading false adds nothing, so for the whole school the selector has no cls at all. 'ALL' is
  // a word for the subscriptions; as a cls it would be compared with the class of each request.
  const waiting = { schoolID: state.school, leaveStatus: 'applied', ...(!wholeSchool && { cls: classId }) } as const
  const requests = leaveRequests(waiting, 1).flatMap(request => {
    const student = Student.findOne(request.studentID)
    // A request whose student is not in the cache is left out, since the title needs the student's
    // record. This is why Cards is given the state of both subscriptions.
    return student ? { ...request, student } : []
  })
  return (
    <Cards of={requests} asked={[requested, known]} empty={wholeSchool && 'No request waits for approval'}>
      {({ student, ...request }) => (
        <LeaveCard
          of={request}
          title={`${student.studentID} - ${studentCalled(student)}`}
          namesClass={wholeSchool}
          actions={
            <>
              <Approve {...request} />
              <CommentOn {...request} />
            </>
          }
        />
      )}
    </Cards>
  )
}

const Approve = ({ _id }: StudentLeaveRequest) => (
  <ActionButton
    label="Approve"
    icon={ThumbsUp}
    ask={askingNote('Acknowledge Leave Request!')}
    run={note => call('approveStudLeave', _id, note, displayName())}
    {...outcome}
  />
)
