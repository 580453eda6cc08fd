/*
 * Shows one badge with a large picture, from the same badge master as the list.
 */
import { Award } from 'lucide-preact'
import { MasterDetail } from '../../kit/masters/MasterDetail.tsx'
import { BadgeFacts, badges } from './BadgeFacts.tsx'

export default function SchoolBadgeDetail() {
  return (
    <MasterDetail of={badges} title="Badge Detail" icon={Award}>
      {badge => <BadgeFacts of={badge} large />}
    </MasterDetail>
  )
}
