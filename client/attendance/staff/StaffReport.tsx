/*
 * Runs the report on absent employees for a period chosen in a dialog and shows the answer as
 * tables. `StaffReport` holds the report: the form calls its `run`, and `ReportResult` passes the
 * answer to `Absences`. That draws up to two tables from the one answer, one with a line for each
 * employee and one with a line for each date.
 */
import type { StaffAbsences } from '../../../contract/attendance/reports.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { useReport } from '../../core/work/reports.ts'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Card } from '../../kit/Page.tsx'
import { type Period, period, ReportForm } from '../../kit/report/ReportForm.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { NoData } from '../../kit/states.tsx'
import { type Column, Table, TwoLines } from '../../kit/Table.tsx'

/** Which employees were absent in a period: by employee, and by date. */
export function StaffReport() {
  // The school is read when the report runs, not when the component is drawn. The `!` only quiets
  // the type checker, so a school has to be set by then.
  const report = useReport(({ from, to }: Period) => call('empAbs', state.school!, from, to, true, false), {
    kept: 'staff absences',
    blank: true,
  })
  return (
    <>
      <DialogButton
        label={_('emplAttendance_3', 'Run Attendance Report')}
        class="sm:justify-self-start"
        title="Employee Attendance Report"
      >
        {close => <ReportForm choices={period()} run={report.run} onDone={close} />}
      </DialogButton>
      <ReportResult of={report}>{absences => <Absences {...absences} />}</ReportResult>
    </>
  )
}

/**
 * Counts from 1 by the place in the table, so a number belongs to the row's position and not to a
 * record. It never reads the row, which is why `Column<unknown>` serves both tables.
 */
const serial: Column<unknown> = ['S.No', (_row, index) => index + 1]

/**
 * Puts the employees into one text with a line break between them: IDs 7 and 9 with the names A
 * and B give `7-A`, a break, then `9-B`. An empty list gives an empty text.
 */
const named = (employees: StaffAbsences['absDetail'][number]['tleft']) =>
  employees.map(each => `${each.teacherID}-${each.teacherName}`).join('\n')

function Absences({ sDate, eDate, absDetail2, absDetail }: StaffAbsences) {
  // The list by date decides whether there is anything to show. With dates but nobody in
  // `absDetail2`, only the employee table is left out and the dates still appear.
  if (!absDetail.length) return <NoData>No attendance was recorded in this period</NoData>
  const fromTo = (
    <p class="-mt-2 mb-3 text-base-content/70 text-sm">
      From {sDate} To {eDate}
    </p>
  )
  return (
    <>
      {absDetail2.length > 0 && (
        <Card title="Employee Wise Attendance Report">
          {fromTo}
          <Table
            rows={absDetail2}
            columns={[
              serial,
              ['Employee ID', row => row.teacherID],
              ['Employee Name', row => row.teacherName],
              ['Number of days absent', row => row.count],
            ]}
          />
        </Card>
      )}
      <Card title="Date Wise Attendance Report">
        {fromTo}
        <Table
          rows={absDetail}
          columns={[
            serial,
            ['Date', row => row.date],
            ['Total', row => row.total],
            ['Absent', row => row.absence],
            [<TwoLines key="active" of={['Absent Employee Name', '(Active)']} />, row => named(row.teacherList)],
            [<TwoLines key="left" of={['Absent Employee Name', '(Left)']} />, row => named(row.tleft)],
          ]}
        />
      </Card>
    </>
  )
}
