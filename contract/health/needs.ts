import { isSameId } from '../ids.ts'
import type { Student } from '../people/student.ts'
import type { CheckUp } from './records.ts'

const saysNone = (text: string) => /^(none|nil|no|n\.?\/?a|-+)\.?$/i.test(text)

export interface Needs {
  any: boolean
  /** Missing for whoever is told no more than whether there are any. */
  details?: string
}

/**
 * What is known of a student's special needs and allergies, however the school has come to know it: the student's record says
 * it, or a check-up found it, which holds until a later one says that there is none.
 */
export function needsOf({ splAbled, allergies = '' }: Pick<Student, 'splAbled' | 'allergies'>, checkUps: CheckUp[]) {
  const found = checkUps
    .toSorted((a, b) => b.observationDate.getTime() - a.observationDate.getTime())
    .flatMap(({ aler }) => aler?.trim() || [])
  const lastNone = found.findIndex(saysNone)
  const holding = lastNone < 0 ? found : found.slice(0, lastNone)
  const told = [allergies.trim(), ...holding].filter(text => text && !saysNone(text))
  const once = told.filter((text, place) => told.findIndex(other => isSameId(other, text)) === place)
  return { any: !!splAbled || once.length > 0, details: once.join('; ') }
}
