import { wrong } from './access.ts'

const quarter = 15 * 60_000
const counts = new Map<string, number>()

/**
 * Counts what could be done without end: guessing passwords, making accounts. Refuses it after so many times within a
 * quarter of an hour. Count before the work: whatever is asked all at once counts too. Answers how to take it back.
 */
export function attempt(what: string, most: number): () => void {
  const before = counts.get(what) ?? 0
  if (before >= most) throw wrong('This was tried too often. Try again in a quarter of an hour.')
  if (!counts.has(what)) setTimeout(() => counts.delete(what), quarter).unref()
  counts.set(what, before + 1)
  return () => {
    const now = counts.get(what)
    if (now) counts.set(what, now - 1)
  }
}
