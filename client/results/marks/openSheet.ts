import { state } from '../../core/person/state.ts'
import { ClassResults } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/** The marks sheet in context, once it is here with its marks: the list of the class brings it without them. */
export function useOpenSheet() {
  const asked = useSubscription('intResListOne', state.school, state.class, state.record)
  const sheet = ClassResults.findOne(state.record)
  return { asked, sheet: asked.ready && sheet?.stdMarks ? sheet : undefined }
}
