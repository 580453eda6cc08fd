import { fork } from 'node:child_process'
import { randomUUID } from 'node:crypto'
import { once } from 'node:events'
import type { Refusal } from '../../contract/index.ts'
import type { Outlook } from '../../contract/outlook.ts'
import type { connectTo } from '../client.ts'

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
export async function done(asked: Promise<{ error?: { text: string }; result?: unknown }>) {
  const { error, result } = await asked
  if (error) throw new Error(error.text)
  return result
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

type Client = Awaited<ReturnType<typeof connectTo>>

const press = (client: Client, seen: string, content: readonly unknown[]) =>
  new Promise<{ error: Refusal | null; result: unknown }>(resolve =>
    client.socket.emit(
      ...(content as [string]),
      { number: randomUUID(), seen },
      undefined,
      (error: Refusal | null, result: unknown) => resolve({ error, result }),
    ),
  )

/** What a call or a write would do. */
export async function shownFirst(client: Client, ...content: readonly unknown[]): Promise<Outlook> {
  const { error } = await press(client, '', content)
  if (!error?.outlook) throw new Error(error?.text ?? 'Not shown')
  return error.outlook
}

export async function doneAsSeen(client: Client, { mark }: Outlook, ...content: readonly unknown[]) {
  const { error, result } = await press(client, mark, content)
  if (error) throw new Error(error.text)
  return result
}
