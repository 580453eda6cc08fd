import { ChartColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { ClassAnalytics } from '../../../contract/results/analytics.ts'
import { _ } from '../../core/texts/index.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { lastAnalysis } from './lastAnalysis.ts'

/** The last analysis of marks that was made on this device. */
export default function ResultAnalyticsDetail() {
  const analysis = lastAnalysis()
  return (
    <Page title={_('resultAnalytics_1', 'Class Marks Analytics')} icon={ChartColumn} wide>
      {analysis && <Analysis of={analysis} />}
    </Page>
  )
}

type Toppers = ClassAnalytics['table'][number]

const toppersColumn = (heading: string, place: number): [string, (line: Toppers) => ComponentChildren] => [
  heading,
  line =>
    line.data[place]?.map((topper, row) => (
      <p key={row} class="sm:whitespace-nowrap">
        {topper}
      </p>
    )),
]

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
