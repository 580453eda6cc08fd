import type { Connection } from './connection.ts'
import type { Store } from './store.ts'

/** Milliseconds after which those who wait for an answer come first again. */
const turn = 10

/**
 * Tells all connections of changes, a few at a time. A connection that has to wait hears of everything since at once, so a
 * thousand people changing one record cost a few rounds rather than a thousand.
 */
export class Hub {
  readonly #connections = new Set<Connection>()
  readonly #behind = new Set<Connection>()
  #due = false

  constructor(store: Store) {
    store.onChange(changed => {
      for (const connection of this.#connections) {
        connection.note(changed)
        this.#behind.add(connection)
      }
      this.#goOn()
    })
  }

  add(connection: Connection) {
    this.#connections.add(connection)
    connection.socket.once('disconnect', () => {
      this.#connections.delete(connection)
      this.#behind.delete(connection)
    })
  }

  #goOn() {
    if (this.#due || !this.#behind.size) return
    this.#due = true
    setImmediate(() => {
      const until = performance.now() + turn
      for (const connection of this.#behind) {
        this.#behind.delete(connection)
        connection.catchUp()
        if (performance.now() > until) break
      }
      this.#due = false
      this.#goOn()
    })
  }
}
