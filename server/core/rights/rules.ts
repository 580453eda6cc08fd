import type { Who } from '../../../contract/access.ts'
import type { Doc } from '../../../contract/collections.ts'
import type { Kind } from '../../../contract/kind.ts'
import type { Meant } from '../../../contract/meant.ts'
import { matcher, type Selector } from '../../../contract/query.ts'
import type { FieldOf } from '../records/fieldLists.ts'
import { type Context, once } from './access.ts'

/**
 * Who may read and write a kind of record, field by field. What no grant gives is refused. Grants add up, those of several
 * rules too: a feature can open a little more of another's records without touching that one's rule.
 */

export interface Grant<T> {
  who: Who
  /** Which records, where not all. What it reads from the store is watched: open subscriptions follow it. */
  if?: (context: Context, record: T) => boolean | undefined
  /** Which fields, where not all. Id, kind and school go without saying. */
  fields?: readonly FieldOf<T>[]
  /** Records of other schools too, as always when it is for anyone. */
  open?: true
  /** An update may give the record to another school. */
  moves?: true
}

export type ReadGrant<T> =
  | (Grant<T> & { partly?: undefined })
  | (Grant<T> & {
      fields: readonly FieldOf<T>[]
      /** Further fields, of which this audience sees only a part: the own child's line of a list. */
      partly: (context: Context, record: T) => Partial<T>
    })

/** Roles alone stand for all fields of all records of their school. */
type Grants<G> = Who | readonly [G, ...G[]]

export interface Terms<T> {
  /** Holds for publications, searches and the records in answers alike. */
  read?: Grants<ReadGrant<T>>
  /** Insert, update and remove at once. */
  write?: Grants<Grant<T>>
  insert?: Grants<Grant<T>>
  /** `if` is asked of the record as it was; a grant for all fields also of the record as it would be. */
  update?: Grants<Grant<T>>
  remove?: Grants<Grant<T>>
  /** Fields that are worked out for each who may read them, in place of what is stored. */
  derived?: { [F in keyof T]?: (context: Context, record: T) => T[F] }
  /** Never leave the server, like the fields that the schema marks as secret. */
  secret?: readonly (keyof T & string)[]
  /** No two in a school are alike in this field, or in these together. */
  unique?: (keyof T & string) | readonly (keyof T & string)[]
  /** Stay as they were inserted, as kind and school always do. */
  fixed?: readonly (keyof T & string)[]
  /** Throws when the record can't be as it would be, whoever writes it: a form, a method or the night. */
  check?: (context: Context, record: T, before: T | undefined) => void
  /** What the server says about the record, whatever was written. */
  stamp?: (context: Context, record: T, before: T | undefined, meant: Meant | undefined) => Partial<T>
  /** What follows for other records, in the same change. Throwing undoes the write, a removal too. One rule of a kind says it. */
  follow?: (context: Context, record: T | undefined, before: T | undefined, meant: Meant | undefined) => void
}

export interface Rule {
  kind: Kind
  terms: Terms<any>
}

export const rule = <T extends Doc>(kind: Kind<T>, terms: Terms<NoInfer<T>>): Rule => ({ kind, terms })

/** An `if` for the records of the classes that the asker works with. */
export const servesClassOf = ({ opensClass }: Context, { classId }: { classId?: string }) =>
  opensClass(classId, 'staff')

/** An `if` for what is about the asker as a student, or about a child of the asker's. */
export const isOfOwnStudent = ({ isOwnStudent }: Context, of: { studentId: string }) => isOwnStudent(of.studentId)

/** An `if` for records that meet conditions which depend on the asker. */
export function meeting(conditions: (context: Context) => Selector) {
  const meets = once(context => matcher(conditions(context)))
  return (context: Context, record: Doc) => meets(context)(record)
}

type Deed = 'read' | 'insert' | 'update' | 'remove'

/** All that the rules say of one kind. */
export type Rights = Record<Deed, ReadGrant<Doc>[]> & { kind: Kind; terms: Terms<any>[] }

const grantsIn = (grants: Grants<ReadGrant<any>> | undefined): ReadGrant<Doc>[] => {
  if (grants === undefined) return []
  return typeof grants[0] === 'object' ? [...(grants as readonly ReadGrant<Doc>[])] : [{ who: grants as Who }]
}

export class Rulebook {
  constructor(readonly rules: readonly Rule[]) {
    const following = rules.filter(each => each.terms.follow).map(each => each.kind)
    const twice = following.find((kind, index) => following.indexOf(kind) < index)
    // The order of several would be that in which their files are read.
    if (twice) throw new Error(`What follows in ${twice.cache} ${JSON.stringify(twice.tag)} is said in two places.`)
  }

  of = once((kind: Kind): Rights => {
    const terms = this.rules.filter(each => each.kind === kind).map(each => each.terms)
    const writing = (deed: Deed) => terms.flatMap(each => [...grantsIn(each.write), ...grantsIn(each[deed])])
    return {
      kind,
      terms,
      read: terms.flatMap(each => grantsIn(each.read)),
      insert: writing('insert'),
      update: writing('update'),
      remove: writing('remove'),
    }
  })
}

/** Those of the grants that hold for the asker and this record. */
export const holding = <G extends Grant<Doc>>(context: Context, grants: readonly G[], kind: Kind, record: Doc) =>
  grants.filter(
    grant =>
      context.is(grant.who) &&
      (grant.open || grant.who === 'anyone' || context.reaches(kind.cache, record)) &&
      (!grant.if || grant.if(context, record)),
  )

/** The fields that identify a record: its id, its school and those that tell its kind. */
export const identityOf = (kind: Kind) => ['_id', ...(kind.school ? [kind.school] : []), ...Object.keys(kind.tag)]
