/** Whom a row is about. */

const zeros = ['0', '00', '000', '0000']

/** Of 0012 a spreadsheet makes 12. That is nobody new, and no correction. Answers what to say to whoever sends it. */
export function droppedZeros(id: string, isThere: (id: string) => unknown) {
  const dropped = /^\d+$/.test(id) && zeros.find(each => isThere(each + id))
  return dropped
    ? `${id} seems to be ${dropped}${id}. A spreadsheet keeps the zeros of a column that is formatted as text.`
    : undefined
}

const wordsIn = (name = '') =>
  name
    .normalize('NFKC')
    .toLowerCase()
    .split(/[^\p{L}\p{M}\p{N}]+/u)
    .filter(Boolean)
    .sort()

/** "Rao, Asha" is "Asha Rao". */
export const plainName = (name: string | undefined) => wordsIn(name).join(' ')

const isLatin = (name: string) => /\p{Script=Latin}/u.test(name)

/** Whether two names can be one person's. What is written in another script contradicts nothing. */
export function shareWord(one: string, other: string) {
  const others = wordsIn(other)
  return isLatin(one) !== isLatin(other) || wordsIn(one).some(word => others.includes(word))
}
