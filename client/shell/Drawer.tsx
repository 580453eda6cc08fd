import type { ComponentChildren } from 'preact'
import { Toasts } from '../kit/Toasts.tsx'
import { useModal } from '../kit/useModal.ts'

/** Slides in from the left edge over the page; any press closes it, after doing its own work. */
export function Drawer({ onClose, children }: { onClose: () => void; children: ComponentChildren }) {
  const dialog = useModal(onClose)
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes a dialog by itself
    <dialog ref={dialog} class="drawer-panel" aria-label="Menu" onClick={onClose} onCancel={onClose}>
      <div class="grid gap-1 p-3">{children}</div>
      <Toasts within={dialog} />
    </dialog>
  )
}
