import dayjs from 'dayjs'
import type { Looking } from './looking.ts'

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
