/*
 * Turns charts written in columns into charts made of datasets, and prepares these for a time axis
 * or for reading as a table. Charts that already have datasets pass through `datasetsOf`
 * unchanged, and the others go through `fromColumns`. `overTime` and `tableOf` both work on the
 * result. The table needs the chart as it was before `overTime`, because only Date values are
 * written as dates and plain milliseconds would appear as digits.
 */
import dayjs from 'dayjs'
import type { ChartConfig, ColumnChart, DatasetChart } from '../../../contract/charts.ts'

/** How the kinds of columns look as datasets. */
const looks: Record<string, { type: string; [setting: string]: unknown }> = {
  line: { type: 'line' },
  spline: { type: 'line', tension: 0.4 },
  step: { type: 'line', stepped: true },
  area: { type: 'line', fill: true },
  'area-spline': { type: 'line', fill: true, tension: 0.4 },
  'area-step': { type: 'line', fill: true, stepped: true },
  bar: { type: 'bar' },
  scatter: { type: 'line', showLine: false },
  radar: { type: 'radar' },
  pie: { type: 'pie' },
  donut: { type: 'doughnut' },
}

/**
 * A null counts as 0, but one value that is no number makes the whole sum NaN.
 */
const sum = (values: readonly unknown[]) => values.reduce<number>((total, value) => total + Number(value), 0)
const titleOf = (label: string | { text?: string } | undefined) => {
  const text = typeof label === 'string' ? label : label?.text
  return { display: !!text, text }
}

/** Both forms as one. */
export const datasetsOf = (config: ChartConfig): DatasetChart =>
  'datasets' in config.data ? (config as DatasetChart) : fromColumns(config as ColumnChart)

/**
 * The first cell of a column is its name. The column named by `data.x` supplies the labels and is
 * not drawn as a series.
 */
function fromColumns({ data, axis = {}, title, legend }: ColumnChart): DatasetChart {
  const columns = data.columns.map(([name, ...values]) => ({ name: String(name), values }))
  const series = columns.filter(({ name }) => name !== data.x)
  const labels = series.map(({ name }) => data.names?.[name] ?? name)
  const colours = series.map(({ name }) => data.colors?.[name])
  const kind = looks[data.type ?? 'line'] ?? looks.line!
  const plugins = {
    title: titleOf(title),
    legend: { display: legend?.show ?? true },
    values: { shown: !!data.labels },
  }

  // A round chart has a single dataset with one summed part for each series, and needs neither
  // axes nor stacks.
  if (kind.type === 'pie' || kind.type === 'doughnut')
    return {
      type: kind.type,
      data: {
        labels,
        datasets: [{ data: series.map(({ values }) => sum(values)), backgroundColor: colours }],
      },
      options: { plugins },
    }

  // The result is -1 without groups as well as for a series in none of them. Such a series is its
  // own stack and stands beside the others.
  const stackOf = (name: string) => data.groups?.findIndex(group => group.includes(name)) ?? -1
  // `axis.x` describes the categories even when rotated: a `y.max` of 10 then ends up as the
  // maximum of the x scale.
  const [along, up] = axis.rotated ? ['y', 'x'] : ['x', 'y']
  const stacked = !!data.groups?.length
  return {
    type: kind.type,
    data: {
      labels:
        columns.find(({ name }) => name === data.x)?.values ?? axis.x?.categories ?? series[0]?.values.map((_, i) => i),
      datasets: series.map(({ name, values }, i) => ({
        ...(looks[data.types?.[name] ?? ''] ?? kind),
        label: labels[i],
        data: values,
        backgroundColor: colours[i],
        borderColor: colours[i],
        stack: stackOf(name) < 0 ? name : `group ${stackOf(name)}`,
      })),
    },
    options: {
      plugins,
      indexAxis: along,
      ...(kind.type !== 'radar' && {
        scales: {
          [along]: { stacked, title: titleOf(axis.x?.label), ...(axis.x?.type === 'timeseries' && { type: 'time' }) },
          [up]: {
            stacked,
            title: titleOf(axis.y?.label),
            min: axis.y?.min,
            max: axis.y?.max,
            beginAtZero: kind.type === 'bar',
          },
        },
      }),
    },
  }
}

type Moment = string | number | Date
/**
 * A Date is an object too, but has no `x`, so it counts as a plain value.
 */
const isPoint = (value: unknown): value is { x: Moment; y: number } =>
  typeof value === 'object' && value !== null && 'x' in value

const hours = 3_600_000
/** Between the marks of a time axis: from an hour to a year. */
const steps = [1, 3, 6, 12, 24, 72, 168, 336, 720, 2160, 8760].map(step => step * hours)

/** A chart whose x axis is one of time, with its values at their moments. */
export function overTime(chart: DatasetChart): DatasetChart {
  const { data, options } = chart
  const { x, ...scales } = options?.scales ?? {}
  if (x?.type !== 'time') return chart
  const datasets = data.datasets.map(dataset => ({
    ...dataset,
    data: dataset.data.map((value, i) => {
      // A bare value takes its moment from the label at the same index.
      const at = isPoint(value) ? value : { x: data.labels?.[i] as Moment, y: value }
      return { x: new Date(at.x).getTime(), y: at.y }
    }),
  }))
  const moments = datasets.flatMap(dataset => dataset.data.map(point => point.x))
  // Without points this is -Infinity, which picks the smallest step.
  const range = Math.max(...moments) - Math.min(...moments)
  // The first format given is used, whichever unit it was meant for.
  const [format = 'DD-MMM-YY'] = Object.values(x.time?.displayFormats ?? {})
  // The axis becomes a linear one over milliseconds. Its step is the first that fits fewer than
  // six times into the range: 30 days hold 10 steps of 72 hours but only 4.3 of 168, so the marks
  // are a week apart. If even a year is too short, the step stays undefined and the library
  // chooses.
  const axis = {
    ...x,
    type: 'linear',
    ticks: {
      ...(x.ticks as object),
      stepSize: steps.find(step => range / step < 6),
      callback: (value: number) => dayjs(value).format(format),
    },
  }
  // The labels are dropped, as each point now carries its moment.
  return { ...chart, data: { datasets }, options: { ...options, scales: { ...scales, x: axis } } }
}

/** The same as words: a row of titles, then one for each category. */
export function tableOf({ data: { labels, datasets } }: DatasetChart): string[][] {
  const written = (value: unknown) => (value instanceof Date ? dayjs(value).format('DD-MMM-YY') : String(value ?? ''))
  // Without labels the first dataset names the rows. The others are matched by index, not by
  // moment.
  const rows = labels ?? datasets[0]?.data.map(value => (isPoint(value) ? value.x : ''))
  return [
    ['', ...datasets.map(({ label }) => label ?? '')],
    ...(rows ?? []).map((label, i) => [
      written(label),
      ...datasets.map(({ data }) => written(isPoint(data[i]) ? data[i].y : data[i])),
    ]),
  ]
}
