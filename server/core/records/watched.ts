import type { Cache, Doc } from '../../../contract/collections.ts'
import { matcher, type Selector } from '../../../contract/query.ts'
import { View } from './records.ts'
import type { ChangedIds } from './store.ts'

interface Asked {
  ids: Set<string>
  /** By their wording: a rule asks the same for each of many records. */
  questions: Map<string, (record: Doc) => boolean>
}

/** Records for reading, which remember what was asked of them and so can tell when the answers no longer hold. */
export class Watched extends View {
  readonly #asked = new Map<Cache, Asked>()

  override *matching(cache: Cache, selector: Selector) {
    const { ids, questions } = this.#in(cache)
    const wording = JSON.stringify(selector, (_, value) => (value instanceof RegExp ? `${value}` : (value ?? null)))
    if (!questions.has(wording)) questions.set(wording, matcher(selector))
    for (const record of this.all.matching(cache, selector)) {
      ids.add(record._id)
      yield record
    }
  }

  override read(cache: Cache, id: string | undefined) {
    if (id !== undefined) this.#in(cache).ids.add(id)
    return this.all.read(cache, id)
  }

  isOutdatedBy(changed: ChangedIds) {
    for (const [cache, { ids, questions }] of this.#asked)
      for (const id of changed.get(cache) ?? []) {
        if (ids.has(id)) return true
        const record = questions.size && this.all.read(cache, id)
        if (record) for (const meets of questions.values()) if (meets(record)) return true
      }
    return false
  }

  #in(cache: Cache) {
    if (!this.#asked.has(cache)) this.#asked.set(cache, { ids: new Set(), questions: new Map() })
    return this.#asked.get(cache)!
  }
}
