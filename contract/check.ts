import * as v from 'valibot'
import { type Change, isName, isRecord } from './change.ts'
import type { Doc } from './collections.ts'
import { anything, contentOf, type Field, keptSecret, type Look, lookOf, type RecordOf, type Schema } from './fields.ts'
import { isId } from './ids.ts'
import { matcher } from './query.ts'
import { slipsIn } from './slips.ts'
import { sum } from './sums.ts'

export interface Problem {
  path: string
  /** Tells people what is wrong: "Mail ID is missing". */
  text: string
  /** The same without the field's name. */
  fault: string
}

export type Checked<T> = { value: T; problems?: undefined } | { value?: undefined; problems: Problem[] }

/** More than any form sends. Beyond them, checking, applying or storing a change would hold everybody else up. */
const most = { paths: 1000, steps: 20, blankEntries: 100, entriesToExplain: 1000, slipsToExplain: 20 }

/** Tells of required fields that can be done without: a form doesn't ask for what doesn't apply. */
type MayLack = (path: string) => boolean

/**
 * A new record as its schema wants it: fields that the schema doesn't name are dropped, values converted, empty ones left
 * out. Collections without a schema take any data.
 */
export function checkRecord<S extends Schema>(
  schema: S | undefined,
  record: unknown,
  mayLack?: MayLack,
): Checked<RecordOf<S> & Partial<Doc>> {
  if (!isRecord(record) || !isData(record)) return notData
  const { _id } = record
  if (_id != null && _id !== '' && !isId(_id)) return noId
  if (!schema) return { value: record as RecordOf<S> }
  const checked = checkValue(schema, [], schema, record, mayLack)
  const { value, problems } = checked.problems ? checked : checkSlips(schema, checked.value)
  if (problems) return { problems }
  return { value: { ...(value as RecordOf<S>), ...(isId(_id) && { _id }) } }
}

/**
 * The same for an update, which is checked only for the fields that it changes. Setting an optional field to nothing
 * unsets it.
 */
export function checkChange(schema: Schema | undefined, change: unknown, mayLack?: MayLack): Checked<Change> {
  if (!isChange(change)) return notData
  const top = schema ?? free
  const value: Required<Change> = { set: {}, unset: [], push: {}, addToSet: {} }
  const problems: Problem[] = []

  const unset = (path: string, field: Field) => {
    if (field.type === 'optional') value.unset.push(path)
    else problems.push(problemAt(top, path.split('.'), 'is missing'))
  }
  for (const [path, given] of Object.entries(change.set ?? {})) {
    const field = fieldAt(top, path)
    if (!field || (given === keptSecret && lookOf(field).secret)) continue
    const checked = checkValue(top, path.split('.'), field, given, mayLack)
    if (checked.problems) problems.push(...checked.problems)
    else if (checked.value !== undefined) value.set[path] = checked.value
    else unset(path, field)
  }
  for (const path of change.unset ?? []) {
    const field = fieldAt(top, path)
    if (field) unset(path, field)
  }
  for (const operation of ['push', 'addToSet'] as const)
    for (const [path, given] of Object.entries(change[operation] ?? {})) {
      if (!fieldAt(top, path)) continue
      const steps = path.split('.')
      const entry = fieldAt(top, `${path}.0`)
      const checked = entry && checkValue(top, [...steps, '0'], entry, given)
      if (!checked) problems.push(problemAt(top, steps, 'is not a list'))
      else if (checked.problems) problems.push(...checked.problems)
      else if (checked.value === undefined) problems.push(problemAt(top, steps, 'takes no empty entry'))
      else value[operation][path] = checked.value
    }

  if (problems.length) return { problems }
  return { value: Object.fromEntries(Object.entries(value).filter(([, each]) => Object.keys(each).length)) }
}

/**
 * Refuses the slips in a record, as an update would leave it. Those that stood there before pass, or a record with one old
 * slip could take no other change.
 */
export function checkSlips<T>(schema: Schema, record: T, before?: T): Checked<T> {
  const amiss = slipsIn(schema, record)
  const old = new Set(amiss.length ? slipsIn(schema, before).map(({ key }) => key) : [])
  const fresh = amiss.filter(({ key }) => !old.has(key)).slice(0, most.slipsToExplain)
  return fresh.length ? { problems: fresh.map(({ path, fault }) => problemAt(schema, path, fault)) } : { value: record }
}

/** What a record lacks of the fields that its form can't do without, in their own words. */
export function lacking(fields: readonly (readonly [name: string, look: Look])[], record: object) {
  const told = fields.flatMap(([name, { label, missing, when }]) => {
    const value = (record as Record<string, unknown>)[name]
    const isBlank = value == null || (Array.isArray(value) ? !value.length : !String(value).trim())
    if (!missing || !isBlank || (when && !matcher(when)(record as Doc))) return []
    return [[name, missing === true ? `${label} is missing` : missing]]
  })
  return told.length ? (Object.fromEntries(told) as Record<string, string>) : undefined
}

export const lackingOf = ({ entries }: Schema, record: object) =>
  lacking(
    Object.entries(entries).map(([name, field]) => [name, lookOf(field)]),
    record,
  )

/** All that is missing, in one sentence; where nothing is, the first fault. */
export function firstOf(problems: readonly Problem[]) {
  const names = problems.flatMap(({ text, fault }) => (fault === 'is missing' ? text.slice(0, -fault.length - 1) : []))
  if (names.length < 2) return problems[0]!.text
  return `${names.slice(0, -1).join(', ')} and ${names.at(-1)} are missing`
}

/** Of the record as a whole. */
export const refusal = (fault: string) => ({ problems: [{ path: '', text: `This ${fault}`, fault }] })
const notData = refusal("can't be stored: it holds something else than data.")
const noId = refusal("can't be stored: its id is too long, or holds characters that can't be printed.")

function isData(value: unknown): boolean {
  if (Array.isArray(value)) return value.every(isData)
  if (isRecord(value)) return Object.entries(value).every(([name, each]) => isName(name) && isData(each))
  return (
    value == null ||
    ['string', 'number', 'boolean'].includes(typeof value) ||
    value instanceof Date ||
    value instanceof Uint8Array
  )
}

function isChange(change: unknown): change is Change {
  if (!isRecord(change)) return false
  const { set = {}, unset = [], push = {}, addToSet = {}, ...others } = change
  const written = [set, push, addToSet]
  if (Object.keys(others).length || !Array.isArray(unset) || !written.every(isRecord)) return false
  const paths: unknown[] = [...unset, ...written.flatMap(Object.keys)]
  return paths.length <= most.paths && paths.every(isPath) && written.flatMap(Object.values).every(isData)
}

function isPath(path: unknown) {
  const steps = typeof path === 'string' ? path.split('.', most.steps + 1) : ['']
  return steps.length <= most.steps && steps.every(isName)
}

// --- Finding one's way in a schema

/** Where nothing is prescribed. */
const free: Field = anything()

function partOf(field: Field, name: string): Field | undefined {
  const { type, entries, item } = contentOf(field)
  if (type === 'any') return free
  if (item) return /^\d+$/.test(name) ? item : undefined
  return entries && Object.hasOwn(entries, name) ? entries[name] : undefined
}

/** The field that a path leads to, unless it is one that nobody may change. */
function fieldAt(schema: Field, path: string): Field | undefined {
  if (/^_id(\.|$)/.test(path)) return undefined
  return path.split('.').reduce<Field | undefined>((field, name) => field && partOf(field, name), schema)
}

/** Says it with the labels that people see: "Contact List 2: Mail ID is not a text". */
function problemAt(schema: Field, path: string[], fault: string): Problem {
  const labels: string[] = []
  let field: Field | undefined = schema
  for (const name of path) {
    const inList = !!field && !!contentOf(field).item
    field = field && partOf(field, name)
    if (inList) labels.push(`${labels.pop()} ${Number(name) + 1}`)
    else labels.push((field && lookOf(field).label?.trim()) || name)
  }
  return { path: path.join('.'), text: `${labels.join(': ')} ${fault}`, fault }
}

// --- Values

/** The value as its field wants it; undefined when it was left empty. */
function checkValue(schema: Field, path: string[], field: Field, given: unknown, mayLack?: MayLack): Checked<unknown> {
  const origins: Origins = new Map()
  const filled = withoutBlanks(field, given, origins) ?? (path.length ? undefined : {})
  if (filled === undefined) return { value: undefined }
  // Of long lists, the first problem is told. Where problems can be waived, it might hide the others.
  const abortEarly = !mayLack && sum([...origins.values()], list => list.length) > most.entriesToExplain
  // A field's first fault ends its check: no pattern is to meet a text that is too long.
  const { success, output, issues } = v.safeParse(contentOf(field), filled, { abortEarly, abortPipeEarly: true })
  if (success) return { value: output }
  const problems = new Map<string, Problem>()
  for (const issue of issues) {
    const steps = issue.path?.map(({ input, key }) => String(origins.get(input as object)?.[key as number] ?? key))
    const problem = problemAt(schema, [...path, ...(steps ?? [])], issue.message)
    const isWaived = issue.received === 'undefined' && mayLack?.(problem.path)
    if (!isWaived && !problems.has(problem.path)) problems.set(problem.path, problem)
  }
  return problems.size ? { problems: [...problems.values()] } : { value: output }
}

/** Of lists that lost empty entries: where the others stood before, which is where people see them. */
type Origins = Map<object, number[]>

/** The value without what a form left empty: blank texts, and records that hold nothing else. */
function withoutBlanks(field: Field, value: unknown, origins: Origins): unknown {
  const { type, entries, item } = contentOf(field)
  if (value == null) return undefined
  if (type === 'any') return value
  if (typeof value === 'string') return value.trim() || undefined
  if (entries) {
    // A list or a date would pass for a record without fields.
    if (!isRecord(value)) return null
    const filled = Object.entries(entries).flatMap(([name, each]) => {
      const own = Object.hasOwn(value, name) ? withoutBlanks(each, value[name], origins) : undefined
      return own === undefined ? [] : [[name, own] as const]
    })
    return filled.length || !Object.keys(value).length ? Object.fromEntries(filled) : undefined
  }
  if (!item || !Array.isArray(value)) return value
  // Far too long a list isn't gone through: one entry too many is enough to have it refused, blank or not.
  const bound = (lookOf(field).mostEntries ?? 0) + most.blankEntries
  const isTooLong = value.length > bound
  const kept = value.slice(0, bound).flatMap((each, index) => {
    const own = isTooLong ? (each ?? null) : withoutBlanks(item, each, origins)
    return own === undefined ? [] : [{ own, index }]
  })
  const list = kept.map(each => each.own)
  origins.set(
    list,
    kept.map(each => each.index),
  )
  return list
}
