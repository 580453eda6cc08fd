import { type Database, open } from 'lmdb'
import { type Cache, collections, type Doc } from '../../../contract/collections.ts'
import { isId, type RecordId } from '../../../contract/ids.ts'
import { schoolIn } from '../../../contract/kind.ts'
import { kindOf } from '../../../contract/kinds.ts'
import type { Selector } from '../../../contract/query.ts'
import { groupBy } from '../../../contract/sums.ts'
import type { Context } from '../rights/access.ts'
import { Refused, wrong } from '../rights/refusals.ts'
import { type Afterwards, type AtEnd, Records } from './records.ts'
import { Seal } from './seal.ts'
import { Table } from './table.ts'

/** One record as it was and as it is; nothing where it did not exist, or is gone. */
export interface Changed {
  cache: Cache
  id: string
  before: Doc | undefined
  after: Doc | undefined
}

export type ChangedIds = Map<Cache, Set<string>>

/** Stands on the disk where the records have the name of their cache. */
const notes = 'notes'

const stored = new WeakMap<object, Cache>()

/** Where this very object is kept, or was; nothing for copies and all other objects. */
export const cacheOf = (value: object) => stored.get(value)

/**
 * All records, in memory for reading and on disk for keeping. A change is whole or not at all, and has reached the disk
 * before anybody hears of it.
 */
export class Store extends Records {
  readonly #disk: Database
  readonly #seal: Seal
  readonly #records = new Map<Cache, Table>()
  readonly #listeners: ((changed: ChangedIds) => void)[] = []
  #journal: Changed[] | undefined
  readonly #afterwards: { work: Afterwards; tells: readonly string[] }[] = []
  readonly #atEnd: { work: AtEnd; concerned: never[] }[] = []
  readonly #notes = new Map<string, Buffer>()
  /** Notes that are on their way to the disk, which doesn't show them until then. */
  readonly #leaving = new Map<string, Buffer>()
  /** For each change that is on its way to the disk, what waits for it. */
  readonly #underWay: (() => void)[][] = []

  /**
   * `itself` gives the server as the writer of what nobody has asked for, and so the rules. Once `onFailure` is called,
   * memory holds what the disk doesn't, and only a new start brings them together.
   */
  constructor(
    folder: string,
    readonly itself?: (records: Records) => Context,
    readonly onFailure?: (error: unknown) => void,
  ) {
    super()
    // With overlapping, a write is only promised to be visible, not to outlast a power cut.
    this.#disk = open({ path: `${folder}/records`, encoding: 'msgpack', overlappingSync: false })
    this.#assertAlone()
    this.#seal = new Seal(folder)
    for (const cache of Object.keys(collections) as Cache[]) this.#records.set(cache, new Table())
    for (const { key, value } of this.#disk.getRange({})) {
      const [cache, id] = key as [Cache, string]
      const records = this.#records.get(cache)
      if (!records) continue
      const record = this.#seal.opened(cache, value)
      records.set(id, record)
      stored.set(record, cache)
    }
  }

  /**
   * Two servers would each lose what the other stores. Whoever reads gets a line in the disk's list of readers, below its
   * heading, and the system strikes that off when the process ends, however it ends.
   */
  #assertAlone() {
    this.#disk.get(notes)
    const [, ...readers] = this.#disk.readerList().trim().split('\n')
    if (readers.length < 2) return
    void this.close()
    throw new Error('Another server is at work with it.')
  }

  get by(): Context | undefined {
    return this.itself?.(this)
  }

  get empty() {
    return [...this.#records.values()].every(records => !records.size)
  }

  matching(cache: Cache, selector: Selector): Iterable<Doc> {
    return this.#records.get(cache)!.matching(selector)
  }

  read(cache: Cache, id: RecordId | undefined) {
    return this.#records.get(cache)!.get(id)
  }

  write(cache: Cache, id: RecordId, after: Doc | undefined) {
    if (!this.#journal) throw new Error('Records change only inside store.change().')
    // The disk takes no other keys. It would say so too late: after the change was made in memory.
    if (!isId(id)) throw wrong('A code or a name here is too long, or holds characters that can’t be printed.')
    if (after) checkPlace(cache, after)
    const records = this.#records.get(cache)!
    this.#journal.push({ cache, id, before: records.get(id), after })
    if (!after) return void records.delete(id)
    records.set(id, after)
    stored.set(after, cache)
  }

  afterwards(work: Afterwards, tells: readonly string[] = []) {
    if (!this.#journal) throw new Error('There is no afterwards outside store.change().')
    this.#afterwards.push({ work, tells })
  }

  atEnd<T>(work: AtEnd<T>, ...concerned: T[]) {
    if (!this.#journal) throw new Error('There is no end outside store.change().')
    this.#atEnd.push({ work: work as AtEnd, concerned: concerned as never[] })
  }

  /** Does what was left for the end of the present change, and what that leaves in turn. */
  conclude() {
    while (this.#atEnd.length)
      for (const [work, all] of groupBy(this.#atEnd.splice(0), each => each.work))
        work(
          this,
          all.flatMap(each => each.concerned),
        )
  }

  attempt(work: () => void) {
    if (!this.#journal) throw new Error('There is no attempt outside store.change().')
    const [changes, pending, left] = [this.#journal.length, this.#afterwards.length, this.#atEnd.length]
    try {
      work()
    } catch (error) {
      this.#undo(this.#journal.splice(changes))
      this.#afterwards.length = pending
      this.#atEnd.length = left
      throw error
    }
  }

  /** Whether the work of the present change has done anything that it would do again a second time. */
  get hasActed() {
    return !!this.#journal?.length || this.#afterwards.length > 0
  }

  /** What the present change comes to until now, and who will hear of it. */
  soFar() {
    const changed = new Map<string, Changed>()
    for (const change of this.#journal ?? []) {
      const key = `${change.cache} ${change.id}`
      changed.set(key, { ...change, before: changed.has(key) ? changed.get(key)!.before : change.before })
    }
    return { changed: [...changed.values()], told: this.#afterwards.flatMap(({ tells }) => tells) }
  }

  /** Something that is kept with the present change, and that nobody is told of. */
  note(id: string, content: Buffer) {
    this.#notes.set(id, content)
  }

  noted(id: string): Buffer | undefined {
    return this.#leaving.get(id) ?? this.#disk.get([notes, id])?.content
  }

  /** Drops what was noted before that moment. */
  async forgetNotes(before: Date) {
    const old = this.#disk
      .getRange({ start: [notes], end: [notes, '\uffff'] })
      .filter(({ value }) => value.since < before)
    await this.#disk.batch(() => {
      for (const { key } of old) this.#disk.remove(key)
    })
  }

  #undo(changes: Changed[]) {
    for (const { cache, id, before } of changes.reverse()) {
      if (before) this.#records.get(cache)!.set(id, before)
      else this.#records.get(cache)!.delete(id)
    }
  }

  /**
   * Runs work that changes records. When it throws, nothing has changed. Resolves once all is on disk and told. Work that
   * waits could neither be undone nor kept apart from other people's, and so is refused.
   */
  async change<T>(work: () => T extends PromiseLike<unknown> ? never : T): Promise<T> {
    if (this.#journal) throw new Error('A change is under way already.')
    const changes: Changed[] = []
    this.#journal = changes
    let result: T
    try {
      result = work()
      if (result instanceof Promise) {
        result.catch(() => {})
        throw new Error("A change can't wait for anything.")
      }
      this.conclude()
    } catch (error) {
      this.#undo(changes)
      this.#afterwards.length = 0
      this.#atEnd.length = 0
      this.#notes.clear()
      throw error
    } finally {
      this.#journal = undefined
    }
    const afterwards = this.#afterwards.splice(0)
    if (changes.length || this.#notes.size) await this.#commit(changes)
    for (const { work } of afterwards) {
      try {
        await work(this)
      } catch (error) {
        if (error instanceof Refused) throw error
        // The change stands, and whoever was told otherwise would make it again.
        console.error(error)
      }
    }
    return result
  }

  /** Memory is a moment ahead of the disk. Runs work, in order, once all that can be read now is kept. */
  whenKept(work: () => void) {
    const waiting = this.#underWay.at(-1)
    if (waiting) waiting.push(work)
    else work()
  }

  async #commit(changes: Changed[]) {
    const changed: ChangedIds = new Map()
    for (const { cache, id } of changes) changed.set(cache, (changed.get(cache) ?? new Set<string>()).add(id))
    // A record goes to the disk once, however often it was changed.
    const last = new Map(changes.map(change => [`${change.cache} ${change.id}`, change]))
    const noted = [...this.#notes]
    this.#notes.clear()
    for (const [id, content] of noted) this.#leaving.set(id, content)
    this.#underWay.push([])
    try {
      await this.#disk.batch(() => {
        for (const [id, content] of noted) this.#disk.put([notes, id], { since: new Date(), content })
        for (const { cache, id, after } of last.values()) {
          if (after) this.#disk.put([cache, id], this.#seal.closed(cache, after))
          else this.#disk.remove([cache, id])
        }
      })
    } catch (error) {
      this.onFailure?.(error)
      throw error
    }
    for (const [id, content] of noted) if (this.#leaving.get(id) === content) this.#leaving.delete(id)
    for (const work of this.#underWay.shift()!) work()
    for (const listen of this.#listeners) listen(changed)
  }

  /** Hears of every change after it is on disk, in order. */
  onChange(listen: (changed: ChangedIds) => void) {
    this.#listeners.push(listen)
  }

  close = () => this.#disk.close()
}

/** No rule would know a record of no kind, and nobody would ever see one without its school. */
function checkPlace(cache: Cache, record: Doc) {
  const kind = kindOf(cache, record)
  if (!kind) throw wrong('This record is of no kind that can be stored here.')
  if (kind.needsSchool && !schoolIn(kind, record)) throw wrong("This record doesn't say which school it belongs to.")
}
