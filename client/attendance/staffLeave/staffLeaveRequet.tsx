/*
 * Shows the leave of the employee held in state.employee: entitlements by year, then requests with
 * their status, each with a way to cancel it. Two subscriptions are opened first, and the page
 * then reads both kinds of record from the TeacherOther cache, told apart by their type. Who is
 * looking decides what is offered: the employee and the leave office may apply, and an
 * administrator may adjust. Both forms share the list of leave types and the ids of employee and
 * school, so they act on the employee shown.
 */
import { Plane, Plus } from 'lucide-preact'
import { admin } from '../../../contract/access.ts'
import { leaveOffice } from '../../../contract/attendance/roles.ts'
import {
  otherLeave,
  schemaLeaveAdjustment,
  schemaLeaveRequest,
  type TeacherLeaveRequest,
} from '../../../contract/attendance/staffLeave.ts'
import { formatDay } from '../../../contract/days.ts'
import { withheld } from '../../../contract/words.ts'
import { allowed, school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOther, Teacher, TeacherOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Entitlement } from './Entitlement.tsx'
import { CancelLeave, Dates, daysLine, halfLines, isOwn, Status } from './RequestParts.tsx'

/** The leave of the employee in context: what is due, what was asked for, and asking for more. */
export default function StaffLeaveRequet() {
  const teacherId = state.employee
  // The office notes the leave of those who call in ill or have no account.
  const isTold = isOwn(teacherId) || allowed(leaveOffice)
  // Handed to Cards along with the requests, so the list can tell how the loading stands.
  const asked = useSubscription('leaveApplicationsEmp', state.school)
  // What this returns is not kept; Cards is given only the state of the subscription above.
  useSubscription('teachershortlistone', teacherId)
  // The latest year comes first. With no entitlement found, the whole card is left out, heading
  // included.
  const entitlements = TeacherOther.find({ type: 'leaveent', teacherId }, { sort: { year: -1 } })
  // The newest request comes first. If there is none, the heading goes too, and the empty text
  // depends on isTold: others read that the list is withheld, not that nothing was asked for.
  const requests = TeacherOther.find({ type: 'leave', teacherId }, { sort: { creationDate: -1 } })
  return (
    <Page
      title={_('staffLeaveRequet_1', 'Leave Request')}
      icon={Plane}
      about={Teacher.findOne({ _id: teacherId })?.teacherName}
      actions={isTold && <Apply />}
    >
      <div class="flex flex-wrap gap-2 empty:hidden">
        {allowed(admin) && (
          <>
            <Adjust />
            <a class="btn btn-soft" href="/mleav">
              Manage Leave
            </a>
          </>
        )}
      </div>
      {entitlements.length > 0 && (
        <Card title={_('staffLeaveRequet_4', 'Leave entitlements')}>
          <div class="grid grid-cols-1 gap-4">
            {entitlements.map(of => (
              <Entitlement key={of._id} of={of} />
            ))}
          </div>
        </Card>
      )}
      {requests.length > 0 && <h2 class="font-semibold">{_('staffLeaveRequet_10', 'Leave requests')}</h2>}
      <Cards of={requests} asked={asked} empty={isTold ? 'No leave has been asked for yet' : withheld}>
        {request => <Request {...request} />}
      </Cards>
    </Page>
  )
}

function Request(request: TeacherLeaveRequest) {
  // A request without a leave type is shown as otherLeave, the same word that typeLook offers as
  // its last choice. The default steps in for undefined only.
  const { leaveType = otherLeave, leaveStartDate, status } = request
  const ask = asking.toDelete('This will cancel your leave if it is possible!')
  // A cancelled request keeps its card but loses the cancel button; with any other status the
  // button is there.
  return (
    <RecordCard
      title={leaveType}
      name={`${leaveType}, ${formatDay(leaveStartDate)}`}
      status={<Status {...request} />}
      actions={status !== 'cancelled' && <CancelLeave of={request} ask={ask} />}
    >
      <Dates {...request} />
      <Details of={[...halfLines(request), daysLine(request)]} />
    </RecordCard>
  )
}

function typeLook() {
  const types = SchoolOther.find({ type: 'leave', schoolID: state.school })
  // The code is what gets stored and the label is for reading: code AL with description Annual
  // gives the value AL and the label AL(Annual). otherLeave stands last, so there is one choice
  // even when no types are found.
  return { choices: [...types.map(({ code, desc }) => ({ value: code, label: `${code}(${desc})` })), otherLeave] }
}

/**
 * Called while the forms are drawn, so both ids are those in context at that drawing.
 */
const whose = () => ({ teacherId: state.employee, schoolId: state.school })

/**
 * The request goes straight into the TeacherOther cache. The fixed fields come after the spread,
 * so they win over anything of the same name in the form. The list above finds a request by type
 * 'leave' and by teacherId; save does not add teacherId itself and relies on the request to carry
 * it from the stamp. The creation date is taken at saving, which puts the new request at the top
 * of the list.
 */
const Apply = () => (
  <FormButton
    label={_('staffLeaveRequet_2', 'Leave Request')}
    icon={Plus}
    title={_('staffLeaveRequet_17', 'Apply for leave')}
    close={_('staffLeaveRequet_21', 'Close')}
    stays
    about={[state.employee]}
    schema={schemaLeaveRequest}
    looks={{ leaveType: typeLook() }}
    start={{ leaveYear: school()?.currYear, startHalf: false, endHalf: false }}
    stamp={whose()}
    save={request =>
      TeacherOther.insert({
        ...request,
        schoolId: state.school!,
        type: 'leave',
        status: 'applied',
        creationDate: new Date(),
      })
    }
    submit={_('staffLeaveRequet_18', 'Leave Request')}
    reset={_('staffLeaveRequet_19', 'Reset')}
    done="Applied Successfully. It waits for the approval of the school."
  />
)

/**
 * Unlike a request, an adjustment is not inserted from here: it goes to the service as the form
 * gives it. It can be made for any type that typeLook offers, otherLeave included.
 */
const Adjust = () => (
  <FormButton
    label={_('staffLeaveRequet_3', 'Adjust Leave')}
    look="soft"
    title={_('staffLeaveRequet_22', 'Adjust Leaves')}
    close={_('staffLeaveRequet_24', 'Close')}
    stays
    schema={schemaLeaveAdjustment}
    looks={{ leaveType: typeLook() }}
    start={{ leaveYear: school()?.currYear }}
    stamp={whose()}
    save={adjustment => call('leaveAdj', adjustment)}
    submit={_('staffLeaveRequet_23', 'Add')}
    done="Adjusted Successfully. "
  />
)
