import { Students } from '../../contract/people/kinds.ts'
import { type Context, granted } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** Who looks after the student, and the family where it sees the attendance. */
export const followsStudent = (context: Context, studentId: string) =>
  context.opensStudent(studentId, 'staff') || familyFinds(context, 'attendance', studentId)

export const studentFollowed = (context: Context, studentId: string) =>
  granted(followsStudent(context, studentId) && context.store.get(Students, studentId))
