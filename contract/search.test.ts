/*
 * Pins down what `search` finds and in which order, and how `select` sorts, on small lists in
 * memory. The cases cover matching and the limits by school and status, then the order of classes,
 * paging and sorting by name.
 */
import { expect, test } from 'vitest'
import { select } from './query.ts'
import { search } from './search.ts'

/**
 * "OWN-1" shares its number, first name and active status with "GRN-1", so only the school can
 * keep it out of the hits. "GRN-2" differs by being inactive.
 */
const students = [
  {
    _id: 'GRN-1',
    schoolID: 'GRN',
    studentID: '1',
    studentName: 'Aarav Menon',
    status: true,
    contact: [{ name: 'Deepa' }],
  },
  { _id: 'GRN-2', schoolID: 'GRN', studentID: '2', studentName: 'Zoya', status: false },
  { _id: 'OWN-1', schoolID: 'OWN', studentID: '1', studentName: 'Aarav', status: true },
]
const ids = (text: string, props = {}, school?: string) =>
  search('StudentIndex', students, text, props, school).hits.map(student => student._id)

test('finds in any field, also within lists, only active students and only of the asker’s school', () => {
  expect(ids('AARAV', {}, 'GRN')).toEqual(['GRN-1'])
  expect(ids('deepa', {}, 'GRN')).toEqual(['GRN-1'])
  expect(ids('', {}, 'GRN')).toEqual(['GRN-1'])
  expect(ids('', { status: 'all' }, 'GRN')).toEqual(['GRN-1', 'GRN-2'])
  // Without a school there are no hits at all, rather than those of every school.
  expect(ids('aarav')).toEqual([])
  // What people type is no pattern.
  expect(ids('.*', {}, 'GRN')).toEqual([])
})

test.each(['5-A', '5a', '5 a', 'Class 5-A'])('"%s" finds class 5 A and 5-A, not 15-B', typed => {
  const classes = ['Class 5 A', 'Class 5-A', 'Class 15-B'].map(classDescription => ({
    classDescription,
    schoolID: 'GRN',
  }))
  const { hits } = search('ClassIndex', classes, typed, { status: true }, 'GRN')
  expect(hits).toEqual(classes.slice(0, 2))
})

test('classes stand as people count them, those of the running year first', () => {
  // Sorted as plain text, "10-A" would come before "2-A". The class of 2026 comes last although
  // its number is the lowest, since the running year goes before the number.
  const ids = ['GRN-2026-1-A', 'GRN-2027-10-A', 'GRN-2027-2-A']
  const classes = ids.map(_id => ({ _id, schoolID: 'GRN', status: true, year: _id.split('-')[1] }))
  const { hits } = search('ClassIndex', classes, '', { running: '2027' }, 'GRN')
  expect(hits.map(each => each._id)).toEqual(['GRN-2027-2-A', 'GRN-2027-10-A', 'GRN-2026-1-A'])
})

test('a page that no longer exists becomes the last one that does', () => {
  // Pages count from 0 and hold 20 hits: 45 students fill pages 0 and 1 and leave five, "40" to
  // "44", on page 2. Asking for page 7 therefore answers page 2 of 3.
  const many = Array.from({ length: 45 }, (_, id) => ({ schoolID: 'GRN', studentID: `${id}`, status: true }))
  const { hits, page, pages } = search('StudentIndex', many, '', { page: 7 }, 'GRN')
  expect([hits.map(student => student.studentID), page, pages]).toEqual([['40', '41', '42', '43', '44'], 2, 3])
})

test('sorts as people do', () => {
  const classes = ['10-A', '2-B', undefined, '2-a'].map(name => ({ name }))
  // A missing name comes first, 2 stands before 10, and "2-a" goes before "2-B", where a
  // comparison by character codes would put the capital first.
  expect(select(classes, {}, { sort: { name: 1 } }).map(one => one.name)).toEqual([undefined, '2-a', '2-B', '10-A'])
})
