import { Boxes } from 'lucide-preact'
import { SchlInvCode } from '../../../contract/fees/inventory.ts'
import { MasterDetail } from '../../kit/masters/MasterDetail.tsx'
import { RecordDetails } from '../../kit/RecordDetails.tsx'
import { codes } from './codes.ts'

export default function InvCodeDetail() {
  return (
    <MasterDetail of={codes} title="Inventory Code Detail" icon={Boxes} edit="Edit">
      {item => <RecordDetails schema={SchlInvCode} of={item} fields={['desc', 'applicableFor']} />}
    </MasterDetail>
  )
}
