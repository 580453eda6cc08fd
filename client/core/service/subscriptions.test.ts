// @vitest-environment jsdom
import { h, render } from 'preact'
import { act } from 'preact/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { Subs, SubscriptionManager, useSubscription } from './subscriptions.ts'

/**
 * The schools whose subscriptions are open, in the order of opening.
 */
const open = new Set<string>()
vi.mock('./deliveries.ts', async () => {
  const { signal } = await import('@preact/signals')
  return {
    subscribe: (_name: string, school: string) => {
      open.add(school)
      // A slow one never gets ready, so tidy never counts it as idle.
      return {
        ready: signal(!school.startsWith('slow')),
        refusal: signal(undefined),
        release: () => open.delete(school),
      }
    },
  }
})

beforeEach(() => {
  vi.useFakeTimers()
  open.clear()
})

test('keeps the most recent subscriptions, and whatever is on display', () => {
  const subs = new SubscriptionManager(3, 60_000)
  const leave = subs.show(subs.subscribe('sklweb', 'A'))
  for (const school of ['B', 'C', 'B', 'D', 'E']) subs.subscribe('sklweb', school)
  // Asking for B again moves it behind C. E then makes four idle ones against a limit of three, so
  // C goes; A is on display and isn't counted.
  expect([...open]).toEqual(['A', 'B', 'D', 'E'])

  vi.advanceTimersByTime(61_000)
  subs.tidy()
  expect([...open]).toEqual(['A'])
  leave()
  // Leaving sets the time of asking anew, so A stays for another minute although it was subscribed
  // 61 seconds ago.
  expect([...open]).toEqual(['A'])
  vi.advanceTimersByTime(61_000)
  subs.tidy()
  expect([...open]).toEqual([])
})

test('a page waits for several at once, however much the page before it still shows', () => {
  const subs = new SubscriptionManager(1, 60_000)
  for (const school of ['A', 'B', 'C']) subs.show(subs.subscribe('sklweb', school))
  for (const school of ['slow class', 'slow school']) subs.subscribe('sklweb', school)
  vi.advanceTimersByTime(61_000)
  subs.tidy()
  expect([...open]).toEqual(['A', 'B', 'C', 'slow class', 'slow school'])
})

test('a page may need more than are kept otherwise, and all of them at once', async () => {
  const schools = Array.from({ length: 14 }, (_, i) => `S${i}`)
  const Page = () => schools.map(school => String(useSubscription('sklweb', school).ready))
  const page = document.createElement('div')
  await act(() => render(h(Page, {}), page))
  // Each is marked as shown while drawing, so none of the 14 counts towards the default limit of
  // 10.
  expect([...open]).toEqual(schools)

  // What stays on display when somebody signs out is no less needed then.
  Subs.clear()
  // Clearing emptied the manager, so this drawing gets new objects, and useMemo marks those as
  // shown.
  await act(() => render(h(Page, {}, 'drawn anew'), page))
  vi.advanceTimersByTime(3_600_000)
  Subs.tidy()
  expect([...open]).toEqual(schools)

  await act(() => render(null, page))
  Subs.tidy()
  // Leaving made all 14 recent, so only the limit applies: 14 - 10 = 4 are dropped.
  expect(open.size).toBe(10)
})
