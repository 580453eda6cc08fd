import { isEqual } from 'mingo/util'
import type { Doc } from './collections.ts'
import type { EntryOf, FieldsOf, IsAnyRecord, ValueIn, Within } from './paths.ts'

/** What an update does to a record. Paths reach into it: `house.badgeId`, `contact.0.name`. */
export type Change<T = Doc> =
  IsAnyRecord<T> extends true
    ? { set?: Values; unset?: string[]; push?: Values; addToSet?: Values }
    : {
        set?: { [F in Exclude<FieldsOf<T>, '_id'>]?: ValueIn<T, F> } & Deeper<T>
        unset?: (Optional<T> | Within<T>)[]
        /** Adds a value to the end of a list. */
        push?: { [F in FieldsOf<T>]?: EntryOf<ValueIn<T, F>> } & Deeper<T>
        /** The same, unless the list has it. */
        addToSet?: { [F in FieldsOf<T>]?: EntryOf<ValueIn<T, F>> } & Deeper<T>
      }

type Deeper<T> = { [P in Within<T>]?: unknown }
type Optional<T> = { [F in FieldsOf<T>]: undefined extends ValueIn<T, F> ? F : never }[FieldsOf<T>]

type Values = Record<string, unknown>

export const isRecord = (value: unknown): value is Values =>
  value !== null && typeof value === 'object' && [Object.prototype, null].includes(Object.getPrototypeOf(value))

/** What stands at a path, such as "contact.1.name". */
export const valueAt = (record: unknown, path: string) =>
  path.split('.').reduce<unknown>((value, name) => (value as Values | null | undefined)?.[name], record)

/** Other names reach past the data: into what all objects share, or into a store's own commands. */
export const isName = (name: string) => !/^(\$.*|__proto__|constructor|prototype|)$/s.test(name)

/**
 * The record after the change. It shares with the record as it was whatever the change doesn't touch. Throws when the
 * record has no such place, as when somebody else has shortened a list meanwhile.
 */
export function applyChange<T extends object>(record: T, { set, unset, push, addToSet }: Change): T {
  let next: unknown = record
  const at = (path: string, edit: (old: unknown) => unknown) => {
    next = edited(next, path.split('.'), edit, path)
  }
  const listAt = (path: string, add: (list: unknown[]) => unknown[]) =>
    at(path, old => {
      if (old != null && !Array.isArray(old)) throw new Error(`${path} is not a list`)
      return add(old ?? [])
    })

  for (const [path, value] of Object.entries(set ?? {})) at(path, () => value)
  for (const path of unset ?? []) at(path, () => undefined)
  for (const [path, value] of Object.entries(push ?? {})) listAt(path, list => [...list, value])
  for (const [path, value] of Object.entries(addToSet ?? {}))
    listAt(path, list => (list.some(each => isEqual(each, value)) ? list : [...list, value]))
  return next as T
}

function edited(holder: unknown, [name = '', ...rest]: string[], edit: (old: unknown) => unknown, path: string) {
  if (!isName(name) || !(holder == null || Array.isArray(holder) || isRecord(holder)))
    throw new Error(`${path} can't be changed`)
  const old = holder && Object.hasOwn(holder, name) ? (holder as Values)[name] : undefined
  const next: unknown = rest.length ? edited(old, rest, edit, path) : edit(old)
  if (next === old) return holder
  if (Array.isArray(holder)) {
    // A gap in a list would be an entry that no screen expects.
    if (!/^\d+$/.test(name) || Number(name) > holder.length || next === undefined)
      throw new Error(`${path} can't be changed: there is no such entry`)
    const list = [...holder]
    list[Number(name)] = next
    return list
  }
  if (next !== undefined) return { ...(holder as Values), [name]: next }
  const { [name]: _, ...others } = holder as Values
  return others
}
