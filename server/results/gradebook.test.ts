/*
 * Sets up class 8 of a sample school with two elective languages and five final tests, changes the
 * first student's elective as the principal, and compares the marks that `coursesOf` counts with
 * those expected. A second test gives `figureOf` plain numbers and needs no store.
 */
import { expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, today } from '../../contract/days.ts'
import type { Meant } from '../../contract/meant.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import type { ClassResults } from '../../contract/results/records.ts'
import { sampleSchool } from '../testing.ts'
import { coursesOf } from './gradebook.ts'
import { figureOf } from './ranking.ts'

/**
 * Both cases below work on this one store, so each must first put the class and its sheets back.
 */
const { store, as, classNamed } = sampleSchool()

/** Each grid lists the whole class: a 0 may be a mark, or stand for nothing. */
const tests: [day: number, subId: string, mark: number][] = [
  [-9, 'SAN', 80],
  [-8, 'SAN', 0],
  [-7, 'FRE', 0],
  [0, 'SAN', 0],
  [0, 'FRE', 70],
]

// The change happens today. As a change, the earlier tests stay with SAN (80 and 0) and only
// today's 70 counts in FRE. As a slip, FRE holds for the earlier days too: its 0 now counts and
// the zeros in SAN drop out, while the 80 remains, since it can only be a real mark.
test.each<[Meant, Record<string, number[]>]>([
  ['change', { SAN: [80, 0], FRE: [70] }],
  ['slip', { SAN: [80], FRE: [0, 70] }],
])('of a child with another elective since today, by a %s, these tests count', async (meant, expected) => {
  const { _id } = classNamed('8')
  const { formerElectives, ...line } = classNamed('8').studentList![0]!
  const subject = { subjectCategory: 'Languages', elective: true, assessmentType: 'sub', teacherId: '' }
  const subList = ['SAN', 'FRE'].map(subId => ({ ...subject, subId, subject: subId }))
  await store.change(() => {
    store.withoutRules.update(Classes, _id, { set: { subList, studentList: [{ ...line, electives: ['SAN'] }] } })
    // Sheets left by the case before would be counted along with the new ones.
    for (const { _id: id } of store.find(MarkSheets, { classId: _id })) store.withoutRules.remove(MarkSheets, id)
    for (const [day, subId, mark] of tests)
      store.withoutRules.put(MarkSheets, {
        schoolId: 'GRN',
        classId: _id,
        termId: 'UT1',
        subId,
        subject: subId,
        maxMarks: 100,
        status: 'Final',
        observationDate: addDays(today(), day),
        stdMarks: [{ stdId: line.studentID, stdName: '', mark, mark100: mark }],
      } as unknown as ClassResults)
  })
  const studentList = [{ ...classNamed('8').studentList![0]!, electives: ['FRE'] }]
  await (await as('principal')).update('Classyear', _id, { set: { studentList } }, undefined, meant)
  const marks = coursesOf(store, classNamed('8')).map(course => [
    course.subId,
    course.outcomes.get(line.studentID!)?.counted.map(({ row }) => row.mark),
  ])
  expect(Object.fromEntries(marks)).toEqual(expected)
})

test('students with equal marks have equal figures, though no mark of 30 is a round share of 100', () => {
  // Each row adds up to 107 of 150, which is 71.33. Averaging percentages already rounded to two
  // places would give the first row 71.34 and so part equal students.
  const figures = [
    [26, 17, 23, 23, 18],
    [21, 27, 12, 25, 22],
    [13, 27, 26, 20, 21],
  ].map(marks =>
    figureOf(
      marks.map((mark, at) => ({ student: 'S1', subject: `${at}`, mark, max: 30, missedBy: new Set<string>() })),
    ),
  )
  expect(figures).toEqual([71.33, 71.33, 71.33])
})
