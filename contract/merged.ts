import { isEqual } from 'mingo/util'
import { isRecord } from './change.ts'

interface Terms {
  /** Hears what others have put where the person's own holds. */
  clash?: (theirs: unknown) => void
  /** Whether an entry is about the same one as it was. What was meant for one never goes to another who stands there by now. */
  isStill?: (was: unknown, is: unknown) => boolean
}

/**
 * Others may have changed meanwhile what a person has changed. This is what the person has made of `base`, done to what
 * stands there `now`. Where both changed the very same thing, the person's holds.
 */
export function merged<T>(base: T | undefined, mine: T, now: T | undefined, terms: Terms = {}): T {
  if (isSame(base, now) || isSame(mine, now)) return mine
  if (isSame(base, mine)) return now as T
  // Numbers in a row are one thing, such as a place on the map.
  if (Array.isArray(mine) && !mine.some(each => typeof each === 'number'))
    return mergedList((base ?? []) as unknown[], mine, (now ?? []) as unknown[], terms) as T
  if (!isRecord(base) || !isRecord(mine) || !isRecord(now)) {
    terms.clash?.(now)
    return mine
  }
  const fields = Object.keys({ ...now, ...mine }).map(name => [name, merged(base[name], mine[name], now[name], terms)])
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}

function mergedList(base: unknown[], mine: unknown[], now: unknown[], terms: Terms) {
  const { clash, isStill = saysTheSame } = terms
  const [myOrigins, theirOrigins] = [originsOf(mine, base), originsOf(now, base)]
  const kept = mine.flatMap((entry, index) => {
    const origin = myOrigins[index]!
    if (origin < 0) return [entry]
    const old = base[origin]
    const theirs = now[theirOrigins.indexOf(origin)]
    if (isSame(old, entry)) return theirs === undefined ? [] : [theirs]
    if (isSame(old, theirs)) return [entry]
    const isOne = theirs !== undefined && isStill(old, entry) && isStill(old, theirs)
    // Without ids, only the order tells which is which.
    if (!isOne || !idOf(old)) clash?.(theirs)
    return [isOne ? merged(old, entry, theirs, terms) : entry]
  })
  const added = now.filter((entry, index) => theirOrigins[index]! < 0 && !kept.some(each => isSame(each, entry)))
  return [...kept, ...added]
}

const isSame = (one: unknown, other: unknown) => isEqual(one ?? null, other ?? null)

/** By these an entry says whom or what it is about: in a form, somebody else may be put there under the same id. */
const subjects = [
  'id',
  'uniqueId',
  'studentID',
  'teacherID',
  'subId',
  'termId',
  'badgeId',
  'name',
  'relation',
  'mainContact',
]
const saysTheSame = (was: unknown, is: unknown) =>
  !isRecord(was) || !isRecord(is) || subjects.every(field => !was[field] || was[field] === is[field])

const idOf = (entry: unknown) => (isRecord(entry) ? entry._id : undefined)

/** For each entry its index in the list as it was; -1 for a new one. */
function originsOf(list: unknown[], base: unknown[]) {
  const free = new Set(base.keys())
  const isThat = (entry: unknown, old: unknown) => (idOf(old) ? idOf(entry) === idOf(old) : isSame(entry, old))
  const origins = list.map(entry => {
    const index = [...free].find(each => isThat(entry, base[each])) ?? -1
    free.delete(index)
    return index
  })
  // Records without ids: where as many are left as there were, they were edited.
  const old = [...free].filter(index => isRecord(base[index]) && !idOf(base[index]))
  const edited = origins.flatMap((index, at) => (index < 0 && isRecord(list[at]) ? at : []))
  if (old.length === edited.length) for (const [index, at] of edited.entries()) origins[at] = old[index]!
  return origins
}
