import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import { closedByBack } from '../core/wayBack.ts'

/** Slides in from the left edge over the page; any press closes it, after doing its own work. */
export function Drawer({ onClose, children }: { onClose: () => void; children: ComponentChildren }) {
  const dialog = useRef<HTMLDialogElement>(null)
  useEffect(() => {
    const element = dialog.current!
    element.showModal()
    const release = closedByBack(onClose)
    return () => {
      release()
      element.close()
    }
  }, [])
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes a dialog by itself
    <dialog ref={dialog} class="drawer-sheet" aria-label="Menu" onClick={onClose} onCancel={onClose}>
      <div class="grid gap-1 p-3">{children}</div>
    </dialog>
  )
}
