/*
 * Shows the payment records of a period that the user picks. The form runs the report with that
 * period, and the markup appears on the page around it.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { FeeReportPage } from './FeeReport.tsx'

/** All payments of a period: those that were booked, failed or deleted. */
export default function RepPayrec() {
  // With k1 and k2 both false, the call is limited neither to successes nor to failures.
  const report = useReport(
    ({ from, to }: Period) =>
      call('feesummDate', { schoolId: state.school!, startDate: from, endDate: to, k1: false, k2: false }),
    patiently,
  )
  return (
    <FeeReportPage title="Payment Records" of={report}>
      <div class="card-box grow">
        <ReportForm choices={period()} run={report.run} />
      </div>
    </FeeReportPage>
  )
}
