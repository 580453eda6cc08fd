import { isRecord } from '../../../contract/change.ts'

/** A field of a record, or one within it: `contact.name` is the name of every contact. */
export type FieldOf<T> = T extends unknown ? (keyof T & string) | `${keyof T & string}.${string}` : never

/** Names to keep; `true` keeps all below. */
type Tree = { [name: string]: Tree | true }

function treeOf(fields: readonly string[]): Tree {
  const below = new Map<string, string[]>()
  for (const field of fields) {
    const [name = '', ...rest] = field.split('.')
    below.set(name, [...(below.get(name) ?? []), rest.join('.')])
  }
  return Object.fromEntries([...below].map(([name, rest]) => [name, rest.includes('') || treeOf(rest)]))
}

function pruned(value: unknown, tree: Tree): unknown {
  if (Array.isArray(value)) return value.map(each => pruned(each, tree))
  const kept: Record<string, unknown> = {}
  if (!isRecord(value)) return kept
  for (const name in tree) {
    const below = tree[name]!
    if (value[name] !== undefined) kept[name] = below === true ? value[name] : pruned(value[name], below)
  }
  return kept
}

/** Makes copies of records that hold these fields and no others. */
export function keeping(fields: readonly string[]) {
  const tree = treeOf(fields)
  return <T extends object>(record: T) => pruned(record, tree) as T
}

/** Whether writing at this path changes nothing but these fields. Places in lists don't count: `contact.0.name`. */
export function covers(fields: readonly string[], path: string) {
  const written = `${path.replace(/\.\d+(?=\.|$)/g, '')}.`
  return fields.some(field => written.startsWith(`${field}.`))
}
