import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ResourceList } from './ResourceList.tsx'

/** What the whole school has got; for the staff, theirs too. */
export default function SchoolRes() {
  return (
    <ResourceList
      of={{ rType: { $in: ['allSchool', 'schoolStaff'] } }}
      asked={[
        useSubscription('resList', 'allSchool', state.school),
        useSubscription('resList', 'schoolStaff', state.school),
      ]}
    />
  )
}
