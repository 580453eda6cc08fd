import type { Classyear as ClassRecord } from '../../contract/setup/classyear.ts'
import { withYear } from '../../contract/setup/years.ts'
import { Classyear } from './caches.ts'
import { school } from './session.ts'
import { state } from './state.ts'
import { useSubscription } from './subscriptions.ts'

/** "5 - A", as headings have it. */
export const headingOf = (of: ClassRecord | undefined) => [of?.class1, of?.section].filter(Boolean).join(' - ')

/** The class in context and its heading: empty until the record is here, and with its year unless that is the running one. */
export function useClass() {
  const asked = useSubscription('classesone', state.class)
  const of = Classyear.findOne(state.class)
  return { asked, of, heading: of ? withYear(headingOf(of), of, [{ year: school()?.currYear }]) : '' }
}
