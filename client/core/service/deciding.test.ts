/*
 * Plays the service to `pressed` with two refusals and then an acceptance, while a mocked `ask`
 * gives the person's replies, and records the `seen` of each attempt to show how one round leads
 * to the next.
 */
import { expect, test, vi } from 'vitest'
import type { Refusal, Repeated } from '../../../contract/index.ts'
import { ask } from '../work/notices.ts'
import { beginTask, pressed } from './press.ts'

vi.mock('../work/notices.ts', async actual => ({ ...(await actual<object>()), ask: vi.fn() }))

test('what no record tells the person decides first, and then sees what follows from it', async () => {
  const asha = { account: 'A', name: 'Asha', year: '2026' }
  const refusal = (mark: string, more: number, beside?: string): Refusal => {
    return { text: '', outlook: { result: 0, told: [], owes: [{ ...asha, more, ...(beside && { beside }) }], mark } }
  }
  const answers = [refusal('both', 48_000, 'Q1 and now Y.'), refusal('before:less', 12_000), null]
  // The first reply, 'before:', goes out as the next `seen`; the second is empty, and the mark of
  // the latest refusal, 'before:less', goes out instead.
  vi.mocked(ask).mockResolvedValueOnce(['before:']).mockResolvedValueOnce([])
  const said: unknown[] = []
  const end = beginTask({ entries: [], person: 'office', isShownFirst: true, inParts: false })
  const result = await pressed<string>((press, answer) => {
    said.push((press as Repeated).seen)
    answer(answers[said.length - 1]!, 'done')
  }, {})
  end()
  expect([result, said]).toEqual(['done', ['', 'before:', 'before:less']])
  expect(vi.mocked(ask).mock.calls.map(([{ text }]) => text)).toEqual([
    'Asha: Q1 and now Y.',
    'Asha owes 12,000 more for 2026.',
  ])
})
