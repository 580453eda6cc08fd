import { expect, test, vi } from 'vitest'
import { slidePanel } from './slidePanel.ts'

test('shows the screen that was asked for last, and closes for good', () => {
  vi.useFakeTimers()
  expect(slidePanel.showPanel('userProfile')).toBe(false)
  const leave = slidePanel.host()

  slidePanel.showPanel('todoInfo', { id: 'one' })
  slidePanel.showPanel('roleSelectCls')
  vi.advanceTimersByTime(200)
  expect([slidePanel.screen.value, slidePanel.data.value, slidePanel.inView.value]).toEqual([
    'roleSelectCls',
    { id: 'one' },
    true,
  ])

  // Closed before it has slid in, it must not come after all.
  slidePanel.showPanel('userProfile')
  slidePanel.closePanel()
  vi.advanceTimersByTime(200)
  expect([slidePanel.screen.value, slidePanel.inView.value]).toEqual([undefined, false])

  // Opened again while it closes, it stays.
  slidePanel.closePanel()
  slidePanel.showPanel('userProfile')
  vi.advanceTimersByTime(200)
  expect([slidePanel.screen.value, slidePanel.inView.value]).toEqual(['userProfile', true])
  leave()
})
