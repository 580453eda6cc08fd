/*
 * Shows one inventory code, with its description and what it applies to, and offers to edit it. It
 * works through the same codes master as the list.
 */
import { Boxes } from 'lucide-preact'
import { Details } from '../../kit/Details.tsx'
import { MasterDetail } from '../../kit/masters/MasterDetail.tsx'
import { codes } from './codes.ts'

export default function InvCodeDetail() {
  return (
    <MasterDetail of={codes} title="Inventory Code Detail" icon={Boxes} edit="Edit">
      {({ desc, applicableFor }) => (
        <Details
          of={[
            ['Inventory Description', desc],
            ['Applicable for', applicableFor],
          ]}
        />
      )}
    </MasterDetail>
  )
}
