import { useMemo } from 'preact/hooks'
import { lateCode, noLine } from '../core/navigation/lateCode.ts'
import { NotLoaded } from './late.tsx'

/** Brought by the first text that holds markup. */
const sanitiser = lateCode(() => import('./clean.ts'))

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
  const { code, missing } = hasMarkup ? sanitiser() : {}
  const html = useMemo(() => code?.clean(of), [of, code])
  const style = `rich-text ${makesLines.test(of) ? 'laid-out' : ''} ${more}`
  if (html !== undefined) return <div {...rest} class={style} dangerouslySetInnerHTML={{ __html: html }} />
  return (
    <div {...rest} class={style}>
      {hasMarkup ? of.replace(/<[^<>]*>|&\w+;/g, ' ') : of}
      {/* The bare words will do until the line is back. */}
      {missing && missing !== noLine && <NotLoaded why={missing} class="mt-2" />}
    </div>
  )
}
