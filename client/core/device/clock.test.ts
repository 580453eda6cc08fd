// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'
import { formatAtSchool, today } from '../../../contract/days.ts'
import { isPastDue } from '../../../contract/homework/content.ts'
import { hasEnded } from '../../../contract/wellbeing/campaign.ts'
import { followSchool, startClock } from './clock.ts'

// Without this, one test's faked clock would carry over into the next.
afterEach(() => vi.useRealTimers())

/**
 * `performance` is faked along with `Date` because the school's time is what was told plus the
 * time elapsed since; `setInterval` because its tick looks for a new day.
 */
const fakes = { toFake: ['Date', 'performance', 'setInterval'] as ('Date' | 'performance' | 'setInterval')[] }

test.each([
  ['a father abroad', '2026-03-31T08:00Z', '2026-03-31T08:00Z'],
  ['a tablet that is a day ahead', '2026-04-01T08:00Z', '2026-03-31T08:00Z'],
])('what ends on the 31st at the school is open that day to %s', (_, device, school) => {
  vi.useFakeTimers({ ...fakes, now: new Date(device) })
  startClock()
  followSchool(new Date(school), 'Asia/Kolkata')
  // A form in India writes the last day as its first moment there.
  const open = () => [hasEnded({ enDate: new Date('2026-03-30T18:30Z') }), isPastDue({ submitDt: '2026-03-31' })]
  // 08:00 UTC is 13:30 in India, still the 31st, whatever the device's own date says.
  expect(open()).toEqual([false, false])
  // Eleven hours later it is 19:00 UTC, which is 00:30 on 1 April in India.
  vi.advanceTimersByTime(11 * 3_600_000)
  expect(open()).toEqual([true, true])
})

test('an appointment is told by the school’s clock', () => {
  startClock()
  const time = new Date('2026-12-31T05:00Z')
  followSchool(new Date(), 'Asia/Kolkata')
  expect(formatAtSchool(time)).toBe('Dec 31, 2026 10:30 AM')
  // New York is five hours behind UTC in December, so 05:00 UTC is midnight there.
  followSchool(new Date(), 'America/New_York')
  expect(formatAtSchool(time, 'YYYY-MM-DD h:mm a')).toBe('2026-12-31 12:00 am')
})

test('the day turns for all screens, also when a device wakes that has slept through midnight', () => {
  vi.useFakeTimers({ ...fakes, now: new Date('2026-03-05T23:59:58') })
  startClock()
  expect(today()).toBe('2026-03-05')
  vi.advanceTimersByTime(3000)
  expect(today()).toBe('2026-03-06')
  // Setting the time fires no interval, so only the focus event below can make the clock look
  // again.
  vi.setSystemTime(new Date('2026-03-07T08:00'))
  dispatchEvent(new Event('focus'))
  expect(today()).toBe('2026-03-07')
})
