/*
 * Reports the gate register over a chosen period, with a tab for each kind of person. One call
 * brings the lists of all kinds together, so changing tabs asks the service nothing. The period is
 * kept with the lists, and the tabs read both from the same report value.
 */
import { DoorOpen } from 'lucide-preact'
import type { GateEntry, GateReport, PersonKind } from '../../../contract/library/gate.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { Page } from '../../kit/Page.tsx'
import { ReportButtons } from '../../kit/report/ReportButtons.tsx'
import { askPeriod, type Period } from '../../kit/report/ReportForm.tsx'
import { NotRun, ReportResult } from '../../kit/report/ReportResult.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { Tabs } from '../../kit/Tabs.tsx'

/**
 * Anything but an exact 'Yes' is red, a missing value included.
 */
const allowedMark = ({ allowedInside }: GateEntry) => (
  <Dot colour={allowedInside === 'Yes' ? 'green' : 'red'}>{allowedInside}</Dot>
)

/**
 * Builds the columns of one kind: `who` goes between the gate and the times, which all kinds
 * share. `time` only renames the heading of the `creationDate` column.
 */
const columns = (who: Column<GateEntry>[], time = 'Time'): Column<GateEntry>[] => [
  ['Gate', 'gateNo', { width: 70 }],
  ...who,
  ['Reg Date', 'regDate', { width: 100 }],
  [time, 'creationDate', { as: 'moment' }],
  ['Allowed', 'allowedInside', { width: 100, draw: allowedMark }],
  ['Comment', 'action'],
  ['Left At', 'leftAt', { as: 'moment', width: 140 }],
]
const child: Column<GateEntry>[] = [
  ['Std Id', 'studentID', { width: 100 }],
  ['Std Name', 'studentName'],
]
const visit: Column<GateEntry>[] = [
  ['Contact', 'contact'],
  ['To meet', 'tomeet'],
]

/**
 * Each entry ties a tab's label to the key of its list in the answer and to its columns. The two
 * names differ, as in 'Others' and `other`, so one can't be derived from the other. A parent's row
 * also has the child's columns.
 */
const tables: [PersonKind, keyof GateReport, Column<GateEntry>[]][] = [
  ['Student', 'student', columns(child, 'Reg Time')],
  [
    'Staff',
    'staff',
    columns([
      ['Staff Id', 'staffID', { width: 100 }],
      ['Staff Name', 'teacherName'],
    ]),
  ],
  ['Parent', 'parent', columns([['Parent Info', 'desc'], ...child, ...visit])],
  ['Others', 'other', columns([['Visitor Info', 'desc'], ...visit])],
]

/** The gate register over a period. */
export default function GateExcel() {
  // The period is returned along with the lists, so the dates over the tables are those the rows
  // were asked for, and not those of a later choice.
  const report = useReport(
    async ({ from, to }: Period) => ({
      from,
      to,
      lists: await call('getRegisterData', { schoolId: state.school!, startDate: from, endDate: to }),
    }),
    { ...patiently, done: 'Refresh completed' },
  )
  // Without a period nothing is run, and an earlier result stays as it is.
  const run = async () => {
    const period = await askPeriod()
    if (period) await report.run(period)
  }
  // Before there is a result, both dates read 'NA' and `lists` is undefined, which makes the tabs
  // show `NotRun` instead of a table.
  const { from = 'NA', to = 'NA', lists } = report.value ?? {}
  return (
    <Page title="Gate Register Report" icon={DoorOpen} wide>
      <ReportButtons>
        <Button onClick={run}>Run Report</Button>
      </ReportButtons>
      <p class="text-sm">
        From: <b class="mr-3">{from}</b> To: <b>{to}</b>
      </p>
      <ReportResult of={report} quiet>
        {() => null}
      </ReportResult>
      <Tabs
        tabs={tables.map(([person, list, columns]) => [
          person,
          () =>
            lists ? (
              <>
                <h2 class="sr-only">{person}</h2>
                <ReportTable columns={columns} rows={lists[list]} />
              </>
            ) : (
              <NotRun of={[report]} />
            ),
        ])}
      />
    </Page>
  )
}
