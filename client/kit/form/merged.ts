import { isEqual } from 'mingo/util'
import { isRecord } from '../../../contract/change.ts'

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
  const kept = mine.flatMap((entry, place) => {
    const origin = myOrigins[place]!
    if (origin < 0) return [entry]
    const theirs = theirOrigins.indexOf(origin)
    if (theirs >= 0) return [merged(base[origin], entry, now[theirs], clash)]
    if (isSame(base[origin], entry)) return []
    clash()
    return [entry]
  })
  const added = now.filter((entry, place) => theirOrigins[place]! < 0 && !kept.some(each => isSame(each, entry)))
  return [...kept, ...added]
}

const isSame = (one: unknown, other: unknown) => isEqual(one ?? null, other ?? null)

/** All that an entry says, in its groups and lists too. */
function sayings(of: unknown): string[] {
  if (Array.isArray(of)) return of.flatMap(sayings)
  if (!isRecord(of)) return of ? [String(of)] : []
  return Object.entries(of).flatMap(([name, value]) => sayings(value).map(said => `${name}: ${said}`))
}

const isHalf = <T>(all: T[], holds: (each: T) => boolean) => all.filter(holds).length * 2 >= all.length

/** Many entries have no id. One that was edited is known by what it still says: half of its fields or texts, at least. */
function isEdited(entry: unknown, old: unknown) {
  if (!isRecord(entry) || !isRecord(old)) return false
  if (old._id) return entry._id === old._id
  const fields = Object.keys(old).filter(name => old[name])
  const still = new Set(sayings(entry))
  return isHalf(fields, name => isSame(entry[name], old[name])) || isHalf(sayings(old), said => still.has(said))
}

/** For each entry its place in the list as it was; -1 for a new one. */
function originsOf(list: unknown[], base: unknown[]) {
  const origins = list.map(() => -1)
  const free = new Set(base.keys())
  for (const fits of [isSame, isEdited])
    for (const [place, entry] of list.entries()) {
      if (origins[place]! >= 0) continue
      origins[place] = [...free].find(old => fits(entry, base[old])) ?? -1
      free.delete(origins[place])
    }
  return origins
}
