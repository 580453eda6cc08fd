import { randomBytes } from 'node:crypto'
import { type Database, open } from 'lmdb'
import { applyChange, type Change } from '../../contract/change.ts'
import { type Cache, collections, type Doc, type RecordIn } from '../../contract/collections.ts'
import { type Order, type Selector, select } from '../../contract/query.ts'

/** One record as it was and as it is; nothing where it did not exist, or is gone. */
export interface Changed {
  cache: Cache
  id: string
  before: Doc | undefined
  after: Doc | undefined
}

/** What handlers read and write. Writing works only inside `Store.change`. */
export interface Records {
  find<C extends Cache>(cache: C, selector?: Selector, order?: Order): RecordIn<C>[]
  /** By id, and only by id: what a client sends as one can't turn into conditions. */
  get<C extends Cache>(cache: C, id: string | undefined): RecordIn<C> | undefined
  first<C extends Cache>(cache: C, selector: Selector, order?: Order): RecordIn<C> | undefined
  /** Adds or replaces a record. */
  put<C extends Cache>(cache: C, record: Omit<RecordIn<C>, '_id'> & { _id?: string }): RecordIn<C>
  update<C extends Cache>(cache: C, id: string, change: Change): RecordIn<C>
  remove(cache: Cache, id: string): void
}

/**
 * All records, in memory for reading and on disk for keeping. A change is whole or not at all, and has reached the disk
 * before anybody hears of it.
 */
export class Store implements Records {
  readonly #disk: Database
  readonly #records = new Map<Cache, Map<string, Doc>>()
  readonly #listeners: ((changes: Changed[]) => void)[] = []
  #journal: Changed[] | undefined

  constructor(folder: string) {
    this.#disk = open({ path: `${folder}/records`, encoding: 'msgpack' })
    for (const cache of Object.keys(collections) as Cache[]) this.#records.set(cache, new Map())
    for (const { key, value } of this.#disk.getRange({})) {
      const [cache, id] = key as [Cache, string]
      this.#records.get(cache)?.set(id, value as Doc)
    }
  }

  get empty() {
    return [...this.#records.values()].every(records => !records.size)
  }

  find<C extends Cache>(cache: C, selector?: Selector, order?: Order) {
    return select(this.#records.get(cache)!.values(), selector, order) as unknown as RecordIn<C>[]
  }

  get<C extends Cache>(cache: C, id: string | undefined) {
    return this.#records.get(cache)!.get(id as string) as RecordIn<C> | undefined
  }

  first<C extends Cache>(cache: C, selector: Selector, order?: Order) {
    return this.find(cache, selector, { ...order, limit: 1 })[0]
  }

  put<C extends Cache>(cache: C, record: Omit<RecordIn<C>, '_id'> & { _id?: string }) {
    const whole = { ...record, _id: record._id ?? newId() } as unknown as RecordIn<C> & Doc
    this.#set(cache, whole._id, whole)
    return whole as RecordIn<C>
  }

  update<C extends Cache>(cache: C, id: string, change: Change) {
    const record = this.#records.get(cache)!.get(id)
    if (!record) throw new Error('This record no longer exists.')
    const changed = applyChange(record, change)
    this.#set(cache, id, changed)
    return changed as unknown as RecordIn<C>
  }

  remove(cache: Cache, id: string) {
    this.#set(cache, id, undefined)
  }

  #set(cache: Cache, id: string, after: Doc | undefined) {
    if (!this.#journal) throw new Error('Records change only inside store.change().')
    // The disk takes no longer keys. It would say so too late: after the change was made in memory.
    if (typeof id !== 'string' || !id || id.length > 400) throw new Error('This is no id for a record.')
    const records = this.#records.get(cache)!
    this.#journal.push({ cache, id, before: records.get(id), after })
    if (after) records.set(id, after)
    else records.delete(id)
  }

  /** Runs work that changes records. When it throws, nothing has changed. Resolves once all is on disk and told. */
  async change<T>(work: () => T): Promise<T> {
    const outer = this.#journal
    const changes: Changed[] = []
    this.#journal = changes
    let result: T
    try {
      result = work()
    } catch (error) {
      for (const { cache, id, before } of changes.reverse()) {
        if (before) this.#records.get(cache)!.set(id, before)
        else this.#records.get(cache)!.delete(id)
      }
      throw error
    } finally {
      this.#journal = outer
    }
    // Work that goes on may fail before the disk is done; whoever asked for it hears of that below.
    if (result instanceof Promise) result.catch(() => {})
    // A change within another one reaches the disk with it.
    outer?.push(...changes)
    if (changes.length && !outer) {
      await this.#disk.batch(() => {
        for (const { cache, id, after } of changes) {
          if (after) this.#disk.put([cache, id], after)
          else this.#disk.remove([cache, id])
        }
      })
      for (const listen of this.#listeners) listen(changes)
    }
    return result
  }

  /** Hears of every change after it is on disk, in order. */
  onChange(listen: (changes: Changed[]) => void) {
    this.#listeners.push(listen)
  }

  close = () => this.#disk.close()
}

export const newId = () => randomBytes(12).toString('base64url')
