import { management } from '../../../contract/access.ts'
import { isRecord } from '../../../contract/change.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import { keptSecret, lookOf } from '../../../contract/fields.ts'
import { kindOf } from '../../../contract/kinds.ts'
import { keeping } from '../records/fieldLists.ts'
import { cacheOf } from '../records/store.ts'
import { type Context, once } from './access.ts'
import { holding, identityOf, type ReadGrant, type Rights } from './rules.ts'

/**
 * The record as the asker may see it; nothing when no rule lets the asker read it. Of a long list, say which fields are
 * wanted: then no others are worked out.
 */
export function seen<T extends Doc>(
  context: Context,
  cache: Cache,
  record: T,
  wanted?: readonly string[],
): T | undefined {
  const kind = kindOf(cache, record)
  if (!kind) return undefined
  const rights = context.rules.of(kind)
  const grants = holding(context, rights.read, kind, record)
  if (!grants.length) return undefined
  const { secrets, derived, keep } = viewsOf(rights)
  const view = grants.some(grant => !grant.fields) ? record : withParts(context, grants, record, keep(grants)(record))
  const told = derived.filter(
    ([name]) =>
      (!wanted || wanted.includes(name)) && grants.some(({ fields }) => !fields || (fields as string[]).includes(name)),
  )
  if (!told.length && !secrets.some(({ name }) => name in view)) return view

  const open = { ...view }
  for (const [name, workOut] of told) open[name] = workOut(context, record)
  for (const { name, settable } of secrets)
    if (settable && open[name] !== undefined && context.is(management)) open[name] = keptSecret
    else delete open[name]
  return open
}

const withParts = (context: Context, grants: ReadGrant<Doc>[], record: Doc, kept: Doc) =>
  grants.some(grant => grant.partly)
    ? Object.assign({}, ...grants.map(grant => grant.partly?.(context, record)), kept)
    : kept

/** An answer with every stored record in it as the asker may see it. Those that are hidden are left out. */
export function seenIn(context: Context, answer: unknown): unknown {
  // A report may have a million cells.
  if (Array.isArray(answer) && answer.every(each => typeof each !== 'object')) return answer
  if (Array.isArray(answer))
    return answer.flatMap(each => {
      const shown = seenIn(context, each)
      return shown === undefined && each !== undefined ? [] : [shown]
    })
  if (!isRecord(answer)) return answer
  const cache = cacheOf(answer)
  if (cache) return seen(context, cache, answer as unknown as Doc)
  const shown: Record<string, unknown> = {}
  for (const name in answer) shown[name] = seenIn(context, answer[name])
  return shown
}

/** What takes time to work out of a kind's rules, and is wanted for each of thousands of records. */
const viewsOf = once(({ kind, read, terms }: Rights) => {
  const inForms = Object.entries(kind.schema?.entries ?? {}).filter(([, field]) => lookOf(field).secret)
  const byGrants = new Map<string, (record: Doc) => Doc>()
  return {
    secrets: [
      ...inForms.map(([name]) => ({ name, settable: true })),
      ...terms.flatMap(({ secret = [] }) => secret).map(name => ({ name, settable: false })),
    ],
    derived: terms.flatMap(
      ({ derived = {} }) => Object.entries(derived) as [string, (context: Context, record: Doc) => unknown][],
    ),
    keep(grants: ReadGrant<Doc>[]) {
      const key = grants.map(grant => read.indexOf(grant)).join()
      if (!byGrants.has(key))
        // All who see the same of a record have one copy, and tell at a glance that they have it.
        byGrants.set(key, once(keeping([...identityOf(kind), ...grants.flatMap(grant => grant.fields ?? [])])))
      return byGrants.get(key)!
    },
  }
})
