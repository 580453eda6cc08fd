/*
 * Shows the employees' requests for leave in two tabs, with buttons to decide on them, to look up
 * the entitlement and to open the leave of a chosen employee. `requestsIn` reads the requests from
 * the cache, `Request` makes a card of each, and `Decisions` picks the buttons by status. The
 * decisions only call the server and leave the list alone, as the cards are drawn from the cache.
 * A user's own request gets no decision buttons, only the lookup and a note.
 */
import { useSignal } from '@preact/signals'
import { CalendarPlus, Info, Plane, ThumbsDown, ThumbsUp } from 'lucide-preact'
import {
  type LeaveStatus,
  newestLeaves,
  type TeacherLeaveEntitlement,
  type TeacherLeaveRequest,
} from '../../../contract/attendance/staffLeave.ts'
import { formatDay } from '../../../contract/days.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { pickList, useFreshPickLists } from '../../core/school/pickLists.ts'
import { Teacher, TeacherOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { Dialog } from '../../kit/Dialog.tsx'
import { CloseButton } from '../../kit/DialogButton.tsx'
import { Page } from '../../kit/Page.tsx'
import { NoData } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Entitlement } from './Entitlement.tsx'
import { CancelLeave, Dates, daysLine, halfLines, isOwn, Status } from './RequestParts.tsx'

/** Where the employees' requests for leave are decided, and approved ones can be cancelled. */
export default function LeaveApplications() {
  const asked = useSubscription('leaveApplications', state.school)
  // Returns a function, as `Tabs` takes it, so the cache is read when the tab is drawn and not
  // when the list is set up. The note about older leave starts at exactly `newestLeaves` requests:
  // were that 100, then 99 approved ones would show no note and 100 would.
  const list = (statuses: LeaveStatus[], empty: string) => () => {
    const requests = requestsIn(statuses)
    return (
      <>
        {statuses.includes('approved') && requests.length >= newestLeaves && (
          <p>
            These are the newest {newestLeaves} and all leave that isn’t over. The rest is in the{' '}
            <a class="link" href="/repleavesapplications">
              Leave Report
            </a>
            .
          </p>
        )}
        <Cards of={requests} asked={asked} empty={empty}>
          {request => <Request {...request} />}
        </Cards>
      </>
    )
  }
  // A cancelled request falls under neither tab, so it leaves this page.
  return (
    <Page title={_('clsLeaveApprovals_1', 'Approve Leaves')} icon={Plane} actions={<LeaveOf />} wide>
      <Tabs
        tabs={[
          ['Requests', list(['applied', 'rejected'], 'No request waits for a decision')],
          ['Approved', list(['approved'], 'No leave has been approved yet')],
        ]}
      />
    </Page>
  )
}

/** Leads to the leave of any employee: who calls in ill hasn't asked for it, and may have no account. */
function LeaveOf() {
  // The key has to be the one given to `pickList` below, so that the list kept fresh is the list
  // offered.
  useFreshPickLists('teachListKey')
  // The chosen employee goes into the address, so the leave page learns from there whose leave to
  // show.
  return (
    <ActionButton
      label="Leave of an employee"
      icon={CalendarPlus}
      look="soft"
      ask={asking.choice('Whose leave?', pickList('teachListKey'), { confirm: 'Open' })}
      run={async employee => go(linkTo('/staffLeaveRequet', { employee }))}
    />
  )
}

/**
 * The newest request comes first; the status only settles the order of requests with the same
 * creation date.
 */
const requestsIn = (statuses: LeaveStatus[]) =>
  TeacherOther.find({ type: 'leave', status: { $in: statuses } }, { sort: { creationDate: -1, status: 1 } }).flatMap(
    request => {
      // The name kept in the request goes first, and the `Teacher` cache is asked only where there
      // is none. A request without a name in either place becomes an empty list, which `flatMap`
      // drops, so it isn't shown. A request that lacks `teacher` but whose `teacherId` leads to
      // the name A is listed with A filled in.
      const teacher = request.teacher ?? Teacher.findOne(request.teacherId)?.teacherName
      return teacher ? { ...request, teacher } : []
    },
  )

function Request(request: TeacherLeaveRequest) {
  const { _id, teacherId, teacher, leaveNote, leaveType, leaveYear, leaveStartDate, creationDate } = request
  const title = `${teacherId}-${teacher}`
  // The lookup is there for each request, the user's own included; only the decisions depend on
  // whose request it is.
  const actions = (
    <>
      <LookUp id={_id} />
      {!isOwn(teacherId) && <Decisions {...request} />}
    </>
  )
  // Several requests of one employee share the same title, so `name` adds the start date to tell
  // them apart.
  return (
    <RecordCard
      title={title}
      name={`${title}, ${formatDay(leaveStartDate)}`}
      status={<Status {...request} />}
      actions={actions}
    >
      <Dates {...request} />
      <Details
        sparse
        of={[
          ['Reason', leaveNote],
          ...halfLines(request),
          [_('staffLeaveRequet_6', 'Type Of Leave'), [leaveType, leaveYear].filter(Boolean).join(' - ')],
          daysLine(request),
          ['Creation Dt', ldate(creationDate)],
        ]}
      />
      {isOwn(teacherId) && <p class="italic">Somebody else decides on your own leave.</p>}
    </RecordCard>
  )
}

/**
 * Each entry holds the label, the icon, the server's method and the question to ask first. `as
 * const` keeps the method names as exact types; otherwise they would widen to plain strings, and
 * `call` couldn't tell which method is meant. The questions are made once and shared by all cards.
 */
const decisions = [
  ['Approve', ThumbsUp, 'approveLeave', asking.sure('This will approve the leave.', 'Yes, approve it!')],
  ['Reject', ThumbsDown, 'rejectLeave', asking.sure('This will reject the leave request.', 'Yes, reject it!')],
] as const

function Decisions(request: TeacherLeaveRequest) {
  const { _id, status } = request
  // Approved leave can only be cancelled here. The other requests on this page, applied or
  // rejected, get both buttons, so a rejected one can still be approved.
  if (status === 'approved')
    return <CancelLeave of={request} ask={asking.toDelete('This will cancel the leave.', 'Yes, cancel it!')} />
  // The call carries the status from which the user decided, along with the ID of the request.
  return (
    <>
      {decisions.map(([label, icon, method, ask]) => (
        <ActionButton
          key={method}
          label={label}
          icon={icon}
          ask={ask}
          look="ghost"
          class="px-3"
          run={() => call(method, _id, { status })}
          done={result => `Updated ${result}`}
          failed="Error "
          toast
        />
      ))}
    </>
  )
}

/** What is due to the employee who asks, and how much of it is taken. */
function LookUp({ id }: { id: string }) {
  // Undefined means not looked up, or closed again; an empty list means that the server found
  // nothing. The two must stay apart: an empty list is truthy, so the dialog opens and says that
  // no leave has been loaded.
  const found = useSignal<TeacherLeaveEntitlement[] | undefined>(undefined)
  // Storing the answer in `after` is what opens the dialog, and closing it forgets the answer, so
  // each opening asks the server anew. Every card has its own signal, so a lookup opens only the
  // dialog of its own request.
  return (
    <>
      <ActionButton
        label="Info"
        icon={Info}
        look="ghost"
        class="px-3"
        ask={asking.sure('This will check employee leave entitlement.')}
        run={() => call('checkLeave', id)}
        after={entitlements => (found.value = entitlements)}
        failed="Error "
        toast
      />
      {found.value && (
        <Dialog title="Entitlement" light={false} onClose={() => (found.value = undefined)} actions={<CloseButton />}>
          <div class="grid grid-cols-1 gap-3">
            <h3 class="font-semibold">Leave entitlements</h3>
            {!found.value.length && <NoData>No leave has been loaded for this employee</NoData>}
            {found.value.map(of => (
              <div key={of._id}>
                <p>Teacher Id: {of.teacherId}</p>
                <Entitlement of={of} />
              </div>
            ))}
          </div>
        </Dialog>
      )}
    </>
  )
}
