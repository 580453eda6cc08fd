import { fork } from 'node:child_process'
import { once } from 'node:events'

/** How many milliseconds it takes. */
export async function timed(work: () => unknown) {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** The middle one of so many measurements, taken one after the other. */
export async function median(times: number, measure: (turn: number) => Promise<number>) {
  const found: number[] = []
  for (let turn = 0; turn < times; turn++) found.push(await measure(turn))
  return found.sort((a, b) => a - b)[times >> 1]!
}

/** A refusal comes quickly, and must not pass for an answer. */
export async function done(asked: Promise<{ error?: { text: string } }>) {
  const { error } = await asked
  if (error) throw new Error(error.text)
}

/**
 * A teacher who goes on asking something small, in a process of its own: this one may be busy. Answers how to end that, which
 * tells the longest wait.
 */
export async function waitingTeacher(address: string) {
  const teacher = fork(new URL('./waiting.ts', import.meta.url), [address])
  await once(teacher, 'message')
  return async () => {
    teacher.send('enough')
    const [longest] = (await once(teacher, 'message')) as [number]
    return longest
  }
}
