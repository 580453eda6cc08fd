/*
 * Hands the trimmed entry to onSearch and keeps no state of its own: the input is keyed by the
 * text prop, so a new search or a reset mounts it afresh with the right default.
 */
import { Button } from '../kit/Button.tsx'

interface Props {
  label: string
  submit: string
  /** What is searched for now. */
  text: string | undefined
  onSearch: (text: string | undefined) => void
}

/** Searches for what was typed once that is sent. */
export const SearchForm = ({ label, submit, text, onSearch }: Props) => (
  <form
    class="flex gap-2"
    onSubmit={event => {
      event.preventDefault()
      // Spaces alone count as no search: '  ' trims to '' and becomes undefined, the same value
      // that Reset sends.
      onSearch(event.currentTarget.querySelector('input')!.value.trim() || undefined)
    }}
  >
    <input
      key={text}
      class="input min-w-0 grow text-base"
      placeholder={label}
      aria-label={label}
      autocapitalize="none"
      defaultValue={text}
    />
    <Button type="submit" look="soft">
      {submit}
    </Button>
    {text && (
      <Button look="ghost" onClick={() => onSearch(undefined)}>
        Reset
      </Button>
    )}
  </form>
)
