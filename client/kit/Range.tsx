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

/** In milliseconds. A page that has scrolled so lately is still moving. */
const still = 200
let scrolled = Number.NEGATIVE_INFINITY
const noteScroll = ({ timeStamp }: Event) => {
  scrolled = timeStamp
}
addEventListener('scroll', noteScroll, { capture: true, passive: true })

/**
 * A browser moves the knob at the first touch, also of a finger that goes on to scroll the page, or that stops it: then it goes
 * back.
 */
export function Range({ onValue, class: more = '', ...input }: Props) {
  const touched = useRef<number>(undefined)
  const stops = useRef(false)
  const goBack = () => touched.current !== undefined && onValue(touched.current)
  return (
    <input
      type="range"
      class={`range range-primary w-full touch-pan-y ${more}`}
      {...input}
      onPointerDown={({ pointerType, timeStamp }) => {
        touched.current = pointerType === 'mouse' ? undefined : input.value
        stops.current = timeStamp - scrolled < still
      }}
      onPointerCancel={goBack}
      onPointerUp={() => stops.current && goBack()}
      onInput={event => onValue(event.currentTarget.valueAsNumber)}
    />
  )
}
