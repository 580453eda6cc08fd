import { useLayoutEffect, useRef } from 'preact/hooks'
import { useClosedByBack } from '../core/navigation/wayBack.ts'

/** Shows a dialog over the page for as long as it is drawn. Back closes it. */
export function useModal(close: () => unknown) {
  const dialog = useRef<HTMLDialogElement>(null)
  useLayoutEffect(() => {
    const element = dialog.current!
    element.showModal()
    return () => element.close()
  }, [])
  useClosedByBack(close, true)
  return dialog
}
