// @vitest-environment jsdom
import { h, render } from 'preact'
import { act } from 'preact/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { today } from '../../../contract/days.ts'
import { startClock } from '../device/clock.ts'
import { useAnswer } from './answers.ts'

// Vitest lifts this call above the imports, so the factory has to import `signal` itself.
vi.mock('./connection.ts', async () => {
  const { signal } = await import('@preact/signals')
  return {
    connected: signal(true),
    overtaken: signal(0),
    ServiceError: Error,
    // The day is read when the question is asked, so the text on the page tells which day's asking
    // it came from.
    question: async () => `Absent on ${today()}`,
  }
})

afterEach(() => vi.useRealTimers())

test('what is asked about today is asked again when the day has turned', async () => {
  // setTimeout stays real, so that `expect.poll` can go on waiting while the date stands still.
  vi.useFakeTimers({ now: new Date('2026-03-05T22:00'), toFake: ['Date', 'setInterval'] })
  startClock()
  const page = document.createElement('div')
  const Page = () => JSON.stringify(useAnswer('clsDash1', 'GRN-2026-5-A').value)
  act(() => render(h(Page, {}), page))
  await expect.poll(() => page.textContent).toContain('2026-03-05')
  // From 22:00 on the 5th, ten hours lead to 08:00 on the 6th.
  act(() => void vi.advanceTimersByTime(10 * 3_600_000))
  await expect.poll(() => page.textContent).toContain('2026-03-06')
})
