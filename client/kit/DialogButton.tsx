import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import { useTask } from '../core/tasks.ts'
import { type Face, FaceButton } from './ActionButton.tsx'
import { Button } from './Button.tsx'
import { Dialog } from './Dialog.tsx'

/** Whether a dialog shows, and the ways to change that. */
export function useOpen() {
  const shown = useSignal(false)
  const show = (shows: boolean) => () => {
    shown.value = shows
  }
  return { shown: shown.value, open: show(true), close: show(false) }
}

export const CloseButton = ({ onClick, label = 'Close' }: { onClick: () => void; label?: string }) => (
  <Button look="ghost" onClick={onClick}>
    {label}
  </Button>
)

interface Props extends Face {
  title: string
  wide?: boolean
  /** It holds nothing that is typed: Escape closes it. */
  light?: boolean
  /** What has to succeed before it opens, and what is said when it doesn't. */
  first?: () => Promise<unknown>
  failed?: string
  children: (close: () => void) => ComponentChildren
}

/** A button and the dialog that it opens. For a record's form there is `FormButton`. */
export function DialogButton({ title, wide, light = false, first, failed, children, ...face }: Props) {
  const dialog = useOpen()
  const open = useTask(
    async () => {
      await first?.()
      dialog.open()
    },
    { failed },
  )
  return (
    <>
      <FaceButton busy={open.busy} onClick={open} {...face} />
      {dialog.shown && (
        <Dialog {...{ title, light, wide }} onClose={dialog.close} actions={<CloseButton onClick={dialog.close} />}>
          {children(dialog.close)}
        </Dialog>
      )}
    </>
  )
}
