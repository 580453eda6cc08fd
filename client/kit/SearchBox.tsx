import { useSignal } from '@preact/signals'
import { useRef } from 'preact/hooks'

interface Props {
  /** Whoever doesn't see the list hears how much it holds now. */
  found: { rows: readonly unknown[]; pages: number; busy: boolean }
  onSearch: (text: string) => void
  placeholder?: string
  /** Shorter texts change nothing, blanks counted: “Joy ” has four. An emptied box finds everything again. */
  letters?: number
  /** What it searches for to begin with. */
  start?: string
}

/** Milliseconds. Keys that come faster than this, as a scanner's do, are searched for when they have ended. */
const rush = 50

/** Searches while people type. */
export function SearchBox({
  found: { rows, pages, busy },
  onSearch,
  placeholder = 'Search here',
  letters = 4,
  start,
}: Props) {
  const due = useRef(0)
  const lastKey = useRef(0)
  const isShort = useSignal(false)
  const notYet = isShort.value ? `Type at least ${letters} characters.` : busy && 'Searching...'
  return (
    <>
      <input
        type="search"
        defaultValue={start}
        class="input w-full text-base"
        placeholder={placeholder}
        aria-label={placeholder}
        onInput={event => {
          clearTimeout(due.current)
          const typed = event.currentTarget.value
          const text = typed.trim()
          const wait = event.timeStamp - lastKey.current < rush ? rush : 0
          lastKey.current = event.timeStamp
          isShort.value = !!text && typed.length < letters
          if (!isShort.value) due.current = window.setTimeout(onSearch, wait, text)
        }}
      />
      <p role="status" class={notYet ? 'text-base-content/70 text-sm' : 'sr-only'}>
        {notYet || `${rows.length} found${pages > 1 ? ' on this page' : ''}`}
      </p>
    </>
  )
}
