import { signal } from '@preact/signals'

/** The sanitiser, brought by the first text that holds markup. */
const clean = signal<((html: string) => string) | undefined>(undefined)
let asked = false

function bringSanitiser() {
  if (asked) return
  asked = true
  import('./clean.ts').then(module => {
    clean.value = module.clean
  })
}

interface Props {
  of: string | undefined
  class?: string
  /** For presses on what is in it: links, and the controls of reports. */
  onClick?: (event: MouseEvent) => void
}

/** The one way in which markup from people and from the service gets onto a page. */
export function Html({ of = '', class: more = '', ...rest }: Props) {
  const style = `rich-text ${more}`
  if (!/[<&]/.test(of))
    return (
      <div {...rest} class={`${style} whitespace-pre-line`}>
        {of}
      </div>
    )
  if (!clean.value) {
    bringSanitiser()
    return <div class={style}>{of.replace(/<[^>]*>|&\w+;/g, ' ')}</div>
  }
  return <div {...rest} class={style} dangerouslySetInnerHTML={{ __html: clean.value(of) }} />
}
