import type { ComponentChildren } from 'preact'

type Named = { children: ComponentChildren; label?: never } | { label: string; children?: never }

interface Props {
  checked: boolean | undefined
  onValue: (checked: boolean) => void
  look?: keyof typeof looks
}

const looks = { primary: 'checkbox-primary', success: 'checkbox-success' }

/**
 * A box to tick, large enough for a thumb. Its name stands beside it and ticks it too. In a line of a `Table` it has a
 * `label` instead, for whoever doesn't see the line, and a press on the line's text ticks the line's first box.
 */
export const Tick = ({ checked = false, onValue, look = 'primary', label, children }: Props & Named) => (
  <label class="tick">
    <input
      type="checkbox"
      class={`checkbox ${looks[look]}`}
      aria-label={label}
      checked={checked}
      onChange={event => onValue(event.currentTarget.checked)}
    />
    {children}
  </label>
)
