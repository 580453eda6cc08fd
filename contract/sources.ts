import type { Cache, Doc, RecordIn } from './collections.ts'
import { isOfKind, type Kind, type RecordOfKind } from './kind.ts'
import type { TagField } from './kinds.ts'
import type { FieldsOf, IsAnyRecord } from './paths.ts'
import type { Selector } from './query.ts'

/** Where records are looked for: among all of a cache, or among those of one kind. */
export type Source = Cache | Kind

export const cacheIn = (source: Source): Cache => (typeof source === 'string' ? source : source.cache)

/** Whether a record of the source's cache is one of the source. */
export const isFrom = (source: Source, record: Doc): boolean => typeof source === 'string' || isOfKind(source, record)

/** What a new record of a kind bears without being told: the fields of its tag that have only one value. */
export const impliedBy = (source: Source) =>
  typeof source === 'string'
    ? {}
    : Object.fromEntries(Object.entries(source.tag).filter(([, wanted]) => typeof wanted === 'string'))

export type RecordFrom<S extends Source> = Cache extends S ? Doc : S extends Cache ? RecordIn<S> : RecordOfKind<S>

/** A record before it is stored: it gets an id unless it has one. */
export type Unsaved<T> = T extends unknown ? Omit<T, '_id'> & { _id?: string } : never

/** The same where the kind is named, which gives it its tag. */
export type UnsavedFor<S extends Source> = [S] extends [Kind]
  ? Unsaved<Omit<RecordFrom<S>, Implied<S>> & Partial<Pick<RecordFrom<S>, Implied<S> & keyof RecordFrom<S>>>>
  : Unsaved<RecordFrom<S>>

type Implied<K extends Kind> = { [F in keyof K['tag']]: K['tag'][F] extends string ? F : never }[keyof K['tag']]

/** Conditions that may ask for kinds by the values `V` of their tags. */
export type Asking<T, V> = Selector<Tagged<T, V>> & {
  [F in TagField]?: V | (object & { $in?: readonly (V | null | undefined)[] }) | null
} & (IsAnyRecord<T> extends true ? unknown : { [F in Exclude<TagField, FieldsOf<T>>]?: never })

/** Those of the records that can bear one of these tags; all, where none is asked for. */
export type Tagged<T, V> = string extends V ? T : [Bearing<T, V>] extends [never] ? T : Bearing<T, V>

type Bearing<T, V> = T extends unknown ? ([T[TagField & keyof T] & V] extends [never] ? never : T) : never
