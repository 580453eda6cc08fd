import { X } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { useEffect, useId, useMemo, useRef } from 'preact/hooks'
import { closedByBack } from '../core/wayBack.ts'
import { IconButton } from './Button.tsx'
import { Around, mayDiscard } from './discarding.ts'

interface Props {
  title: ComponentChildren
  onClose: () => void
  children: ComponentChildren
  /** Stands at the bottom, always in view. */
  actions?: ComponentChildren
  wide?: boolean
  /** Whether Escape and a press beside it close it too. */
  light?: boolean
}

/**
 * A dialog over the page, for as long as it is drawn. Focus goes into it, and back when it goes. It asks before it closes
 * over a form with unsaved entries.
 */
export function Dialog({ title, onClose, children, actions, wide, light = true }: Props) {
  const dialog = useRef<HTMLDialogElement>(null)
  const id = useId()
  const forms = useMemo(() => new Set<() => boolean>(), [])
  const release = useRef<() => void>(undefined)
  const close = async () => {
    if ([...forms].some(unsaved => unsaved()) && !(await mayDiscard())) return
    // From now on Back is for the page, though the dialog is still there until the next drawing.
    release.current?.()
    onClose()
  }
  const newest = useRef(close)
  newest.current = close
  useEffect(() => {
    const element = dialog.current!
    element.showModal()
    release.current = closedByBack(() => newest.current())
    return () => {
      release.current?.()
      element.close()
    }
  }, [])
  return (
    <dialog
      ref={dialog}
      class="modal modal-bottom sm:modal-middle"
      aria-labelledby={id}
      onCancel={event => {
        event.preventDefault()
        if (light) void close()
      }}
      // At the second Escape browsers close a dialog whatever it holds.
      onClose={() => dialog.current?.showModal()}
      onMouseDown={event => {
        if (light && event.target === dialog.current) void close()
      }}
    >
      <Around.Provider value={{ forms, close }}>
        <div class={`modal-box flex max-h-(--dialog) flex-col p-0 ${wide ? 'sm:max-w-3xl' : ''}`}>
          <header class="flex items-center gap-2 px-5 pt-4 pb-1">
            <h2 id={id} class="grow font-semibold text-lg">
              {title}
            </h2>
            <IconButton icon={X} label="Close" class="-mr-2" onClick={close} />
          </header>
          <div class="min-h-0 grow scroll-pb-20 overflow-y-auto px-5 pt-1 pb-5">{children}</div>
          {actions && (
            <footer class="flex flex-wrap justify-end gap-2 border-base-300 border-t px-5 py-3">{actions}</footer>
          )}
        </div>
      </Around.Provider>
    </dialog>
  )
}
