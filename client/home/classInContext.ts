import type { Classyear as ClassRecord } from '../../contract/setup/classyear.ts'
import { Classyear } from '../core/caches.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'

/** "5 - A", as headings have it. */
export const headingOf = ({ class1, section }: ClassRecord) => (section ? `${class1} - ${section}` : class1)

/** The class in context and its heading, which is empty until the record is here. */
export function useClass() {
  const asked = useSubscription('classesone', state.class)
  const of = Classyear.findOne(state.class)
  return { asked, of, heading: of ? headingOf(of) : '' }
}
