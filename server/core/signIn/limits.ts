import { wrong } from '../rights/refusals.ts'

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

/** Has slow work wait, in the order in which it came, while so much of it is under way for the same thing. */
export function atOnce(most: number) {
  const lines = new Map<unknown, { running: number; waiting: (() => void)[] }>()
  return async <T>(what: unknown, work: () => Promise<T>): Promise<T> => {
    const line = lines.get(what) ?? { running: 0, waiting: [] }
    lines.set(what, line)
    if (line.running < most) line.running++
    else await new Promise<void>(start => line.waiting.push(start))
    try {
      return await work()
    } finally {
      const next = line.waiting.shift()
      if (next) next()
      else if (!--line.running) lines.delete(what)
    }
  }
}
