/*
 * The common page behind the planner reports: a button asks for a period, the list function passed
 * in fetches the rows, and a table shows them with a download. The pages that use it differ only
 * in title, label, class and the call they make.
 */
import { ClipboardList, List } from 'lucide-preact'
import { today } from '../../../contract/days.ts'
import type { PlanRow } from '../../../contract/planning/plans.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { askPeriod, type Period } from '../../kit/report/ReportForm.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { ReportTable } from '../../kit/report/ReportTable.tsx'
import type { Column } from '../../kit/report/report.ts'
import { overallStatus } from './standing.ts'

/**
 * Draws the last column as a coloured dot. The column's own value is the bare name from the same
 * overallStatus, so the words agree with the dot.
 */
function statusDot(row: PlanRow) {
  const { colour, name } = overallStatus(row, today())
  return <Dot colour={colour}>{name}</Dot>
}

/**
 * A column names a field of the row or works its value out by a function. Overall status is worked
 * out against today's date, so the same plan can read differently tomorrow.
 */
const columns: Column<PlanRow>[] = [
  ['Class', 'classIdClass'],
  ['Section', 'classIdSection'],
  ['Plan Type', 'planType'],
  ['Teacher', 'teacherName'],
  ['Subject', 'subject'],
  ['Month', 'startMonth', { as: 'month' }],
  ['Start Monday', 'startMonday', { as: 'day' }],
  ['Plan Status', 'status'],
  ['Shared', 'share'],
  ['Progress', 'progress'],
  ['Overall Status of Plan', row => overallStatus(row, today()).name, { draw: statusDot }],
]

interface Props {
  title: string
  /** The class, where it is about one. */
  about?: string
  /** Names the button that runs it. */
  label: string
  /** A date that is left empty sets no bound. */
  list: (period: Period) => Promise<{ rlist: PlanRow[] }>
}

export function PlanReport({ title, about, label, list }: Props) {
  // Holds the state of the report; ReportPage reads it through its of prop, and run below sets it
  // going.
  const report = useReport(list, { wait: patiently.wait })
  const run = async () => {
    const period = await askPeriod(true)
    // No period means that the question was left without an answer, and then nothing is fetched
    // and the report stays as it was.
    if (period) await report.run(period)
  }
  return (
    <ReportPage
      title={title}
      icon={ClipboardList}
      about={about}
      classMenu={!!about}
      buttons={<FaceButton label={label} icon={List} onClick={run} />}
      of={report}
    >
      {({ rlist }) => <ReportTable columns={columns} rows={rlist} download="Download Data" />}
    </ReportPage>
  )
}
