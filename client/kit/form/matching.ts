import { loosely, unaccented } from '../../../contract/words.ts'
import type { Entry } from './options.ts'

/** Parts the ids, numbers and names of "12 Asha Rao(Student Id:GRN-S7 Roll No:3 Class:5 A)". */
const between = /[()|]|\b(?:Student |Roll ?)?(?:Id|No):|\bClass:.*|\b[A-Z]+-(?=\S*\d)|(?<=^\S*\d\S*) /

/** Finds which of them a text is as a whole, the label itself first; -1 for none. */
function wholly(text: string) {
  const whole = new RegExp(`^(?:${loosely(text).source})$`, 'i')
  return (label: string) => [label, ...label.split(between)].findIndex(part => whole.test(part.trim()))
}

/** The only option that has this as its label, id, number or name. */
export function named(options: readonly Entry[], text: string) {
  const partNamed = wholly(text)
  const found = options
    .map(option => [partNamed(unaccented(option.label)), option] as const)
    .filter(([index]) => index >= 0)
  const whole = found.filter(([index]) => !index)
  const [one, other] = whole.length ? whole : found
  return (whole.find(([, { label }]) => label === text) ?? (other ? undefined : one))?.[1].value
}

/**
 * The options that hold every typed word. What is typed as a whole comes first, then what has it in whole words, then those
 * in which the typed words begin one.
 */
export function matching(options: readonly Entry[], text: string): Entry[] {
  const words = text.split(/\s+/)
  const [hold, begin] = [false, true].map(atStart => words.map(word => loosely(word, atStart)))
  const partNamed = wholly(text)
  const inWords = new RegExp(`(?<![\\p{L}\\d])${loosely(text).source}(?![\\p{L}\\d])`, 'iu')
  const rank = (label: string) => {
    const index = partNamed(label)
    if (index >= 0) return index
    return inWords.test(label) ? 100 : begin!.every(word => word.test(label)) ? 101 : 102
  }
  return options
    .map(option => [unaccented(option.label), option] as const)
    .filter(([label]) => hold!.every(word => word.test(label)))
    .map(([label, option]) => [rank(label), option] as const)
    .sort(([a], [b]) => a - b)
    .map(([, option]) => option)
}
