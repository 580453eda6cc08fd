import { Component, type ComponentChildren } from 'preact'
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks'
import type { RegionName } from '../core/navigation/route.ts'
import { address, subject } from '../core/navigation/router.ts'
import { Scope } from '../core/work/entry.ts'
import { textOf } from '../core/work/notices.ts'
import { Button } from '../kit/Button.tsx'
import { screenNamed } from '../screens.ts'
import { forgetScroll, noteScroll } from './ToTop.tsx'

/** How far each region was scrolled at each visit, so that going back leads to the same line. */
const scrolled = new Map<string, number>()

/** One part of a layout with the screen that it shows. It stays as it is while another part changes. */
export function Region({ name, screen }: { name: RegionName; screen: string }) {
  const area = useRef<HTMLDivElement>(null)
  const visit = name === 'left' ? screen : `${address.value.visit} ${screen}`
  const Screen = screenNamed(screen)

  const top = useRef(0)
  useLayoutEffect(() => {
    const wanted = scrolled.get(visit) ?? 0
    // Touching the place of a new screen makes the browser lay it out twice.
    if (wanted !== top.current) area.current!.scrollTop = wanted
  }, [visit])
  useEffect(() => {
    const shown = area.current!
    // Said when it gets the focus.
    shown.ariaLabel = shown.querySelector('h1')?.textContent ?? null
    // The next key press belongs to the page that was asked for.
    if (name !== 'left' && !shown.contains(document.activeElement)) shown.focus({ preventScroll: true })
  }, [visit])
  useLayoutEffect(() => {
    const shown = area.current!
    return () => forgetScroll(shown)
  }, [])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notes how it got the focus
    <section
      ref={area}
      class={`region region-${name}`}
      data-screen={screen}
      // Keys scroll only what has the focus, and a screen may have nothing to press. The one on the left is a menu.
      tabIndex={name === 'left' ? -1 : 0}
      // Only who comes by Tab needs to be shown: every new page takes the focus too.
      onKeyUp={({ key, target, currentTarget }) => {
        if (key === 'Tab' && target === currentTarget) currentTarget.dataset.tabbed = ''
      }}
      onBlur={event => delete event.currentTarget.dataset.tabbed}
      onScroll={event => {
        top.current = event.currentTarget.scrollTop
        scrolled.set(visit, top.current)
        noteScroll(event.currentTarget)
      }}
    >
      <Scope of={[screen, subject()]}>
        <Guarded key={screen}>{Screen && <Screen />}</Guarded>
      </Scope>
    </section>
  )
}

/** A screen that fails leaves the rest of the page in place. */
export class Guarded extends Component<{ children: ComponentChildren }, { error?: string }> {
  static override getDerivedStateFromError = (error: unknown) => ({ error: textOf(error) })

  override componentDidCatch(error: unknown) {
    console.error(error)
  }

  override render() {
    if (this.state.error === undefined) return this.props.children
    return (
      <div class="grid justify-items-center gap-3 p-8 text-center" role="alert">
        <p>This page could not be shown.</p>
        <p class="text-base-content/70 text-sm">{this.state.error}</p>
        <Button look="soft" onClick={() => this.setState({ error: undefined })}>
          Try again
        </Button>
      </div>
    )
  }
}
