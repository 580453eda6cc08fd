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

/** The one way in which markup from people gets onto a page. */
export function Html({ of = '', class: more }: { of: string | undefined; class?: string }) {
  const style = `rich-text ${more ?? ''}`
  if (!/[<&]/.test(of)) return <div class={`${style} whitespace-pre-line`}>{of}</div>
  if (!clean.value) {
    bringSanitiser()
    return <div class={style}>{of.replace(/<[^>]*>|&\w+;/g, ' ')}</div>
  }
  return <div class={style} dangerouslySetInnerHTML={{ __html: clean.value(of) }} />
}
