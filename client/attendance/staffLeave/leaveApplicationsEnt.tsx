/*
 * Asks the service for the leave entitlements of one year and shows them as a table that can be
 * downloaded. The year chosen in the report form goes through report.run into the service call.
 * The answer comes back through the same report object, from which ReportResult hands the year and
 * the lines to the table. Picking a row leaves the report for the leave page of that line's
 * employee.
 */
import { FileClock } from 'lucide-preact'
import type { EntitlementReportLine } from '../../../contract/attendance/staffLeave.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { go } from '../../core/navigation/router.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { briefly, useReport } from '../../core/work/reports.ts'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { ReportButton } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

const columns: Column<EntitlementReportLine>[] = [
  ['ID', 'id', { width: 100 }],
  ['Name', 'name', { width: 150, wrap: true }],
  ['Year', 'year', { width: 70 }],
  ['Type', 'code', { width: 80 }],
  ['Description', 'desc', { width: 150 }],
  ['No of Leaves', 'numberOfLeave', { width: 120 }],
  ['Leave Taken', 'taken', { width: 110 }],
  ['Adjustment', 'adj', { width: 110 }],
]

/** Where an administrator adjusts that employee's leave. */
function openLeaveOf({ teacherId }: EntitlementReportLine) {
  // The link carries teacherId, which no column shows; the ID column shows the line's id field
  // instead.
  go(linkTo('/staffLeaveRequet', { employee: teacherId }))
}

/** What leave is due to each employee in a year, and how much of it is taken. */
export default function LeaveApplicationsEnt() {
  // The school is read when the report runs, not when the page is drawn, so the call goes out for
  // the school in context at that moment.
  const report = useReport(
    ({ year }: { year: string }) => call('getleaveApplicationsEnt', state.school!, year),
    briefly,
  )
  return (
    <Page title="Employee Entitlement Leave Report" icon={FileClock} wide>
      <ReportButtons>
        <ReportButton
          title="Employee Leave Entitlement Report"
          choices={{ year: { label: 'Year', value: school()?.currYear } }}
          run={report.run}
        />
      </ReportButtons>
      <ReportResult of={report}>
        {({ dt, rlist }) => (
          <>
            <p>Report for year {dt}</p>
            <ReportTable columns={columns} rows={rlist} onRow={openLeaveOf} download="Download Data" />
          </>
        )}
      </ReportResult>
    </Page>
  )
}
