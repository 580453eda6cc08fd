/*
 * Shows the screen that slidePanel names, once its code has loaded, and looks after the focus
 * while the panel is in view. The name, data and visibility live in slidePanel's signals; only the
 * outcome of loading is kept here. The Close button, the way back and a new visit all end in
 * closePanel().
 */
import { useSignal } from '@preact/signals'
import { X } from 'lucide-preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import type { Hindrance } from '../core/navigation/lateCode.ts'
import { address, subject } from '../core/navigation/router.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { closeOnEscape, useClosedByBack } from '../core/navigation/wayBack.ts'
import { Scope } from '../core/work/entry.ts'
import { NotLoaded } from '../kit/late.tsx'
import { loadScreens, screenNamed } from '../screens.ts'
import { Guarded } from './Region.tsx'

/** The panel that slides in from the right with a screen of its own. */
export default function SlidePanel() {
  useEffect(() => slidePanel.host(), [])
  // It lies over one page. What the next page opens by itself comes after this.
  const { visit } = address.value
  // Only the cleanup closes, so mounting does nothing, and a changed visit or the unmount does.
  useLayoutEffect(() => () => slidePanel.closePanel(), [visit])
  const name = slidePanel.screen.value
  // Remembers which screen the outcome belongs to, so that it isn't taken for that of the next
  // one.
  const code = useSignal<{ of?: string; missing?: Hindrance }>({})
  useEffect(() => {
    if (!name) return
    const tell = (missing?: Hindrance) => {
      // If A is still loading when B opens, A's late answer finds B here and is dropped.
      if (slidePanel.screen.peek() === name) code.value = { of: name, missing }
    }
    const loading = loadScreens([name], tell)
    // No promise means nothing to wait for, and the screen is marked as loaded at once.
    if (loading) void loading.then(() => tell())
    else tell()
  }, [name])

  const panel = useRef<HTMLElement>(null)
  const inView = slidePanel.inView.value
  useClosedByBack(() => slidePanel.closePanel(), slidePanel.open.value)
  // Before the page below is left without its focus.
  useLayoutEffect(() => {
    if (!inView) return
    const opener = document.activeElement as HTMLElement | null
    // Who is quick works in it already.
    if (panel.current?.contains(opener)) return
    panel.current?.focus({ preventScroll: true })
    // The focus goes back only if it is still in the panel; who has moved elsewhere keeps their
    // place.
    return () => {
      if (panel.current?.contains(document.activeElement)) opener?.focus({ preventScroll: true })
    }
  }, [inView])

  // Stands after the hooks, which have to run in the same order at each render.
  if (!name) return null
  const { of, missing } = code.value
  const Screen = of === name && screenNamed(name)
  return (
    <aside
      ref={panel}
      tabIndex={-1}
      class={`side-panel ${inView ? 'in-view' : ''}`}
      data-screen={name}
      aria-label="Side panel"
      onKeyDown={closeOnEscape}
    >
      <button
        type="button"
        class="btn btn-ghost btn-circle absolute top-2 right-2 z-10"
        aria-label="Close"
        onClick={() => slidePanel.closePanel()}
      >
        <X size={20} />
      </button>
      {of === name && missing && <NotLoaded why={missing} class="m-4 mt-14" />}
      <Scope of={[name, slidePanel.data.value, subject()]}>
        <Guarded key={slidePanel.opening.value}>{Screen && <Screen {...slidePanel.data.value} />}</Guarded>
      </Scope>
    </aside>
  )
}
