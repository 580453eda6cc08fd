/*
 * Lists the resources of the class in context, using the same class id for the subscription, the
 * selector and the line under the title.
 */
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ResourceList } from './ResourceList.tsx'

export default function ClassResource({ title }: { title?: string }) {
  const asked = useSubscription('resList', 'class', state.class)
  return (
    <ResourceList
      title={title}
      asked={asked}
      about={formatcls(state.class)}
      of={{ rType: 'class', typeIdClass: state.class }}
    />
  )
}
