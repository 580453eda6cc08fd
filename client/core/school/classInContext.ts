import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear } from '../service/caches.ts'
import { useSubscription } from '../service/subscriptions.ts'

/** "5 - A", as headings have it. */
export const headingOf = (of: ClassRecord | undefined) => [of?.class1, of?.section].filter(Boolean).join(' - ')

/** The class in context and its heading: empty until the record is here, and with its year unless that is the running one. */
export function useClass() {
  const asked = useSubscription('classesone', state.class)
  const of = Classyear.findOne(state.class)
  return { asked, of, heading: of ? withYear(headingOf(of), of, [{ year: school()?.currYear }]) : '' }
}
