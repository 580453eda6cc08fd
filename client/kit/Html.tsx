import { useMemo } from 'preact/hooks'
import { lateCode, noLine } from '../core/navigation/lateCode.ts'
import { Gradually } from './Gradually.tsx'
import { NotLoaded } from './late.tsx'
import { partsOf } from './longMarkup.ts'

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

/** Laid out only when it comes near. */
const later = '[contain-intrinsic-block-size:auto_60rem] [content-visibility:auto]'

/**
 * The one way in which markup from people and from the service gets onto a page. To sanitise and lay out a report that names
 * every student holds the page for seconds, so it comes in parts.
 */
export function Html(props: Props) {
  const parts = useMemo(() => partsOf(props.of), [props.of])
  // The others wait for the sanitiser: else it would have all that were drawn meanwhile to do at once.
  if (parts.length < 2 || !sanitiser().code) return <Part {...props} of={parts[0]} />
  return (
    <Gradually key={props.of} step={1}>
      {parts.map((part, index) => (
        <Part key={index} {...props} of={part} class={`${props.class ?? ''} ${index ? later : ''}`} />
      ))}
    </Gradually>
  )
}

function Part({ of = '', class: more = '', ...rest }: Props) {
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
