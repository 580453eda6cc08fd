// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { today } from '../../contract/days.ts'
import { startClock } from '../core/device/clock.ts'
import { type Taking, useTaking } from './taking.ts'

interface Line {
  _id: string
  checked: boolean
}

let taking: Taking<{ date: string }, Line>
const recorded: string[] = []
const hour = 3_600_000

function Sheet() {
  taking = useTaking<{ date: string }, Line>({
    about: ['test attendance'],
    start: { date: today() },
    load: async () => ({ pCheck: false, version: '0', aList: [{ _id: 'GRN-S1', checked: true }] }),
    record: async ({ date }) => void recorded.push(date),
  })
  return <p>{taking.chosen.date}</p>
}

beforeEach(async () => {
  vi.useFakeTimers({ now: new Date('2026-03-05T22:00'), toFake: ['Date', 'setInterval', 'clearInterval'] })
  recorded.length = 0
  startClock()
  await act(() => render(<Sheet />, document.body))
  await act(async () => void (await taking.load()))
})
afterEach(() => {
  render(null, document.body)
  vi.useRealTimers()
})

test('a sheet that is left open overnight without marks is today’s in the morning', async () => {
  expect(taking.sheet).toBeDefined()
  await act(() => void vi.advanceTimersByTime(10 * hour))
  expect(document.body.textContent).toBe('2026-03-06')
  expect(taking.sheet).toBeUndefined()
})

test('marks that were not submitted stay those of their day, and say so', async () => {
  await act(() => taking.mark(0, { checked: false }))
  await act(() => void vi.advanceTimersByTime(10 * hour))
  expect(taking).toMatchObject({ isOverdue: true, chosen: { date: '2026-03-05' } })
  await act(async () => void (await taking.submit()))
  expect(recorded).toEqual(['2026-03-05'])
  expect(taking).toMatchObject({ isOverdue: false, sheet: undefined, chosen: { date: '2026-03-06' } })
})
