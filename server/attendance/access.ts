import { type Context, Refused } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** Who looks after the student, and the family where it sees the attendance. */
export const followsStudent = (context: Context, studentId: string) =>
  context.opensStudent(studentId, 'staff') || familyFinds(context, 'attendance', studentId)

export function studentFollowed(context: Context, studentId: string) {
  if (!followsStudent(context, studentId)) throw new Refused()
  return context.studentOf(studentId)
}
