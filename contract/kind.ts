import type { Cache, Doc } from './collections.ts'
import type { RecordOf, Schema } from './fields.ts'

/**
 * The field, if any, whose value tells a kind from the others of its collection: a list where several values do, and
 * `undefined` where the kind is known by lacking the field.
 */
export type Tag = Readonly<Record<string, string | readonly string[] | undefined>>

/** A kind of record: where it is kept, how it is recognised there, whose it is and what it is made of. */
export interface Kind<T extends Doc = Doc, C extends Cache = Cache, G extends Tag = Tag> {
  cache: C
  tag: G
  /** The one field that says which school a record belongs to; an id says it by its first part. */
  school: string | undefined
  needsSchool: boolean
  /** What a write is checked against. Kinds that only the server writes may do without. */
  schema: Schema | undefined
  /** Never there: it carries the type. */
  record?: T
}

export type RecordOfKind<K> = K extends { record?: infer T extends Doc } ? T : never

type Tagged<G extends Tag> = { -readonly [F in keyof G]: G[F] extends readonly (infer V)[] ? V : G[F] }
type Flat<T> = { [F in keyof T]: T[F] } & {}

/** Ends with "?" where a record may be no school's yet; null for the records of the service itself. */
type SchoolField<T> = `${(keyof T & string) | '_id'}${'' | `.${string}` | '?'}` | null

interface Shaped<T> {
  schema: Schema | undefined
  record?: T
}

/** Stands in place of a schema: for records that no form makes, or that hold more than people may write. */
/* @__NO_SIDE_EFFECTS__ */
export const shaped = <T extends Doc>(schema?: Schema): Shaped<T> => ({ schema })

export function kind<C extends Cache, const G extends Tag, S extends Schema>(
  cache: C,
  tag: G,
  school: SchoolField<RecordOf<S>>,
  schema: S,
): Kind<Flat<Doc & Tagged<G> & RecordOf<S>>, C, G>
export function kind<C extends Cache, const G extends Tag, T extends Doc>(
  cache: C,
  tag: G,
  school: SchoolField<T>,
  shape: Shaped<T>,
): Kind<T, C, G>
/* @__NO_SIDE_EFFECTS__ */
export function kind(cache: Cache, tag: Tag, school: string | null, madeOf: Schema | Shaped<Doc>): Kind {
  return {
    cache,
    tag,
    school: school?.replace(/\?$/, ''),
    needsSchool: !!school && !school.endsWith('?'),
    schema: 'entries' in madeOf ? madeOf : madeOf.schema,
  }
}

/** Whether a value is one that a tag's field may have. */
export const fitsTag = (wanted: Tag[string], value: unknown) =>
  typeof wanted === 'object' ? wanted.includes(value as string) : value === wanted

export function isOfKind<T extends Doc>({ tag }: Kind<T>, record: object): record is T {
  for (const field in tag) if (!fitsTag(tag[field], (record as Record<string, unknown>)[field])) return false
  return true
}

export function schoolIn({ school }: Kind, record: object): string | undefined {
  if (!school) return undefined
  // Asked several times of every record that anybody reads, and few paths have more than one step.
  const value = school.includes('.') ? school.split('.').reduce<unknown>(fieldOf, record) : fieldOf(record, school)
  if (typeof value !== 'string' || !value) return undefined
  return school === '_id' ? value.split('-')[0] : value
}

const fieldOf = (value: unknown, name: string) => (value as Record<string, unknown> | undefined)?.[name]

/** The kinds of each cache. Throws when two of them claim the same records. */
export function byCache(kinds: readonly Kind[]): Map<Cache, Kind[]> {
  const grouped = new Map<Cache, Kind[]>()
  for (const kind of kinds) {
    const others = grouped.get(kind.cache) ?? []
    if (others.some(other => claims(other.tag, kind.tag) || claims(kind.tag, other.tag)))
      throw new Error(`Two kinds of record claim ${JSON.stringify(kind.tag)} in ${kind.cache}.`)
    grouped.set(kind.cache, [...others, kind])
  }
  return grouped
}

/** Whether a record that bears the other tag can, by that alone, bear this one. */
const claims = (tag: Tag, other: Tag) =>
  Object.keys(tag).every(field => field in other && [other[field]].flat().some(value => fitsTag(tag[field], value)))
