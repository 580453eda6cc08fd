/*
 * Loads the drawing code on demand, draws once there are columns, and keeps the result in
 * `c3charts` until the element goes. Later columns are loaded into that same chart.
 */
import type { ChartOptions, Chart as Drawn } from 'billboard.js'
import { useEffect, useId, useRef } from 'preact/hooks'
import type { ChartConfig } from '../../contract/attendance.ts'
import { NoData } from './states.tsx'

/** The charts on display, by id. */
export const c3charts: Record<string, Drawn> = {}

/** A chart as the service or a screen describes it. New data move the drawn chart. */
export function Chart({ data, id }: { data: ChartConfig | undefined; id?: string }) {
  const own = useId()
  const name = id ?? `chart${own}`
  const element = useRef<HTMLDivElement>(null)
  const filled = !!data?.data.columns.length
  // The import may end after newer data have come; drawing reads them from here, not from its own
  // closure.
  const newest = useRef(data)
  newest.current = data

  useEffect(() => {
    if (!filled) return
    let gone = false
    import('./billboard.ts').then(({ draw }) => {
      if (!gone && element.current) c3charts[name] = draw(element.current, newest.current as ChartOptions)
    })
    // `gone` keeps an import that ends after this from drawing a chart that nothing would destroy.
    return () => {
      gone = true
      c3charts[name]?.destroy()
      delete c3charts[name]
    }
  }, [name, filled])

  // Compared as text, so a new object with equal columns loads nothing.
  const columns = JSON.stringify(data?.data.columns)
  useEffect(() => {
    c3charts[name]?.load({ ...data?.data, unload: true } as never)
  }, [columns])

  if (!filled) return <NoData />
  return <div ref={element} id={name} class="h-72 w-full" />
}
