import { signal } from '@preact/signals'
import { useMemo } from 'preact/hooks'

/** The sanitiser, brought by the first text that holds markup. */
const clean = signal<((html: string) => string) | undefined>(undefined)
let asked = false

function bringSanitiser() {
  if (asked) return
  asked = true
  import('./clean.ts').then(
    module => {
      clean.value = module.clean
    },
    // Without a connection. The next text tries again.
    () => {
      asked = false
    },
  )
}

/** A text without any of these was typed, and keeps the lines that it was typed in. */
const makesLines = /<(?:br|hr|p|div|li|tr|h\d|blockquote)(?:\s[^<>]*)?\/?>/i

interface Props {
  of: string | undefined
  class?: string
  /** For presses on what is in it: links, and the controls of reports. */
  onClick?: (event: MouseEvent) => void
}

/** The one way in which markup from people and from the service gets onto a page. */
export function Html({ of = '', class: more = '', ...rest }: Props) {
  const hasMarkup = /[<&]/.test(of)
  if (hasMarkup) bringSanitiser()
  const html = useMemo(() => (hasMarkup ? clean.value?.(of) : undefined), [of, clean.value])
  const style = `rich-text ${makesLines.test(of) ? 'laid-out' : ''} ${more}`
  if (html !== undefined) return <div {...rest} class={style} dangerouslySetInnerHTML={{ __html: html }} />
  return (
    <div {...rest} class={style}>
      {hasMarkup ? of.replace(/<[^<>]*>|&\w+;/g, ' ') : of}
    </div>
  )
}
