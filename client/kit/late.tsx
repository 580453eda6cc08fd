import type { ComponentType } from 'preact'
import { type Hindrance, lateCode } from '../core/navigation/lateCode.ts'
import { Button } from './Button.tsx'

/** Stands in place of what has no code yet: why, and what to do about it. */
export const NotLoaded = ({ why, class: more = '' }: { why: Hindrance; class?: string }) => (
  <div class={`flex flex-wrap items-center gap-2 rounded-box bg-base-200 p-3 text-sm ${more}`} role="alert">
    <span class="grow basis-48">{why.text}</span>
    <Button look="soft" onClick={why.remedy}>
      {why.label}
    </Button>
  </div>
)

/** A part whose code comes with the first page that shows it. One of a bar has no room for words: it is `quiet`. */
export function late<P extends object>(
  load: () => Promise<{ default: ComponentType<P> }>,
  { Meanwhile = () => null, quiet = false }: { Meanwhile?: ComponentType; quiet?: boolean } = {},
): ComponentType<P> {
  const part = lateCode(load)
  return function Late(props) {
    const { code, missing } = part()
    if (code) return <code.default {...props} />
    return missing && !quiet ? <NotLoaded why={missing} /> : <Meanwhile />
  }
}
