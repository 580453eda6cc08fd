/*
 * Wraps the search field, which works with lists of values, for pages that need one value or none.
 */
import { useId } from 'preact/hooks'
import type { Entry } from '../../kit/form/options.ts'
import { Search } from '../../kit/form/Search.tsx'

interface Props {
  label: string
  options: readonly Entry[]
  chosen: string | undefined
  onChoose: (value: string | undefined) => void
}

/** Chooses, by typing, the record that the rest of the page is about. */
export function Chooser({ label, options, chosen, onChoose }: Props) {
  // Ties the label to the search field. A chosen value that is not among the options becomes an
  // empty list, and clearing the search hands undefined to onChoose.
  const id = useId()
  return (
    <div class="field">
      <label for={id}>{label}</label>
      <Search
        id={id}
        options={options}
        chosen={options.flatMap(({ value }) => (value === chosen ? value : []))}
        onChoose={([value]) => onChoose(value)}
      />
    </div>
  )
}
