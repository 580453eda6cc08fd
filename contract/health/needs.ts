import { isSameId } from '../ids.ts'
import type { Student } from '../people/student.ts'
import type { CheckUp } from './records.ts'

/** What people write where there is nothing, as they fill in a column for everybody. All else is taken for a need. */
const nothing =
  /^(0|no|nil+|none|nothing|n[./ ]?a|not applicable|normal|fit|healthy|no (known )?(allerg(y|ies)|issues|problems))?[^\p{L}\p{N}]*$/iu

export const isNeed = (text: string) => !nothing.test(text)

export interface Needs {
  any: boolean
  /** Missing for whoever is told no more than whether there are any. */
  details?: string
}

/**
 * What is known of a student's special needs and allergies, however the school has come to know it: by the student's record or
 * a check-up. It holds until it is taken out there: another doctor, who looked for something else, may have found nothing. What
 * stands in the record behind a "No" doesn't count.
 */
export function needsOf({ splAbled, allergies = '' }: Pick<Student, 'splAbled' | 'allergies'>, checkUps: CheckUp[]) {
  const found = checkUps
    .toSorted((a, b) => b.observationDate.getTime() - a.observationDate.getTime())
    .map(({ aler = '' }) => aler)
  const told = [splAbled === false ? '' : allergies, ...found].map(text => text.trim()).filter(isNeed)
  const once = told.filter((text, index) => told.findIndex(other => isSameId(other, text)) === index)
  return { any: !!splAbled || once.length > 0, details: once.join('; ') }
}
