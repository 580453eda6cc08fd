/*
 * Turns a leave request into its shared pieces: the status badge, the dates, lines for `Details`
 * and the button that cancels it. The pieces take the request itself and keep no state, so a page
 * can spread a request into them. `isOwn` compares the request's employee with the user's own and
 * so decides whether `CancelLeave` has to heed `whyKept`.
 */
import { Ban } from 'lucide-preact'
import { type LeaveStatus, type TeacherLeaveRequest, whyKept } from '../../../contract/attendance/staffLeave.ts'
import { formatDay } from '../../../contract/days.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { ownEmployee } from '../../core/person/own.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import type { Asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge, type Tone } from '../../kit/Badge.tsx'
import type { Line } from '../../kit/Details.tsx'

/** What the employee's page and the desk both show of a request for leave. */

export const isOwn = (teacherId: string | undefined) => teacherId === ownEmployee()

/**
 * `Record<LeaveStatus, Tone>` makes the type checker demand a tone for each status, so a new
 * status can't be added without one.
 */
const tones: Record<LeaveStatus, Tone> = { applied: 'waiting', approved: 'good', rejected: 'bad', cancelled: 'plain' }

/**
 * The word before the status is there for screen readers only; on the screen the badge stands
 * alone.
 */
export const Status = ({ status }: TeacherLeaveRequest) => (
  <Badge tone={tones[status]}>
    <span class="sr-only">{_('staffLeaveRequet_15', 'Status')}: </span>
    {status}
  </Badge>
)

/** One date alone means that day. */
export const Dates = ({ leaveStartDate: from, leaveEndDate: to }: TeacherLeaveRequest) =>
  from || to ? (
    <p>
      {_('staffLeaveRequet_11', 'From')} <b>{formatDay(from ?? to)}</b> {_('staffLeaveRequet_12', 'to')}{' '}
      <b>{formatDay(to ?? from)}</b>
    </p>
  ) : null

/**
 * A single line, to be placed in the list for `Details` as it is.
 */
export const daysLine = ({ effDays }: TeacherLeaveRequest): Line => [
  _('staffLeaveRequet_16', 'Effective Days requested'),
  effDays,
]

/**
 * A list of two lines, so callers spread it, unlike `daysLine`.
 */
export const halfLines = ({ startHalf, endHalf }: TeacherLeaveRequest): Line[] => [
  [_('staffLeaveRequet_13', 'Begin Half Day'), yesOrNo(startHalf)],
  [_('staffLeaveRequet_14', 'End Half Day'), yesOrNo(endHalf)],
]

/**
 * For somebody else's request `refused` is false, so `whyKept` can hold back the button only on
 * the user's own. The caller brings the question, which lets each page word it in its own way.
 */
export const CancelLeave = ({ of, ask }: { of: TeacherLeaveRequest; ask: Asking<true> }) => (
  <ActionButton
    label="Cancel"
    icon={Ban}
    look="ghost"
    class="text-error"
    refused={isOwn(of.teacherId) && whyKept(of)}
    ask={ask}
    run={() => call('cancelLeave', of._id)}
    done={result => `Cancelled ${result}`}
    failed="Error "
    toast
  />
)
