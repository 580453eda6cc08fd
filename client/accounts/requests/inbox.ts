import dayjs from 'dayjs'
import type { Day } from '../../../contract/days.ts'
import type { Address } from '../../core/navigation/route.ts'
import { personal } from '../../core/person/state.ts'

/** Which requests the inbox shows. Kept while people go from one to the next, and nobody else's. */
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

/** The period in days, and as moments: the second no longer belongs to it. */
export function periodOf({ first, last }: Looking, now = new Date()) {
  const from = first ? dayjs(first) : dayjs(now).startOf('day').subtract(1, 'month')
  const to = last ? dayjs(last) : dayjs(now).startOf('day')
  return {
    first: from.format('YYYY-MM-DD'),
    last: to.format('YYYY-MM-DD'),
    from: from.toDate(),
    before: to.add(1, 'day').toDate(),
  }
}

const signs = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'

/** By which people can name a request: its day and five letters or digits. */
export function newReference(now = new Date()) {
  const left = [...signs]
  const drawn = Array.from({ length: 5 }, () => left.splice(Math.random() * left.length, 1))
  return `${dayjs(now).format('YYYY-MM-DD')}-${drawn.join('')}`
}
