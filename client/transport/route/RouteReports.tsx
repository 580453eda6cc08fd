import dayjs from 'dayjs'
import { Clock, Users } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import type { RouteRow } from '../../../contract/transport/pickUps.ts'
import type { TripTime } from '../../../contract/transport/trips.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { useReport } from '../../core/work/reports.ts'
import type { Face } from '../../kit/ActionButton.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { NoData } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'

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

interface Props<Row> extends Face {
  make: (period: Period) => Promise<Row[]>
  children: (rows: Row[]) => ComponentChildren
}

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

const timeOf = (at: Date) => <span class="whitespace-nowrap">{dayjs(at).format('HH:mm a')}</span>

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

const Trips = ({ rows }: { rows: TripTime[] }) => (
  <Table
    rows={rows}
    columns={[
      ['Route', row => row.route],
      ['Type (start/stop)', row => row.timeType],
      ['Reported Date', row => row.reportDate],
      ['Reported Time', row => timeOf(row.reportTime)],
    ]}
  />
)
