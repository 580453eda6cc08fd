import { isRecord } from './change.ts'
import type { Doc } from './collections.ts'
import { farFault, isOnCalendar, past } from './days.ts'
import { contentOf, type Field, type Look, lookOf } from './fields.ts'
import { holdsAddresses, holdsNumbers } from './people/reach.ts'
import { matcher } from './query.ts'

interface Slip {
  path: string[]
  fault: string
  /** The same for the same slip, wherever in its list the entry has moved. */
  key: string
}

/**
 * What somebody has mistyped in a record, or in those within it: dates that lie far off or before the start of their period,
 * and numbers and addresses by which nobody can be reached.
 */
export function slipsIn(field: Field, value: unknown, path: string[] = []): Slip[] {
  const { item, entries } = contentOf(field)
  if (item && Array.isArray(value)) return value.flatMap((each, index) => slipsIn(item, each, [...path, `${index}`]))
  if (!entries || !isRecord(value)) return []
  return Object.entries(entries).flatMap(([name, each]) => {
    const own = value[name]
    if (own == null || own === '') return []
    const [at, look] = [[...path, name], lookOf(each)]
    if (typeof own === 'object' && !(own instanceof Date)) return slipsIn(each, own, at)
    const unread = typeof own === 'string' && unreadable(look, own)
    if (unread) return { path: at, fault: unread, key: `${name} ${own}` }
    const { input, notBefore = '', lapses, ...reach } = look
    // Some days are kept as texts.
    const date = input === 'day' && typeof own === 'string' && isOnCalendar(own) ? new Date(own) : own
    if (!(date instanceof Date)) return []
    const start = value[notBefore]
    const far = farFault(date, reach, input === 'moment')
    if (far) return { path: at, fault: far, key: `${name} ${+date}` }
    if (!(start instanceof Date && date < start)) return []
    if (lapses && !farFault(date, past) && matcher(lapses)(value as unknown as Doc)) return []
    const fault = `can’t be before ${lookOf(entries[notBefore]!).label?.trim()}`
    return { path: at, fault, key: `${name} ${+start} ${+date}` }
  })
}

function unreadable({ input }: Look, text: string) {
  if (input === 'tel' && !holdsNumbers(text)) return 'takes telephone numbers of 10 digits'
  if (input === 'email' && !holdsAddresses(text)) return 'takes mail addresses, such as name@example.com'
}
