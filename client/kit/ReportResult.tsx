import type { ComponentChildren } from 'preact'
import type { Report } from '../core/reports.ts'

interface Props<T> {
  of: Pick<Report<T>, 'value' | 'busy'>
  /** Draws it: as a `Table` or `ReportTable`, as `Html`, as a `Chart`, or as several of them. */
  children: (value: T) => ComponentChildren
}

/** What a report has come to. While the next run is under way it says so, over the last result. */
export const ReportResult = <T,>({ of: { value, busy }, children }: Props<T>) => (
  <>
    {busy && (
      <p class="flex items-center justify-center gap-3 py-4 text-base-content/70" role="status">
        <span class="loading loading-spinner text-primary" />
        Working on the report…
      </p>
    )}
    {value !== undefined && (
      <div class="grid grid-cols-1 gap-4 empty:hidden" aria-busy={busy}>
        {children(value)}
      </div>
    )}
  </>
)
