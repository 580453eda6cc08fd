import { isDeepStrictEqual } from 'node:util'
import { management } from '../../../contract/access.ts'
import { applyChange, type Change, isRecord, valueAt } from '../../../contract/change.ts'
import { type Checked, checkChange, checkRecord, checkSlips } from '../../../contract/check.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import { lookOf } from '../../../contract/fields.ts'
import type { Write } from '../../../contract/index.ts'
import type { Kind } from '../../../contract/kind.ts'
import { kindOf, schoolOf } from '../../../contract/kinds.ts'
import type { Meant } from '../../../contract/meant.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { covers } from '../records/fieldLists.ts'
import { newId } from '../records/records.ts'
import { type Context, Refused, wrong } from './access.ts'
import { seen, seenIn } from './reads.ts'
import { barred, Overtaken } from './refusals.ts'
import { type Grant, holding, identityOf } from './rules.ts'

/**
 * Writes by the rules of a kind: what screens do directly, and methods that save a form or a sheet's row. A write is
 * judged by the paths that it names, never by what it would change: that would tell of values which the writer can't see.
 */

type Values = Record<string, unknown>

export function writeDirectly(context: Context, cache: Cache, write: Write) {
  if (!isRecord(write)) throw wrong('This is no change.')
  if ('insert' in write) {
    const kind = isRecord(write.insert) ? kindOf(cache, write.insert) : undefined
    if (!kind) throw new Refused()
    return void insert(context, kind, write.insert as Partial<Doc>)
  }
  const id = 'remove' in write ? write.remove : write.update
  if (typeof id !== 'string') throw wrong('This is no change.')
  const record = context.everything.get(cache, id) as Doc | undefined
  if (!record)
    throw context.is('signedIn') && mayTry(context, id) ? wrong('This record no longer exists.') : new Refused()
  const kind = kindOf(cache, record)!
  if ('remove' in write) remove(context, kind, id, write.meant)
  else update(context, kind, id, write.change, write.was, write.meant)
}

/**
 * Whether the asker may find out that an id is free, and take it. Those that the server composes begin with their school's
 * code and go on with what can be guessed: a child, a day. That one is free tells who was absent or has asked for help, and
 * whoever took it would keep the record that it is meant for from being stored.
 */
function mayTry(context: Context, id: string) {
  const school = context.everything.get(Schools, id.split('-')[0])
  return !school || (context.is(management) && context.reaches('School', school))
}

export function insert<T extends Doc>(context: Context, kind: Kind<T>, given: NoInfer<Partial<T>>): T {
  const grants = context.rules.of(kind).insert.filter(grant => context.is(grant.who))
  if (!grants.length || !kind.schema) throw barred(`${kind.cache}: no grant to insert`)
  // A record that names no school is the writer's.
  const own = /^[a-z]+$/i.test(kind.school ?? '') && { [kind.school!]: context.asker.role?.schoolId }
  const checked = accepted(checkRecord(kind.schema, { ...own, ...given }))
  const record = { ...own, ...checked, ...tagOf(kind, given), _id: checked._id ?? newId() } as T
  const written = Object.keys(record).filter(field => !identityOf(kind).includes(field))
  assertCovered(holding(context, grants, kind, record), kind, written)
  if (!mayTry(context, record._id)) throw new Refused()

  const stamped = vetted(context, kind, record)
  if (context.everything.get(kind.cache, stamped._id)) throw wrong('This record exists already.')
  return kept(context, kind, stamped)
}

export function update<T extends Doc>(
  context: Context,
  kind: Kind<T>,
  id: string,
  given: NoInfer<Change<T>>,
  was?: Values,
  meant?: Meant,
): T {
  const before = context.everything.need(kind, id)
  const { update: all, terms } = context.rules.of(kind)
  const grants = holding(context, all, kind, before)
  if (!grants.length || !kind.schema) throw barred(`${kind.cache}: no grant to update this record`)
  const checked = accepted(checkChange(kind.schema, given))
  const mayMove = grants.some(grant => grant.moves)
  const identity = identityOf(kind).filter(field => !mayMove || field !== kind.school)
  const fixed = [...identity, ...terms.flatMap(each => each.fixed ?? [])]
  // Forms send what they were opened with. Of a field that the writer can't see, that would confirm a guess.
  const known = (path: string) => (identity.includes(path) ? before : seen(context, kind.cache, before))
  const isRepeated = ([path, value]: [string, unknown]) =>
    fixed.includes(path) && [before, known(path)].every(each => isDeepStrictEqual(value, (each as Values)?.[path]))
  const set = Object.entries(given.set ?? {}).filter(entry => !isRepeated(entry))
  const written = pathsOf({ ...(given as Change), set: Object.fromEntries(set) })
  assertCovered(grants, kind, written)
  const moved = written.find(path => covers(fixed, path))
  if (moved) throw wrong(`${labelOf(kind, moved)} can't be changed.`)

  const record = applied(before, checked)
  const entered = Object.entries(isRecord(was) ? was : {}).filter(([path]) => !isStamp(kind, path, record))
  assertStill(context, before, Object.fromEntries(entered), record)
  const stillHolding = grants.filter(grant => grant.fields || holding(context, [grant], kind, record).length)
  assertCovered(stillHolding, kind, written)
  const isMoved = schoolOf(kind.cache, record) !== schoolOf(kind.cache, before)
  if (kindOf(kind.cache, record) !== kind || (isMoved && !mayMove)) throw new Refused()
  accepted(checkSlips(kind.schema, record, before))
  return kept(context, kind, vetted(context, kind, record, before, meant), before, meant)
}

/** A hidden moment, such as when the form was sent. Nobody entered it, so two people can't differ about it. */
function isStamp({ schema }: Kind, path: string, record: Doc) {
  const field = schema?.entries[path]
  return !!field && lookOf(field).input === 'hidden' && valueAt(record, path) instanceof Date
}

export function remove(context: Context, kind: Kind, id: string, meant?: Meant) {
  const before = context.everything.need(kind, id)
  const { remove: grants } = context.rules.of(kind)
  if (!holding(context, grants, kind, before).length) throw barred(`${kind.cache}: no grant to remove this record`)
  context.everything.remove(kind.cache, id, meant)
}

function accepted<T>({ value, problems }: Checked<T>): T {
  if (problems) throw wrong(problems.map(problem => problem.text).join('. '))
  return value
}

/** The wire doesn't tell what is missing from what is null. */
const asSent = (value: unknown) => JSON.stringify(value, (_, each) => each ?? undefined)

/**
 * Refuses to replace what the asker hasn't seen. `was` tells, by path, what the asker saw; a method gets it as its last
 * argument. Who wanted what others have done meanwhile has it, and is told so.
 */
export function assertStill(context: Context, record: object | undefined, was: Values | undefined, wanted?: Doc) {
  if (!was || !Object.keys(was).length) return
  const now = seenIn(context, record)
  const isStill = ([path, value]: [string, unknown]) =>
    [value, ...(wanted ? [valueAt(wanted, path)] : [])].some(each => asSent(each) === asSent(valueAt(now, path)))
  if (!Object.entries(was).every(isStill)) throw new Overtaken()
}

function applied<T extends Doc>(record: T, change: Change): T {
  try {
    return applyChange(record, change)
  } catch {
    throw wrong('Somebody else has changed this record meanwhile. Please look at it again.')
  }
}

const tagOf = ({ tag }: Kind, given: Values) =>
  Object.fromEntries(
    Object.entries(tag).map(([field, value]) => [field, typeof value === 'string' ? value : given[field]]),
  )

const pathsOf = ({ set, unset = [], push, addToSet }: Change): string[] => [
  ...Object.keys({ ...set, ...push, ...addToSet }),
  ...unset,
]

function assertCovered(grants: Grant<Doc>[], { cache }: Kind, paths: string[]) {
  if (!grants.length) throw barred(`${cache}: no grant for such a record`)
  const uncovered = paths.find(path => !grants.some(({ fields }) => !fields || covers(fields, path)))
  if (uncovered) throw barred(`${cache}.${uncovered}: no grant`)
}

function labelOf({ schema }: Kind, field: string) {
  const known = schema?.entries[field]
  return (known && lookOf(known).label?.trim()) || field
}

/** The record as the server would keep it. Throws when a rule objects. */
function vetted<T extends Doc>(context: Context, kind: Kind<T>, record: T, before?: T, meant?: Meant): T {
  const { terms } = context.rules.of(kind)
  for (const { check } of terms) check?.(context, record, before)
  const stamped: T = Object.assign({}, record, ...terms.map(({ stamp }) => stamp?.(context, record, before, meant)))
  for (const { unique } of terms) if (unique) assertUnique(context, kind, stamped, before, [unique].flat())
  return stamped
}

function assertUnique({ everything }: Context, kind: Kind, record: Doc, before: Doc | undefined, fields: string[]) {
  const valuesOf = (of: Doc | undefined) => fields.map(field => (of as Values | undefined)?.[field])
  const values = valuesOf(record)
  if (values.every(value => value === undefined) || isDeepStrictEqual(values, valuesOf(before))) return
  const conditionOf = (value: unknown) => (typeof value === 'string' ? { $alike: value } : (value ?? null))
  const alike = Object.fromEntries(fields.map((field, index) => [field, conditionOf(values[index])]))
  const school = schoolOf(kind.cache, record)
  if (everything.find(kind, alike).some(other => other._id !== record._id && schoolOf(kind.cache, other) === school))
    throw wrong(`${fields.map(field => labelOf(kind, field)).join(' and ')} ${values.join(' ')} exists already.`)
}

function kept<T extends Doc>(context: Context, kind: Kind<T>, record: T, before?: T, meant?: Meant): T {
  // Its checks were met before it was stamped.
  const stored = context.everything.withoutRules.put<Kind>(kind, record) as T
  for (const { follow } of context.rules.of(kind).terms) follow?.(context, stored, before, meant)
  return stored
}
