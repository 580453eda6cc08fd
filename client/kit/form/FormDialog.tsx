import type { ComponentChildren } from 'preact'
import type { Doc } from '../../../contract/collections.ts'
import type { Schema } from '../../../contract/fields.ts'
import { type Face, FaceButton } from '../ActionButton.tsx'
import { Dialog } from '../Dialog.tsx'
import { CloseButton, useOpen } from '../DialogButton.tsx'
import { type FormProps, RecordForm } from './RecordForm.tsx'

interface Props<S extends Schema, R extends Doc | undefined> extends FormProps<S, R> {
  title: string
  /** Stays open once it is saved, for the next record. */
  stays?: boolean
  wide?: boolean
  /** Names the button that closes it. */
  close?: string
  /** Stands above the form. */
  children?: ComponentChildren
}

/** A record's form in a dialog, with the usual texts unless it is given others. With a `record` it updates. */
export function FormDialog<S extends Schema, R extends Doc | undefined = undefined>({
  title,
  stays,
  wide,
  close,
  children,
  onClose,
  ...form
}: Props<S, R> & { onClose: () => void }) {
  return (
    <Dialog title={title} wide={wide} onClose={onClose} light={false}>
      {children && <div class="mb-4 grid gap-2 text-sm">{children}</div>}
      <RecordForm<S, R>
        submit={'record' in form ? 'Update' : 'Insert'}
        reset="Reset"
        beside={<CloseButton label={close} />}
        after={stays ? undefined : onClose}
        {...form}
      />
    </Dialog>
  )
}

/** A button that opens a `FormDialog`. */
export function FormButton<S extends Schema, R extends Doc | undefined = undefined>({
  label,
  icon,
  bare,
  look,
  class: more,
  disabled,
  ...form
}: Props<S, R> & Face) {
  const dialog = useOpen()
  return (
    <>
      <FaceButton
        label={label}
        icon={icon}
        bare={bare}
        look={look}
        disabled={disabled}
        class={more}
        onClick={dialog.open}
      />
      {dialog.shown && <FormDialog<S, R> {...form} onClose={dialog.close} />}
    </>
  )
}
