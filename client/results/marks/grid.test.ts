/*
 * Checks how the marks grid is filled, read back, checked and compared. Most tests build rows,
 * write cells into a SheetRows as pasting would, and then look at marksIn or gridProblem. Cells
 * are addressed from 0, so column 4 is the mark, 5 the grade and 6 whether it counts.
 */
import { expect, test } from 'vitest'
import { participations } from '../../../contract/results/records.ts'
import { SheetRows } from '../../kit/sheet/rows.ts'
import { blankRows, changesIn, gridColumns, gridProblem, joinedSince, marksIn } from './grid.ts'

const anna = { studentID: 'S1', studentName: 'Anna' }

test('the grid follows the register: roll numbers by size, and those without one last', () => {
  const students = ['10', undefined, '9', 'B2', '1', 'B10'].map(rollNo => ({ rollNo }))
  expect(blankRows(students).map(([, , rollNo]) => rollNo)).toEqual(['1', '9', '10', 'B2', 'B10', undefined])
})

test('who has joined since the test gets a row that counts once a mark or a grade is in it', () => {
  const marks = { stdId: 'S1', stdName: 'Anna', mark: 7, mark100: 70 }
  const students = ['S1', 'S2', 'S3', 'S4', 'S5'].map(studentID => ({ studentID }))
  const rows = joinedSince([marks], students)
  const grid = new SheetRows(gridColumns(['Include/Exclude', ['Include', 'Exclude']]), rows)
  // The rows are S2 to S5, so writing begins at S3 and S2 stays blank, which leaves it out of the
  // result. S3 counts although its mark is 0, since only an empty cell means that nothing was
  // said.
  grid.write({ row: 1, column: 4 }, [['0'], ['', 'B'], ['9', '', 'Exclude']])
  expect(marksIn(grid, { typeOfMark: 'Grade', maxMarks: 20 }).map(each => [each.stdId, each.stdInEx])).toEqual([
    ['S3', 'Include'],
    ['S4', 'Include'],
    ['S5', 'Exclude'],
  ])
})

// Case and spaces give way to a known choice, while an unknown word stays as typed and is reported
// with its row.
test.each([
  ['exclude', 'Exclude', undefined],
  ['Not Conducted', 'NotConducted', undefined],
  ['Absent', 'Absent', /Row 1, .*“Absent” is none of/],
])('a mark that is to be %j counts as such, or isn’t posted', (typed, read, problem) => {
  const grid = new SheetRows(gridColumns(['Include/Exclude', participations]), blankRows([{ studentID: 'S1' }]))
  grid.write({ row: 0, column: 6 }, [[typed]])
  expect(marksIn(grid, { maxMarks: 20 })[0]!.stdInEx).toBe(read)
  const found = gridProblem(grid, { maxMarks: 20 }, ['S1'])
  // Where no problem is expected, the && yields undefined, which is also what found?.stdMarks
  // gives when nothing is wrong.
  expect(found?.stdMarks).toEqual(problem && expect.stringMatching(problem))
})

// The empty mark becomes 0 only for who is left out or has a grade in a test of grades. Otherwise
// it stays empty and is refused.
test.each([
  ['Mark', 'AB', 'Include', /^Marks must be a number \(Anna\). Choose “Exclude”/],
  ['Mark', 'AB', 'Exclude', undefined],
  ['Grade', 'A', 'Include', undefined],
  ['Grade', '', 'Include', /^Marks must be a number/],
])('in a test of type %s, %j in place of a mark that is to %s is no 0', (typeOfMark, grade, counts, problem) => {
  const grid = new SheetRows(gridColumns(['Include/Exclude', participations]), blankRows([anna]))
  grid.write({ row: 0, column: 4 }, [['', grade, counts]])
  const found = gridProblem(grid, { typeOfMark, maxMarks: 20 }, ['S1'])
  expect(found?.stdMarks).toEqual(problem && expect.stringMatching(problem))
})

test('a teacher reads which stored marks give way to others, and what is new', () => {
  const row = (stdId: string, mark: number, more = {}) => ({
    stdId,
    stdName: `Child ${stdId}`,
    mark,
    mark100: 0,
    ...more,
  })
  const before = [row('1', 7), row('2', 0, { stdInEx: 'Include' }), row('3', 5, { markGrade: 'B' })]
  const missed = row('5', 0, { stdInEx: 'Exclude' })
  // Child 1 yields no change, as a missing stdInEx reads as 'Include'. Child 5 is new, so even its
  // 0 is listed, against an empty cell. The changes follow the order of this list.
  const after = [row('3', 5, { markGrade: '' }), row('2', 9), row('1', 7, { stdInEx: 'Include' }), row('4', 3), missed]
  expect(
    changesIn(before, after).map(({ column, about, ...cells }) => [column, about, ...Object.values(cells)]),
  ).toEqual([
    ['Grade', 'Child 3', 'B', ''],
    ['Marks', 'Child 2', 0, 9],
    ['Marks', 'Child 4', '', 3],
    ['Marks', 'Child 5', '', 0],
    ['Include/Exclude', 'Child 5', '', 'Exclude'],
  ])
})
