// @vitest-environment jsdom
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { newReference, periodOf } from './inbox.ts'
import { type Looking, looking, openInbox } from './looking.ts'

// A month before 31 March is 28 February, as the day is cut to the shorter month. The second row
// shows that the default first day counts back from today, 20 May, and not from the chosen last
// day.
test.each<[now: string, chosen: Looking, first: string, last: string, before: string]>([
  ['2026-03-31T18:00', {}, '2026-02-28', '2026-03-31', '2026-04-01'],
  ['2026-05-20T08:00', { last: '2026-05-10' }, '2026-04-20', '2026-05-10', '2026-05-11'],
  ['2026-05-20T08:00', { first: '2026-01-01' }, '2026-01-01', '2026-05-20', '2026-05-21'],
])('at %s with %j the inbox goes from %s to %s', (now, chosen, first, last, before) => {
  const period = periodOf(chosen, new Date(now))
  expect([period.first, period.last]).toEqual([first, last])
  expect([period.from, period.before]).toEqual([dayjs(first).toDate(), dayjs(before).toDate()])
})

test('a chosen period lasts until the inbox is opened the next time', () => {
  const firstAt = (visit: number) => {
    openInbox({ visit })
    return looking.value.first
  }
  firstAt(5)
  looking.value = { first: '2026-01-01', text: 'bus' }
  // The elements run in order: visit 5 is already open and keeps the chosen day, then the higher
  // visit 7 clears it.
  expect([firstAt(5), firstAt(7)]).toEqual(['2026-01-01', undefined])
  expect(looking.value.text).toBe('bus')
})

test('no sign comes twice in a reference', () => {
  // The leading comma skips the whole match and takes the captured group.
  const [, signs] = newReference(new Date('2026-05-20T08:00')).match(/^2026-05-20-([A-Z\d]{5})$/)!
  expect(new Set(signs).size).toBe(5)
})
