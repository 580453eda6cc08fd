import { signal } from '@preact/signals'
import type { Doc } from '../../../contract/collections.ts'
import type { Selector } from '../../../contract/query.ts'
import { Documents } from './documents.ts'
import { newId } from './ids.ts'

/** A record that the device keeps between runs. */
interface StoredRecord extends Doc {
  [field: string]: any
}

/**
 * The store on the device: choices of the forms, drafts, the fee items chosen for payment. Read like a cache; emptied
 * when the person signs out.
 */
export class DeviceStore extends Documents<StoredRecord> {
  #database?: Promise<IDBDatabase>
  #cleared = false
  /** What has reached the disk, or was there. */
  readonly #held = new Set<string>()
  /** Until then, what isn't found may yet come. */
  readonly loaded = signal(false)

  constructor(readonly name: string) {
    super()
  }

  /** What the device holds now, from whatever page. */
  async stored() {
    const [records] = await this.#use('readonly', store => store.getAll())
    return (records as StoredRecord[]) ?? []
  }

  /** Loads what earlier runs kept, unless its owner has left by then. What changed meanwhile stays as it is. */
  async open() {
    const stored = await this.stored()
    const kept = this.#cleared ? [] : stored
    for (const record of kept) {
      this.#held.add(record._id)
      if (!this.records.has(record._id)) this.records.set(record._id, record)
    }
    this.touch()
    this.loaded.value = true
  }

  /** Adds a record, or takes the place of the one that has its id. */
  async insert(record: Omit<StoredRecord, '_id'> & { _id?: string }) {
    const stored: StoredRecord = { ...record, _id: record._id ?? newId() }
    this.records.set(stored._id, stored)
    this.touch()
    const [id] = await this.#use('readwrite', store => store.put(stored))
    if (id) this.#held.add(stored._id)
  }

  async remove(selector: string | Selector) {
    const ids = typeof selector === 'string' ? [selector] : this.find(selector).map(record => record._id)
    for (const id of ids) this.records.delete(id)
    this.touch()
    await this.#use('readwrite', store => ids.map(id => store.delete(id))[0])
  }

  /** Whether another tab has removed it. Where the disk is full or keeps nothing, none has. */
  async isGone(id: string) {
    const [found] = await this.#use('readonly', store => store.count(id))
    return found === 0 && this.#held.has(id)
  }

  /** One record in place of all others that meet the conditions. Nobody signs out in between. */
  async replace(selector: Selector, record: Omit<StoredRecord, '_id'>) {
    await Promise.all([this.remove(selector), this.insert(record)])
  }

  async clear() {
    this.#cleared = true
    this.records.clear()
    this.touch()
    await this.#use('readwrite', store => store.clear())
  }

  /** A browser that keeps nothing (private windows, full disks) costs the next run its drafts, not this one. */
  async #use(mode: IDBTransactionMode, work: (store: IDBObjectStore) => IDBRequest | undefined): Promise<unknown[]> {
    try {
      this.#database ??= opened(this.name)
      const transaction = (await this.#database).transaction('records', mode)
      const request = work(transaction.objectStore('records'))
      await new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve()
        transaction.onabort = transaction.onerror = () => reject(transaction.error)
        // A page that is going hears of no answer, and what waits for one is undone.
        transaction.commit()
      })
      return [request?.result]
    } catch (error) {
      console.warn('Nothing is kept on this device:', error)
      return []
    }
  }
}

const opened = (name: string) =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => request.result.createObjectStore('records', { keyPath: '_id' })
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

export const groundLData = new DeviceStore('LData')
