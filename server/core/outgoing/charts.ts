import type { ColumnChart, DatasetChart } from '../../../contract/charts.ts'

/** Chart configurations in the two forms that screens expect, made of what `countBy` and `measure` answer. */

/** A figure for each category. One that is missing leaves a gap, which is not a zero. */
type Figures = ReadonlyMap<string, number | undefined>

/** By the names that the legend shows. */
type Series = Readonly<Record<string, Figures>>

interface Look {
  title?: string
  /** The series stand on each other. */
  stacked?: boolean
  /** The top of the scale: 100 for shares. */
  max?: number
}

function aligned(series: Series) {
  const categories = [...new Set(Object.values(series).flatMap(figures => [...figures.keys()]))]
  const sets = Object.entries(series).map(([label, figures]) => ({
    label,
    data: categories.map(category => figures.get(category) ?? null),
  }))
  return { categories, sets }
}

// A series is a column

export function columnChart(
  type: 'bar' | 'line' | 'spline' | 'area',
  series: Series,
  { title, stacked, max }: Look = {},
): ColumnChart {
  const { categories, sets } = aligned(series)
  return {
    data: {
      x: 'x',
      type,
      columns: [['x', ...categories], ...sets.map(({ label, data }) => [label, ...data])],
      ...(stacked && { groups: [Object.keys(series)] }),
    },
    axis: { x: { type: 'category' }, ...(max !== undefined && { y: { min: 0, max } }) },
    ...(title && { title: { text: title } }),
  }
}

export const columnPie = (type: 'pie' | 'donut', figures: Figures, title?: string): ColumnChart => ({
  data: { type, columns: [...figures].map(([name, figure = 0]) => [name, figure]) },
  ...(title && { title: { text: title } }),
})

/** A share in per cent. */
export const columnGauge = (name: string, share = 0): ColumnChart => ({
  data: { type: 'gauge', columns: [[name, share]] },
})

/** With a colour of its own for each series or slice, by its name. */
export const coloured = (colors: Record<string, string>, chart: ColumnChart): ColumnChart => ({
  ...chart,
  data: { ...chart.data, colors },
})

// A series is a dataset

export function datasetChart(
  type: 'bar' | 'horizontalBar' | 'line' | 'radar' | 'pie' | 'doughnut',
  series: Series,
  { title, stacked = false, max }: Look = {},
): DatasetChart {
  const { categories, sets } = aligned(series)
  const figures = { beginAtZero: true, ...(max !== undefined && { max }) }
  const upright = { x: { stacked }, y: { stacked, ...figures } }
  const scales = {
    bar: upright,
    line: upright,
    horizontalBar: { x: upright.y, y: upright.x },
    radar: { r: figures },
    pie: {},
    doughnut: {},
  }
  return {
    type,
    data: { labels: categories, datasets: sets },
    options: { scales: scales[type], ...(title && { plugins: { title: { display: true, text: title } } }) },
  }
}
