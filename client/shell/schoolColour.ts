import { effect } from '@preact/signals'
import { SklWeb } from '../core/caches.ts'
import { state } from '../core/state.ts'

const key = 'orbilane.colour'

/** Bars, links and buttons wear the school's colour, dark enough for white text. */
function wear(colour: string | undefined) {
  const fitting = `oklch(from ${colour} min(l, 0.5) c h)`
  const { style } = document.documentElement
  if (colour && CSS.supports('color', fitting)) style.setProperty('--color-primary', fitting)
  else style.removeProperty('--color-primary')
}

/** The colour from the last visit comes first, so that it doesn't change when the school's record arrives. */
export function watchColour() {
  wear(localStorage.getItem(key) ?? undefined)
  effect(() => {
    const web = SklWeb.findOne({ sklID: state.sklweb })
    if (!web) return
    wear(web.sklNavClr)
    localStorage.setItem(key, web.sklNavClr ?? '')
  })
}
