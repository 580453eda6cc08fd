/*
 * Checks `unmarkedIn` with one class and one set of rows, run once for a test of marks and once
 * for a test of grades. Each row is named after its case, so the expected names tell which rule
 * failed.
 */
import { expect, test } from 'vitest'
import { dateOf } from '../days.ts'
import { unmarkedIn } from './marks.ts'

test.each([
  ['Mark', ['Skipped', 'Zero but graded']],
  ['Grade', ['Skipped', 'Marked in a test of grades']],
] as const)('before a test of type %s is final, it names who counts with nothing', (typeOfMark, unmarked) => {
  const row = (stdName: string, given: object) => ({ stdId: stdName, stdName, mark: 0, mark100: 0, ...given })
  // Only "Skipped" and the last row are to be named. The last has a value of the wrong sort: grade
  // "E" with mark 0, or mark 7 without a grade.
  const rows = [
    row('Skipped', {}),
    row('Left out', { stdInEx: 'Exclude' }),
    row('Of another elective', {}),
    row('Not yet there', {}),
    row('Both', { mark: 7, markGrade: 'B' }),
    typeOfMark === 'Mark' ? row('Zero but graded', { markGrade: 'E' }) : row('Marked in a test of grades', { mark: 7 }),
  ]
  const subject = { subject: 'Sanskrit', subjectCategory: '', assessmentType: 'test', elective: true, teacherId: '' }
  const aClass = {
    subList: ['SAN', 'FRE'].map(subId => ({ ...subject, subId })),
    studentList: [
      { studentID: 'Of another elective', electives: ['FRE'] },
      { studentID: 'Not yet there', doj: dateOf('2026-10-02') },
    ],
  }
  const found = unmarkedIn(aClass, { subId: 'SAN', observationDate: '2026-10-01', typeOfMark }, rows)
  expect(found.map(each => each.stdName)).toEqual(unmarked)
})
