// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'

/**
 * It never calls an answer back, so whatever is said stays unanswered.
 */
const emit = vi.hoisted(() => vi.fn())
vi.mock('socket.io-client', () => ({ io: () => ({ connected: true, on: () => {}, emit }) }))
vi.mock('../work/taps.ts', () => ({ lastTapped: () => 'Send' }))

const { Notifications } = await import('./caches.ts')
const { beginTask, openPresses } = await import('./press.ts')

test('what a page notes by itself is no part of a press that still waits for its photos', async () => {
  beginTask({ entries: [], person: 'parent', isShownFirst: false, inParts: false })
  void Notifications.note('notice', { set: { read: true } })
  await vi.waitFor(() => expect(emit).toHaveBeenCalled(), 5000)
  // Had the note counted as part of the task, pressed would have set hasLeft on it, and this would
  // be true.
  expect(openPresses('parent')).toMatchObject([{ control: 'Send', hasLeft: false }])
})
