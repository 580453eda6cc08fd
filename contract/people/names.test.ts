/*
 * Pins the fallbacks by which a student or a subject without a name is still called something.
 */
import { expect, test } from 'vitest'
import { studentCalled, subjectCalled, subjectChoice } from './names.ts'

test('nobody and nothing is called "undefined"', () => {
  // A name of blanks counts as none, so the number follows.
  expect([{ studentName: 'Diya' }, { studentName: ' ', studentID: 'S1' }, {}].map(studentCalled)).toEqual([
    'Diya',
    'Student S1',
    'Student',
  ])
  expect([{ subject: 'Art', code: 'ART' }, { subId: 'ART' }, { code: 'ART' }].map(subjectCalled)).toEqual([
    'Art',
    'ART',
    'ART',
  ])
  expect(subjectChoice({ subId: 'ART' })).toBe('ART')
})
