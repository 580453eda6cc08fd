import type { Classyear as ClassRecord } from '../../../contract/classes/classyear.ts'
import { withOtherYear } from '../../../contract/words.ts'
import { school } from '../person/session.ts'
import { state } from '../person/state.ts'
import { Classyear } from '../service/caches.ts'
import { useSubscription } from '../service/subscriptions.ts'

/** "5 - A", as headings have it. */
export const headingOf = (aClass: ClassRecord | undefined) =>
  [aClass?.class1, aClass?.section].filter(Boolean).join(' - ')

/** The class in context and its heading: empty until the record is here, and with its year unless that is the running one. */
export function useClass() {
  const asked = useSubscription('classesone', state.class)
  const aClass = Classyear.findOne(state.class)
  return {
    asked,
    of: aClass,
    heading: aClass ? withOtherYear(headingOf(aClass), aClass, school()?.currYear) : '',
  }
}
