/*
 * Checks how `ticksOf` names slider positions, with and without labels.
 */
import { expect, test } from 'vitest'
import { ticksOf } from './question.ts'

// Five labels leave the sixth position as NA, while a sixth label takes its place.
test.each([
  ['5', 'Excellent,Good,Fair,Poor,Bad,Not used', 'Excellent Good Fair Poor Bad Not used'],
  ['5', 'Excellent,Good,Fair,Poor,Bad', 'Excellent Good Fair Poor Bad NA'],
  ['5', undefined, '0 1 2 3 4 NA'],
  ['6', '', '0 1 2 3 4 5 6 7 8 9 NA'],
  ['1', 'Yes,No', ''],
] as const)(
  'whoever leaves a slider of type %s with the labels %s alone gives no mark',
  (answerType, sliderLabel, said) => {
    expect(ticksOf({ answerType, sliderLabel }).join(' ')).toBe(said)
  },
)
