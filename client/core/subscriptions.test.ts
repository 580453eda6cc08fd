// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { SubscriptionManager } from './subscriptions.ts'

/**
 * Holds the schools whose mocked subscription is open: subscribe adds one and its release takes it
 * out, so the set shows what the manager still keeps.
 */
const open = new Set<string>()
vi.mock('./connection.ts', async () => {
  const { signal } = await import('@preact/signals')
  return {
    account: signal(null),
    keepDocuments: () => {},
    subscribe: (_name: string, school: string) => {
      open.add(school)
      return { ready: signal(true), release: () => open.delete(school) }
    },
  }
})

beforeEach(() => {
  vi.useFakeTimers()
  open.clear()
})

test('keeps the most recent subscriptions, and whatever is on display', () => {
  const subs = new SubscriptionManager(3, 60_000)
  subs.subscribe('sklweb', 'A')
  const leave = subs.show('sklweb', ['A'])
  // Three places for five schools: A is the oldest but on display, so B and C give way to D and E.
  for (const school of ['B', 'C', 'B', 'D', 'E']) subs.subscribe('sklweb', school)
  expect([...open]).toEqual(['A', 'D', 'E'])

  vi.advanceTimersByTime(61_000)
  subs.tidy()
  expect([...open]).toEqual(['A'])
  leave()
  // Leaving the display closes nothing by itself; A goes only at a tidy after its 60 seconds have
  // passed.
  expect([...open]).toEqual(['A'])
  vi.advanceTimersByTime(61_000)
  subs.tidy()
  expect([...open]).toEqual([])
})
