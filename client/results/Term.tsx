import { type SchlTerm, Terms } from '../../contract/results/terms.ts'
import { Details } from '../kit/Details.tsx'
import { master } from '../kit/masters/master.ts'

export const terms = master(Terms, {
  create: { title: 'Create Assessment/Term' },
  update: {
    copied: {
      fields: ['desc'],
      change: 'It has a new name from now on. Classes take it over when their terms are next saved.',
      slip: 'It was misspelt. Classes and marks are corrected too.',
    },
  },
  deleted: 'Term has been deleted.',
})

export const Term = ({ of }: { of: SchlTerm }) => (
  <Details
    of={[
      ['Assessment/Term Description', of.desc],
      ['Applicable for Classes', of.applicableFor],
    ]}
  />
)
