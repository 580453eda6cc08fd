import { loosely } from '../../../contract/words.ts'
import type { Entry } from './options.ts'

/** Parts the ids, numbers and names of "12 Asha Rao(Student Id:GRN-S7 Roll No:3 Class:5 A)". */
const between = /[()|]|\b(?:Student |Roll ?)?(?:Id|No):|\bClass:.*|\b[A-Z]+-(?=\S*\d)|(?<=^\S*\d\S*) /

/** Finds which of them a text is as a whole, the label itself first; -1 for none. */
function wholly(text: string) {
  const whole = new RegExp(`^(?:${loosely(text).source})$`, 'i')
  return ({ label }: Entry) => [label, ...label.split(between)].findIndex(part => whole.test(part.trim()))
}

/** The only option that has this as its label, id, number or name. */
export function named(options: readonly Entry[], text: string) {
  const placeOf = wholly(text)
  const found = options.filter(option => placeOf(option) >= 0)
  return (found.find(option => !placeOf(option)) ?? (found.length === 1 ? found[0] : undefined))?.value
}

/**
 * The options that hold every typed word. What is typed as a whole comes first, then what has it in whole words, then those
 * in which the typed words begin one.
 */
export function matching(options: readonly Entry[], text: string): Entry[] {
  const words = text.split(/\s+/)
  const [hold, begin] = [false, true].map(atStart => words.map(word => loosely(word, atStart)))
  const placeOf = wholly(text)
  const inWords = new RegExp(`(?<![\\p{L}\\d])${loosely(text).source}(?![\\p{L}\\d])`, 'iu')
  const rank = (option: Entry) => {
    const place = placeOf(option)
    if (place >= 0) return place
    return inWords.test(option.label) ? 100 : begin!.every(word => word.test(option.label)) ? 101 : 102
  }
  return options
    .filter(({ label }) => hold!.every(word => word.test(label)))
    .map(option => [rank(option), option] as const)
    .sort(([a], [b]) => a - b)
    .map(([, option]) => option)
}
