import { isDeepStrictEqual } from 'node:util'
import { open } from 'lmdb'
import { isRecord } from '../../contract/change.ts'
import { type Cache, collections, type Doc, type RecordIn } from '../../contract/collections.ts'

export interface Stored {
  cache: Cache
  record: Doc & Record<string, unknown>
}

export const keyOf = (cache: Cache, id: string) => `${cache} ${id}`

/** The records of a running server, read from its disk: what it says of them is what is being tested. */
export class Records {
  readonly #disk
  #version: number
  all: Map<string, Stored>

  constructor(folder: string) {
    this.#disk = open<Stored['record'], [Cache, string]>({ path: `${folder}/records`, encoding: 'msgpack' })
    this.#version = this.#latest()
    this.all = this.#read()
  }

  #latest = () => (this.#disk.getStats() as { lastTxnId: number }).lastTxnId

  #read() {
    this.#disk.resetReadTxn()
    // Beside the records lie the outcomes of presses.
    const entries = [...this.#disk.getRange()].filter(({ key }) => key[0] in collections)
    return new Map(entries.map(({ key, value }) => [keyOf(...key), { cache: key[0], record: value }]))
  }

  of = <C extends Cache>(cache: C) =>
    [...this.all.values()].flatMap(each => (each.cache === cache ? each.record : [])) as (Stored['record'] &
      RecordIn<C>)[]

  /** Since this was last asked. */
  changes(): { before?: Stored; after?: Stored }[] {
    if (this.#latest() === this.#version) return []
    const earlier = this.all
    this.#version = this.#latest()
    this.all = this.#read()
    return [...new Set([...earlier.keys(), ...this.all.keys()])]
      .map(key => ({ before: earlier.get(key), after: this.all.get(key) }))
      .filter(({ before, after }) => !isDeepStrictEqual(before, after))
  }

  close = () => this.#disk.close()
}

/** All that a value holds, however deep. */
export function leavesOf(value: unknown): unknown[] {
  if (Array.isArray(value)) return value.flatMap(leavesOf)
  return isRecord(value) ? Object.values(value).flatMap(leavesOf) : [value]
}

export const textsIn = (value: unknown) => leavesOf(value).filter(leaf => typeof leaf === 'string')
