import { ChevronLeft, ChevronRight } from 'lucide-preact'
import type { Paged } from '../core/pager.ts'
import { state } from '../core/state.ts'

/** The bar under a paged list: between pages, and for more than the list has asked for so far. */
export function Pager({ of: { page, pages, more, moveTo } }: { of: Paged<unknown> }) {
  const last = page >= pages - 1
  if (pages <= 1 && !more) return null
  return (
    <nav class="flex flex-wrap items-center justify-center gap-1" aria-label="Pages">
      {page > 0 && (
        <button
          type="button"
          class="btn btn-ghost"
          onClick={() => {
            state.msgrange = 30
            moveTo(0)
          }}
        >
          Reset
        </button>
      )}
      <button
        type="button"
        class="btn btn-ghost btn-square"
        aria-label="Previous"
        disabled={page === 0}
        onClick={() => moveTo(page - 1)}
      >
        <ChevronLeft />
      </button>
      <span aria-live="polite">
        Page {page + 1} of {Math.max(pages, 1)}
      </span>
      <button
        type="button"
        class="btn btn-ghost btn-square"
        aria-label="Next"
        disabled={last}
        onClick={() => moveTo(page + 1)}
      >
        <ChevronRight />
      </button>
      {last && more && (
        <button
          type="button"
          class="btn btn-ghost"
          onClick={() => {
            state.msgrange = (state.msgrange ?? 30) + 30
          }}
        >
          Load more..
        </button>
      )}
    </nav>
  )
}
