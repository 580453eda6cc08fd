import { management } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { type Context, granted, sharedClassesOf } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** Who has a part in a student's diary and reviews. A bus route keeps neither, and its driver sees none. */

export const teachesClass = ({ opensClass, store }: Context, classId: string | undefined) =>
  opensClass(classId, 'staff') && store.get(Classes, classId)?.typeOfClass !== 'BusRoute'

export const classTaught = (context: Context, classId: string) =>
  granted(teachesClass(context, classId) && context.store.get(Classes, classId))

/** What isn't for the family isn't for a teacher about the own child either. */
export const teachesStudent = (context: Context, studentId: string) =>
  !context.isOwnStudent(studentId) &&
  (context.is(management) || sharedClassesOf(context, studentId).some(each => each.type !== 'BusRoute'))

/** The student, for the family and the teachers. */
export const studentKnown = (context: Context, studentId: string) =>
  granted(
    (context.isOwnStudent(studentId) || teachesStudent(context, studentId)) && context.store.get(Students, studentId),
  )

/** The feature that a kind of record belongs to. */
export const featureOf = (msgType: string) =>
  ['InternalDiary', 'Review'].includes(msgType) ? 'reviews' : 'achievements'

export const familyReads = (context: Context, { studentID, msgType }: { studentID: string; msgType: string }) =>
  familyFinds(context, featureOf(msgType), studentID)
