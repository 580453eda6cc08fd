/*
 * Keeps records in a map by id and answers queries from it. Subclasses change the map and then
 * call touch, which raises a signal. find, findOne and count read that signal first, so whatever
 * calls them while drawing runs again after the next touch.
 */
import { signal } from '@preact/signals'
import type { Doc } from '../../../contract/collections.ts'
import type { RecordId } from '../../../contract/ids.ts'
import { type Order, type Selector, select } from '../../../contract/query.ts'
import type { Asking, Tagged } from '../../../contract/sources.ts'

/** Records in memory. Whoever reads them while drawing is drawn again when they change. */
export class Documents<T extends Doc = Doc> {
  protected readonly records = new Map<string, T>()
  readonly #version = signal(0)

  protected touch() {
    // peek, since an effect that calls this would otherwise subscribe to the signal it raises and
    // run again.
    this.#version.value = this.#version.peek() + 1
  }

  find<V extends string = string>(selector?: Asking<T, V>, order?: Order<Tagged<T, V>>): Tagged<T, V>[]
  find(selector?: Selector, order?: Order): Doc[] {
    this.#version.value
    return select(this.records.values(), selector, order)
  }

  findOne<V extends string = string>(
    selector: RecordId | Asking<T, V> | undefined,
    order?: Order<Tagged<T, V>>,
  ): Tagged<T, V> | undefined
  findOne(selector: RecordId | Selector | undefined, order?: Order): Doc | undefined {
    // Read before the first return, so that a caller who finds nothing still hears of later
    // changes.
    this.#version.value
    if (selector === undefined) return undefined
    if (typeof selector === 'string') return this.records.get(selector)
    return select(this.records.values(), selector, { ...order, limit: 1 })[0]
  }

  count(selector?: Selector<T>): number
  count(selector: Selector = {}): number {
    this.#version.value
    return Object.keys(selector).length ? select(this.records.values(), selector).length : this.records.size
  }
}
