import { randomBytes } from 'node:crypto'
import { applyChange, type Change } from '../../../contract/change.ts'
import type { Cache, Doc } from '../../../contract/collections.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { kindOf } from '../../../contract/kinds.ts'
import type { Meant } from '../../../contract/meant.ts'
import { type Order, type Selector, select } from '../../../contract/query.ts'
import {
  type Asking,
  cacheIn,
  impliedBy,
  isFrom,
  type RecordFrom,
  type Source,
  type Tagged,
  type UnsavedFor,
} from '../../../contract/sources.ts'
import type { Context } from '../rights/access.ts'
import { wrong } from '../rights/refusals.ts'
import type { Store } from './store.ts'

export type Afterwards = (store: Store) => unknown
export type AtEnd<T = never> = (store: Records, all: T[]) => void

/**
 * What handlers read and write, by the name of a cache or by a kind. Writing works only inside `Store.change`. All of it
 * goes through three methods, so that a view of some of the records has only those to guard.
 *
 * `put`, `update` and `remove` keep by the rules: the record meets the checks of its kind, and all that follows from the
 * change is done with it. No grant is asked for, and nothing is stamped. What somebody means by a change goes with that one.
 */
export abstract class Records {
  /** In whose name these are written: a request, or the server by itself. A store that was given no rules has nobody. */
  abstract readonly by: Context | undefined
  abstract matching(cache: Cache, selector: Selector): Iterable<Doc>
  abstract read(cache: Cache, id: RecordId | undefined): Doc | undefined
  abstract write(cache: Cache, id: RecordId, after: Doc | undefined): void
  /**
   * Work that can't be taken back, such as a mail: done once the change is on disk, and never when it fails. A refusal
   * thrown here reaches the asker, and the change stays. `tells` names who hears of the change by it. What goes on in changes
   * of its own is waited for.
   */
  abstract afterwards(work: Afterwards, tells?: readonly string[]): void
  /**
   * Work that goes by what a change has come to, such as telling people what holds now: done once at its end, as a part of it, for all
   * that was named until then. Halfway through a move, a child is in no class.
   */
  abstract atEnd<T>(work: AtEnd<T>, ...concerned: T[]): void
  /** A part of a change that is whole or not at all by itself: when it throws, what came before it stays. */
  abstract attempt(work: () => void): void
  /** Work that is gathered first and written at once. All that it sets off finds it here and joins in (`changeMembership`). */
  underWay: { work?: object } = {}

  // `T` is never inferred. It spares the compiler a look at every kind there is for each field that a call names.
  find<S extends Source, V extends string = string, T = RecordFrom<S>>(
    source: S,
    selector?: Asking<Given<T>, V>,
    order?: Order<Tagged<Given<T>, V>>,
  ): Tagged<Given<T>, V>[]
  find(source: Source, selector: Selector = {}, order?: Order): Doc[] {
    return select(this.matching(cacheIn(source), conditionsOf(source, selector)), {}, order)
  }

  first<S extends Source, V extends string = string, T = RecordFrom<S>>(
    source: S,
    selector: Asking<Given<T>, V>,
    order?: Order<Tagged<Given<T>, V>>,
  ): Tagged<Given<T>, V> | undefined
  first(source: Source, selector: Selector, order?: Order): Doc | undefined {
    return this.find(source, selector, { ...order, limit: 1 })[0]
  }

  count<S extends Source, T = RecordFrom<S>>(source: S, selector?: Selector<Given<T>>): number
  count(source: Source, selector?: Selector) {
    return this.find(source, selector).length
  }

  /** By id, and only by id: what a client sends as one can't turn into conditions. */
  get<S extends Source>(source: S, id: RecordId | undefined): RecordFrom<S> | undefined
  get(source: Source, id: RecordId | undefined) {
    const record = this.read(cacheIn(source), id)
    return record && isFrom(source, record) ? record : undefined
  }

  /** The record that must be there. */
  need<S extends Source>(source: S, id: RecordId | undefined): RecordFrom<S> {
    const record = this.get(source, id)
    if (!record) throw wrong('This record no longer exists.')
    return record
  }

  /** The same for reading what can't change: a subscription that has read them so isn't selected anew when they do. */
  get unwatched(): Records {
    return this
  }

  /** The same records for writing them as they are: no check is met, and nothing follows. */
  get withoutRules(): Records {
    return new View(this, undefined)
  }

  /** Adds or replaces a record. */
  put<S extends Source>(source: S, record: UnsavedFor<S>, meant?: Meant): RecordFrom<S>
  put(source: Source, record: Partial<Doc>, meant?: Meant) {
    return this.#keep(source, { ...record, ...impliedBy(source), _id: record._id ?? newId() }, meant)
  }

  update<S extends Source, T = RecordFrom<S>>(source: S, id: RecordId, change: Change<Given<T>>): Given<T>
  update(source: Source, id: RecordId, change: Change) {
    return this.#keep(source, { ...applyChange(this.need(source, id), change), _id: id })
  }

  remove(source: Source, id: RecordId, meant?: Meant) {
    this.#replace(source, id, undefined, meant)
  }

  #keep(source: Source, record: Doc, meant?: Meant) {
    if (!isFrom(source, record)) throw wrong("This record can't become one of another kind.")
    this.#replace(source, record._id, record, meant)
    // What followed may have changed it once more.
    return this.read(cacheIn(source), record._id) ?? record
  }

  #replace(source: Source, id: RecordId, after: Doc | undefined, meant: Meant | undefined) {
    const [cache, { by }] = [cacheIn(source), this]
    const before = this.read(cache, id)
    if (before && !isFrom(source, before)) throw wrong('This id belongs to a record of another kind.')
    const concerned = after ?? before
    const kind = concerned && kindOf(cache, concerned)
    const terms = by && kind ? by.rules.of(kind).terms : []
    if (after) for (const { check } of terms) check?.(by!, after, before)
    this.write(cache, id, after)
    for (const { follow } of terms) follow?.(by!, after, before, meant)
  }
}

/** The same records, to be written in another name. */
export class View extends Records {
  constructor(
    readonly all: Records,
    readonly by: Context | undefined,
  ) {
    super()
    this.underWay = all.underWay
  }

  override get unwatched() {
    return this.all.unwatched
  }

  matching(cache: Cache, selector: Selector) {
    return this.all.matching(cache, selector)
  }

  read(cache: Cache, id: RecordId | undefined) {
    return this.all.read(cache, id)
  }

  write(cache: Cache, id: RecordId, after: Doc | undefined) {
    this.all.write(cache, id, after)
  }

  afterwards(work: Afterwards, tells?: readonly string[]) {
    this.all.afterwards(work, tells)
  }

  atEnd<T>(work: AtEnd<T>, ...concerned: T[]) {
    this.all.atEnd(work, ...concerned)
  }

  attempt(work: () => void) {
    this.all.attempt(work)
  }
}

export function conditionsOf(source: Source, selector: Selector): Selector {
  if (typeof source === 'string') return selector
  const tag = Object.entries(source.tag).map(
    ([field, wanted]) => [field, typeof wanted === 'object' ? { $in: wanted } : wanted] as const,
  )
  // Conditions on plain values alone are the quickest to test.
  return tag.some(([field]) => field in selector)
    ? { $and: [Object.fromEntries(tag), selector] }
    : { ...Object.fromEntries(tag), ...selector }
}

export const newId = () => randomBytes(12).toString('base64url')

/** Like `NoInfer`, which would keep a union of kinds from being taken apart. */
type Given<T> = [T][T extends unknown ? 0 : never]
