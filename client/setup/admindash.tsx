/*
 * Shows the message usage of the current school as two bar charts, a set of figure cards and a
 * detailed table. The charts and the table come from one answer, 'dashList', while the cards come
 * from a record in the AdminDash cache, so the parts can appear at different moments. The charts
 * sit in a wrapper for the answer's state; the cards and the table are left out until there is
 * something to put in them.
 */
import { ChartColumn } from 'lucide-preact'
import type { ColumnChart } from '../../contract/charts.ts'
import type { MessageSeries, MessageUsage } from '../../contract/setup/figures.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { AdminDash } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { Chart } from '../kit/charts/Chart.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'
import { type Column, Table } from '../kit/Table.tsx'
import { FigureCards } from './FigureCards.tsx'

/**
 * Builds the chart's columns, each led by its own name. Labels ['Jan', 'Feb'] with one series {
 * label: 'SMS', data: [3, 5] } give [['x', 'Jan', 'Feb'], ['SMS', 3, 5]]. The 'x' column holds the
 * categories, and all series share one group. Labels and data must run in the same order, since
 * they are matched by position.
 */
const bars = (title: string, labels: string[], series: MessageSeries[]): ColumnChart => ({
  title: { text: title },
  data: {
    x: 'x',
    type: 'bar',
    groups: [series.map(each => each.label)],
    columns: [['x', ...labels], ...series.map(({ label, data }) => [label, ...data])],
  },
  axis: { x: { type: 'category' } },
})

/** How the school uses the service, and how sound its set-up is. */
export default function Admindash() {
  useSubscription('admindsh')
  const usage = useAnswer('dashList', state.school, null)
  // Nothing waits for this record: without one the cards are simply absent.
  const figures = AdminDash.findOne({ schoolID: state.school, type: 'B' })
  return (
    <Page title="Application Usage DashBoard" icon={ChartColumn} wide>
      <div class="@container grid grid-cols-1 gap-4">
        <Card title="Messages sent Overview">
          <Shown of={usage}>
            {({ mlabel, mdata, dlabel, ddata }) => (
              <div class="grid @3xl:grid-cols-2 grid-cols-1 gap-4">
                <Chart id="myChart1" of={bars('Last 7 months', mlabel, mdata)} />
                <Chart id="myChart3" of={bars('Last 7 days', dlabel, ddata)} />
              </div>
            )}
          </Shown>
        </Card>
        {figures && <FigureCards of={figures} />}
        {!!usage.value?.data1.length && <Messages of={usage.value} />}
      </div>
    </Page>
  )
}

/**
 * Cells are found by position, so head1 and each row of data1 must keep the same order. Columns 0
 * and 1 carry no group, 2 to 8 are the seven days, and 9 onwards the months. The page draws this
 * only when data1 has rows; its `!!` turns a length of 0 into false, which would otherwise be
 * printed as "0".
 */
const Messages = ({ of: { head1, data1 } }: { of: MessageUsage }) => (
  <Card title="Messages Dashboard">
    <Table
      rows={data1}
      columns={head1.map(
        (head, index): Column<MessageUsage['data1'][number]> => [
          head,
          counts => counts[index],
          index < 2 ? undefined : index < 9 ? 'Last 7 days' : 'Last 7 months',
        ],
      )}
    />
  </Card>
)
