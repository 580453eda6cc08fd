/*
 * Asks the service for the employees' leave requests between two dates, narrowed by approval
 * state, and shows them as a table that can be downloaded. The form's answers go through
 * report.run to leaveIn, which turns the one chosen type into four yes-or-no flags. The answer's
 * dates head the table, and its lines fill it.
 */
import { FileClock } from 'lucide-preact'
import type { LeaveReportLine } from '../../../contract/attendance/staffLeave.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { briefly, useReport } from '../../core/work/reports.ts'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { type Period, period, ReportButton } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'

/**
 * Each key serves twice: as the value of its radio choice here and as the name of a flag in
 * leaveIn. A key changed in one place only would leave its choice with no flag set.
 */
const types = { aa3: 'Pending approval', aa4: 'Approved', aa5: 'Rejected', aa6: 'All' }

const choices = {
  ...period('Info!'),
  type: {
    label: 'Type',
    type: 'radio' as const,
    choices: Object.entries(types).map(([value, label]) => ({ value, label })),
    missing: 'Select a type option',
  },
}

const columns: Column<LeaveReportLine>[] = [
  ['ID', 'id', { width: 100 }],
  ['Name', 'name', { width: 150, wrap: true }],
  ['Type', 'leaveType', { width: 80 }],
  ['Year', 'leaveYear', { width: 70 }],
  ['Start Dt', 'leaveStartDate', { width: 120 }],
  ['Start Half Day', 'startHalf', { width: 90, as: 'tick' }],
  ['End Dt', 'leaveEndDate', { width: 120 }],
  ['End Half Day', 'endHalf', { width: 90, as: 'tick' }],
  ['Effective Days', 'effDays', { width: 90 }],
  ['Due To', 'leaveNote', { width: 200, wrap: true }],
  ['Status', 'status', { width: 100 }],
]

/**
 * Exactly one flag is true for a type from the list: with 'aa4', Approved, the call carries aa3
 * false, aa4 true, aa5 false and aa6 false, beside the two dates in aa1 and aa2.
 */
const leaveIn = ({ from, to, type }: Period & { type: string }) =>
  call('getleaveApplicationsRep', state.school!, {
    aa1: from,
    aa2: to,
    aa3: type === 'aa3',
    aa4: type === 'aa4',
    aa5: type === 'aa5',
    aa6: type === 'aa6',
  })

/** The employees' requests for leave in a period. */
export default function LeaveApplicationsRep() {
  const report = useReport(leaveIn, briefly)
  return (
    <Page title="Employee Leave Report" icon={FileClock} wide>
      <ReportButtons>
        <ReportButton title="Employee Leave Report" choices={choices} run={report.run} />
      </ReportButtons>
      <ReportResult of={report}>
        {({ dt, rlist }) => (
          <>
            <p>
              Report from {dt.fdt} to {dt.tdt}
            </p>
            <ReportTable columns={columns} rows={rlist} download="Download Data" />
          </>
        )}
      </ReportResult>
    </Page>
  )
}
