import { FileChartColumn } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { Report } from '../../core/work/reports.ts'
import { Placeholder } from '../states.tsx'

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
    <span class="sr-only" role="status">
      {!busy && value !== undefined && 'The report is ready.'}
    </span>
    {!quiet && <NotRun of={[{ value, busy }]} />}
    {value !== undefined && (
      <div class="grid grid-cols-1 gap-4 empty:hidden" aria-busy={busy}>
        {children(value)}
      </div>
    )}
  </>
)

/** Until one of these reports has been asked for. */
export const NotRun = ({ of = [] }: { of?: Pick<Report<unknown>, 'value' | 'busy'>[] }) =>
  of.every(({ value, busy }) => value === undefined && !busy) && (
    <Placeholder icon={FileChartColumn}>The report shows here once it has run.</Placeholder>
  )
