/*
 * Checks on a mocked clock that `eachDay` works once a day, even where midnight passed without a
 * timer firing.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { eachDay } from './eachDay.ts'

afterEach(() => {
  vi.useRealTimers()
})

test('the work of a day that began while the machine slept is done within a minute', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-10T22:00') })
  const work = vi.fn(async () => {})
  await eachDay(work)
  // Sixty looks later it is 23:00 on the same day, so nothing is added.
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(work).toHaveBeenCalledTimes(1)
  // Its timers stood still meanwhile, and its clock didn't.
  vi.setSystemTime(new Date('2026-03-11T07:30'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(work).toHaveBeenCalledTimes(2)
})
