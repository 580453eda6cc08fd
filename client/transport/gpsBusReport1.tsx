/*
 * Reports, for a chosen period, when buses started and stopped and which students were picked up
 * or dropped. The button asks for the period, one service call fetches both sets of rows, and each
 * table takes its own part of the answer.
 */
import { ClipboardList } from 'lucide-preact'
import type { SchoolRow } from '../../contract/transport/pickUps.ts'
import type { TripTime } from '../../contract/transport/trips.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { patiently, useReport } from '../core/work/reports.ts'
import { Button } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { ReportButtons } from '../kit/report/ReportButtons.tsx'
import { askPeriod, type Period } from '../kit/report/ReportForm.tsx'
import { ReportTable } from '../kit/report/ReportTable.tsx'
import type { Column } from '../kit/report/report.ts'

/**
 * Each column pairs a heading with a field of the row; 'moment' marks a field to be shown as a
 * point in time.
 */
const tripColumns: Column<TripTime>[] = [
  ['Route', 'route'],
  ['Type', 'timeType'],
  ['Rep Date', 'reportDate'],
  ['Time', 'reportTime', { as: 'moment' }],
]

const rideColumns: Column<SchoolRow>[] = [
  ['Route', 'route'],
  ['ID', 'studentId'],
  ['Name', 'studentName'],
  ['Type', 'type'],
  ['Rec Date', 'recordDt'],
  ['Time', 'createdDt', { as: 'moment' }],
  ['Mask', 'maskChk'],
  ['Temp', 'tempF'],
  ['Health', 'healthChk'],
  ['Comment', 'comm'],
]

/** When the buses set out and arrived in a period, and who got on and off. */
export default function GpsBusReport1() {
  // The period's `from` and `to` become the startDate and endDate that the service method expects.
  const report = useReport(
    ({ from, to }: Period) => call('gpsReport1Excel', { schoolId: state.school!, startDate: from, endDate: to }),
    { ...patiently, done: 'Refresh completed', kept: 'buses' },
  )
  async function getData() {
    const period = await askPeriod()
    // Leaving the question without a period runs nothing, so the rows already shown stay.
    if (period) await report.run(period)
  }
  const button = (
    <Button busy={report.busy} onClick={getData}>
      Get Data
    </Button>
  )
  // Until a report has been fetched both tables receive undefined as their rows.
  return (
    <Page title="Bus Route Reports" icon={ClipboardList} wide>
      <ReportButtons>{button}</ReportButtons>
      <Card title="Start and stop">
        <ReportTable columns={tripColumns} rows={report.value?.r1} height={300} />
      </Card>
      <Card title="Pick and drop">
        <ReportTable columns={rideColumns} rows={report.value?.r2} height={600} />
      </Card>
    </Page>
  )
}
