import type { Cache, Doc } from './collections.ts'
import type { RecordOf, Schema } from './fields.ts'

/** The field, if any, whose value tells a kind from the others of its collection; a list where several values do. */
export type Tag = Readonly<Record<string, string | readonly string[]>>

/** A kind of record: where it is kept, how it is recognised there, whose it is and what it is made of. */
export interface Kind<T extends Doc = Doc, C extends Cache = Cache, G extends Tag = Tag> {
  cache: C
  tag: G
  /** The one field that says which school a record belongs to. */
  school: string
  /** What a write is checked against. Kinds that only the server writes may do without. */
  schema: Schema | undefined
  /** Never there: it carries the type. */
  record?: T
}

type Tagged<G extends Tag> = { -readonly [F in keyof G]: G[F] extends readonly (infer V)[] ? V : G[F] }
type SchoolField<T> = (keyof T & string) | '_id' | `${keyof T & string}.${string}`

/** Stands in place of a schema, for records that no form makes. */
export const shaped = <T extends Doc>() => ({}) as { shape?: T }

export function kind<C extends Cache, const G extends Tag, S extends Schema>(
  cache: C,
  tag: G,
  school: SchoolField<RecordOf<S>>,
  schema: S,
): Kind<RecordOf<S> & Doc & Tagged<G>, C, G>
export function kind<C extends Cache, const G extends Tag, T extends Doc>(
  cache: C,
  tag: G,
  school: SchoolField<T>,
  shape: { shape?: T },
): Kind<T & Tagged<G>, C, G>
export function kind(cache: Cache, tag: Tag, school: string, madeOf: object): Kind {
  return { cache, tag, school, schema: 'entries' in madeOf ? (madeOf as Schema) : undefined }
}

export type RecordOfKind<K> = K extends Kind<infer T> ? T : never

export const isOfKind = <T extends Doc>({ tag }: Kind<T>, record: object): record is T =>
  Object.entries(tag).every(([field, wanted]) => {
    const value = (record as Record<string, string>)[field]!
    return typeof wanted === 'string' ? value === wanted : wanted.includes(value)
  })
