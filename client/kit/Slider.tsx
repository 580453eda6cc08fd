/*
 * Lets somebody choose one of several named positions, by the knob of a `Range` or by a press on a
 * name under it. Both report an index into `ticks` through `onValue`; the caller holds the choice
 * and passes it back as `value`.
 */
import { useId } from 'preact/hooks'
import { Range } from './Range.tsx'

interface Props {
  label: string
  /** What the positions are called, from the left. */
  ticks: readonly string[]
  /** The chosen position, counted from 0. */
  value: number
  onValue: (value: number) => void
}

/** Names that would touch each other stand upright. */
const upright = {
  few: '@max-md:[writing-mode:vertical-rl] @max-md:w-auto @max-md:text-start',
  many: '@max-2xl:[writing-mode:vertical-rl] @max-2xl:w-auto @max-2xl:text-start',
}

/** One position on a line of named ones. */
export function Slider({ label, ticks, value, onValue }: Props) {
  const id = useId()
  // One longer name widens them all: "A" and "B+" get `w-6`, but "A" and "Good" both get `w-18`.
  const areShort = ticks.every(tick => tick.length <= 2)
  // From seven names on, they turn upright in wider boxes already than six would.
  const look = areShort ? 'w-6' : `w-18 ${upright[ticks.length > 6 ? 'many' : 'few']}`
  return (
    <div class="field @container">
      <label for={id}>
        {label} <b>{ticks[value]}</b>
      </label>
      <div class="px-4">
        <Range
          id={id}
          class="my-2 [--range-fill:0]"
          max={ticks.length - 1}
          aria-valuetext={ticks[value]}
          value={value}
          onValue={onValue}
        />
        <div class="flex justify-between px-3 text-xs">
          {ticks.map((tick, position) => (
            <button
              key={position}
              type="button"
              tabIndex={-1}
              aria-hidden="true"
              class="flex min-h-10 w-0 justify-center"
              onClick={() => onValue(position)}
            >
              <span class={`shrink-0 text-center ${look}`}>{tick}</span>
            </button>
          ))}
        </div>
      </div>
    </div>
  )
}
