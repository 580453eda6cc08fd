/*
 * Draws a labelled select whose choice the caller holds: `value` comes in, `onValue` reports a
 * change. Inside the select an empty string stands for undefined, in both directions.
 */
import { useId } from 'preact/hooks'

/**
 * A bare string is its own label: 'Main' is both reported and shown.
 */
export type Option = string | { value: string; label: string }

export const choiceValue = (option: Option) => (typeof option === 'string' ? option : option.value)
export const choiceLabel = (option: Option) => (typeof option === 'string' ? option : option.label)

interface Props {
  label: string
  /** What stands there while nothing is chosen. It is no value: choosing it gives undefined. */
  placeholder?: string
  /**
   * Values must differ, as they are the keys too, and not be empty: '' would reach `onValue` as
   * undefined.
   */
  options: readonly Option[]
  value: string | undefined
  onValue: (value: string | undefined) => void
}

/** One of a list. */
export function Choice({ label, placeholder = 'Select', options, value, onValue }: Props) {
  const id = useId()
  return (
    <div class="field">
      <label for={id}>{label}</label>
      <select
        id={id}
        class="select"
        value={value ?? ''}
        onChange={event => onValue(event.currentTarget.value || undefined)}
      >
        <option value="">{placeholder}</option>
        {options.map(option => (
          <option key={choiceValue(option)} value={choiceValue(option)}>
            {choiceLabel(option)}
          </option>
        ))}
      </select>
    </div>
  )
}
