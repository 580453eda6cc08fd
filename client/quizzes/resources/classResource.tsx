import { formatcls } from '../../core/helpers.ts'
import { state } from '../../core/state.ts'
import { useSubscription } from '../../core/subscriptions.ts'
import { ResourceList } from './ResourceList.tsx'

export default function ClassResource({ title }: { title?: string }) {
  const asked = useSubscription('resList', 'class', state.class)
  return (
    <ResourceList
      {...{ title, asked }}
      about={formatcls(state.class)}
      of={{ rType: 'class', typeIdClass: state.class }}
    />
  )
}
