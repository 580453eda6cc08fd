import { wrong } from '../rights/refusals.ts'

const quarter = 15 * 60_000
const day = 96 * quarter
const counts = new Map<string, number>()

/**
 * Counts what could be done without end: guessing passwords, making accounts. Refuses it after so many times within a
 * quarter of an hour. Count before the work: whatever is asked all at once counts too. Answers how to take it back.
 */
export const attempt = (what: string, most: number) =>
  counted(what, 1, most, quarter, 'This was tried too often. Try again in a quarter of an hour.')

/** The same for what people do before anybody knows them. A whole school may share a network address, and begin on one day. */
export const attemptFrom = (address: string, what: string) => attempt(`${what} from ${address}`, 500)

/**
 * The same for wrong guesses at a password. Beyond so many there is still one every ten seconds: nobody tries them all, and
 * whoever knows the password gets in, though others have been guessing under the same name or address.
 */
export function countGuess(what: string, most: number): () => void {
  const slowly = `${what}, slowly`
  if ((counts.get(what) ?? 0) < most) return attempt(what, most)
  return counted(slowly, 1, 1, 10_000, 'Too many wrong passwords were tried. Please wait ten seconds and try again.')
}

/** The same for what fills the school's disk or memory, by its size within a day. */
export const countSize = (what: string, size: number, most: number) =>
  counted(`${what} a day`, size, most, day, 'This is more than one person may have the school keep in a day.')

function counted(what: string, size: number, most: number, span: number, text: string): () => void {
  const before = counts.get(what) ?? 0
  if (before + size > most) throw wrong(text)
  if (!counts.has(what)) setTimeout(() => counts.delete(what), span).unref()
  counts.set(what, before + size)
  return () => {
    const now = counts.get(what)
    if (now) counts.set(what, now - size)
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
