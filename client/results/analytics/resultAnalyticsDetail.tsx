/*
 * Shows the charts and the best students for the request kept on this device. It asks
 * `getRepAParmA` again instead of receiving the answer from the form, so opening the page later
 * still works from the kept request.
 */
import { ChartColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { ClassAnalytics } from '../../../contract/results/analytics.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { _ } from '../../core/texts/index.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { lastAnalysis } from './lastAnalysis.ts'

/** The analysis of marks that was last asked for on this device, of the marks as they are. */
export default function ResultAnalyticsDetail() {
  // `lastAnalysis()` is undefined on a device where nothing has been kept yet.
  const analysis = useAnswer('getRepAParmA', lastAnalysis())
  return (
    <Page title={_('resultAnalytics_1', 'Class Marks Analytics')} icon={ChartColumn} wide>
      <Shown of={analysis}>{of => <Analysis of={of} />}</Shown>
    </Page>
  )
}

/**
 * One row of the toppers table: a label and, for each column, a list of names.
 */
type Toppers = ClassAnalytics['table'][number]

/**
 * Made to be passed to `label.map`, so `place` is the index of the heading: the third heading
 * shows `line.data[2]`. A row without data at that place gets an empty cell.
 */
const toppersColumn = (heading: string, place: number): [string, (line: Toppers) => ComponentChildren] => [
  heading,
  line =>
    line.data[place]?.map((topper, row) => (
      <p key={row} class="sm:whitespace-nowrap">
        {topper}
      </p>
    )),
]

/**
 * Without charts the message appears and the empty grid hides itself, while the toppers card
 * stays. On large screens the first chart spans both columns. The order of `label` must match that
 * of `data` in each row, as they are joined by index alone.
 */
const Analysis = ({ of: { charts, table, label } }: { of: ClassAnalytics }) => (
  <>
    {!charts.length && <NoData>No marks fit all that was chosen.</NoData>}
    <div class="grid grid-cols-1 gap-4 empty:hidden lg:grid-cols-2 lg:*:first:col-span-2">
      {charts.map(({ chartid, data }) => (
        <Card key={chartid}>
          <Chart of={data} />
        </Card>
      ))}
    </div>
    <Card title="Toppers">
      <Table rows={table} columns={[['Class', line => line.label], ...label.map(toppersColumn)]} />
    </Card>
  </>
)
