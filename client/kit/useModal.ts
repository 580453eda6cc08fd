import { signal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { useClosedByBack } from '../core/navigation/wayBack.ts'
import { comesUp, focusContent } from '../core/work/keys.ts'

/** The dialogs over the page, the topmost last. */
export const modals = signal<readonly HTMLDialogElement[]>([])

const firstField = 'form :is(input:not([type=hidden], [type=file]), select, textarea, [contenteditable=true])'

/** Shows a dialog over the page for as long as it is drawn. Back closes it. The focus goes to where people begin. */
export function useModal(close: () => unknown) {
  const dialog = useRef<HTMLDialogElement>(null)
  useLayoutEffect(() => {
    const element = dialog.current!
    element.showModal()
    if (!element.querySelector('[autofocus]')) element.querySelector<HTMLElement>(firstField)?.focus()
    comesUp(element)
    modals.value = [...modals.peek(), element]
    return () => {
      element.close()
      // What had the focus before may have gone, or the page came while this lay over it.
      const { activeElement, body } = document
      if (activeElement === body || element.contains(activeElement)) focusContent({ preventScroll: true })
      modals.value = modals.peek().filter(other => other !== element)
    }
  }, [])
  useClosedByBack(close, true)
  return dialog
}
