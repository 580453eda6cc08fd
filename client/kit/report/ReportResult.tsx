import { FileChartColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Report } from '../../core/reports.ts'

interface Props<T> {
  of: Pick<Report<T>, 'value' | 'busy'>
  /** Where the page is about more than this report: takes no room until it has run. */
  quiet?: boolean
  /** Draws it: as a `Table` or `ReportTable`, as `Html`, as a `Chart`, or as several of them. */
  children: (value: T) => ComponentChildren
}

/** What a report has come to. While the next run is under way it says so, over the last result. */
export const ReportResult = <T,>({ of: { value, busy }, quiet, children }: Props<T>) => (
  <>
    {busy && (
      <p class="flex items-center justify-center gap-3 py-4 text-base-content/70" role="status">
        <span class="loading loading-spinner text-primary" />
        Working on the report…
      </p>
    )}
    {value === undefined && !busy && !quiet && <NotRun />}
    {value !== undefined && (
      <div class="grid grid-cols-1 gap-4 empty:hidden" aria-busy={busy}>
        {children(value)}
      </div>
    )}
  </>
)

/** Unlike `NoData`, it doesn't say that there is nothing: nobody has asked yet. */
export const NotRun = () => (
  <div class="grid justify-items-center gap-2 py-8 text-center text-base-content/70">
    <FileChartColumn size={28} class="opacity-60" />
    <p>The report shows here once it has run.</p>
  </div>
)
