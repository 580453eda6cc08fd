import { useRef } from 'preact/hooks'

interface Props {
  onSearch: (text: string) => void
  placeholder?: string
  /** Shorter texts change nothing; an emptied box finds everything again. */
  letters?: number
}

/** Searches while people type. */
export function SearchBox({ onSearch, placeholder = 'Search here', letters = 4 }: Props) {
  const due = useRef(0)
  return (
    <input
      type="search"
      class="input w-full text-base"
      placeholder={placeholder}
      aria-label={placeholder}
      onInput={event => {
        clearTimeout(due.current)
        const text = event.currentTarget.value.trim()
        if (!text || text.length >= letters) due.current = window.setTimeout(onSearch, 50, text)
      }}
    />
  )
}
