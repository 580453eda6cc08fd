import { useSignal } from '@preact/signals'
import { ChevronLeft, ChevronRight } from 'lucide-preact'
import { onPaper } from '../core/device/paper.ts'
import { further, type Paged, type PagedSoFar } from '../core/work/pager.ts'
import { Button, IconButton } from './Button.tsx'

/** As many pages in a row as asked for, with the open one in their middle unless it is near an end. */
function around(page: number, pages: number, most: number) {
  const first = Math.max(0, Math.min(page - Math.floor(most / 2), pages - most))
  return Array.from({ length: Math.min(most, pages) }, (_, step) => first + step)
}

/**
 * A list that is here as a whole, a page of this size at a time. It begins anew when what it is `about` changes. Paper has no
 * pages to turn, and gets all of it.
 */
export function usePages<T>(all: readonly T[], size: number, about?: unknown): Paged<T> {
  const turned = useSignal({ about, page: 0 })
  const pages = onPaper.value ? 1 : Math.ceil(all.length / size)
  const page = turned.value.about === about ? Math.max(0, Math.min(turned.value.page, pages - 1)) : 0
  return {
    rows: onPaper.value ? [...all] : all.slice(page * size, (page + 1) * size),
    page,
    pages,
    moveTo: next => {
      turned.value = { about, page: next }
    },
  }
}

/** The pages of a list by their numbers: ten of them, or five where there is little room. */
export function Pager({ of: { page, pages, moveTo } }: { of: Omit<Paged<unknown>, 'rows'> }) {
  if (pages <= 1) return null
  const nearest = around(page, pages, 5)
  return (
    <nav class="@container flex justify-center py-1" aria-label="Pages">
      <span class="not-print:hidden">
        Page {page + 1} of {pages}
      </span>
      <Button look="ghost" class="px-2" disabled={page === 0} onClick={() => moveTo(page - 1)}>
        Prev
      </Button>
      {around(page, pages, 10).map(each => (
        <Button
          key={each}
          look={each === page ? 'primary' : 'ghost'}
          class={`w-10 shrink px-0 ${nearest.includes(each) ? '' : '@max-lg:hidden'}`}
          aria-label={`Page ${each + 1}`}
          aria-current={each === page ? 'page' : undefined}
          onClick={() => moveTo(each)}
        >
          {each + 1}
        </Button>
      ))}
      <Button look="ghost" class="px-2" disabled={page >= pages - 1} onClick={() => moveTo(page + 1)}>
        Next
      </Button>
    </nav>
  )
}

/** The bar under a list of the newest: between pages, and for more than the list has asked for so far. */
export function FeedPager({ of: { page, pages, more, moveTo } }: { of: PagedSoFar<unknown> }) {
  const last = page >= pages - 1
  if (pages <= 1 && !more) return null
  return (
    <nav class="flex flex-wrap items-center justify-center gap-1" aria-label="Pages">
      {page > 0 && (
        <Button
          look="ghost"
          onClick={() => {
            further.value = 0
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
            further.value += 30
          }}
        >
          Load more..
        </Button>
      )}
    </nav>
  )
}
