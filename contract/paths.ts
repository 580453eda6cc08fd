/** What the compiler knows of the fields of a record, or of records of several kinds: each field that any of them has. */

export type FieldsOf<T> = T extends unknown ? keyof T & string : never

export type ValueIn<T, F> = T extends unknown ? (F extends keyof T ? T[F] : never) : never

export type EntryOf<V> = V extends readonly (infer E)[] ? E : never

/** Paths into the lists and records within a record. They are known by their first step. */
export type Within<T> = `${Nesting<T>}.${string}`

type Nesting<T> = {
  [F in FieldsOf<T>]: [Exclude<ValueIn<T, F>, string | number | boolean | Pick<Date, 'getTime'> | undefined>] extends [
    never,
  ]
    ? never
    : F
}[FieldsOf<T>]

/** Code that serves all kinds knows no field but the id, and may name any. */
export type IsAnyRecord<T> = [FieldsOf<T>] extends ['_id'] ? true : string extends FieldsOf<T> ? true : false
