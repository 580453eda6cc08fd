/*
 * Pins down the edges of grouping and rounding: order of keys, empty groups, missing figures,
 * division by nothing, and halves.
 */
import { expect, it } from 'vitest'
import { average, countBy, rounded, share } from './sums.ts'

it('counts the keys that were asked for first, also without anything in them', () => {
  const counts = countBy(['Mar', 'Apr', 'Jan', 'Mar'], month => month, ['Jan', 'Feb', 'Mar'])
  expect([...counts].join(' ')).toBe('Jan,1 Feb,0 Mar,2 Apr,1')
})

it('takes nothing for a zero', () => {
  expect([average([1, undefined, 2], each => each), average([], each => each)]).toEqual([1.5, undefined])
  expect([share(1, 3), share(0, 4), share(0, 0)]).toEqual([33.33, 0, undefined])
})

it('rounds halves as people do', () => {
  // 1.005 * 100 comes out just under 100.5 and must still give 1.01; the last must be 0, not -0.
  expect([rounded(1.005), rounded(-2.5, 0), rounded(-0.001)]).toEqual([1.01, -3, 0])
})
