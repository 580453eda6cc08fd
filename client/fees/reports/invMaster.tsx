/*
 * Runs the stock report of the school in context and shows it on a report page.
 */
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { useReport, withReason } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { askToRun } from '../../kit/report/ReportForm.tsx'
import { FeeReportPage } from './FeeReport.tsx'

/** What the store holds, and what it is worth. */
export default function InvMaster() {
  // The school is read when the report runs, not when the page is drawn.
  const report = useReport(() => call('invMaster', { school: state.school! }), { ...withReason, blank: true })
  // The user is asked first, and a refusal leaves the report as it is.
  return (
    <FeeReportPage title="Inventory Master Report" of={report}>
      <Button onClick={async () => (await askToRun()) && report.run()}>Run Report</Button>
    </FeeReportPage>
  )
}
