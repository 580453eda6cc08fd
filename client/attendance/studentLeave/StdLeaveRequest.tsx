/*
 * Shows the leave requests of the student in state.student, newest first, and the form to ask for
 * more. A request runs from the form to the service and comes back through the cache that the list
 * reads. Everyone here gets the comment and delete buttons, but deletion is refused while a
 * request is approved. Staff can take an approval back first, which goes through the same service
 * method as approving, with 'slip' as an extra last argument.
 */
import { Undo2 } from 'lucide-preact'
import {
  notDeleted,
  type StudentLeaveRequest,
  schemaStudentLeave,
  takenBackWith,
} from '../../../contract/attendance/leave.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { isStaff } from '../../core/person/acting.ts'
import { displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Student } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { Cards } from '../../kit/Cards.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { askingNote, CommentOn, LeaveCard, leaveRequests, outcome, readers } from './LeaveCard.tsx'

/** Leave of the student in context: what was asked for, and asking for more. */
export function StdLeaveRequest() {
  const asked = useSubscription('leaveAppsStudent', state.school, state.student)
  const requests = leaveRequests({ studentID: state.student }, -1)
  return (
    <>
      <header class="flex items-center justify-between gap-3">
        <small class="italic">{_('staffLeaveRequet_1', 'Leave Request')}</small>
        <ApplyLeave />
      </header>
      <Cards of={requests} asked={asked} empty="No leave has been asked for yet">
        {request => (
          <LeaveCard
            of={request}
            title={formatcls(request.cls)}
            actions={
              <>
                <CommentOn {...request} />
                {isStaff() && request.leaveStatus === 'approved' && <TakeBack {...request} />}
                <Delete {...request} />
              </>
            }
          />
        )}
      </Cards>
    </>
  )
}

/** The days may have been wrong: then the request is open again, and can be deleted. */
const TakeBack = ({ _id }: StudentLeaveRequest) => (
  <ActionButton
    label="Take approval back"
    icon={Undo2}
    look="ghost"
    ask={askingNote('Take the approval back?')}
    run={note => call('approveStudLeave', _id, note, displayName(), 'slip')}
    {...outcome}
  />
)

function Delete(request: StudentLeaveRequest) {
  // Names the classes of all requests that takenBackWith matches, because deleting this one can
  // reach further than its own card. For two matches in classes shown as 1A and 1B, the question
  // says that the leave is taken back from 1A, 1B.
  const classes = leaveRequests(takenBackWith(request), 1).map(each => formatcls(each.cls))
  // Only this request's id is sent; the classes found above serve the question alone. An approved
  // request gets the notDeleted message by way of refused.
  return (
    <DeleteButton
      refused={request.leaveStatus === 'approved' && ['Error', notDeleted]}
      ask={asking.toDelete(
        `This takes back the leave from ${classes.join(', ')}. You won't be able to revert this!`,
        'Yes, delete it!',
        'Are you sure to delete?',
      )}
      run={() => call('stdLeaveDel', request._id, true, displayName())}
      done="Done."
      toast
    />
  )
}

function ApplyLeave() {
  const { student: studentID, school: schoolID } = state
  // A student not yet in the cache, or one without classes, gives an empty list, so the form can
  // be drawn either way, with nothing to choose.
  const { currClasses = [] } = Student.findOne(studentID) ?? {}
  // Entries without a classId drop out here, and repeats are removed when the choices are made:
  // ids 5, none and 5 become 5, 5 and then the single choice 5.
  const classes = currClasses.flatMap(each => each.classId ?? [])
  // The main class is chosen beforehand. With no main class the form starts with an empty
  // selection, which is still a list, as several classes can be selected.
  const main = mainAmong(currClasses)?.classId
  // The stamp is a function, so the creation date is not fixed at the moment the button is drawn.
  // It also marks the request as 'studentLeave' and 'applied', the two values by which the
  // approval lists find it.
  return (
    <FormButton
      label={_('stdHome_30', 'Apply Leave')}
      title="Request Leave"
      close={_('staffLeaveRequet_21', 'Close')}
      stays
      about={[studentID]}
      schema={schemaStudentLeave}
      looks={{ selectClass: { choices: [...new Set(classes)].map(value => ({ value, label: formatcls(value) })) } }}
      start={{ selectClass: main ? [main] : [] }}
      stamp={() => ({ studentID, schoolID, type: 'studentLeave', leaveStatus: 'applied', creationDate: new Date() })}
      save={request => call('leaveStudentApply', request)}
      submit="Request Leave"
      reset={_('staffLeaveRequet_19', 'Reset')}
      done="Applied Successfully. It waits for a teacher’s approval."
    >
      <p>{readers}</p>
    </FormButton>
  )
}
