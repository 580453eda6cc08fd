import bb, {
  area,
  areaSpline,
  bar,
  type ChartOptions,
  donut,
  gauge,
  line,
  pie,
  radar,
  scatter,
  spline,
} from 'billboard.js'
import 'billboard.js/dist/billboard.css'

// The service names the kinds of its charts by word; the library wants each announced.
for (const kind of [area, areaSpline, bar, donut, gauge, line, pie, radar, scatter, spline]) kind()

const colors = ['#2556b5', '#22a06b', '#d98a00', '#c9372c', '#8250df', '#0a8f9c', '#bf5aa5', '#6b778c']

export const draw = (element: HTMLElement, options: ChartOptions) =>
  bb.generate({ color: { pattern: colors }, ...options, bindto: element })
