import { membershipsWith } from '../../contract/access.ts'
import { CheckUps } from '../../contract/health/kinds.ts'
import { type Needs, needsOf } from '../../contract/health/needs.ts'
import { carers } from '../../contract/health/roles.ts'
import type { Student } from '../../contract/people/student.ts'
import { groupBy } from '../../contract/sums.ts'
import { type Context, once } from '../core/rights/access.ts'
import { familyFinds } from '../core/rights/features.ts'

/** Gone through once, however long the list of students is. */
const findings = once(({ store }) => groupBy(store.find(CheckUps, { aler: { $gt: '' } }), each => each.studentID))

/**
 * What the asker may know of a student's needs, as it is now: who reads it may have to give a medicine. The family knows of
 * the check-ups that it was shown, and staff who don't work with the child only whether there are any needs.
 */
export function needsFor(context: Context, student: Student): Needs {
  const found = findings(context).get(student._id) ?? []
  if (context.is(carers) || membershipsWith(context.asker.role, student).length > 0) return needsOf(student, found)
  if (!context.isOwnStudent(student._id)) return { any: needsOf(student, found).any }
  const isOpen = familyFinds(context, 'health', student._id)
  return needsOf(
    student,
    found.filter(each => isOpen && each.showHide),
  )
}
