import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'

/** What opens at the foot of a page comes into view, and takes the focus: on a phone, all above it fills the screen. */
export function InView({ class: look = '', children }: { class?: string; children: ComponentChildren }) {
  const area = useRef<HTMLDivElement>(null)
  useEffect(() => {
    area.current!.focus({ preventScroll: true })
    area.current!.scrollIntoView()
  }, [])
  return (
    <div ref={area} tabIndex={-1} class={`grid scroll-mt-2 grid-cols-1 content-start gap-4 outline-none ${look}`}>
      {children}
    </div>
  )
}
