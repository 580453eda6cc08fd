import { Ban } from 'lucide-preact'
import type { LeaveStatus, TeacherLeaveRequest } from '../../../contract/attendance/staffLeave.ts'
import { asking } from '../../core/actions.ts'
import { call } from '../../core/connection.ts'
import { lday } from '../../core/helpers.ts'
import { usrRole } from '../../core/session.ts'
import { _ } from '../../core/texts/index.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Dot } from '../../kit/Dot.tsx'

/** What the employee's page and the desk both show of a request for leave. */

export const isOwn = (teacherId: string | undefined) => teacherId === usrRole.value?.alist?.addInfo?.empIdf

const colours: Partial<Record<LeaveStatus, string>> = { applied: 'orange', approved: 'lightgreen', rejected: 'red' }

export const Status = ({ status }: TeacherLeaveRequest) => (
  <p class="flex items-center gap-1.5">
    {_('staffLeaveRequet_15', 'Status')}: {status} {colours[status] && <Dot colour={colours[status]} />}
  </p>
)

export const Dates = ({ leaveStartDate, leaveEndDate }: TeacherLeaveRequest) => (
  <p>
    {_('staffLeaveRequet_11', 'From')} <b>{lday(leaveStartDate)}</b> {_('staffLeaveRequet_12', 'to')}{' '}
    <b>{lday(leaveEndDate)}</b>
  </p>
)

export const Days = ({ effDays }: TeacherLeaveRequest) => (
  <p>
    {_('staffLeaveRequet_16', 'Effective Days requested')} : {effDays}
  </p>
)

export const CancelLeave = ({ id, warning, confirm }: { id: string; warning: string; confirm: string }) => (
  <ActionButton
    label="Cancel"
    icon={Ban}
    look="ghost"
    class="text-error"
    ask={asking.toDelete(warning, confirm)}
    run={() => call('cancelLeave', id)}
    done={result => `Cancelled ${result}`}
    failed="Error "
    toast
  />
)
