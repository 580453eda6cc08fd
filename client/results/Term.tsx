/*
 * Sets up the upkeep of assessment terms, with their titles and messages, and the view of a single
 * one. `Term` shows the description and the classes it applies to.
 */
import { meanings } from '../../contract/meant.ts'
import { type SchlTerm, Terms } from '../../contract/results/terms.ts'
import { Details } from '../kit/Details.tsx'
import { master } from '../kit/masters/master.ts'

export const terms = master(Terms, {
  create: { title: 'Create Assessment/Term' },
  update: {
    copied: { fields: ['desc'], ...meanings.term },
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
