/*
 * Makes the report on user ids in one of two forms, tables or charts. The button's argument picks
 * the service method in make, and the page tells the answers apart by their type: a string is
 * markup for Html, anything else is chart data for Charts. Both forms go through one report
 * object, and runOverSchool clears it before asking, so whoever declines the wait no longer sees
 * the earlier result.
 */
import { ChartNoAxesColumn } from 'lucide-preact'
import type { Analytics, Frequency, Gauge } from '../../../contract/accounts/ids.ts'
import { state } from '../../core/person/state.ts'
import { call } from '../../core/service/connection.ts'
import { patiently, useReport } from '../../core/work/reports.ts'
import { Button } from '../../kit/Button.tsx'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card } from '../../kit/Page.tsx'
import { ReportPage } from '../../kit/report/ReportPage.tsx'
import { runOverSchool } from './AccessReport.tsx'

/**
 * The two methods take the school differently: usrrep inside an object, usrAnalytics as a bare
 * value. The ! is for the type checker alone, so a school has to be in context before a run.
 */
const make = (as: 'tables' | 'charts'): Promise<string | Analytics> =>
  as === 'tables' ? call('usrrep', { school: state.school! }) : call('usrAnalytics', state.school!)

/** How many ids there are, and how much they are used. */
export default function Usrrep() {
  const report = useReport(make, { ...patiently, kept: 'usrrep' })
  const buttons = (
    <>
      <Button onClick={() => runOverSchool(report, 'tables')}>Run Report</Button>
      <Button look="soft" onClick={() => runOverSchool(report, 'charts')}>
        Run Analytics Report
      </Button>
    </>
  )
  return (
    <ReportPage title="User Id Report" icon={ChartNoAxesColumn} of={report} buttons={buttons}>
      {result =>
        typeof result === 'string' ? (
          <Card>
            <Html of={result} class="text-sm" />
          </Card>
        ) : (
          <>
            <Charts of={result.studentFreq} gauges={[result.parentGauge, result.studentGauge]} />
            <Charts of={result.empFreq} gauges={[result.empGauge]} />
            <Charts of={result.classAFreq} />
            <Charts of={result.classSFreq} />
            <Charts of={result.classPFreq} />
          </>
        )
      }
    </ReportPage>
  )
}

/** A chart, and its gauges beside it where there is room. */
function Charts({ of, gauges = [] }: { of: Frequency | undefined; gauges?: (Gauge | undefined)[] }) {
  // Drops gauges that the answer lacks, so the layout below depends on those really there: with a
  // studentGauge but no parentGauge, one is left and the wide layout still has two columns.
  const beside = gauges.filter(gauge => !!gauge)
  // Without this an absent frequency would leave an empty card. A gauge alone is enough to draw
  // one.
  if (!of && !beside.length) return null
  return (
    <div
      class={`card-box grid grid-cols-1 items-center gap-4 ${beside.length ? 'md:grid-cols-[minmax(0,3fr)_1fr]' : ''}`}
    >
      {of && <Chart of={of.data} id={`canvas1${of.chartid}`} />}
      <div class="grid gap-4 empty:hidden">
        {beside.map(({ chartid, tdata }) => (
          <Chart key={chartid} of={tdata} id={chartid} />
        ))}
      </div>
    </div>
  )
}
