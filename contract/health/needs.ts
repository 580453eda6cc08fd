import { isSameId } from '../ids.ts'
import type { Student } from '../people/student.ts'
import type { CheckUp } from './records.ts'

const denials = /^(0|no|nil+|none|not|nothing|na|nka|nkda|nad)$/
const health = /^(normal|fit|healthy|well|fine|good|ok|okay)$/
const troubles =
  /^(drugs?|foods?|special|health|medical|abnormal|allerg(y|ies|ic)|conditions?|diseases?|illness|problems?|issues?|complaints?|needs?)$/
const padding =
  /^(and|or|any|known|such|other|found|noted|seen|detected|reported|applicable|far|so|as|of|now|yet|till|date)$/

/**
 * Who fills in a column for everybody writes of most that there is nothing: "Nil", "No known allergies", "Fit, normal". In doubt
 * it is a need: only a denial takes back "allergy", and "not well" denies the health.
 */
function saysNone(text: string) {
  const words =
    text
      .toLowerCase()
      .replace(/\bn[./ ]+a\b/g, 'na')
      .match(/[\p{L}\p{M}\p{N}]+/gu) ?? []
  const denied = words.findIndex(word => denials.test(word))
  const isNothing = (word: string, index: number) =>
    denials.test(word) ||
    padding.test(word) ||
    (health.test(word) && !words.slice(0, index).includes('not')) ||
    (troubles.test(word) && denied >= 0 && denied < index)
  return words.every(isNothing)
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
  const once = told.filter((text, index) => told.findIndex(other => isSameId(other, text)) === index)
  return { any: !!splAbled || once.length > 0, details: once.join('; ') }
}
