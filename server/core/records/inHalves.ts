import type { Records } from './records.ts'

/** For whom something was refused, and why. */
export interface Failure<T> {
  one: T
  error: unknown
}

/**
 * Does the work for all at once, which is quickest. Where that is refused it is done for half of them at a time, until it is
 * known who holds up the others: those are answered, and nothing was done for them.
 */
export function inHalves<T>(store: Records, all: readonly T[], work: (some: readonly T[]) => void): Failure<T>[] {
  if (!all.length) return []
  try {
    store.attempt(() => work(all))
    return []
  } catch (error) {
    if (all.length === 1) return [{ one: all[0]!, error }]
    const half = all.length >> 1
    return [all.slice(0, half), all.slice(half)].flatMap(some => inHalves(store, some, work))
  }
}
