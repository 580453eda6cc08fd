/*
 * Keeps the documents of each cache in a table in memory, so that code working on `Records` can
 * run without storage. Reading, selecting and writing share one private lookup, which makes a
 * cache's table on first use.
 */
import type { Cache, Doc } from '../contract/collections.ts'
import type { Selector } from '../contract/query.ts'
import { type AtEnd, Records } from '../server/core/records/records.ts'
import { Table } from '../server/core/records/table.ts'
import type { Context } from '../server/core/rights/access.ts'

/** Records without a disk, for unit tests: they can be written at any time, and nothing is sent. */
export class MemoryRecords extends Records {
  readonly #tables = new Map<Cache, Table>()

  constructor(readonly itself?: (records: Records) => Context) {
    super()
  }

  /**
   * Asks `itself` again at each access; without it there is no context.
   */
  get by(): Context | undefined {
    return this.itself?.(this)
  }

  #table(cache: Cache) {
    if (!this.#tables.has(cache)) this.#tables.set(cache, new Table())
    return this.#tables.get(cache)!
  }

  matching(cache: Cache, selector: Selector) {
    return this.#table(cache).matching(selector)
  }

  read(cache: Cache, id: string | undefined) {
    return this.#table(cache).get(id)
  }

  /**
   * No `after` means that the document is deleted.
   */
  write(cache: Cache, id: string, after: Doc | undefined) {
    if (after) this.#table(cache).set(id, after)
    else this.#table(cache).delete(id)
  }

  afterwards() {}

  /**
   * Runs the work at once, inside this call.
   */
  atEnd<T>(work: AtEnd<T>, ...concerned: T[]) {
    work(this, concerned)
  }

  attempt() {
    throw new Error('Records without a disk take nothing back.')
  }
}
