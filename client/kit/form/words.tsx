import type { Look } from '../../../contract/fields.ts'
import type { Draft } from './draft.ts'
import type { Shown } from './shown.ts'

export const Label = ({ of }: { of: Shown['look'] }) => (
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
