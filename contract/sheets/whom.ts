import { plainId } from '../ids.ts'
import { groupBy, sum } from '../sums.ts'

/** Whom a row is about. Sheets, marks and the server's loaders ask here; the place of a row never tells. */

// Numbers

const zeros = ['0', '00', '000', '0000']

/** Of 0012 a spreadsheet makes 12. That is nobody new, and no correction. Answers what to say to whoever sends it. */
export function droppedZeros(id: string, isThere: (id: string) => unknown) {
  const dropped = /^\d+$/.test(id) && zeros.find(each => isThere(each + id))
  return dropped
    ? `${id} seems to be ${dropped}${id}. A spreadsheet keeps the zeros of a column that is formatted as text.`
    : undefined
}

// Names

const wordsIn = (name = '') =>
  name
    .normalize('NFKC')
    .toLowerCase()
    .split(/[^\p{L}\p{M}\p{N}]+/u)
    .filter(Boolean)
    .sort()

/** "Rao, Asha" is "Asha Rao". */
export const plainName = (name: string | undefined) => wordsIn(name).join(' ')

/** "Md", "Mohd" and "Muhammad" may be Mohammed, "A" may be Asha. */
function isWordAlike(one: string, other: string) {
  if (one[0] !== other[0]) return false
  const [short, long] = one.length < other.length ? [one, other] : [other, one]
  let [at, missing] = [0, 0]
  for (const letter of short) {
    const place = long.indexOf(letter, at)
    if (place < 0) missing++
    else at = place + 1
  }
  return missing <= (short.length > 3 ? 1 : 0)
}

/** Two scripts contradict nothing. What has no letters is no name in any. */
const isInOther = (one = '', other = '') =>
  [one, other].every(name => /\p{L}/u.test(name)) && /\p{Script=Latin}/u.test(one) !== /\p{Script=Latin}/u.test(other)

/** How many words of the shorter name the other has too: 1 for all of them, 0 for none. */
export function likeness(one: string | undefined, other: string | undefined) {
  if (isInOther(one, other)) return 1
  const [short, long] = [wordsIn(one), wordsIn(other)].sort((a, b) => a.length - b.length) as [string[], string[]]
  return short.length ? short.filter(word => long.some(each => isWordAlike(word, each))).length / short.length : 1
}

/** The first word that is no initial. */
const givenName = (name = '') => /[\p{L}\p{M}]{2,}/u.exec(name)?.[0]

/** Whether two names may be one person's. The surname alone isn't enough: sisters and brothers share it. */
export const mayBeSame = (one: string | undefined, other: string | undefined) =>
  likeness(one, other) === 1 || likeness(givenName(one), other) === 1 || likeness(givenName(other), one) === 1

/** How many words of a plain name are in another one. An initial, or a word that is written otherwise there, counts half. */
function shared(name: string, other: string) {
  const words = other.split(' ')
  return sum(name.split(' '), word =>
    words.includes(word) ? 1 : words.some(each => isWordAlike(word, each)) ? 0.5 : 0,
  )
}

/**
 * Whether a name beside an id contradicts it: it fits somebody else better, or has less than half of what the id's owner is called.
 * `names` are the plain ones of all who may be meant.
 */
export function isOfAnother(
  name: string | null | undefined,
  owner: string | undefined,
  names: () => ReadonlySet<string>,
) {
  const [said, own] = [plainName(name ?? ''), plainName(owner)]
  if (!said || !own || said === own) return false
  const all = names()
  if (all.has(said)) return true
  if (isInOther(said, own)) return false
  const fits = shared(said, own)
  const words = Math.min(...[said, own].map(each => each.split(' ').length))
  return fits < words / 2 || [...all].some(each => shared(said, each) > fits)
}

// Rows

/** Cells by their columns. */
export type Named = ReadonlyMap<number, string>

/** Rows that are found by what they say. */
export class Register<T> {
  readonly #indexes = new Map<string, ReadonlyMap<string, readonly T[]>>()

  constructor(
    readonly rows: readonly T[],
    readonly textIn: (row: T, column: number) => string,
    readonly plain: (text: string, column: number) => string = plainId,
  ) {}

  /** All that stands in a column. */
  readonly texts = (column: number) => new Set(this.rows.map(row => this.plain(this.textIn(row, column), column)))

  /** All that agree with every one of these cells. */
  alike(cells: Named): readonly T[] {
    const columns = [...cells.keys()]
    const said = (textOf: (column: number) => string) =>
      columns.map(column => this.plain(textOf(column), column)).join('|')
    const name = columns.join()
    const index = this.#indexes.get(name) ?? groupBy(this.rows, row => said(column => this.textIn(row, column)))
    this.#indexes.set(name, index)
    return index.get(said(column => cells.get(column)!)) ?? []
  }

  /** The one that these cells are about, as far as that is certain. */
  only(cells: Named) {
    const [one, another] = cells.size ? this.alike(cells) : []
    return another === undefined ? one : undefined
  }
}

/**
 * Whom of a class a line from a register means. One number that fits a child alone is enough, unless the name is another
 * child's; without a number it takes the whole name.
 */
export function memberNamed<T>(register: Register<T>, numbers: Named, name: Named) {
  const named = new Set(Array.from(numbers, each => register.only(new Map([each]))).filter(each => each !== undefined))
  const [one = register.only(name), another] = named
  const isAnothers = ([column, text]: readonly [number, string]) =>
    isOfAnother(text, register.textIn(one!, column), () => register.texts(column))
  return one !== undefined && another === undefined && ![...name].some(isAnothers) ? one : undefined
}

/** As registers write them: 01 is 1. Within one class nobody means two children by that. */
export const withoutZeros = (number: string) => plainId(number).replace(/^0+(?=.)/, '')
