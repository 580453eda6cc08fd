import type { Look } from '../../../contract/fields.ts'
import { offers } from '../../core/school/features.ts'
import { whereToAdd } from '../../core/school/pickLists.ts'
import { pickOf } from './options.ts'

/** Where there is nothing to choose: where it is made, and for those who can't make it, who does. */
export function NoneYet({ of }: { of: Look['choices'] }) {
  const pick = pickOf(of)
  const [, page, name] = (pick && whereToAdd(pick)) ?? []
  if (!page) return null
  return (
    <p class="late text-base-content/70">
      There are none yet.{' '}
      {offers(page) ? (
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
