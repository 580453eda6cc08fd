import { useId } from 'preact/hooks'
import type { Entry } from './options.ts'
import { Search } from './Search.tsx'

interface Props {
  label: string
  options: readonly Entry[]
  value: string | undefined
  onValue: (value: string | undefined) => void
  placeholder?: string
}

/** Chooses, by typing, the record that the rest of the page is about. One that isn't offered doesn't show as chosen. */
export function Chooser({ label, value, onValue, ...rest }: Props) {
  const id = useId()
  const chosen = rest.options.flatMap(option => (option.value === value ? option.value : []))
  return (
    <div class="field min-w-0 grow basis-64">
      <label for={id}>{label}</label>
      <Search id={id} chosen={chosen} onChoose={([one]) => onValue(one)} {...rest} />
    </div>
  )
}
