/*
 * Shows one leave type in full, taking the record and what can be done with it from the same
 * leaveTypes master as the list, so that both pages follow one set of rules.
 */
import { Plane } from 'lucide-preact'
import { yesOrNo } from '../../../contract/words.ts'
import { Details } from '../../kit/Details.tsx'
import { MasterDetail } from '../../kit/masters/MasterDetail.tsx'
import { leaveTypes } from './leaveTypes.ts'

export default function SchoolLeaveDetail() {
  return (
    <MasterDetail of={leaveTypes} title="Leave Detail" icon={Plane}>
      {({ desc, leaveYear, numberOfLeave, autoInclude }) => (
        <Details
          of={[
            ['Description', desc],
            ['Year', leaveYear],
            ['Leave Entitlement', numberOfLeave],
            ['Auto Include', yesOrNo(autoInclude)],
          ]}
        />
      )}
    </MasterDetail>
  )
}
