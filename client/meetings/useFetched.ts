import { useEffect } from 'preact/hooks'
import { useReport } from '../core/reports.ts'

/** A report that runs by itself: when its screen opens, and anew when it is about something else. */
export function useFetched<T>(about: string, fetch: () => Promise<T>, failed: readonly [text: string, title: string]) {
  const report = useReport(fetch, { about, failed: () => failed })
  useEffect(() => void report.run(), [about])
  return report
}
