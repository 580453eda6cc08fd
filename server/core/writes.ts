import { may, type Who } from '../../contract/access.ts'
import { isRecord } from '../../contract/change.ts'
import { checkWrite } from '../../contract/checkWrite.ts'
import type { Cache, Doc, RecordIn } from '../../contract/collections.ts'
import type { Write } from '../../contract/index.ts'
import { type Context, Refused, wrong } from './access.ts'

/** Who may do one kind of direct write to a cache, and on which records. */
export interface WriteRule<T> {
  who: Who
  /** Whether this very record may be written: as it was, and as it would be. */
  allow?: (context: Context, record: T, before: T | undefined) => boolean
  /** What the server says about the record, whatever the client wrote. */
  stamp?: (context: Context, record: T, before: T | undefined) => Partial<T>
}

/** The caches that screens write directly. What isn't in a feature's table is refused. */
export type WriteRules = {
  [C in Cache]?: Partial<Record<'insert' | 'update' | 'remove', WriteRule<RecordIn<C>>>>
}

export function writeDirectly(rules: WriteRules, context: Context, cache: Cache, wanted: Write) {
  const kind = (['insert', 'remove', 'update'] as const).find(each => isRecord(wanted) && Object.hasOwn(wanted, each))
  if (!kind) throw wrong('This is no change.')
  const rule = rules[cache]?.[kind] as WriteRule<Doc> | undefined
  if (!rule || !may(context.asker.roles, rule.who)) throw new Refused()
  const { value: write, problems } = checkWrite(
    cache,
    wanted,
    'update' in wanted ? context.store.get(cache, wanted.update) : undefined,
  )
  if (problems) throw wrong(problems.map(problem => problem.text).join('. '))

  const { store } = context
  const id = 'insert' in write ? (write.insert._id as string) : 'remove' in write ? write.remove : write.update
  const before = store.get(cache, id) as Doc | undefined
  if ('insert' in write) {
    if (before || context.everything.get(cache, id)) throw wrong('This record exists already.')
    store.put(cache, write.insert as never)
  } else {
    if (!before) throw wrong('This record no longer exists.')
    if ('remove' in write) {
      if (rule.allow && !rule.allow(context, before, before)) throw new Refused()
      return store.remove(cache, id)
    }
    store.update(cache, id, write.change)
  }
  const after = store.get(cache, id) as unknown as Doc
  if (rule.allow && !rule.allow(context, after, before)) throw new Refused()
  if (rule.stamp) store.put(cache, { ...after, ...rule.stamp(context, after, before) } as never)
}
