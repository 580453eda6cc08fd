import { isEqual } from 'mingo/util'
import { isRecord } from './change.ts'

/**
 * Others may have changed meanwhile what a person has changed. This is what the person has made of `base`, done to what
 * stands there `now`. Where both changed the very same thing, the person's holds, and `clash` is told.
 */
export function merged<T>(base: T | undefined, mine: T, now: T | undefined, clash = () => {}): T {
  if (isSame(base, now) || isSame(mine, now)) return mine
  if (isSame(base, mine)) return now as T
  // Numbers in a row are one thing, such as a place on the map.
  if (Array.isArray(mine) && !mine.some(each => typeof each === 'number'))
    return mergedList((base ?? []) as unknown[], mine, (now ?? []) as unknown[], clash) as T
  if (!isRecord(base) || !isRecord(mine) || !isRecord(now)) {
    clash()
    return mine
  }
  const fields = Object.keys({ ...now, ...mine }).map(name => [name, merged(base[name], mine[name], now[name], clash)])
  return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
}

function mergedList(base: unknown[], mine: unknown[], now: unknown[], clash: () => void) {
  const [myOrigins, theirOrigins] = [originsOf(mine, base), originsOf(now, base)]
  const kept = mine.flatMap((entry, index) => {
    const origin = myOrigins[index]!
    if (origin < 0) return [entry]
    const old = base[origin]
    const theirs = theirOrigins.indexOf(origin)
    if (theirs < 0 && isSame(old, entry)) return []
    // Somebody may have put another person there, to whom the rest no longer belongs.
    if (![entry, now[theirs]].some(each => isSame(old, each))) clash()
    return [theirs < 0 ? entry : merged(old, entry, now[theirs])]
  })
  const added = now.filter((entry, index) => theirOrigins[index]! < 0 && !kept.some(each => isSame(each, entry)))
  return [...kept, ...added]
}

const isSame = (one: unknown, other: unknown) => isEqual(one ?? null, other ?? null)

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
