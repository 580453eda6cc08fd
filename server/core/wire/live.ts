import { isDeepStrictEqual } from 'node:util'
import { isRecord } from '../../../contract/change.ts'
import { type Cache, collections, type Doc } from '../../../contract/collections.ts'
import type { Publication, PublicationArguments } from '../../../contract/index.ts'
import { byFields, matcher, type Order, type Selector } from '../../../contract/query.ts'
import { cacheIn, type RecordFrom, type Source } from '../../../contract/sources.ts'
import { type FieldOf, keeping } from '../records/fieldLists.ts'
import { conditionsOf, type Records } from '../records/records.ts'
import type { ChangedIds } from '../records/store.ts'
import { Watched } from '../records/watched.ts'
import type { Context, Handler } from '../rights/access.ts'
import { seen } from '../rights/reads.ts'
import { log, Refused } from '../rights/refusals.ts'

interface Options<T> extends Order<T> {
  /** No more than these fields, to keep a long list light. What somebody may see is for the rules to say. */
  fields?: readonly FieldOf<T>[]
  /** Records of other schools too, as far as the rules open them. */
  open?: boolean
}

export interface Query extends Order {
  cache: Cache
  selector: Selector
  fields?: readonly string[]
  open?: boolean
}

/** What a publication delivers: the records that meet the conditions, each as the rules let the asker see it. */
export function records<S extends Source>(
  source: S,
  selector?: Selector<RecordFrom<S>>,
  options?: Options<RecordFrom<S>>,
): Query
export function records(source: Source, selector: Selector = {}, options: object = {}): Query {
  return { cache: cacheIn(source), selector: conditionsOf(source, selector), ...options }
}

/**
 * Handlers of declared publications, each typed by its declaration. One runs again whenever something changes that it has
 * read, so what it delivers follows switches, roles and memberships.
 */
export type Publishers = { [P in Publication]?: Handler<PublicationArguments<P>, readonly Query[]> }

/** A query, and what it holds for one subscriber. */
class Selection {
  holds = new Map<string, { record: Doc; view: Doc }>()
  readonly #meets: (record: Doc) => boolean
  readonly #keep: ((view: Doc) => Doc) | undefined

  constructor(
    readonly query: Query,
    readonly context: Context,
    readonly all: Records,
  ) {
    this.#meets = matcher(query.selector)
    this.#keep = query.fields && keeping(['_id', ...query.fields])
    this.#fill()
  }

  /** Takes notice of changed records. Answers the ids that it may now show otherwise. */
  hear(ids: Iterable<string>): string[] {
    const { cache, sort = {}, limit } = this.query
    const compare = byFields(sort)
    const touched: string[] = []
    for (const id of ids) {
      const held = this.holds.get(id)
      const record = this.all.read(cache, id)
      const view = record && this.#meets(record) ? this.#viewOf(record) : undefined
      if (!held && !view) continue
      if (limit !== undefined && this.holds.size >= limit) {
        if (!held && [...this.holds.values()].every(each => compare(each.record, record!) < 0)) continue
        // What has to make room, or comes in place of one that left, is only known by asking again.
        if (!held || !view || compare(held.record, record!)) return [...touched, ...this.holds.keys(), ...this.#fill()]
      }
      if (view) this.holds.set(id, { record: record!, view })
      else this.holds.delete(id)
      touched.push(id)
    }
    return touched
  }

  #fill() {
    const { cache, selector, sort, limit = Infinity } = this.query
    const found = [...this.all.matching(cache, selector)]
    if (sort) found.sort(byFields(sort))
    this.holds = new Map()
    for (const record of found) {
      if (this.holds.size >= limit) break
      const view = this.#viewOf(record)
      if (view) this.holds.set(record._id, { record, view })
    }
    return this.holds.keys()
  }

  #viewOf(record: Doc) {
    const { cache, open, fields } = this.query
    const view = open || this.context.reaches(cache, record) ? seen(this.context, cache, record, fields) : undefined
    return view && (this.#keep?.(view) ?? view)
  }
}

/** Says for whom it selects what, reading through the records that it is given. */
export type Selecting = (records: Records) => { context: Context; queries: readonly Query[] }

interface Subscription {
  select: Selecting
  read: Watched
  selections: Selection[]
  refusal?: string
}

export type Delivery = [collection: string, put: Doc[], drop: string[]]

interface Client {
  deliver(deliveries: Delivery[]): void
  answer(subscription: number, refusal: string | undefined): void
}

/** All that one connection has subscribed, and the documents it therefore holds. */
export class Audience {
  readonly #subscriptions = new Map<number, Subscription>()
  /** Each document as the client has it. */
  readonly #told = new Map<Cache, Map<string, Doc>>()
  /** Ids whose document may have to be told anew. */
  readonly #stale: ChangedIds = new Map()

  constructor(
    readonly all: Records,
    readonly client: Client,
  ) {}

  get size() {
    return this.#subscriptions.size
  }

  hold(number: number, select: Selecting) {
    this.#select(number, select)
    this.#tell([number])
  }

  release(number: number) {
    this.#touchAll(this.#subscriptions.get(number))
    this.#subscriptions.delete(number)
    this.#tell([])
  }

  /** Selects and answers everything anew: somebody else asks now. */
  renew() {
    for (const [number, { select }] of this.#subscriptions) this.#select(number, select)
    this.#tell([...this.#subscriptions.keys()])
  }

  hear(changed: ChangedIds) {
    const turned: number[] = []
    for (const [number, { select, read, selections, refusal }] of this.#subscriptions) {
      if (!read.isOutdatedBy(changed)) {
        for (const each of selections) {
          const ids = changed.get(each.query.cache)
          if (ids) this.#touch(each.query.cache, each.hear(ids))
        }
      } else if (this.#select(number, select).refusal !== refusal) turned.push(number)
    }
    this.#tell(turned)
  }

  #select(number: number, select: Selecting) {
    const subscription: Subscription = { select, read: new Watched(this.all, undefined), selections: [] }
    try {
      const { context, queries } = select(subscription.read)
      subscription.selections = queries.map(query => new Selection(query, context, this.all))
    } catch (error) {
      log(error)
      subscription.refusal = error instanceof Refused ? error.message : 'Something went wrong.'
    }
    this.#touchAll(this.#subscriptions.get(number))
    this.#touchAll(subscription)
    this.#subscriptions.set(number, subscription)
    return subscription
  }

  #touchAll(subscription: Subscription | undefined) {
    for (const { query, holds } of subscription?.selections ?? []) this.#touch(query.cache, holds.keys())
  }

  #touch(cache: Cache, ids: Iterable<string>) {
    const stale = this.#stale.get(cache) ?? new Set()
    for (const id of ids) stale.add(id)
    if (stale.size) this.#stale.set(cache, stale)
  }

  /** Sends the documents that look otherwise to this client than before, then the answers of these subscriptions. */
  #tell(answered: number[]) {
    const deliveries = [...this.#stale].map(([cache, ids]) => this.#news(cache, ids))
    this.#stale.clear()
    const news = deliveries.filter(([, put, drop]) => put.length || drop.length)
    if (news.length) this.client.deliver(news)
    for (const number of answered) this.client.answer(number, this.#subscriptions.get(number)!.refusal)
  }

  #news(cache: Cache, ids: Set<string>): Delivery {
    const selections = [...this.#subscriptions.values()].flatMap(({ selections }) =>
      selections.filter(each => each.query.cache === cache),
    )
    const told = this.#told.get(cache) ?? new Map<string, Doc>()
    this.#told.set(cache, told)
    const put: Doc[] = []
    const drop: string[] = []
    for (const id of ids) {
      const views = selections.flatMap(each => each.holds.get(id)?.view ?? [])
      const view = views.reduce<unknown>(joined, undefined) as Doc | undefined
      if (view && !isDeepStrictEqual(view, told.get(id))) put.push(view)
      if (view) told.set(id, view)
      else if (told.delete(id)) drop.push(id)
    }
    return [collections[cache], put, drop]
  }
}

/** What two subscriptions show of one record, put together. Each may hold other fields of the same list. */
function joined(one: unknown, other: unknown): unknown {
  if (one === other) return one
  if (Array.isArray(one) && Array.isArray(other)) return other.map((each, index) => joined(one[index], each))
  if (!isRecord(one) || !isRecord(other)) return other ?? one
  const all = { ...one }
  for (const name in other) all[name] = joined(one[name], other[name])
  return all
}
