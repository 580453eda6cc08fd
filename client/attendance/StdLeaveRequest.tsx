/*
 * Shows the leave requests of the chosen student, the newest first, with buttons to comment or
 * delete and a dialog for a new request. The applying signal opens and closes that dialog.
 * RecordForm collects what is typed, and its stamp supplies the student, the school, the type, the
 * status 'applied' and the time. Those are the fields by which leaveRequests finds and sorts
 * requests, here and in the list where a class's leave is approved.
 */
import { useSignal } from '@preact/signals'
import { Trash2 } from 'lucide-preact'
import { type StudentLeaveRequest, schemaStudentLeave } from '../../contract/attendance/leave.ts'
import { Student } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { formatcls } from '../core/helpers.ts'
import { confirm, toast } from '../core/notices.ts'
import { displayName } from '../core/session.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { useTask } from '../core/tasks.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { useDraft } from '../kit/form/draft.ts'
import { RecordForm } from '../kit/form/RecordForm.tsx'
import { Loading, NoData } from '../kit/states.tsx'
import { CommentOn, LeaveCard, LeaveCards, leaveRequests, outcome } from './LeaveCard.tsx'

/** Leave of the student in context: what was asked for, and asking for more. */
export function StdLeaveRequest() {
  // Matters only while the list is empty, where it tells 'none asked for' from 'not here yet'.
  // Requests already in the cache show at once.
  const arrived = useSubscription('leaveAppsStudent', state.sklweb, state.ssel)
  // The selector names no leaveStatus, so approved requests stay in this list as well.
  const requests = leaveRequests({ studentID: state.ssel }, -1)
  const applying = useSignal(false)
  return (
    <>
      <header class="flex items-center justify-between gap-3">
        <small class="italic">{_('staffLeaveRequet_1', 'Leave Request')}</small>
        <Button
          class="btn-outline"
          onClick={() => {
            applying.value = true
          }}
        >
          {_('stdHome_30', 'Apply Leave')}
        </Button>
      </header>
      {!requests.length && (arrived ? <NoData>No leave has been asked for yet</NoData> : <Loading />)}
      <LeaveCards>
        {requests.map(request => (
          <LeaveCard
            key={request._id}
            of={request}
            title={formatcls(request.cls)}
            actions={
              <>
                <CommentOn {...request} />
                <Delete {...request} />
              </>
            }
          />
        ))}
      </LeaveCards>
      <ApplyLeave
        open={applying.value}
        onClose={() => {
          applying.value = false
        }}
      />
    </>
  )
}

function Delete({ _id, leaveStatus }: StudentLeaveRequest) {
  // Runs only from ask below, after its checks. The button is busy while the deletion runs, not
  // while the question is open.
  const remove = useTask(() => call('stdLeaveDel', _id, true, displayName()), outcome)
  const ask = async () => {
    // Approved leave is turned away before any question is asked. For another status nothing is
    // sent unless the confirmation comes back true.
    if (leaveStatus === 'approved') toast.error('Cannot delete approved leave', 'Error')
    else if (await confirm('Are you sure to delete?', "You won't be able to revert this!", 'Yes, delete it!'))
      await remove()
  }
  return (
    <Button look="ghost" busy={remove.busy} onClick={ask}>
      <Trash2 size={18} /> Delete
    </Button>
  )
}

/** What was typed stays when it is closed and opened again. */
function ApplyLeave({ open, onClose }: { open: boolean; onClose: () => void }) {
  // Has to come before the early return. The parent keeps this component mounted while the dialog
  // is closed, so the hook holds on to its draft; called after the return, it would also break the
  // order of hooks.
  const draft = useDraft()
  if (!open) return null
  // A missing student, missing classes or a class without a classId only shorten the list, at
  // worst to an empty one. Ids may repeat, and the Set below leaves one choice for each: 5A, 5A
  // and 6B give two choices.
  const classes = Student.findOne(state.ssel)?.currClasses?.flatMap(each => each.classId ?? []) ?? []
  return (
    <Dialog
      title="Request Leave"
      onClose={onClose}
      light={false}
      actions={
        <Button look="ghost" onClick={onClose}>
          {_('staffLeaveRequet_21', 'Close')}
        </Button>
      }
    >
      <RecordForm
        schema={schemaStudentLeave}
        looks={{ selectClass: { choices: [...new Set(classes)].map(value => ({ value, label: formatcls(value) })) } }}
        draft={draft}
        stamp={() => ({
          studentID: state.ssel,
          schoolID: state.sklweb,
          type: 'studentLeave',
          leaveStatus: 'applied',
          creationDate: new Date(),
        })}
        save={request => call('leaveStudentApply', request)}
        submit="Request Leave"
        reset={_('staffLeaveRequet_19', 'Reset')}
        done="Applied Successfuly."
        title="Success!"
        failed="Looks like there is a problem ! "
      />
    </Dialog>
  )
}
