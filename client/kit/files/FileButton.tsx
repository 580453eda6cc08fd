import type { ComponentChildren } from 'preact'
import { useRef } from 'preact/hooks'
import { Button } from '../Button.tsx'

interface Props {
  children: ComponentChildren
  onFiles: (files: File[]) => void
  id?: string
  /** Media types or endings to offer. */
  accept?: string
  multiple?: boolean
  /** On a phone, opens the camera at once. */
  capture?: 'environment' | 'user'
}

/** Asks for files. The same one can be chosen again. */
export function FileButton({ children, onFiles, id, ...input }: Props) {
  const chooser = useRef<HTMLInputElement>(null)
  return (
    <>
      <Button id={id} look="soft" onClick={() => chooser.current!.click()}>
        {children}
      </Button>
      <input
        ref={chooser}
        type="file"
        hidden
        {...input}
        onChange={event => {
          const files = [...event.currentTarget.files!]
          event.currentTarget.value = ''
          if (files.length) onFiles(files)
        }}
      />
    </>
  )
}
