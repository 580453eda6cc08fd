/*
 * What is typed finds a name whatever its accents, apostrophes or capitals, but marks in other
 * scripts still count.
 */
import { expect, test } from 'vitest'
import { loosely, unaccented } from './words.ts'

test.each([
  ['D’Souza', "Ahana D'Souza", true],
  ["o'brien", 'Liam O’Brien', true],
  ['dsouza', "Ahana D'Souza", true],
  ['jose', 'José', true],
  ['JOSÉ', 'Jose\u0301', true],
  ['nguyen', 'Nguyễn', true],
  ['\u095bोया', '\u091c\u093cोया', true],
  ['जोया', '\u091c\u093cोया', false],
  ['की', 'कि', false],
  ['ガ', 'カ', false],
])('%s finds %s: %s', (typed, name, isFound) => {
  // Only the name needs unaccenting here: `loosely` does it to the typed text itself.
  expect(loosely(typed).test(unaccented(name))).toBe(isFound)
})
