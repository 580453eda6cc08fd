/*
 * Draws a labelled one-line input that keeps no text of its own: `value` comes from the parent,
 * and each input event goes back through `onValue`.
 */
import type { ComponentChildren, InputHTMLAttributes } from 'preact'
import { useId } from 'preact/hooks'

/**
 * Whatever else a caller gives reaches the input through `rest`, except `class`, which goes to the
 * box around it.
 */
interface Props extends Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onInput' | 'label' | 'type'> {
  type?: 'text' | 'password' | 'email' | 'tel' | 'number' | 'date' | 'time' | 'datetime-local' | 'month' | 'search'
  label: ComponentChildren
  value: string
  onValue: (value: string) => void
  /** What is wrong with it. */
  problem?: string
}

/** One line to type: a text, a number, a date. */
export function TextField({ label, value, onValue, problem, class: more, type = 'text', ...rest }: Props) {
  // Label, input and message are tied together by this id, so several fields can stand on one
  // page.
  const id = useId()
  return (
    <div class={`field ${more ?? ''}`}>
      <label for={id}>{label}</label>
      <input
        id={id}
        type={type as 'text'}
        class={`input ${problem ? 'input-error' : ''}`}
        value={value}
        onInput={event => onValue(event.currentTarget.value)}
        aria-invalid={!!problem}
        aria-describedby={problem && `${id}-problem`}
        {...(rest as object)}
      />
      {problem && (
        <p id={`${id}-problem`} class="problem">
          {problem}
        </p>
      )}
    </div>
  )
}
