/*
 * Changes the account by hand and settles the school questions late, to see which answers the
 * session still accepts. The mocked connection puts each question into `asked`, where the test
 * answers or fails it by its index.
 */
import { expect, test, vi } from 'vitest'
import { account } from '../service/connection.ts'
import { ServiceError } from '../service/press.ts'
import { personKnown } from './session.ts'
import { state } from './state.ts'

/** Questions for the school, in the order in which they came. */
const asked: { answer: (value: unknown) => void; fail: (error: Error) => void }[] = []
vi.mock('../service/deviceStore.ts', () => ({ groundLData: { clear() {} } }))
vi.mock('../work/onDevice.ts', () => ({ bringEntries: async () => {} }))
vi.mock('../service/connection.ts', async () => {
  // Vitest moves `vi.mock` above the imports, so the factory has to load `signal` itself.
  const { signal } = await import('@preact/signals')
  return {
    account: signal(null),
    hasEnded: false,
    leave: () => {},
    renewals: new Set(),
    socket: { on() {} },
    question: () => new Promise((answer, fail) => asked.push({ answer, fail })),
  }
})

test('the school of whoever has left is not the next person’s, and a lost question is asked again', async () => {
  account.value = 'first'
  await vi.dynamicImportSettled()
  account.value = null
  account.value = 'second'
  // The account is "second" by now, so "OLD" is dropped. The lost second question comes back after
  // 500 ms as the third.
  asked[0]!.answer({ schl: 'OLD' })
  asked[1]!.fail(new ServiceError({ text: 'The connection broke' }, true))
  await expect.poll(() => asked.length).toBe(3)
  expect([state.school, personKnown.value]).toEqual([undefined, false])
  asked[2]!.answer({ schl: 'GRN' })
  await expect.poll(() => state.school).toBe('GRN')
})
