/*
 * Draws one chart of each sort from made-up figures, with a button that swaps the figures under
 * the charts. A single number, `grow`, runs through nearly all the data; changing it builds every
 * configuration anew and hands it to the charts already on the page.
 */
import { useSignal } from '@preact/signals'
import { Button } from '../../client/kit/Button.tsx'
import { Chart } from '../../client/kit/charts/Chart.tsx'
import { Card } from '../../client/kit/Page.tsx'
import type { ChartConfig } from '../../contract/charts.ts'

const months = ['Jan', 'Feb', 'Mar', 'Apr', 'May']
/**
 * With `grow` 1 the boys run 3, 4, 5, 6, 7 and the girls 5, 8, 7, 6, 5; with 2 they run 3, 5, 7,
 * 9, 11 and 5, 11, 9, 7, 5. The first entry of each list is its name, so each has one more entry
 * than there are months.
 */
const columns = (grow: number) => [
  ['x', ...months],
  ['Boys', ...months.map((_, i) => 3 + i * grow)],
  ['Girls', ...months.map((_, i) => 5 + ((i * 7) % 4) * grow)],
]
/**
 * `x` names the list that holds the months, which is thereby no series of its own.
 */
const plain = (grow: number) => ({ x: 'x', columns: columns(grow) })

/** Both forms, in every kind. */
const charts = (grow: number): Record<string, ChartConfig> => ({
  Bars: { data: { ...plain(grow), type: 'bar', labels: true }, axis: { x: { type: 'category', label: 'Month' } } },
  'On their side': { data: { ...plain(grow), type: 'bar', groups: [['Boys', 'Girls']] }, axis: { rotated: true } },
  'Lines and areas': { data: { ...plain(grow), type: 'spline', types: { Girls: 'area' } } },
  Weights: {
    data: {
      x: 'x',
      columns: [
        ['x', '2025-01-10', '2025-02-01', '2025-08-20'],
        ['Weight', 30, 31, 34.5 + grow],
      ],
    },
    axis: { x: { type: 'timeseries' }, y: { label: 'kg' } },
  },
  Pie: {
    data: {
      type: 'pie',
      columns: [
        ['male', 12 * grow],
        ['female', 10],
      ],
    },
  },
  Gauge: { data: { type: 'gauge', columns: [['Parents', 40 * grow]] }, gauge: { max: 200 } },
  'Class marks': {
    type: 'radar',
    data: {
      labels: ['Maths', 'Art', 'Music'],
      datasets: [
        { label: 'Asha', data: [70, 80 * grow, 90] },
        { label: 'Class', data: [60, 75, 65] },
      ],
    },
  },
  'Average Ratings': {
    type: 'horizontalBar',
    data: { labels: ['Maths', 'Art'], datasets: [{ label: 'Average', backgroundColor: 'red', data: [3.5, 4 * grow] }] },
    options: { plugins: { values: { shown: true } } },
  },
  Swipes: {
    type: 'bar',
    data: {
      datasets: [
        { label: 'Student', data: [8, 9, 12].map(hour => ({ x: new Date(2026, 0, 5, hour, 15), y: hour * grow })) },
      ],
    },
    options: { scales: { x: { type: 'time', time: { displayFormats: { minute: 'YYYY-MM-D h:mm a' } } } } },
  },
  Empty: { data: { x: 'x', columns: [['x'], ['Absence']] } },
})

export default function Charts() {
  // Read while rendering, so a change renders the page again. The titles stay the same and serve
  // as keys, so each chart is updated and not replaced, which is how a change of data gets tried.
  const grow = useSignal(1)
  return (
    <>
      <Button
        onClick={() => {
          // Switches between 1 and 2: 3 - 1 is 2, and 3 - 2 is 1 again.
          grow.value = 3 - grow.value
        }}
      >
        Other data
      </Button>
      <div class="grid gap-4 md:grid-cols-2">
        {Object.entries(charts(grow.value)).map(([title, config]) => (
          <Card key={title} title={title}>
            <Chart id={title} of={config} />
          </Card>
        ))}
      </div>
    </>
  )
}
