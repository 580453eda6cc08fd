import { expect, test } from 'vitest'
import { blankRows } from './grid.ts'

test('the grid follows the register: roll numbers by size, and those without one last', () => {
  const students = ['10', undefined, '9', 'B2', '1', 'B10'].map(rollNo => ({ rollNo }))
  expect(blankRows(students).map(([, , rollNo]) => rollNo)).toEqual(['1', '9', '10', 'B2', 'B10', undefined])
})
