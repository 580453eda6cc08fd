import type { Look } from '../../../contract/fields.ts'
import type { Draft } from './draft.ts'

/** A field's name, with a star where it can't be left empty. */
export const Label = ({ of }: { of: { label?: string; required?: boolean } }) => (
  <>
    {of.label}
    {of.required && <span aria-hidden="true"> *</span>}
  </>
)

/** What is said below a field: what is wrong with it, and its hint. */
export function Said({ draft, path, look }: { draft: Draft; path: string; look: Pick<Look, 'hint'> }) {
  const problem = draft.problems.value[path]
  if (!problem && !look.hint) return null
  return (
    <div id={`${draft.id}-${path}-said`}>
      {problem && <p class="problem">{problem}</p>}
      {look.hint && <p class="text-base-content/70">{look.hint}</p>}
    </div>
  )
}
