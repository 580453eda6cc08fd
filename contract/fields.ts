import * as v from 'valibot'
import { type CalendarDate, dateOf, isOnCalendar, type Reach } from './days.ts'
import type { Directive } from './files.ts'
import type { SchoolNumber } from './ids.ts'
import { plus, readAmount } from './money.ts'
import type { Selector } from './query.ts'

/**
 * What a record is made of. One definition gives its TypeScript type, the check on both sides of the wire, and the
 * form that edits it. Fields are optional unless they stand in `required(…)`.
 */

/** Among radio buttons, one with a picture is a tile. */
export type Choice = string | { value: string; label: string; picture?: string }

/** Choices that a form looks up while it is open: lists kept on the device, and what the caches hold. */
export type PickList =
  | 'stdlist'
  | 'teachlist'
  | 'teachListKey'
  | 'classlist'
  | 'approvals'
  | 'sublist'
  | 'termlist'
  | 'loclist'
  | 'badgelist'
  | 'clsCat'
  | 'empCat'
  | 'empDsg'
  | 'schlDept'
  | 'schlLoc'
  | 'busRoutes'
  | 'houses'
  | 'years'
  | 'feeTemplates'
  | 'vehicles'
  /** Stops, subjects, elective ones, terms and teachers of the class in context. */
  | 'classStops'
  | 'classSubjects'
  | 'classElectives'
  | 'classTerms'
  | 'classTeachers'

/** What the toolbar of a formatted text can offer. */
export type RichTool =
  | 'style'
  | 'bold'
  | 'italic'
  | 'underline'
  | 'strike'
  | 'superscript'
  | 'subscript'
  | 'clear'
  | 'font'
  | 'size'
  | 'colour'
  | 'marker'
  | 'lineHeight'
  | 'bullets'
  | 'numbers'
  | 'align'
  | 'table'
  | 'link'
  | 'picture'
  | 'video'
  | 'rule'
  | 'undo'
  | 'redo'
  | 'full'
  | 'source'
  | 'help'

/** How a form shows a field. */
export interface Look extends Reach {
  label?: string
  /** Stands there while nothing is typed. */
  placeholder?: string
  input?:
    | 'hidden'
    | 'text'
    | 'email'
    | 'tel'
    | 'lines'
    | 'rich'
    | 'number'
    | 'stars'
    | 'yesno'
    | 'radio'
    | 'checks'
    | 'select'
    | 'search'
    | 'day'
    | 'moment'
    | 'time'
    | 'colour'
    | 'place'
    | 'picture'
    | 'files'
  /** Rows of a text of several lines. */
  rows?: number
  /** Height in pixels of a rich text, and what its toolbar offers when that is not everything. */
  height?: number
  toolbar?: readonly RichTool[]
  /** What can be chosen. Of what a list has no more, such as a child who has left, the record itself keeps the name: in `named`. */
  choices?: readonly Choice[] | { pick: PickList; named?: string }
  /** One of them that was chosen can be taken back: nothing said is an answer too. */
  clears?: true
  /** Whoever searches in vain may take what was typed. */
  free?: true
  /** The upload channels a file goes through. */
  upload?: UploadStep[]
  /** What the record keeps of them, when that is more than the address of one. */
  keeps?: 'file' | 'files'
  /** The form shows the field only while the record meets these conditions. */
  when?: Selector
  /** Forms can't do without it while it shows, though stored records may lack it: what is said then, where not the usual. */
  missing?: string | true
  /** Never leaves the service: forms show only whether it is set. */
  secret?: true
  /** Said under the field. */
  hint?: string
  /** Of a date that ends a period: the field of the same record that begins it. */
  notBefore?: string
  /**
   * Of such a date: records that meet these conditions may begin anew once it has passed. Who comes back to the school joins
   * after the old day of leaving.
   */
  lapses?: Selector
  /** Of the first day after an entry's time: what a list then says of the entry. */
  ended?: string
  /** Within a list's entries: what a new one begins with, where it isn't with what the one above says. */
  start?: string
  asAbove?: true
  /** Of a list. */
  mostEntries?: number
}

/** A channel for files, and what is done to a picture on the device before it is sent through it. */
export interface UploadStep {
  directive: Directive
  width?: number
  height?: number
  /** Cut to a square instead of fitting the whole picture in. */
  crop?: boolean
}

/** For fields that no form shows. */
export const hidden = { input: 'hidden' } as const

/** What a record holds in place of a secret that is set. Writing it back leaves the secret alone; nothing takes it away. */
export const keptSecret = '********'

type Check<T> = v.GenericSchema<unknown, T>
type Optional<T> = v.OptionalSchema<Check<T>, undefined>

function field<T>(check: Check<T>, look: Look): Optional<T> {
  return v.optional(v.pipe(check, v.metadata({ ...look })) as Check<T>)
}

interface TextRules {
  max?: number
  like?: RegExp
  message?: string
}

/** Unless a field says otherwise: more than anybody needs, and less than would do harm. */
export const most = { text: 2000, lines: 20_000, rich: 2_000_000, entries: 20_000, records: 1000 }

/** A text. Numbers become texts; blanks around it go. */
export function text(
  label = '',
  { max = most.text, like = /^/, message = 'is not in the right form', ...look }: Look & TextRules = {},
) {
  const check = v.pipe(
    v.union([v.string(), v.number()], 'is not a text'),
    v.transform(value => String(value).trim()),
    v.maxLength(max, `must have at most ${max} characters`),
    v.regex(like, message),
  )
  return field<string>(check, { label, input: 'text', ...look })
}

/** A student's or employee's number in the school. */
export const schoolNumber = text as (...of: Parameters<typeof text>) => Optional<SchoolNumber>

export const lines = (label = '', rows = 3, look: Look & TextRules = {}) =>
  text(label, { input: 'lines', rows, max: most.lines, ...look })

/** A colour as CSS writes it: a name, #1f6feb or rgb(…). It goes into styles, where more than a colour could do more. */
export const colour = (label = '') =>
  text(label, {
    input: 'colour',
    like: /^(#?[\da-f]{3,8}|[a-z]+|(rgb|hsl)a?\([\d\s.,%/]+\))$/i,
    message: 'is not a colour',
  })

/** Formatted text, kept as HTML. */
export const rich = (label = '', height = 240, look: Look = {}) =>
  text(label, { input: 'rich', height, max: most.rich, ...look })

/** A place on the map: latitude, longitude. */
export const place = (label: string) =>
  text(label, {
    input: 'place',
    like: /^[-+]?\d+(\.\d*)?\s*,\s*[-+]?\d+/,
    message: 'must be latitude and longitude, such as 18.52,73.85',
  })

/** One of a few texts. */
export function choice<const T extends readonly Choice[]>(label: string, choices: T, look: Look = {}) {
  type Value = T[number] extends infer C ? (C extends { value: infer V extends string } ? V : C) : never
  const values = choices.map(each => (typeof each === 'string' ? each : each.value))
  return field<Value>(v.picklist(values, 'is none of the choices') as unknown as Check<Value>, {
    label,
    input: 'select',
    choices,
    ...look,
  })
}

interface NumberRules {
  min?: number
  max?: number
  whole?: boolean
}

export function number(label = '', { min = -Infinity, max = Infinity, whole, ...look }: Look & NumberRules = {}) {
  const check = v.pipe(
    v.union([v.number(), v.string()], 'is not a number'),
    v.transform(value => (typeof value === 'string' ? Number(value.trim() || NaN) : value)),
    v.number('is not a number'),
    v.finite('is not a number'),
    v.check(value => !whole || Number.isInteger(value), 'must be a whole number'),
    v.minValue(min, `must be at least ${min}`),
    v.maxValue(max, `must be at most ${max}`),
  )
  return field<number>(check, { label, input: 'number', ...look })
}

/** Money, in rupees and whole paise. It may be typed as it is written: "1,500". */
export function amount(label = '', { min = -Infinity, ...look }: Look & { min?: number } = {}) {
  const check = v.pipe(
    v.union([v.number(), v.string()], 'is not an amount'),
    v.transform(value => readAmount(typeof value === 'string' ? value : String(plus(value)))),
    v.number('is not an amount'),
    v.minValue(min, `must be at least ${min}`),
  )
  return field<number>(check, { label, input: 'number', ...look })
}

const truth: Record<string, boolean> = { true: true, false: false, yes: true, no: false, 1: true, 0: false }

export function yesNo(label = '', look: Look = {}) {
  const check = v.pipe(
    v.union([v.boolean(), v.string(), v.number()]),
    v.transform(value => truth[String(value).toLowerCase()]),
    v.boolean('is neither yes nor no'),
  )
  return field<boolean>(check, { label, input: 'yesno', ...look })
}

/** Texts must begin as 2026-06-01 does: any other order means different days to different people. */
function toDate(value: Date | string | number): Date {
  if (typeof value !== 'string') return new Date(value)
  return new Date(isOnCalendar(value.trim().split('T')[0]!) ? value.trim() : Number.NaN)
}

const aDate = v.pipe(
  v.union([v.date(), v.string(), v.number()], 'is not a date'),
  v.transform(toDate),
  v.date('is not a date'),
)

export const moment = (label = '', look: Look = {}) => field<Date>(aDate, { label, input: 'moment', ...look })

/** A calendar date. A time of day that comes with it is dropped. */
export function day(label = '', look: Look = {}) {
  const check = v.pipe(
    aDate,
    v.transform(date => dateOf(date.toISOString().split('T')[0]!)),
  )
  return field<CalendarDate>(check, { label, input: 'day', ...look })
}

interface ListRules {
  min?: number
  max?: number
  /** Its texts count by their position, as names beside a list of ids do, so two may be alike. */
  repeats?: true
}

const eachTextOnce = (entries: unknown[]) => (typeof entries[0] === 'string' ? [...new Set(entries)] : entries)

/** A list: of texts, of numbers or of records. A text that stands in it twice is kept once. */
export function list<T>(item: Check<T> | Optional<T>, label = '', look: Look & ListRules = {}) {
  const each = 'wrapped' in item ? item.wrapped : item
  const { min = 0, max = 'entries' in each ? most.records : most.entries, repeats, ...rest } = look
  const check = v.pipe(
    v.array(each, 'is not a list'),
    v.maxLength(max, `must have at most ${max} entries`),
    v.transform(entries => (repeats ? entries : eachTextOnce(entries))),
    v.minLength(min, `must have at least ${min} entries`),
  )
  return field<T[]>(check as unknown as Check<T[]>, { label, mostEntries: max, ...rest })
}

/** A record within a record. */
export const group = <T>(record: Check<T>, label = '', look: Look = {}) => field<T>(record, { label, ...look })

/** Values of any shape that the server writes and no form edits. */
export const anything = <T = Record<string, unknown>>() => field<T>(v.any() as unknown as Check<T>, hidden)

/** The same field, without which a record is refused. */
export const required = <T>(optional: Optional<T>): Check<T> => optional.wrapped

/** A file in storage, as records keep it. */
export const StoredFile = record({
  // People press on it: an address that runs something, or that of a file still on its way, is none.
  src: required(text('', { like: /^(https?:\/\/|\/)/i, message: 'did not load correctly. Try loading again' })),
  key: text(),
  filename: required(text()),
  type: text(),
  size: number(),
  url: text(),
  directive: text(),
})
export type StoredFile = RecordOf<typeof StoredFile>

export const files = (label: string, ...upload: UploadStep[]) =>
  list(StoredFile, label, { input: 'files', keeps: 'files', upload })

/**
 * A record: its fields in the order in which forms show them. Fields that it doesn't name are dropped. A field without a
 * label goes by its name.
 */
export function record<const F extends v.ObjectEntries>(fields: F) {
  for (const [name, each] of Object.entries(fields)) {
    const { pipe = [] } = ('wrapped' in each ? each.wrapped : each) as { pipe?: { metadata?: Look }[] }
    for (const { metadata } of pipe) if (metadata) metadata.label ||= inWords(name)
  }
  return v.object(fields, issue => (issue.expected.startsWith('"') ? 'is missing' : 'is not a record'))
}
/** currYear: Curr Year */
function inWords(name: string) {
  return name[0]!.toUpperCase() + name.slice(1).replace(/(?<=[a-z\d])(?=[A-Z])/g, ' ')
}

export type Schema = ReturnType<typeof record>
export type RecordOf<S extends v.GenericSchema> = v.InferOutput<S>

export type Field = v.GenericSchema

/** A field without the wrapping that makes it optional; lists have an `item`, records `entries`. */
export const contentOf = (field: Field) =>
  ('wrapped' in field ? field.wrapped : field) as Field & { item?: Field; entries?: Record<string, Field> }

/** How a form shows this field, and whether the record can do without it. */
export const lookOf = (field: Field): Look & { required: boolean } => ({
  ...(v.getMetadata(contentOf(field) as never) as Look),
  required: field.type !== 'optional',
})
