import { isRecord } from '../../../contract/change.ts'
import type { Doc } from '../../../contract/collections.ts'
import { plainId } from '../../../contract/ids.ts'
import { isPlain, matcher, plainOf, type Selector, valuesAt } from '../../../contract/query.ts'

interface Row {
  record: Doc
  /** Records come in the order in which they were added, whichever index finds them. */
  place: number
}

type Bucket = ReadonlySet<Row>

/** The records of one cache. A field that is asked for by its value gets an index then, and keeps it. */
export class Table {
  readonly #rows = new Map<unknown, Row>()
  readonly #indexes = new Map<string, Index>()
  #added = 0

  get size() {
    return this.#rows.size
  }

  get(id: string | undefined) {
    return this.#rows.get(id)?.record
  }

  set(id: string, record: Doc) {
    const known = this.#rows.get(id)
    const row = known ?? { record, place: this.#added++ }
    for (const index of this.#indexes.values()) index.move(row, known?.record, record)
    row.record = record
    this.#rows.set(id, row)
  }

  delete(id: string) {
    const row = this.#rows.get(id)
    if (row) for (const index of this.#indexes.values()) index.move(row, row.record, undefined)
    this.#rows.delete(id)
  }

  *matching(selector: Selector): Iterable<Doc> {
    const matches = matcher(selector)
    const buckets = this.#narrowest(selector)
    const rows = buckets && sizeOf(buckets) < this.size / 2 ? inOrder(buckets) : this.#rows.values()
    for (const { record } of rows) if (matches(record)) yield record
  }

  /** The smallest buckets that hold all that can meet the conditions; nothing where no index helps. */
  #narrowest(selector: Selector): Bucket[] | undefined {
    let best: Bucket[] | undefined
    for (const [path, condition] of Object.entries(selector))
      for (const buckets of this.#ways(path, condition))
        if (buckets && (!best || sizeOf(buckets) < sizeOf(best))) best = buckets
    return best
  }

  #ways(path: string, condition: unknown): (Bucket[] | undefined)[] {
    if (path === '$and') return (condition as Selector[]).map(each => this.#narrowest(each))
    if (path === '$or') {
      const branches = (condition as Selector[]).map(each => this.#narrowest(each))
      return branches.every(each => !!each) ? [branches.flat()] : []
    }
    const { $alike, $in, $eq }: Selector = isRecord(condition) ? condition : { $eq: condition }
    const isAlike = typeof $alike === 'string'
    const values = isAlike ? [plainId($alike)] : ($in ?? [$eq])
    // A number in a path is a place in a list, which an index doesn't know.
    if (!Array.isArray(values) || !values.every(value => isPlain(plainOf(value))) || /^\$|\.\d+(\.|$)/.test(path))
      return []
    if (path === '_id' && !isAlike) return [[new Set(values.flatMap(id => this.#rows.get(id) ?? []))]]
    const { buckets } = this.#indexOf(path, isAlike)
    return [values.flatMap(value => buckets.get(plainOf(value)) ?? [])]
  }

  #indexOf(path: string, isAlike: boolean) {
    const name = isAlike ? `${path} alike` : path
    const known = this.#indexes.get(name)
    if (known) return known
    const index = new Index(path.split('.'), isAlike ? value => plainId(String(value)) : value => value)
    for (const row of this.#rows.values()) index.move(row, undefined, row.record)
    this.#indexes.set(name, index)
    return index
  }
}

const sizeOf = (buckets: Bucket[]) => buckets.reduce((sum, bucket) => sum + bucket.size, 0)

const inOrder = (buckets: Bucket[]) =>
  [...(buckets.length === 1 ? buckets[0]! : new Set(buckets.flatMap(bucket => [...bucket])))].sort(
    (a, b) => a.place - b.place,
  )

/** Rows by the values at a path; a row with a list there stands under each entry. */
class Index {
  readonly buckets = new Map<unknown, Set<Row>>()

  constructor(
    readonly steps: string[],
    readonly keyOf: (value: unknown) => unknown,
  ) {}

  #keysOf = (record: Doc | undefined) => valuesAt(record, this.steps).map(this.keyOf)

  move(row: Row, before: Doc | undefined, after: Doc | undefined) {
    // A change shares what it leaves alone, long lists too.
    const first = this.steps[0] as keyof Doc
    if (before?.[first] === after?.[first]) return
    for (const key of this.#keysOf(before)) {
      const bucket = this.buckets.get(key)
      if (bucket?.delete(row) && !bucket.size) this.buckets.delete(key)
    }
    for (const key of this.#keysOf(after)) this.buckets.set(key, (this.buckets.get(key) ?? new Set()).add(row))
  }
}
