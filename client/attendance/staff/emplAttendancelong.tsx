/*
 * Builds the staff attendance page with its three tabs. The working date is kept outside the
 * components and shared: the calendar is given it, and `Details` reads it to choose the records,
 * the start of the roll call and the day that the views show. `Details` and `Days` each subscribe
 * first and then show what the caches hold, while the list of employees comes as a separate
 * answer. The page also serves as `emplAttendanceshort`, so a change here shows at both addresses.
 */
import { UserRoundCheck } from 'lucide-preact'
import { type Day, dateOf, formatDay } from '../../../contract/days.ts'
import { choosing } from '../../core/device/clock.ts'
import { personal, state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, Missing } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { DayCalendar } from '../TakingParts.tsx'
import { StaffReport } from './StaffReport.tsx'
import { StaffRollCall, useStaffTaking } from './StaffRollCall.tsx'
import { Approvals, DayTotals, Employees } from './WorkingDay.tsx'

/** The day last chosen in the calendar: it is still the one on coming back. */
const workingDate = choosing(personal<Day | undefined>(undefined))

/** The attendance of all employees: approving and recording a day, reports, and the days so far. */
export default function EmplAttendance() {
  // Each tab is given as a function, so its content isn't created before `Tabs` calls for it.
  return (
    <Page title={_('emplAttendance_1', 'Employee Attendance')} icon={UserRoundCheck} wide>
      <Tabs
        tabs={[
          ['Details', () => <Details />],
          ['Report', () => <StaffReport />],
          ['List', () => <Days />],
        ]}
      />
    </Page>
  )
}

function Details() {
  // Read once and used for the subscription, the roll call and the views alike, so that they all
  // speak of the same day.
  const date = workingDate.value
  const list = useAnswer('absCheckTEachList', state.school)
  const summaries = useSubscription('empattend')
  const records = useSubscription('empattendlist', dateOf(date))
  const taking = useStaffTaking(date)
  // Until the list arrives `employees` is empty, which would show as a total of 0. `DayTotals`
  // therefore waits for the list in `Arrived`, and `Employees` is held back until `list.value` is
  // there. `Approvals` waits only for the day's records, since it can show a registration without
  // its employee.
  const day = { date, employees: list.value ?? [] }
  return (
    <>
      <div class="@container">
        <div class="grid @4xl:grid-cols-[24rem_minmax(0,1fr)] grid-cols-1 items-start gap-4">
          <Card>
            <DayCalendar of={taking} day={workingDate} />
          </Card>
          <div class="card-box grid grid-cols-1 gap-4">
            <p>
              <b>Working Date is {date} for Attendance Status.</b> Change date by clicking on a date on the calendar.
            </p>
            <StaffRollCall of={taking} />
            <Arrived of={[list, summaries]} rows={2}>
              <DayTotals {...day} />
            </Arrived>
          </div>
        </div>
      </div>
      <Arrived of={records}>
        <Approvals {...day} />
        {list.value && <Employees {...day} />}
      </Arrived>
    </>
  )
}

function Days() {
  const asked = useSubscription('empattend')
  // Newest first, so number 1 in the table is the latest day.
  const days = SchoolOther.find({ type: 'Absence', schoolID: state.school }, { sort: { createdDt: -1 } })
  // The cache is asked before the subscription: days already held are shown whatever state the
  // subscription is in, and only an empty result leaves it to `Missing`.
  if (!days.length) return <Missing of={asked} />
  return (
    <Card>
      <Table
        rows={days}
        keyOf={day => day._id}
        columns={[
          ['S.No', (_day, index) => index + 1],
          ['Date', day => formatDay(day.createdDt)],
          ['Total', day => day.total],
          ['Absent', day => day.absence],
        ]}
      />
    </Card>
  )
}
