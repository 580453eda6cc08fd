import { ChevronLeft, ChevronRight } from 'lucide-preact'
import type { Paged } from '../core/pager.ts'
import { state } from '../core/state.ts'
import { Button, IconButton } from './Button.tsx'

/** The bar under a paged list: between pages, and for more than the list has asked for so far. */
export function Pager({ of: { page, pages, more, moveTo } }: { of: Paged<unknown> }) {
  const last = page >= pages - 1
  if (pages <= 1 && !more) return null
  return (
    <nav class="flex flex-wrap items-center justify-center gap-1" aria-label="Pages">
      {page > 0 && (
        <Button
          look="ghost"
          onClick={() => {
            state.msgrange = 30
            moveTo(0)
          }}
        >
          Reset
        </Button>
      )}
      <IconButton icon={ChevronLeft} label="Previous" disabled={page === 0} onClick={() => moveTo(page - 1)} />
      <span aria-live="polite">
        Page {page + 1} of {Math.max(pages, 1)}
      </span>
      <IconButton icon={ChevronRight} label="Next" disabled={last} onClick={() => moveTo(page + 1)} />
      {last && more && (
        <Button
          look="ghost"
          onClick={() => {
            state.msgrange = (state.msgrange ?? 30) + 30
          }}
        >
          Load more..
        </Button>
      )}
    </nav>
  )
}
