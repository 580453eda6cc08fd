/*
 * Fetches the school's absence counts as soon as it is shown and draws them as two bar charts, by
 * month and by day. `AbsenceCharts` turns the rows into pairs of name and count, and `Bars` splits
 * those into what the chart needs.
 */
import { call } from '../../core/service/connection.ts'
import { useOpeningReport } from '../../core/work/reports.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card } from '../../kit/Page.tsx'
import { Loading } from '../../kit/states.tsx'

/** The school's absences by month and by day. The last figures show until the new ones are here. */
export function AbsenceCharts() {
  const { value, busy } = useOpeningReport(() => call('schlAbs'), {
    kept: 'absence charts',
    failed: () => ['Error', 'Error fetching data'],
  })
  // Waits only when there is nothing to show yet. During a later fetch the kept figures stay on
  // screen.
  if (busy && !value) return <Loading />
  // Without a value, as after a failed first fetch, both charts are drawn empty.
  const { mnt1 = [], day1 = [] } = value ?? {}
  return (
    <div class="grid grid-cols-1 gap-4 lg:grid-cols-2">
      <Bars title="Monthwise Overview" id="myChart2" of={mnt1.map(each => [each.month, each.count])} rotated />
      <Bars title="Daywise Overview" id="myChart4" of={day1.map(each => [each.day, each.count])} />
    </div>
  )
}

interface Props {
  title: string
  id: string
  of: [name: string, count: number][]
  /** They lie on their side. */
  rotated?: boolean
}

/**
 * Names and counts come from the same pairs, so they line up by position: `[['May', 4], ['June',
 * 2]]` gives the column `['Absence', 4, 2]` and the categories `['May', 'June']`.
 */
const Bars = ({ title, id, of, rotated }: Props) => (
  <Card title={title}>
    <Chart
      id={id}
      of={{
        data: { type: 'bar', columns: [['Absence', ...of.map(([, count]) => count)]] },
        axis: { rotated, x: { type: 'category', categories: of.map(([name]) => name) } },
      }}
    />
  </Card>
)
