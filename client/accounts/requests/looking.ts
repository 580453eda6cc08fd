import type { Day } from '../../../contract/days.ts'
import type { Address } from '../../core/navigation/route.ts'
import { personal } from '../../core/person/state.ts'

/**
 * Which requests the inbox shows. Kept while people go from one to the next, and nobody else's. The routes need it on every page, so
 * it does without the library of dates that `inbox.ts` brings.
 */
export interface Looking {
  /** Days that somebody chose, in place of the last month. */
  first?: Day
  last?: Day
  text?: string
}
export const looking = personal<Looking>({})

let opened = 0
/** The inbox begins with its own period each time that it is opened. Whoever goes back to it finds the one that was chosen. */
export function openInbox({ visit }: Pick<Address, 'visit'>) {
  if (visit <= opened) return
  opened = visit
  looking.value = { text: looking.value.text }
}
