import { isRecord } from './change.ts'
import { farFault } from './days.ts'
import { contentOf, type Field, lookOf } from './fields.ts'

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
    if (!(own instanceof Date)) return typeof own === 'object' ? datesAmiss(each, own, [...path, name]) : []
    const { notBefore = '', yearsAround } = lookOf(each)
    const [start, at] = [value[notBefore], [...path, name]]
    const far = farFault(own, yearsAround ? around(yearsAround) : undefined)
    if (far) return { path: at, fault: far, dates: `${name} ${+own}` }
    if (!(start instanceof Date && own < start)) return []
    const fault = `can’t be before ${lookOf(entries[notBefore]!).label?.trim()}`
    return { path: at, fault, dates: `${name} ${+start} ${+own}` }
  })
}

function around(years: number) {
  const now = new Date().getFullYear()
  return { first: now - years, last: now + years }
}
