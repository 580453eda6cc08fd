import { signal } from '@preact/signals'
import { ArrowUp } from 'lucide-preact'

/** The part of the page that was scrolled last, while it is away from its top. */
const away = signal<HTMLElement>()

export function noteScroll(area: HTMLElement) {
  if (area.scrollTop > 100) away.value = area
  else forgetScroll(area)
}

export function forgetScroll(area: HTMLElement) {
  if (away.peek() === area) away.value = undefined
}

/** In the top bar it covers nothing of the page. */
export const ToTop = () =>
  away.value && (
    <button
      type="button"
      class="scroll-to-top bar-button"
      aria-label="Back to the top"
      onClick={() => away.value?.scrollTo({ top: 0, behavior: 'smooth' })}
    >
      <ArrowUp size={20} />
    </button>
  )
