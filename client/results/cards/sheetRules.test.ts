/*
 * Checks the rules for lines, totals and remarks on small grids built by one helper. The cases fix
 * which words are left out of a total, which ones spoil it, and which of two remarks with the same
 * id is kept.
 */
import { expect, test } from 'vitest'
import type { Remark, TermGrid } from '../../../contract/results/resultSheets.ts'
import { linesOf, remarksBySubject, totalsOf } from './sheetRules.ts'

/**
 * One row per mark, each out of 50, in a single term. Index 0 of mark and max holds the subject,
 * so the term's figures start at index 1.
 */
const grid = (marks: (string | number)[], remark: Remark[] = []): TermGrid => ({
  section: '',
  term: ['T1'],
  termdesc: ['Term 1'],
  data: marks.map(mark => ({ mark: ['Subject', mark], max: ['Subject', 50], remark })),
})

// A word that is left out takes its maximum along: 40 with 'Ex' is 40/50, not 40/100. The text
// '40' is no number and so gives NA.
test.each([
  [[40, 'Ex'], '40/50'],
  [[40, '-'], '40/50'],
  [[0.1, 0.2, 12], '12.3/150'],
  [[40, 'AB', 30], 'NA'],
  [['40'], 'NA'],
  [['Ex', 'Ex'], '0/0'],
  [[], '0/0'],
])('the marks %j total %s', (marks, total) => {
  expect(totalsOf(grid(marks))).toEqual(['Total', total])
})

test('marks say what they are out of where that differs within their column', () => {
  const alike = grid([40, 'Ex'])
  const differing = { ...alike, data: [...alike.data, { mark: ['Art', 9], max: ['Art', 10], remark: [] }] }
  expect([alike, differing].map(each => linesOf(each).map(line => line[1]))).toEqual([
    [40, 'Ex'],
    ['40/50', 'Ex', '9/10'],
  ])
})

test('a section without terms has nothing to total', () => {
  expect(totalsOf({ ...grid([40]), term: undefined })).toEqual(['Total'])
})

test('remarks show once, under their subject, from whichever section', () => {
  const said = (id: string, subject: string, remark: string) => ({
    id,
    subId: subject,
    subject,
    termId: 'T1',
    teacherName: 'Asha',
    remark,
  })
  // The id 'a' comes twice. The later text wins but keeps the earlier place, so 'Late' stands
  // before 'Reads well' and English before Art.
  const first = grid([1, 2], [said('a', 'English', 'Early'), said('b', 'Art', 'Bold')])
  const second = grid([3], [said('c', 'English', 'Reads well'), said('a', 'English', 'Late')])
  expect(remarksBySubject([first, second])).toEqual([
    { subject: 'English', lines: ['T1 - Asha: Late', 'T1 - Asha: Reads well'] },
    { subject: 'Art', lines: ['T1 - Asha: Bold'] },
  ])
})
