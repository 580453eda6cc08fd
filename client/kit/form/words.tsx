import type { Look } from '../../../contract/fields.ts'
import { isFor } from '../../core/navigation/router.ts'
import { makerOfMissing } from '../../core/school/pickLists.ts'
import type { Draft } from './draft.ts'
import { pickOf } from './options.ts'

/** A field's name, with a star where it can't be left empty. */
export const Label = ({ of }: { of: { label?: string; required?: boolean } }) => (
  <>
    {of.label}
    {of.required && <span aria-hidden="true"> *</span>}
  </>
)

/** Where there is nothing to choose: where it is made, and for those who can't make it, who does. */
export function NoneYet({ of }: { of: Look['choices'] }) {
  const pick = pickOf(of)
  const [, page, name] = (pick && makerOfMissing(pick)) ?? []
  if (!page) return null
  return (
    <p class="late text-base-content/70">
      There are none yet.{' '}
      {isFor(page) ? (
        <>
          Add them under{' '}
          <a class="link link-primary" href={page}>
            {name}
          </a>
          .
        </>
      ) : (
        'The school’s office adds them.'
      )}
    </p>
  )
}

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
