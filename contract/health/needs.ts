import { isSameId } from '../ids.ts'
import type { Student } from '../people/student.ts'
import type { CheckUp } from './records.ts'

const nothing = /^(no|nil|none|not|nothing|na|nka|nkda|nad|normal|fit|healthy|well|fine|good|ok|okay)$/
const nothingMore =
  /^(and|or|any|known|such|other|drug|food|special|health|medical|abnormal|allerg(y|ies|ic)|conditions?|problems?|issues?|complaints?|needs?|found|noted|seen|detected|reported|far|so)$/

/** Who fills in a column for everybody writes of most that there is nothing: "Nil", "No known allergies", "Fit, normal". */
function saysNone(text: string) {
  const [first = '', ...rest] =
    text
      .toLowerCase()
      .replaceAll('n/a', 'na')
      .match(/[\p{L}\p{N}]+/gu) ?? []
  return !first || (nothing.test(first) && rest.every(word => nothing.test(word) || nothingMore.test(word)))
}

export interface Needs {
  any: boolean
  /** Missing for whoever is told no more than whether there are any. */
  details?: string
}

/**
 * What is known of a student's special needs and allergies, however the school has come to know it: by the student's record or
 * a check-up. It holds until it is taken out there: another doctor, who looked for something else, may have found nothing.
 */
export function needsOf({ splAbled, allergies = '' }: Pick<Student, 'splAbled' | 'allergies'>, checkUps: CheckUp[]) {
  const found = checkUps
    .toSorted((a, b) => b.observationDate.getTime() - a.observationDate.getTime())
    .map(({ aler = '' }) => aler)
  const told = [allergies, ...found].map(text => text.trim()).filter(text => !saysNone(text))
  const once = told.filter((text, place) => told.findIndex(other => isSameId(other, text)) === place)
  return { any: !!splAbled || once.length > 0, details: once.join('; ') }
}
