// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { readOrder } from './HandOff.tsx'

// Valid JSON isn't enough: null, an array and a bare string must give undefined, just like broken
// or absent text.
test.each([
  ['{"order":"A1","amount":1200}', { order: 'A1', amount: 1200 }],
  [undefined, undefined],
  ['{"order":', undefined],
  ['null', undefined],
  ['[1]', undefined],
  ['"A1"', undefined],
])('an order that an address brings as %s is %o', (text, order) => {
  expect(readOrder(text)).toEqual(order)
})
