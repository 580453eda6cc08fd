import type { ChartConfiguration, ChartType, Plugin } from 'chart.js'
import Chart from 'chart.js/auto'
import type { DatasetChart } from '../../../contract/charts.ts'
import { overTime } from './datasets.ts'

/** Writes every value beside its mark, where a chart asks for it: `plugins: { values: { shown: true } }`. */
const values: Plugin<ChartType, { shown?: boolean }> = {
  id: 'values',
  afterDatasetsDraw(chart, _, { shown }) {
    if (!shown) return
    const across = chart.options.indexAxis === 'y'
    const { ctx } = chart
    ctx.save()
    ctx.textAlign = across ? 'left' : 'center'
    ctx.fillStyle = String(Chart.defaults.color)
    ctx.font = `12px ${Chart.defaults.font.family}`
    for (const { data, index } of chart.getSortedVisibleDatasetMetas())
      data.forEach((mark, i) => {
        const { x, y } = mark.tooltipPosition(true)
        ctx.fillText(String(chart.data.datasets[index]!.data[i] ?? ''), x! + (across ? 5 : 0), y! + (across ? 4 : -5))
      })
    ctx.restore()
  },
}

Chart.register(values)
Chart.defaults.scales.radialLinear.beginAtZero = true
Chart.defaults.scales.linear.grace = '5%'
// Nobody is absent two and a half times.
Chart.defaults.scales.linear.beforeBuildTicks = ({ chart, options }) => {
  const whole = chart.data.datasets.every(({ data }) => data.every(value => value === null || Number.isInteger(value)))
  if (whole && 'ticks' in options) Object.assign(options.ticks as object, { precision: 0 })
}
Chart.defaults.datasets.bar.maxBarThickness = 48

// On paper nothing moves into its place.
addEventListener('beforeprint', () => {
  for (const chart of Object.values(Chart.instances)) chart.update('none')
})

/** A colour of the theme as #rrggbb. */
function themeColour(name: string) {
  const pen = document.createElement('canvas').getContext('2d')!
  pen.fillStyle = getComputedStyle(document.documentElement).getPropertyValue(name)
  pen.fillRect(0, 0, 1, 1)
  const [red, green, blue] = pen.getImageData(0, 0, 1, 1).data
  return `#${((red! << 16) | (green! << 8) | blue!).toString(16).padStart(6, '0')}`
}

/** What can be told apart beside the school's own colour. */
const others = ['#22a06b', '#d98a00', '#c9372c', '#8250df', '#0a8f9c', '#bf5aa5', '#6b778c']

/** Draws a chart, or moves the one that is drawn there to what is to show now. */
export function draw(canvas: HTMLCanvasElement, chart: DatasetChart): Chart {
  Chart.defaults.color = themeColour('--color-base-content')
  Chart.defaults.borderColor = themeColour('--color-base-300')
  Chart.defaults.font.family = getComputedStyle(canvas).fontFamily
  const config = configOf(overTime(chart), [themeColour('--color-primary'), ...others])
  const drawn = Chart.getChart(canvas)
  if (!drawn) return new Chart(canvas, config)
  Object.assign(drawn.config, config)
  drawn.update()
  return drawn
}

/** The chart as the library takes it: in the size of its place, and in the school's colours where it brings none. */
function configOf({ type, data, options }: DatasetChart, colours: string[]): ChartConfiguration {
  const round = type === 'pie' || type === 'doughnut'
  const colourOf = (i: number) => colours[i % colours.length]!
  const datasets = data.datasets.map((dataset, i) => {
    const { backgroundColor: colour, borderColor = colour } = dataset
    const parts = dataset.data.map((_, part) => (Array.isArray(colour) ? colour[part] : colour) ?? colourOf(part))
    return {
      ...dataset,
      backgroundColor: round ? parts : (colour ?? colourOf(i) + (dataset.fill || type === 'radar' ? '40' : '')),
      borderColor: round ? themeColour('--color-base-100') : (borderColor ?? colourOf(i)),
    }
  })
  const across = type === 'horizontalBar'
  return {
    type: across ? 'bar' : type,
    data: { ...data, datasets },
    options: {
      ...(across && { indexAxis: 'y' }),
      animation: { duration: 300 },
      layout: { padding: { right: 16 } },
      ...options,
      responsive: true,
      maintainAspectRatio: false,
    },
  } as ChartConfiguration
}
