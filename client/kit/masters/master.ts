import type { ComponentChildren } from 'preact'
import type { Doc } from '../../../contract/collections.ts'
import type { Kind } from '../../../contract/kind.ts'
import type { Meant } from '../../../contract/meant.ts'
import { state } from '../../core/person/state.ts'
import type { Asked } from '../../core/service/answers.ts'
import { type CachedCollection, caches } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import type { Values } from '../form/entered.ts'
import type { PathOf } from '../form/RecordForm.tsx'
import type { FormLook } from '../form/shown.ts'

export type Coded = Doc & { code: string }

interface Form<T> {
  /** In this order, perhaps under titles. Without it, all that the schema shows. */
  fields?: readonly PathOf<T>[] | Record<string, readonly PathOf<T>[]>
  looks?: { [P in PathOf<T>]?: FormLook }
  /** Adds what follows from the entries. Kind and school go without saying. */
  stamp?: (values: Values, stored: Values) => Values
  wide?: boolean
}

/** What a school defines once and knows by a code, and how it is kept. A list and its detail page share one. */
export interface Master<T extends Coded> {
  kind: Kind<T>
  /** For a list that is less than the school's, such as a class's. New records get these values too. */
  within?: () => Partial<T>
  create: Form<T> & { title: string; start?: Partial<T> }
  /** Without it, a master stays as it was created. */
  update?: Form<T> & {
    title?: string
    above?: (record: T) => ComponentChildren
    /** Of a change to one of these fields it is asked whether it corrects: what others have taken over then follows. */
    copied?: { fields: readonly PathOf<T>[] } & Record<Meant, string>
  }
  /** What is wrong beyond the rules for codes, by field. */
  refuse?: (record: T, others: T[]) => { [P in PathOf<T>]?: string } | undefined
  /** Said once one is deleted; and before, where more is lost than the usual warning says. */
  deleted: string
  warning?: string
}

export const master = <T extends Coded>(kind: Kind<T>, terms: Omit<Master<NoInfer<T>>, 'kind'>): Master<T> => ({
  kind,
  ...terms,
})

export const cacheOf = <T extends Coded>({ kind }: Master<T>) =>
  caches[kind.cache] as unknown as CachedCollection<Coded>

/** What all records of the list have in common. */
export const placeOf = <T extends Coded>({ kind, within }: Master<T>) => ({
  ...kind.tag,
  [kind.school!]: state.school,
  ...within?.(),
})

export const recordsOf = <T extends Coded>(of: Master<T>) => cacheOf(of).find(placeOf(of) as never) as T[]

/** The school's own masters come by one publication. A screen with any other subscribes them itself. */
export function useMasters({ cache, tag }: Kind, asked: Asked | undefined): Asked {
  const type = cache === 'SchoolOther' && !asked ? String(tag.type) : undefined
  const own = useSubscription('schoolsother', state.school, type)
  return asked ?? own
}
