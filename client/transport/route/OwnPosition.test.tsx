// @vitest-environment jsdom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'

vi.mock('socket.io-client', () => ({ io: () => ({ connected: true, on: () => {}, emit: () => {} }) }))
vi.mock('../../core/work/taps.ts', () => ({ lastTapped: () => 'Set my Current Position', tapAnswered: () => {} }))

const { account } = await import('../../core/service/connection.ts')
const { openPresses } = await import('../../core/service/press.ts')
const { OwnPosition } = await import('./OwnPosition.tsx')

test('a page that goes while the device looks for its position has left nothing unsent', async () => {
  // It never calls back, so the search for a position is still under way when the presses are
  // checked.
  const getCurrentPosition = vi.fn()
  vi.stubGlobal('navigator', { ...navigator, geolocation: { getCurrentPosition } })
  account.value = 'user-parent'
  await act(() => render(<OwnPosition held={undefined} />, document.body))
  await act(() => document.querySelector('button')!.click())
  await expect.poll(() => getCurrentPosition.mock.calls.length).toBe(1)
  expect(openPresses('user-parent')).toEqual([])
})
