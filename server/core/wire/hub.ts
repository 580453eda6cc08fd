import type { ChangedIds, Store } from '../records/store.ts'

interface Listener {
  note(changed: ChangedIds): void
  catchUp(): void
  renew(): void
}

/**
 * Shares the one thread among the connections. Work that doesn't fit into a turn waits, in a line for each thing that is
 * asked for, so that whoever wants something else needn't wait for a crowd. Changes are told to everybody in between,
 * gathered, so that a thousand people changing one record cost a few rounds rather than a thousand.
 */
export class Hub {
  readonly #listeners = new Set<Listener>()
  readonly #behind = new Set<Listener>()
  #news: ChangedIds = new Map()
  /** Each one's work stays in the order in which it came. */
  readonly #work = new Map<Listener, (() => void)[]>()
  readonly #lines = new Map<unknown, Listener[]>()
  /** When the present turn ends. */
  #until: number | undefined

  /** `turn` is in milliseconds: after it, the network is looked at again. */
  constructor(
    store: Store,
    readonly turn = 10,
  ) {
    store.onChange(changed => {
      gather(this.#news, changed)
      this.#beginTurn()
    })
  }

  add = (listener: Listener) => void this.#listeners.add(listener)

  remove(listener: Listener) {
    this.#listeners.delete(listener)
    this.#behind.delete(listener)
  }

  inTurn(listener: Listener, asked: unknown, work: () => void) {
    if (performance.now() < this.#beginTurn() && !this.#lines.size) return work()
    join(this.#work, listener, work)
    join(this.#lines, asked, listener)
  }

  /** Has everything selected anew: what is delivered may depend on the day, which no record tells. */
  renew() {
    for (const listener of this.#listeners) listener.renew()
  }

  /** Hands what has changed to all listeners, for when they catch up. */
  spread() {
    if (!this.#news.size) return
    for (const listener of this.#listeners) {
      listener.note(this.#news)
      this.#behind.add(listener)
    }
    this.#news = new Map()
  }

  #beginTurn() {
    if (this.#until === undefined) {
      this.#until = performance.now() + this.turn
      setImmediate(() => this.#workOff())
    }
    return this.#until
  }

  #workOff() {
    this.#until = undefined
    this.spread()
    const until = performance.now() + this.turn
    while (this.#lines.size || this.#behind.size) {
      if (performance.now() > until) return void this.#beginTurn()
      const [asked] = this.#lines.keys()
      if (this.#lines.size) next(this.#work, next(this.#lines, asked))()
      const [behind] = this.#behind
      if (behind && this.#behind.delete(behind)) behind.catchUp()
    }
  }
}

function join<K, T>(lines: Map<K, T[]>, key: K, entry: T) {
  if (!lines.has(key)) lines.set(key, [])
  lines.get(key)!.push(entry)
}

/** Takes the first of a line, which then comes after all other lines. */
function next<K, T>(lines: Map<K, T[]>, key: K): T {
  const line = lines.get(key)!
  lines.delete(key)
  if (line.length > 1) lines.set(key, line)
  return line.shift()!
}

export function gather(all: ChangedIds, more: ChangedIds) {
  for (const [cache, ids] of more) {
    const known = all.get(cache) ?? new Set()
    for (const id of ids) known.add(id)
    all.set(cache, known)
  }
  return all
}
