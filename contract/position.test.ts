/*
 * Pins how positions are parsed, written and measured, including text that has to give undefined.
 */
import { expect, test } from 'vitest'
import { kilometresBetween, readPosition, writePosition } from './position.ts'

// Parsing stops at the first odd character, so "-12.5N" gives -12.5, and a third part is dropped.
test.each([
  ['12.5,77.25', [12.5, 77.25]],
  [' 12.5, 77.25 ', [12.5, 77.25]],
  ['-12.5N,77.25E,900', [-12.5, 77.25]],
  ['0,0', [0, 0]],
  ['12.5', undefined],
  ['abc,77.25', undefined],
  ['77.25,212.5', undefined],
  ['', undefined],
  [undefined, undefined],
])('%s is read as %s', (text, position) => {
  expect(readPosition(text)).toEqual(position)
})

test('a position is written as it is read', () => {
  expect(writePosition([12.97161234, -77.5])).toBe('12.971612,-77.5')
})

test('a degree of the way is 60 times 1.1515 miles, and a place is no way from itself', () => {
  // In metres, two decimals check to half a centimetre.
  expect(1000 * kilometresBetween([18, 73], [19, 73])).toBeCloseTo(111_189.58, 2)
  expect(kilometresBetween([18.5204, 73.8567], [18.5204, 73.8567])).toBe(0)
})
