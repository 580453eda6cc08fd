/*
 * Shows one day of staff attendance in three views: the totals, the employees' own registrations
 * to approve, and each employee with what is recorded and registered. All three take the same
 * `Props` and read the client's caches while they are drawn. They load nothing themselves, so the
 * page that uses them has to hold the subscriptions and the list of employees. Changes go out only
 * through the Recalc and Approve calls.
 */
import { countingOf, forDateOf, type ListedEmployee, type Registration } from '../../../contract/attendance/staff.ts'
import { type Day, dateOf } from '../../../contract/days.ts'
import { wasHereOn } from '../../../contract/people/person.ts'
import { groupBy } from '../../../contract/sums.ts'
import { state } from '../../core/person/state.ts'
import { ldatet } from '../../core/school/helpers.ts'
import { SchoolOther, TeacherAbs, TeacherOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'

/** How the employees' attendance stands on one day. */

interface Props {
  date: Day
  /** Also those who had left by then, or hadn't joined. */
  employees: ListedEmployee[]
}

/**
 * Narrows the list to those employed on the day. `Approvals` uses the full list instead, so that a
 * registration finds its employee even if that person isn't in service on the day.
 */
const inService = ({ date, employees }: Props) => employees.filter(each => wasHereOn(date, each))
/**
 * The shared filter for `TeacherAbs` and `TeacherOther`, which both know the day as `forDate`. The
 * summary in `SchoolOther` is found by `createdDt` instead.
 */
const ofDay = (date: Day) => ({ schoolId: state.school, forDate: forDateOf(date) })

export function DayTotals(day: Props) {
  const { date } = day
  // Undefined when the day has no summary yet. The table still gets one row, holding undefined,
  // and that is why its cells read `summary?.` and fall back to 'NA'.
  const summary = SchoolOther.findOne({ type: 'Absence', schoolID: state.school, createdDt: dateOf(date) })
  // Without a summary the server gets the text 'NA' for its ID, together with the day in both of
  // its forms, so the button also works on a day that has none.
  const recalc = () => (
    <ActionButton
      label="Recalc"
      look="soft"
      run={() => call('attendReCalc', summary?._id ?? 'NA', dateOf(date), forDateOf(date))}
      done={['success', 'Recalc']}
      failed={['error', 'Error recalc ']}
      toast
    />
  )
  // Total is counted afresh from the employees in service, while the status and the absent come
  // from the stored summary, so the numbers can differ.
  return (
    <Table
      rows={[summary]}
      columns={[
        ['Date', () => <span class="whitespace-nowrap">{date}</span>],
        ['Total', () => inService(day).length],
        [<TwoLines key="status" of={['Attendance', 'status']} />, () => summary?.total ?? 'NA'],
        ['Absent', () => summary?.absence ?? 'NA'],
        ['Action', recalc],
      ]}
    />
  )
}

export function Approvals({ date, employees }: Props) {
  const known = new Map(employees.map(each => [each._id, each]))
  // The registration is spread last, so its fields win over the employee's where names are shared.
  // This matters for `_id`: the row key and `Approve` need the ID of the registration, not of the
  // employee. A `teacherId` that isn't in the list adds nothing, and the row stays with its own
  // fields.
  const rows = TeacherAbs.find(ofDay(date)).map(each => ({ ...known.get(each.teacherId), ...each }))
  return (
    <Card
      title={
        <>
          Attendance to be approved for <span class="whitespace-nowrap">{date}</span>
        </>
      }
    >
      <Table
        rows={rows}
        named={2}
        keyOf={row => row._id}
        empty="Nobody has registered on this day"
        columns={[
          ['TeacherID', row => row.teacherID],
          ['EmpID', row => row.empID],
          ['Name', row => row.teacherName],
          ['Time Recorded', row => ldatet(row.createdDt)],
          ['Type', row => row.attendType],
          ['Distance', row => row.distFrom],
          ['Action', row => (row.approved ? <Badge tone="good">Approved</Badge> : <Approve {...row} />)],
        ]}
      />
      <p class="mt-3 text-base-content/70 text-sm">
        Note:Click on Recalc if you have approved any attendance for {date}
      </p>
    </Card>
  )
}

const Approve = ({ _id }: Registration) => (
  <ActionButton
    label="Approve"
    look="soft"
    class="@2xl:-my-1"
    run={() => call('apprAttend', _id)}
    done={['success', 'Approved']}
    failed={['error', 'Error Approving ']}
    toast
  />
)

export function Employees(day: Props) {
  // Keyed by employee for the lookup below; if an employee had two records for the day, the last
  // one found would stand.
  const days = new Map(TeacherOther.find({ type: 'Absence', ...ofDay(day.date) }).map(each => [each.teacherId, each]))
  // An employee can have more than one registration on a day, so they are grouped first and
  // `countingOf` then settles on one or none.
  const registrations = groupBy(TeacherAbs.find(ofDay(day.date)), each => each.teacherId)
  const rows = inService(day).map(employee => {
    const recorded = days.get(employee._id)
    const registered = countingOf(registrations.get(employee._id))
    // What the school recorded goes before what the employee registered: recorded `WFH` and
    // registered `OnSite` show as `WFH`. With neither, `known` is undefined and the type reads
    // 'NA'; a record without a type reads 'OnSite'.
    return { ...employee, recorded, registered, known: recorded ?? registered }
  })
  return (
    <Card title="Employees">
      <Table
        rows={rows}
        keyOf={row => row._id}
        columns={[
          ['TeacherID', row => row.teacherID],
          ['EmpID', row => row.empID],
          ['Name', row => row.teacherName],
          ['Type', ({ known }) => (known ? (known.attendType ?? 'OnSite') : 'NA')],
          ['Present', row => (row.recorded ? 'Taken' : 'NA')],
          [<TwoLines key="self" of={['Self', 'Attendance']} />, row => standingOf(row.registered)],
        ]}
      />
    </Card>
  )
}

/**
 * Only the registration that counts is judged, and an unset `approved` is still to approve.
 */
function standingOf(registration: Registration | undefined) {
  if (!registration) return 'NA'
  return registration.approved ? 'Approved' : 'To Approve'
}
