/*
 * Offers two reports on a route, each behind a button that opens a dialog. The period chosen there
 * goes to a server call together with the school and the route's id, and the rows that come back
 * are drawn as a table. Both reports run through one generic component, which is told how to fetch
 * its rows and how to draw them. Rows of the time report can also be taken back by the transport
 * office.
 */
import { useSignal } from '@preact/signals'
import { Clock, Undo2, Users } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import type { RouteRow } from '../../../contract/transport/pickUps.ts'
import { transportOffice } from '../../../contract/transport/roles.ts'
import type { TripTime } from '../../../contract/transport/trips.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { ldatetime } from '../../core/school/helpers.ts'
import { BusrouteEntry } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { useReport } from '../../core/work/reports.ts'
import { DeleteButton, type Face } from '../../kit/ActionButton.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { NoData } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'

export const RouteReports = ({ of: { _id } }: { of: Classyear }) => (
  <div class="flex flex-wrap gap-2">
    <Report
      icon={Users}
      label={_('gpsshow_34', 'Pickup and Drop Report')}
      make={async ({ from, to }) => (await call('pickAndDrop', state.school!, from, to, _id)).pickres}
    >
      {rows => <Rides rows={rows} />}
    </Report>
    <Report
      icon={Clock}
      label={_('gpsshow_35', 'Start-time and End-time Report')}
      make={async ({ from, to }) => (await call('startandEnd', state.school!, from, to, _id)).startandEndres}
    >
      {rows => <Trips rows={rows} />}
    </Report>
  </div>
)

/**
 * Row ties the two functions together: what make resolves to is what children has to draw, so a
 * table that doesn't fit its call fails to compile.
 */
interface Props<Row> extends Face {
  make: (period: Period) => Promise<Row[]>
  children: (rows: Row[]) => ComponentChildren
}

/**
 * Keeps the report in this component and not in the function that draws the dialog's content. An
 * empty answer shows "No Data" and never reaches children, so the tables here get at least one row
 * from it.
 */
function Report<Row>({ make, children, ...face }: Props<Row>) {
  const report = useReport(make, { blank: true, done: ['Info!', 'Got the data'] })
  return (
    <DialogButton look="soft" title={face.label} wide {...face}>
      {() => (
        <div class="grid grid-cols-1 gap-4">
          <ReportForm choices={period()} run={report.run} />
          <ReportResult of={report} quiet>
            {rows => (rows.length ? children(rows) : <NoData>No Data</NoData>)}
          </ReportResult>
        </div>
      )}
    </DialogButton>
  )
}

const timeOf = (at: Date) => <span class="whitespace-nowrap">{ldatetime(at)}</span>

const Rides = ({ rows }: { rows: RouteRow[] }) => (
  <>
    <h3 class="font-semibold">Pick up and Drop Report</h3>
    <Table
      rows={rows}
      toneOf={row => (row.pickup ? 'waiting' : 'info')}
      columns={[
        ['Date', row => <span class="whitespace-nowrap">{row.date}</span>],
        ['Student Name', row => row.studentName],
        ['Pickup and Drop information', row => row.info],
        ['Time', row => timeOf(row.time)],
      ]}
    />
  </>
)

/**
 * Without the action column, which needs the list of removed rows that each Trips keeps for
 * itself.
 */
const columns: Column<TripTime>[] = [
  ['Route', row => row.route],
  ['Type (start/stop)', row => row.timeType],
  ['Reported Date', row => row.reportDate],
  ['Reported Time', row => timeOf(row.reportTime)],
]

function Trips({ rows }: { rows: TripTime[] }) {
  // Ids of the times taken back here. The rows are the answer to a call, so removing the entry
  // from the collection doesn't take it out of them. With rows a, b and c, taking back b makes
  // this ["b"] and leaves a and c on show. A new array is assigned each time because a signal
  // doesn't notice a push into the old one.
  const gone = useSignal<string[]>([])
  const action = (row: TripTime) => (
    <DeleteButton
      bare
      toast
      icon={Undo2}
      label={`Take back the ${row.timeType} on ${row.reportDate}`}
      ask={asking.toDelete(
        'This time goes from the record. Families that were notified of it today hear that it was a mistake.',
        'Yes, take it back!',
      )}
      run={() => BusrouteEntry.remove(row._id)}
      done="Taken back."
      after={() => (gone.value = [...gone.value, row._id])}
    />
  )
  // Spreading into a new array leaves the shared columns as they are for those who may not take
  // anything back.
  return (
    <Table
      rows={rows.filter(row => !gone.value.includes(row._id))}
      columns={allowed(transportOffice) ? [...columns, ['Action', action]] : columns}
    />
  )
}
