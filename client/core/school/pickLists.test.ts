// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { isFresh } from './pickLists.ts'

let dt: Date | undefined
vi.mock('../service/deviceStore.ts', () => ({ groundLData: { findOne: () => ({ dt }) } }))

// A time one day ahead differs from now by -1440 minutes, which is below 1, so only the comparison
// with Date.now() keeps it from counting as fresh.
test.each([
  ['half a minute ago', -30_000, true],
  ['this morning', -3_600_000, false],
  ['while the clock was a day ahead', 86_400_000, false],
])('of a list that came %s it is known whether to ask anew', (_, ago, fresh) => {
  dt = new Date(Date.now() + ago)
  expect(isFresh('stdlist')).toBe(fresh)
})
