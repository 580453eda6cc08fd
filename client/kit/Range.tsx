import { useRef } from 'preact/hooks'

interface Props {
  id: string
  min?: number
  max: number
  value: number
  onValue: (value: number) => void
  class?: string
  /** What a screen reader says in place of the number. */
  'aria-valuetext'?: string | undefined
}

/** A browser moves the knob at the first touch, also of a finger that goes on to scroll the page: then it goes back. */
export function Range({ onValue, class: more = '', ...input }: Props) {
  const touched = useRef<number>(undefined)
  return (
    <input
      type="range"
      class={`range range-primary w-full touch-pan-y ${more}`}
      {...input}
      onPointerDown={({ pointerType }) => {
        touched.current = pointerType === 'mouse' ? undefined : input.value
      }}
      onPointerCancel={() => touched.current !== undefined && onValue(touched.current)}
      onInput={event => onValue(event.currentTarget.valueAsNumber)}
    />
  )
}
