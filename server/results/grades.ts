import { rounded } from '../../contract/sums.ts'

/** The customary scale: a grade, the whole per cent from which it is given, and its points out of 10. */
export const scale = [
  { grade: 'A1', from: 91, points: 10 },
  { grade: 'A2', from: 81, points: 9 },
  { grade: 'B1', from: 71, points: 8 },
  { grade: 'B2', from: 61, points: 7 },
  { grade: 'C1', from: 51, points: 6 },
  { grade: 'C2', from: 41, points: 5 },
  { grade: 'D', from: 33, points: 4 },
  { grade: 'E', from: 0, points: 0 },
] as const

export function gradeOf(percent: number) {
  const whole = rounded(percent, 0)
  return scale.find(({ from }) => whole >= from) ?? scale[7]
}
