import { Award } from 'lucide-preact'
import { MasterList } from '../../kit/masters/MasterList.tsx'
import { BadgeFacts, badges } from './BadgeFacts.tsx'

/** The badges that the school gives to students and employees, and those of its clubs and houses. */
export default function SchoolBadge() {
  return (
    <MasterList
      of={badges}
      title="Badge List"
      icon={Award}
      load="/inputdata/8"
      card={badge => <BadgeFacts of={badge} />}
      detail={{ href: '/schoolbadgeone', label: 'Goto' }}
    />
  )
}
