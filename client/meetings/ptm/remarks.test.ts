/*
 * Checks that a teacher's edit, made from a list that colleagues have changed since, neither loses
 * their remarks nor brings back removed ones. Each row goes through merged, withOwnRemarks and
 * applyChange in turn.
 */
import { expect, test } from 'vitest'
import { applyChange, type Change } from '../../../contract/change.ts'
import { merged } from '../../../contract/merged.ts'
import { withOwnRemarks } from './remarks.ts'

/**
 * Each letter becomes one remark by the same teacher: 'ab' gives a and b, both of E1.
 */
const list = (letters: string) => [...letters].map(remark => ({ teacherID: 'E1', remark }))

test.each([
  { deed: 'adds one', seen: 'a', own: 'ab', latest: 'ax', stored: 'axb' },
  { deed: 'adds two', seen: 'a', own: 'abc', latest: 'ax', stored: 'abcx' },
  { deed: 'removes the middle one', seen: 'abc', own: 'ac', latest: 'abcx', stored: 'acx' },
  { deed: 'removes the last one there was', seen: 'a', own: '', latest: 'ax', stored: 'x' },
  { deed: 'rewrites one while another is removed', seen: 'ab', own: 'cb', latest: 'a', stored: 'c' },
])('whoever $deed leaves the work of colleagues alone', ({ seen, own, latest, stored }) => {
  // One added remark goes in by addToSet, behind the latest ones (axb). Two are stored as the
  // merged list (abcx).
  const change = withOwnRemarks({ set: { teach: merged(list(seen), list(own), list(latest)) } }, list(latest))
  expect(applyChange({ teach: list(latest) }, change as Change).teach).toEqual(list(stored))
})
