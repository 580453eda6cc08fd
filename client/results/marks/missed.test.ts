// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { zerosOf } from './missed.ts'

/**
 * The date returns in the expected message as 03-Dec-26.
 */
const test1 = { typeOfMark: 'Mark', observationDate: '2026-12-03' } as const
/**
 * The name doubles as the id, so 'Anna' in a list of absentees fits either. Without a third
 * argument stdInEx is undefined, which counts as included.
 */
const row = (stdName: string, mark: number, stdInEx?: 'Include' | 'Exclude') => ({
  stdId: stdName,
  stdName,
  mark,
  mark100: mark,
  stdInEx,
})

// An expected /^$/ means that nothing is said. In the case "one", Ben has 0 as well but wasn't
// absent, so only Anna is named.
test.each([
  ['nobody was absent', test1, [row('Anna', 0)], [], /^$/],
  ['she has a mark', test1, [row('Anna', 3)], ['Anna'], /^$/],
  ['she is left out', test1, [row('Anna', 0, 'Exclude')], ['Anna'], /^$/],
  ['only grades count', { ...test1, typeOfMark: 'Grade' } as const, [row('Anna', 0)], ['Anna'], /^$/],
  ['one', test1, [row('Anna', 0), row('Ben', 0)], ['Anna'], /^Anna was absent on 03-Dec-26 and would get 0/],
  ['two', test1, [row('Anna', 0, 'Include'), row('Ben', 0)], ['Anna', 'Ben'], /^Anna and Ben were absent/],
])('says who was absent and would get 0: %s', (_, of, marks, missed, said) => {
  expect(zerosOf(of, marks, missed)).toMatch(said)
})
