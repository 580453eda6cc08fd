/*
 * Shows one slide of a row at a time, with the row's scroll position as the one place that says
 * which. Arrows, dots and the timer call `show`, which only scrolls; the scroll event then sets
 * `shown`, and that marks the dot and is where the next step counts from. So a swipe or the arrow
 * keys leave the same state behind as a button.
 */
import { useSignal } from '@preact/signals'
import { ChevronLeft, ChevronRight, Pause, Play } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'

/**
 * In milliseconds: six seconds from one move to the next.
 */
const pause = 6000

/** Slides in a row, one in view. They move on by themselves unless somebody is at them, stops them or wants less motion. */
export function Carousel({ label, slides }: { label: string; slides: ComponentChildren[] }) {
  const frame = useRef<HTMLElement>(null)
  const row = useRef<HTMLUListElement>(null)
  const shown = useSignal(0)
  // The setting for less motion decides only how it starts; the button below can still set it
  // going.
  const moves = useSignal(!matchMedia('(prefers-reduced-motion: reduce)').matches)

  // Wraps at both ends. With three slides, 3 gives (3 + 3) % 3 = 0, the first, and -1 gives 2, the
  // last; without the added length -1 would stay negative.
  const show = (slide: number) => {
    const { current } = row
    current!.scrollTo({ left: ((slide + slides.length) % slides.length) * current!.clientWidth })
  }
  // `show` knows the count of slides from its own drawing, so another count needs a new timer.
  useEffect(() => {
    if (!moves.value) return
    // A tick while the pointer or the focus is inside is dropped, not put off: the next chance
    // comes a whole pause later.
    const timer = setInterval(() => {
      if (!frame.current!.matches(':hover, :focus-within')) show(shown.peek() + 1)
    }, pause)
    return () => clearInterval(timer)
  }, [moves.value, slides.length])

  const step = (Icon: typeof ChevronLeft, label: string, by: number, side: string) => (
    <button
      type="button"
      class={`btn btn-circle absolute top-1/2 -translate-y-1/2 border-0 bg-black/40 text-white ${side}`}
      aria-label={label}
      onClick={() => show(shown.value + by)}
    >
      <Icon />
    </button>
  )
  const Icon = moves.value ? Pause : Play
  return (
    <section ref={frame} class="relative" aria-roledescription="carousel" aria-label={label}>
      <ul
        ref={row}
        class="carousel w-full scroll-smooth -outline-offset-2 motion-reduce:scroll-auto"
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the slides
        tabIndex={0}
        onScroll={({ currentTarget: { scrollLeft, clientWidth } }) => {
          // Rounding moves the mark halfway: 500 scrolled at a width of 800 is 0.625, so slide 1.
          shown.value = Math.round(scrollLeft / clientWidth)
        }}
      >
        {slides.map((slide, i) => (
          <li key={i} class="carousel-item w-full">
            {slide}
          </li>
        ))}
      </ul>
      {slides.length > 1 && (
        <>
          {step(ChevronLeft, 'Previous', -1, 'left-2')}
          {step(ChevronRight, 'Next', 1, 'right-2')}
          <div class="absolute inset-x-0 bottom-0 flex justify-center">
            {slides.map((_, i) => (
              <button
                key={i}
                type="button"
                class="grid size-10 place-items-center"
                aria-label={`Show ${i + 1}`}
                aria-current={i === shown.value}
                onClick={() => show(i)}
              >
                <span
                  class={`size-3 rounded-full border border-black/40 ${i === shown.value ? 'bg-white' : 'bg-white/40'}`}
                />
              </button>
            ))}
            <button
              type="button"
              class="grid size-10 place-items-center text-white drop-shadow"
              aria-label={moves.value ? 'Stop' : 'Go on'}
              onClick={() => (moves.value = !moves.value)}
            >
              <Icon size={16} />
            </button>
          </div>
        </>
      )}
    </section>
  )
}
