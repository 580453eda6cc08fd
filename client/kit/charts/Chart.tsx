/*
 * Turns a chart's description into a notice when there are no data, into rings with percentages
 * for a gauge, and otherwise into a Chart.js drawing. The drawing code loads apart, so the figure
 * is rendered first and an effect draws once the code is there. The drawn chart is held by the
 * component's signal and by a record shared under its id; both matter when it is cleared away.
 */
import { useSignal } from '@preact/signals'
import type { Chart as Drawn } from 'chart.js'
import { useEffect, useId, useRef } from 'preact/hooks'
import type { ChartConfig, ColumnChart, DatasetChart } from '../../../contract/charts.ts'
import { lateCode } from '../../core/navigation/lateCode.ts'
import { NotLoaded } from '../late.tsx'
import { NoData } from '../states.tsx'
import { datasetsOf, tableOf } from './datasets.ts'

/** The charts on display, by id. */
const c3charts: Record<string, Drawn> = {}

/** A chart as the service or a screen describes it, in either form. New data move the drawn chart. */
export function Chart({ of: config, id }: { of: ChartConfig | undefined; id?: string }) {
  const own = useId()
  const chart = config && datasetsOf(config)
  // A missing description, one without datasets and one whose datasets are all empty end here
  // alike.
  if (!chart?.data.datasets.some(({ data }) => data.length)) return <NoData />
  if ((config as ColumnChart).data.type === 'gauge') return <Gauges of={config as ColumnChart} />
  return <Drawing chart={chart} id={id ?? `chart${own}`} />
}

const drawer = lateCode(() => import('./canvas.ts'))

function Drawing({ chart, id }: { chart: DatasetChart; id: string }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const drawn = useSignal<Drawn | undefined>(undefined)
  const { code, missing } = drawer()

  // The chart is compared by its content, so an equal description built anew by the parent doesn't
  // draw again.
  useEffect(() => {
    if (code) c3charts[id] = drawn.value = code.draw(canvas.current!, chart)
  }, [code, id, JSON.stringify(chart)])

  useEffect(
    () => () => {
      // Another chart may have taken over the id by now; its place in the record must stay.
      if (c3charts[id] === drawn.peek()) delete c3charts[id]
      drawn.peek()?.destroy()
    },
    [id],
  )

  if (missing) return <NotLoaded why={missing} />
  const [titles = [], ...rows] = tableOf(chart)
  // Bars that lie one under the other need room for their names.
  const across = chart.options?.indexAxis === 'y' || chart.type === 'horizontalBar'
  // Up to 7 rows fit into the least height, as 26 * 7 + 90 is 272; 20 rows need 610 pixels.
  const height = Math.max(288, across ? 26 * rows.length + 90 : 0)
  return (
    <figure id={id} class={`relative w-full ${drawn.value ? '' : 'skeleton'}`} style={{ height: `${height}px` }}>
      <canvas ref={canvas}>
        {/* For those who can't see the drawing. */}
        <table>
          <thead>
            <tr>
              {titles.map((title, i) => (
                <th key={i}>{title}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {rows.map(([label, ...values], i) => (
              <tr key={i}>
                <th scope="row">{label}</th>
                {values.map((value, series) => (
                  <td key={series}>{value}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </canvas>
    </figure>
  )
}

/** Single values, each as a share of what it could be. */
function Gauges({ of: { data, gauge: { min = 0, max = 100 } = {} } }: { of: ColumnChart }) {
  return (
    <div class="flex flex-wrap justify-around gap-4">
      {data.columns.map(([name, value]) => {
        const label = data.names?.[String(name)] ?? String(name)
        // From 0 to 50, a value of 20 gives 40%. Without limits of its own, a value counts as its
        // percentage, rounded.
        const share = Math.round((100 * (Number(value) - min)) / (max - min))
        return (
          <figure key={label} class="grid justify-items-center gap-2">
            <div
              class="radial-progress bg-base-200 text-primary"
              style={{ '--value': share, '--size': '8rem', '--thickness': '0.9rem' }}
            >
              <b class="text-base-content text-lg">{share}%</b>
            </div>
            <figcaption>{label}</figcaption>
          </figure>
        )
      })}
    </div>
  )
}
