import { addDays, addMonths, dayAt, momentOn } from '../../../contract/days.ts'
import type { Looking } from './looking.ts'

/** The period in days, and as moments: the second no longer belongs to it. */
export function periodOf(chosen: Looking, now = new Date()) {
  const { first = addMonths(dayAt(now), -1), last = dayAt(now) } = chosen
  return { first, last, from: momentOn(first), before: momentOn(addDays(last, 1)) }
}

const signs = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'

/** By which people can name a request: its day and five letters or digits. */
export function newReference(now = new Date()) {
  const left = [...signs]
  const drawn = Array.from({ length: 5 }, () => left.splice(Math.random() * left.length, 1))
  return `${dayAt(now)}-${drawn.join('')}`
}
