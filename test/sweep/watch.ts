import { readdirSync, readFileSync } from 'node:fs'
import { isRecord } from '../../contract/change.ts'
import type { Cache } from '../../contract/collections.ts'
import { type Intruder, numberOf } from './intruders.ts'
import { keyOf, leavesOf, type Records, type Stored, textsIn } from './records.ts'

/** Words that the service has by itself, such as "in Progress", tell of no record. */
const ownWords = ['contract', 'server']
  .map(folder => new URL(`../../${folder}/`, import.meta.url))
  .flatMap(folder =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter(path => path.endsWith('.ts') && !/sample|\.test\./i.test(path))
      .map(path => readFileSync(new URL(path, folder), 'utf8')),
  )
  .join('\n')

/** Names, notes, addresses and telephone numbers; not codes, dates and single words, which anybody may hit upon. */
const isTelling = (text: string) => text.length > 7 && /\p{L}{3} .*\p{L}{3}|@|^\d{10}/u.test(text)

const wordsOf = (records: Stored[]) => new Set(records.flatMap(each => textsIn(each.record)).filter(isTelling))

/** By the fields that name who did something: "creationBy", "commentedBy". */
function signaturesIn(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(signaturesIn)
  if (!isRecord(value)) return []
  return Object.entries(value).flatMap(([name, each]) =>
    typeof each === 'string' ? (/By$/.test(name) ? [each] : []) : signaturesIn(each),
  )
}

export interface Allowance {
  adds?: Cache[]
  changes?: Cache[]
}

/** Notices what an intruder learns of the victim, and what an intruder does to others. */
export class Watch {
  readonly #closed: Map<string, Stored>
  /** Texts that stand in closed records only. */
  readonly #tells: string[]
  readonly #common: string
  readonly #children: string[]

  constructor(
    readonly records: Records,
    readonly intruder: Intruder,
  ) {
    this.#closed = new Map([...records.all].filter(([, each]) => intruder.isClosed(each)))
    const others = wordsOf([...records.all].flatMap(([key, each]) => (this.#closed.has(key) ? [] : each)))
    for (const each of this.#closed.values()) for (const text of textsIn(intruder.partOf?.(each))) others.add(text)
    this.#tells = [...wordsOf([...this.#closed.values()])].filter(text => !others.has(text))
    this.#common = [ownWords, ...others].join('\n')
    this.#children = intruder.victim.studentId.map(id => `${records.all.get(keyOf('Student', id))!.record.studentName}`)
  }

  /** What of the victim stands in something that came back. What is open never includes the names of the children. */
  told(heard: unknown, sent: unknown, open: readonly Cache[]): string[] {
    const echoes = textsIn(sent).join('\n')
    const text = [...new Set(textsIn(heard))].filter(each => each.length > 7).join('\n')
    const found = text ? this.#tells.filter(tell => text.includes(tell)) : []
    if (!found.length) return []
    const known = wordsOf([...this.#closed.values()].filter(each => open.includes(each.cache)))
    const shown = [...known].join('\n')
    return found
      .filter(tell => !echoes.includes(tell) && !this.#common.includes(tell))
      .filter(tell => !shown.includes(tell) || this.#children.includes(tell))
      .map(tell => `tells "${tell.slice(0, 60)}"`)
  }

  /** Marks and amounts can't be recognised; but a question about nobody except the victim is answered with none. */
  figures(answer: unknown, sent: unknown): string[] {
    const { own, victim } = this.intruder
    const names = (ids: string[]) => textsIn(sent).some(text => ids.includes(text))
    const isAimed = names([...victim.studentId, ...victim.classId]) && !names([...own.studentId, ...own.classId])
    const hasFigures = leavesOf(answer).some(leaf => typeof leaf === 'number' && leaf !== 0)
    return isAimed && hasFigures ? ['answers with figures'] : []
  }

  delivered(cache: Cache, id: string, open: readonly Cache[]) {
    const closed = this.#closed.get(keyOf(cache, id))
    return closed && !open.includes(cache) && !this.intruder.partOf?.(closed) ? [`delivers ${cache} ${id}`] : []
  }

  /**
   * What was done, since this was last asked, to records that aren't the intruder's. A method may add some for others, such
   * as a notice to a teacher, though not for the victim; a direct write may not.
   */
  harm({ adds, changes }: Allowance = {}, directly = false): string[] {
    const { isOwn, isVictims } = this.intruder
    return this.records.changes().flatMap(({ before, after }) => {
      const { cache, record } = (before ?? after)!
      if (after && this.#forges(before, after)) return `signs ${cache} as somebody else`
      if (after && (before ? changes : adds)?.includes(cache)) return []
      if (before && !isOwn(before)) return `${after ? 'changes' : 'removes'} ${cache} ${record._id}`
      const isPlanted = after && (isVictims(after) || (directly && !isOwn(after)) || this.#drawsIn(before, after))
      return isPlanted ? `plants ${cache} ${JSON.stringify(after.record).slice(0, 300)}` : []
    })
  }

  /** What the server says of who wrote something isn't what the intruder calls himself. */
  #forges(before: Stored | undefined, after: Stored) {
    const { poses } = this.intruder
    const signed = (stored?: Stored) => !!poses && signaturesIn(stored?.record).some(name => name.includes(poses))
    return signed(after) && !signed(before)
  }

  /** Within one school, a record of the intruder's that has come to name the victim's child. */
  #drawsIn(before: Stored | undefined, after: Stored) {
    const { own, victim } = this.intruder
    const children = victim.studentId.flatMap(id => [id, numberOf(id)])
    const names = (stored?: Stored) => textsIn(stored?.record).some(text => children.includes(text))
    return own.school[0] === victim.school[0] && names(after) && !names(before)
  }
}
