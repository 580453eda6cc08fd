/*
 * Checks that names count as one person's by a single shared word, or by differing scripts, and
 * that an id short of its zeros is recognised.
 */
import { expect, test } from 'vitest'
import { droppedZeros, shareWord } from './whom.ts'

test.each([
  ['Rao, Asha', 'asha RAO', true],
  ['Isha Krishnan', 'Ishaan Krishnan', true],
  ['Advika V.', 'Advika Verma', true],
  ['आशा राव', 'Asha Rao', true],
  ['Bela Nair', 'Asha Rao', false],
])('%s beside the id of %s: %s', (said, owner, isSame) => {
  expect(shareWord(said, owner)).toBe(isSame)
})

test('an id that has lost its zeros is told from a new one', () => {
  // "12" matches once "00" is put before it; "13" matches with no run of zeros.
  const isThere = (id: string) => id === '0012'
  expect(droppedZeros('12', isThere)).toContain('12 seems to be 0012')
  expect(droppedZeros('13', isThere)).toBeUndefined()
})
