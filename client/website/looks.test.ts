/*
 * Checks that values typed by editors are either accepted in their exact form or dropped, and that
 * the ink picked for a text can be read on its ground.
 */
import { expect, test } from 'vitest'
import { contrast, inkOn, lengthOf, timeOf } from './looks.ts'

test.each([
  ['80vh', '80vh'],
  [' 12.5rem ', '12.5rem'],
  ['80vh; position: fixed', undefined],
  ['calc(100vh + 9999px)', undefined],
  ['-20px', undefined],
  ['tall', undefined],
  [undefined, undefined],
])('the height %j goes into the page as %j', (text, length) => expect(lengthOf(text)).toBe(length))

test.each([
  ['5s', 5000],
  ['800ms', 800],
  ['5', 0],
  ['5s infinite', 0],
  [undefined, 0],
])('the time %j is %i milliseconds', (text, time) => expect(timeOf(text)).toBe(time))

test('a text can be read on any colour, in its own colour where that can be', () => {
  const [white, yellow, blue] = [
    [255, 255, 255],
    [255, 230, 0],
    [0, 0, 160],
  ]
  expect(inkOn(white!, blue)).toBe(blue)
  expect(inkOn(white!, yellow)).not.toBe(yellow)
  // Each grey has an ink that passes: the contrasts of white and of black with one ground multiply
  // to 21, so the larger is at least about 4.58.
  for (let grey = 0; grey < 256; grey++) {
    const ground = [grey, grey, grey]
    expect(contrast(inkOn(ground, yellow), ground)).toBeGreaterThanOrEqual(4.5)
  }
})
