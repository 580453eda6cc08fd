import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useContext } from 'preact/hooks'
import { type Face, FaceButton } from './ActionButton.tsx'
import { Button } from './Button.tsx'
import { Dialog } from './Dialog.tsx'
import { Around } from './discarding.ts'

/** Whether a dialog shows, and the ways to change that. */
export function useOpen(atFirst = false) {
  const shown = useSignal(atFirst)
  const show = (shows: boolean) => () => {
    shown.value = shows
  }
  return { shown: shown.value, open: show(true), close: show(false) }
}

/** Closes the dialog that it stands in, as the cross does. */
export const CloseButton = ({ label = 'Close' }: { label?: string }) => (
  <Button look="ghost" onClick={useContext(Around)?.close}>
    {label}
  </Button>
)

interface Props extends Face {
  title: string
  wide?: boolean
  /** It holds nothing that is typed: Escape closes it. */
  light?: boolean
  children: (close: () => void) => ComponentChildren
}

/** A button and the dialog that it opens. For a record's form there is `FormButton`. */
export function DialogButton({ title, wide, light = false, children, ...face }: Props) {
  const dialog = useOpen()
  return (
    <>
      <FaceButton onClick={dialog.open} {...face} />
      {dialog.shown && (
        <Dialog title={title} light={light} wide={wide} onClose={dialog.close} actions={<CloseButton />}>
          {children(dialog.close)}
        </Dialog>
      )}
    </>
  )
}
