import { isDeepStrictEqual } from 'node:util'
import { isRecord } from '../../contract/change.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'

/** Values of the right type that cost much, or make no sense. They are made of a request that the server takes. */

/** Two contacts or two pictures may be alike, and so may a row of marks. */
const mostAlike = 1000

type Path = string[]
type Holder = Record<string, unknown>

const holds = (value: unknown): value is Holder => isRecord(value) || Array.isArray(value)

/** All values within one, itself too. Of a list within, the first entry stands for the others. */
function placesIn(value: unknown, path: Path = []): [Path, unknown][] {
  const parts = holds(value) ? Object.entries(value) : []
  const within = Array.isArray(value) && path.length && holds(value[0]) ? parts.slice(0, 1) : parts
  return [[path, value], ...within.flatMap(([name, each]) => placesIn(each, [...path, name]))]
}

function withAt(value: unknown, [name, ...rest]: Path, put: unknown): unknown {
  if (name === undefined) return put
  const next = withAt((value as Holder)[name], rest, put)
  return Array.isArray(value) ? value.with(Number(name), next) : { ...(value as Holder), [name]: next }
}

const isDate = (value: unknown) => value instanceof Date || /^\d{4}-\d\d-\d\d$/.test(`${value}`)
const like = (date: unknown, day: string) => (date instanceof Date ? dateOf(day) : day)

/** How the two ends of a period are called. The sweep goes by names, so that it notices a period which nobody declared. */
const ends = [
  [/St(?=Dt$|$)/, 'En'],
  [/^st(?=Date)/, 'en'],
  [/Start/, 'End'],
  [/^start/, 'end'],
  [/From$/, 'To'],
  [/^from/, 'to'],
  [/(?<=admit)Open/, 'End'],
  [/Open(?=Dt)/, 'Close'],
  [/^doj$/, 'dol'],
  [/^inTime$/, 'outTime'],
  [/^aa1$/, 'aa2'],
] as const

/** The periods among the fields of a record, or among arguments: there, two dates in a row. */
export function periodsIn(holder: unknown) {
  if (!holds(holder)) return []
  const endOf = (name: string) =>
    Array.isArray(holder)
      ? [`${Number(name) + 1}`]
      : ends.flatMap(([start, end]) => (start.test(name) ? name.replace(start, end) : []))
  return Object.keys(holder)
    .filter(name => isDate(holder[name]))
    .flatMap(start => endOf(start).flatMap(end => (isDate(holder[end]) ? [[start, end] as const] : [])))
}

/** Patterns for mail addresses, markup and blanks each find a long run in it, and fail at its very end. */
const longText = (length: number) =>
  `a@${['.', '<', '1'].map(sign => sign.repeat(Math.max(0, length - 5) / 3)).join('')} @`

export interface Hostile {
  what: string
  /** The request, with a text or a list of this length. */
  sent(length?: number): unknown
  /** Whether it has to be refused, rather than only be cheap. */
  isSenseless?: boolean
}

export function hostileFor(request: unknown): Hostile[] {
  return placesIn(request).flatMap(([path, value]): Hostile[] => {
    const at = (what: string, made: (length?: number) => unknown, isSenseless = false) => ({
      what: `${what} at ${path.join('.') || 'the top'}`,
      sent: (length?: number) => withAt(request, path, made(length)),
      isSenseless,
    })
    if (isDate(value) && !holds(value))
      return [
        at('the year 2626', () => like(value, '2626-06-01'), true),
        ...(value instanceof Date ? [at('the year 255,479', () => new Date(8e15), true)] : []),
        ...['1900-01-01', '2099-12-31'].map(day => at(day, () => like(value, day))),
      ]
    if (typeof value === 'string') return [at('a long text', (length = 150_000) => longText(length))]
    const reversed = periodsIn(value).map(([start, end]) => {
      const on = (holder: unknown, name: string, days: number) =>
        withAt(holder, [name], like((value as Holder)[name], addDays(today(), days)))
      return at(`${end} before ${start}`, () => on(on(value, start, 9), end, 2), true)
    })
    const isList = Array.isArray(value) && path.length > 0 && value.length > 0
    return [...reversed, ...(isList ? [at('a repeated entry', (length = 20_000) => Array(length).fill(value[0]))] : [])]
  })
}

/** What no record should have come to hold. */
export function nonsenseIn(value: unknown, before: unknown, name = ''): string[] {
  if (value === before || !holds(value)) return []
  if (Array.isArray(value) && value.length > mostAlike && isDeepStrictEqual(value.at(-1), value.at(-mostAlike)))
    return [`a repeated entry in ${name}`]
  // Who is there again has left before.
  const isBack = (end: string) => end === 'dol' && 'status' in value && !!value.status
  const reversed = Array.isArray(value)
    ? []
    : periodsIn(value).filter(([start, end]) => value[end]! < value[start]! && !isBack(end))
  return [
    ...reversed.map(([start, end]) => `${end} before ${start}`),
    ...Object.entries(value).flatMap(([key, each]) => nonsenseIn(each, (before as Holder | undefined)?.[key], key)),
  ]
}
