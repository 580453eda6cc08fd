import type { FeatureName } from '../../contract/setup/features.ts'
import { state } from '../core/person/state.ts'
import { hiddenIn } from '../core/school/features.ts'
import { useSubscription } from '../core/service/subscriptions.ts'

interface Props {
  of?: FeatureName
  /** The class, if it isn't the one in context. */
  in?: string
}

/** Says where something is entered for the families of a class that they don't find it. */
export function Unseen({ of, in: classId = state.class }: Props) {
  useSubscription('classesone', classId)
  const why = hiddenIn(classId, of)
  return why ? (
    <p class="alert alert-info alert-soft" role="note">
      {why}
    </p>
  ) : null
}
