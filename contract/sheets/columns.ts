import { farFault, formatTime, oddDay, oddTime, type Reach, readDay } from '../days.ts'
import { readAmount } from '../money.ts'
import { holdsAddresses, holdsNumbers } from '../people/reach.ts'
import type { GivenCell } from './load.ts'

/** What a column takes. A list takes one of its texts. */
export type Takes =
  | 'text'
  | 'code'
  | 'mark'
  | 'number'
  | 'amount'
  | 'percent'
  | 'day'
  | 'year'
  | 'time'
  | 'phone'
  | 'mail'
  | readonly string[]

export interface ColumnRules extends Pick<Reach, 'isFar'> {
  /** Takes other texts than those of its list too. */
  lenient?: true
  /** Nobody changes it. */
  fixed?: true
  /** It says whose the row is, where each row is somebody's: by a number of theirs, or by the name. */
  whose?: 'number' | 'name'
  /** Numbers show with so many. */
  decimals?: number
  /** In pixels, to begin with. */
  width?: number
}

/** A title alone makes a column of texts. A title may have several lines. */
export type SheetColumn = string | readonly [title: string, takes: Takes, rules?: ColumnRules]

/** As it is called in a sentence. */
export const titleOf = (column: SheetColumn) =>
  (typeof column === 'string' ? column : column[0]).replace(/\s+/g, ' ').trim()

/** What a cell says: a text in the form in which records take it, that its field is to be emptied, or nothing. */
export type Reading =
  { value: string | null | undefined; unreadable?: undefined } | { value?: undefined; unreadable: string }

/** What a spreadsheet leaves of a failed formula, a narrow column or a long number. */
const spoilt = /^(##+|#(N\/A|REF!|VALUE!|NAME\?|DIV\/0!|NUM!|NULL!|SPILL!|CALC!|ERROR!?))$/i
const shortened = /^-?\d(\.\d+)?E[+-]\d+$/i

/** "3/24" or "8/10", as a spreadsheet shows it that takes it for a date. */
const dated =
  /^(\d\d?-(jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)|(jan|feb|mar|apr|may|june?|july?|aug|sept?|oct|nov|dec)-\d\d)$/i

/** The one way to read a cell, on the screen and on the server. What isn't certain is unreadable. */
export function readCell(column: SheetColumn, cell: GivenCell | undefined): Reading {
  if (cell === null) return { value: null }
  // Pages and word processors have blanks of other kinds too.
  const text = String(cell ?? '')
    .replace(/\p{Zs}/gu, ' ')
    .trim()
  if (!text) return { value: undefined }
  if (spoilt.test(text)) return { unreadable: `“${text}” stands where the spreadsheet had no value` }
  if (shortened.test(text)) return { unreadable: `“${text}” is a number that the spreadsheet has shortened` }
  const [, takes = 'text', rules] = typeof column === 'string' ? [] : column
  if (typeof takes !== 'string') return choiceIn(takes, text, rules?.lenient)
  const { read, like } = readers[takes]
  const value = read(text)
  if (value === undefined) return { unreadable: `“${text}” is not ${like}` }
  const far = takes === 'day' && farFault(value)
  return far ? { unreadable: `“${text}” ${far}` } : { value }
}

/** What the program takes a cell for that isn't a mere text. People check that, and first what is odd about it. */
export function takenFor(column: SheetColumn, text: string): { said: string; odd?: string | undefined } | undefined {
  const [, takes, rules] = typeof column === 'string' ? [] : column
  if (takes === 'amount') return { said: text }
  if (takes === 'day') return { said: text, odd: oddDay(text, rules) }
  return takes === 'time' ? { said: formatTime(text), odd: oddTime(text) } : undefined
}

const plainNumber = (text: string) =>
  /^-?(\d{1,3}(,\d\d\d?)*,\d{3}|\d*)(\.\d+)?$/.test(text) && /\d/.test(text)
    ? String(Number(text.replaceAll(',', '')))
    : undefined

const readers: Record<
  Exclude<Takes, readonly string[]>,
  { read: (text: string) => string | undefined; like: string }
> = {
  text: { read: text => text, like: '' },
  code: {
    read: text => (dated.test(text) ? undefined : text),
    like: 'what was written: the spreadsheet made a date of it',
  },
  mark: {
    read: text => (dated.test(text) || readDay(text) ? undefined : text),
    like: 'a mark: the spreadsheet made a date of it',
  },
  number: { read: plainNumber, like: 'a number' },
  amount: { read: text => readAmount(text)?.toString(), like: 'an amount' },
  percent: { read: text => plainNumber(text.replace(/ ?%$/, '')), like: 'a percentage' },
  day: { read: readDay, like: 'a date like 2026-05-31 or 31/05/2026' },
  year: { read: text => (/^\d{4}$/.test(text) ? text : undefined), like: 'a year like 2026' },
  time: { read: readTime, like: 'a time like 09:30' },
  phone: { read: text => (holdsNumbers(text) ? text : undefined), like: 'a telephone number' },
  mail: { read: text => (holdsAddresses(text) ? text : undefined), like: 'a mail address' },
}

/** "9:30", "09:30:00" and "9.30 AM" are all 09:30. */
function readTime(text: string) {
  const [, hours, minutes, half] = /^(\d\d?)[:.](\d\d)(?::00)?(?: ?([ap])\.?m\.?)?$/i.exec(text) ?? []
  const isOfHalf = !half || (Number(hours) >= 1 && Number(hours) <= 12)
  const hour = half ? (Number(hours) % 12) + (half.toLowerCase() === 'p' ? 12 : 0) : Number(hours)
  return isOfHalf && hour < 24 && Number(minutes) < 60 ? `${String(hour).padStart(2, '0')}:${minutes}` : undefined
}

/** In each line, what people write for the same choice. */
const alike = [
  ['true', 'yes', 'y', '1', 'active'],
  ['false', 'no', 'n', '0', 'inactive'],
  ['male', 'm', 'boy'],
  ['female', 'f', 'girl'],
  ['insert', 'i'],
  ['update', 'u'],
  ['delete', 'd'],
]

/** "class teacher" for "Class-Teacher", "Yes" for "true". */
function choiceIn(choices: readonly string[], text: string, lenient?: true): Reading {
  const plain = (each: string) => each.toLowerCase().replace(/[\s-]+/g, '')
  const meant = alike.find(each => each.includes(plain(text))) ?? []
  const value = choices.find(each => plain(each) === plain(text)) ?? choices.find(each => meant.includes(plain(each)))
  if (value !== undefined || lenient) return { value: value ?? text }
  return { unreadable: `“${text}” is none of ${choices.filter(Boolean).join(', ')}` }
}
