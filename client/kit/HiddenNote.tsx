import type { FeatureName } from '../../contract/setup/features.ts'
import { hiddenHere } from '../core/school/features.ts'

/** Says on a page of a class that its families don't find what is entered there. */
export function HiddenNote({ of }: { of?: FeatureName }) {
  const why = hiddenHere(of)
  return why ? (
    <p class="alert alert-info alert-soft" role="note">
      {why}
    </p>
  ) : null
}
