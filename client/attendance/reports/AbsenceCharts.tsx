import type { ColumnChart } from '../../../contract/charts.ts'
import { call } from '../../core/connection.ts'
import { useOpeningReport } from '../../core/reports.ts'
import { Chart } from '../../kit/charts/Chart.tsx'
import { Card } from '../../kit/Page.tsx'
import { Loading } from '../../kit/states.tsx'

const bars = (categories: string[], counted: { count: number }[], rotated: boolean): ColumnChart => ({
  data: { type: 'bar', columns: [['Absence', ...counted.map(each => each.count)]] },
  axis: { rotated, x: { type: 'category', categories } },
})

/** The school's absences by month and by day. The last figures show until the new ones are here. */
export function AbsenceCharts() {
  const { value, busy } = useOpeningReport(() => call('schlAbs'), {
    kept: 'absence charts',
    failed: () => ['Error fetching data', 'Error'],
  })
  if (busy && !value) return <Loading />
  const { mnt1 = [], day1 = [] } = value ?? {}
  return (
    <div class="grid grid-cols-1 gap-4 lg:grid-cols-2">
      <Card title="Monthwise Overview">
        <Chart
          id="myChart2"
          of={bars(
            mnt1.map(each => each.month),
            mnt1,
            true,
          )}
        />
      </Card>
      <Card title="Daywise Overview">
        <Chart
          id="myChart4"
          of={bars(
            day1.map(each => each.day),
            day1,
            false,
          )}
        />
      </Card>
    </div>
  )
}
