import type { FeatureName } from '../../contract/setup/features.ts'
import { state } from '../core/person/state.ts'
import { hiddenHere } from '../core/school/features.ts'
import { useSubscription } from '../core/service/subscriptions.ts'

/** Says on a page of a class that its families don't find what is entered there. */
export function Unseen({ of }: { of?: FeatureName }) {
  useSubscription('classesone', state.class)
  const why = hiddenHere(of)
  return why ? (
    <p class="alert alert-info alert-soft" role="note">
      {why}
    </p>
  ) : null
}
