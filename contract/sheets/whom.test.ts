import { expect, test } from 'vitest'
import { droppedZeros, isOfAnother, likeness, mayBeSame } from './whom.ts'

const school = new Set(['asha rao', 'anil rao', 'asha devi rao'])

test.each([
  ['Asha Rao', false],
  ['RAO, Asha', false],
  ['A. Rao', false],
  ['Asha K. Rao', false],
  ['Ashaa Rao', false],
  ['आशा राव', false],
  ['', false],
  ['Anil Rao', true],
  ['Asha Devi Rao', true],
  ['Zoya Khan', true],
  ['Anyl Rao', true],
  ['Devi R', true],
  ['Zoya R', true],
  ['9848022338', true],
])('beside the id of Asha Rao, %j is another’s name: %j', (name, isAnothers) => {
  expect(isOfAnother(name, 'Asha Rao', () => school)).toBe(isAnothers)
})

test.each([
  ['Mohd Imran Khan', 'Mohammed Imran Khan', 1],
  ['Laxmi Iyer', 'Lakshmi Iyer', 1],
  ['Diya Kumar', 'Aarav Kumar', 0.5],
  ['Diya', 'Aarav Kumar', 0],
])('%j and %j have %d of their words alike', (one, other, share) => expect(likeness(one, other)).toBe(share))

test.each([
  ['Arun Mehta', 'Arun Kumar', true],
  ['C. Iyer', 'Chitra Iyer', true],
  ['Iyer Chitra', 'Chitra Menon', true],
  ['Aarav Krishnan', 'Diya Krishnan', false],
  ['K. Aarav', 'K. Ishaan', false],
])('%j and %j may be one person’s: %j', (one, other, may) => expect(mayBeSame(one, other)).toBe(may))

test('a number that has lost its zeros is told from one that never had any', () => {
  const isThere = (id: string) => ['0012', 'A07'].includes(id)
  expect(['12', '012', '13', '7'].map(id => !!droppedZeros(id, isThere))).toEqual([true, true, false, false])
})
