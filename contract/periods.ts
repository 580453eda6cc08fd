import { isRecord } from './change.ts'
import type { Doc } from './collections.ts'
import { farFault, isOnCalendar, past } from './days.ts'
import { contentOf, type Field, lookOf } from './fields.ts'
import { matcher } from './query.ts'

interface Amiss {
  path: string[]
  fault: string
  /** The same for the same slip, wherever in its list the entry has moved. */
  dates: string
}

/** The dates of a record, and of those within it, that lie far off or before the start of their period. */
export function datesAmiss(field: Field, value: unknown, path: string[] = []): Amiss[] {
  const { item, entries } = contentOf(field)
  if (item && Array.isArray(value)) return value.flatMap((each, place) => datesAmiss(item, each, [...path, `${place}`]))
  if (!entries || !isRecord(value)) return []
  return Object.entries(entries).flatMap(([name, each]) => {
    const own = value[name]
    if (typeof own === 'object' && !(own instanceof Date)) return datesAmiss(each, own, [...path, name])
    const { input, notBefore = '', lapses, ...reach } = lookOf(each)
    // Some days are kept as texts.
    const date = input === 'day' && typeof own === 'string' && isOnCalendar(own) ? new Date(own) : own
    if (!(date instanceof Date)) return []
    const [start, at] = [value[notBefore], [...path, name]]
    const far = farFault(date, reach)
    if (far) return { path: at, fault: far, dates: `${name} ${+date}` }
    if (!(start instanceof Date && date < start)) return []
    if (lapses && !farFault(date, past) && matcher(lapses)(value as unknown as Doc)) return []
    const fault = `can’t be before ${lookOf(entries[notBefore]!).label?.trim()}`
    return { path: at, fault, dates: `${name} ${+start} ${+date}` }
  })
}
