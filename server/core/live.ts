import { management, may } from '../../contract/access.ts'
import { type Cache, collections, type Doc } from '../../contract/collections.ts'
import type { Publication, PublicationArguments } from '../../contract/index.ts'
import { schoolOf } from '../../contract/kinds.ts'
import { matcher, type Order, type Selector } from '../../contract/query.ts'
import type { Context, Handler } from './access.ts'
import { secrets } from './secrets.ts'
import type { Changed, Records } from './store.ts'

/** What a publication delivers: the records that meet the conditions, for as long as somebody holds it. */
export interface Query {
  cache: Cache
  selector: Selector
  order?: Order
  /** Only these fields. */
  fields?: readonly string[]
  /** What the asker may see of each record, where that is not all of it. */
  show?: (record: any) => Doc
  /** Records of other schools too: for what everyone may know. */
  open?: boolean
}

interface LiveQuery extends Query {
  /** What it selects from. */
  records: Records
  /** The asker manages the school. */
  mayKnow: boolean
  matches: (record: Doc) => boolean
  /** What this query shows of each record that it holds. */
  holds: Map<string, Doc>
}

export type Delivery = [collection: string, put: Doc[], drop: string[]]

/** All that one connection has subscribed, and the documents it therefore holds. */
export class Audience {
  readonly #queries = new Map<number, LiveQuery[]>()
  /** Ids whose document has to be told anew. */
  #stale = new Map<Cache, Set<string>>()

  constructor(readonly deliver: (deliveries: Delivery[]) => void) {}

  /** Holds what these queries select in place of what the subscription held before. */
  hold(subscription: number, queries: readonly Query[], { store, everything, asker }: Context) {
    const before = this.#queries.get(subscription) ?? []
    const live = queries.map(query => {
      const meets = matcher(query.selector)
      const scoped = !query.open && store !== everything
      const matches = (record: Doc) =>
        meets(record) && (!scoped || schoolOf(query.cache, record) === asker.role?.schoolId)
      const records = query.open ? everything : store
      const one: LiveQuery = { ...query, records, matches, mayKnow: may(asker.roles, management), holds: new Map() }
      this.#fill(one)
      return one
    })
    this.#queries.set(subscription, live)
    for (const query of before) for (const id of query.holds.keys()) this.#touch(query.cache, id)
    this.tell()
  }

  release(subscription: number) {
    const queries = this.#queries.get(subscription) ?? []
    this.#queries.delete(subscription)
    for (const query of queries) for (const id of query.holds.keys()) this.#touch(query.cache, id)
    this.tell()
  }

  /** Takes notice of changed records. */
  hear(changes: Changed[]) {
    for (const query of [...this.#queries.values()].flat()) {
      const mine = changes.filter(change => change.cache === query.cache)
      if (!mine.length) continue
      if (query.order?.limit != null) {
        // What a record that left makes room for is only known by asking again.
        if (mine.some(({ before, after }) => (before && query.matches(before)) || (after && query.matches(after))))
          this.#fill(query)
        continue
      }
      for (const { id, after } of mine) {
        if (after && query.matches(after)) query.holds.set(id, project(query, after))
        else if (!query.holds.delete(id)) continue
        this.#touch(query.cache, id)
      }
    }
    this.tell()
  }

  #fill(query: LiveQuery) {
    const before = query.holds
    const found = query.records.find(query.cache, query.selector, query.order).filter(query.matches)
    query.holds = new Map(found.map(record => [record._id, project(query, record)]))
    for (const id of [...before.keys(), ...query.holds.keys()]) this.#touch(query.cache, id)
  }

  #touch(cache: Cache, id: string) {
    const ids = this.#stale.get(cache) ?? new Set()
    this.#stale.set(cache, ids.add(id))
  }

  /** Sends the documents that changed: whole where a subscription holds them, else their ids as gone. */
  tell() {
    if (!this.#stale.size) return
    const stale = this.#stale
    this.#stale = new Map()
    const queries = [...this.#queries.values()].flat()
    this.deliver(
      [...stale].map(([cache, ids]) => {
        const put: Doc[] = []
        const drop: string[] = []
        const relevant = queries.filter(query => query.cache === cache)
        for (const id of ids) {
          const views = relevant.flatMap(query => query.holds.get(id) ?? [])
          if (views.length) put.push(views.length === 1 ? views[0]! : Object.assign({}, ...views))
          else drop.push(id)
        }
        return [collections[cache], put, drop]
      }),
    )
  }
}

/** The record without what never leaves the server. Those who may set a secret are told that it is set. */
export function withoutSecrets<T extends Doc>(cache: Cache, record: T, mayKnow = false): T {
  const hidden = secrets[cache]
  if (!hidden) return record
  const open = Object.entries(record).flatMap(([field, value]) => {
    if (!Object.hasOwn(hidden, field)) return [[field, value]]
    return mayKnow && hidden[field] ? [[field, hidden[field]]] : []
  })
  return Object.fromEntries(open) as T
}

const project = ({ cache, fields, show, mayKnow }: LiveQuery, record: Doc) => {
  const open = withoutSecrets(cache, show ? show(record) : record, mayKnow)
  return fields ? pick(open, field => field === '_id' || fields.includes(field)) : open
}

const pick = <T extends object>(record: T, keep: (field: string) => boolean) =>
  Object.fromEntries(Object.entries(record).filter(([field]) => keep(field))) as T

/** Handlers of declared publications, each typed by its declaration. */
export type Publishers = { [P in Publication]?: Handler<PublicationArguments<P>, readonly Query[]> }
