import { useSignal } from '@preact/signals'
import type { ComponentChildren, ComponentProps } from 'preact'
import { useTask } from '../core/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { Dialog } from '../kit/Dialog.tsx'

interface Props extends Omit<ComponentProps<typeof Button>, 'title' | 'children'> {
  label: ComponentChildren
  title: string
  wide?: boolean
  /** What has to succeed before it opens, and what is said when it doesn't. */
  first?: () => Promise<unknown>
  failed?: string
  /** The form, which closes the dialog when it is done. */
  children: (close: () => void) => ComponentChildren
}

/** A button and the dialog with a form that it opens. */
export function DialogButton({ label, title, wide, first, failed, children, ...button }: Props) {
  const shown = useSignal(false)
  const open = useTask(
    async () => {
      await first?.()
      shown.value = true
    },
    { failed },
  )
  const close = () => {
    shown.value = false
  }
  return (
    <>
      <Button busy={open.busy} onClick={open} {...button}>
        {label}
      </Button>
      {shown.value && (
        <Dialog title={title} light={false} wide={wide} onClose={close}>
          {children(close)}
        </Dialog>
      )}
    </>
  )
}
