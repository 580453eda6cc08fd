import { CheckUps } from '../../contract/health/kinds.ts'
import { needsOf } from '../../contract/health/needs.ts'
import type { CheckUp } from '../../contract/health/records.ts'
import type { Student } from '../../contract/people/student.ts'
import type { Records } from '../core/records/store.ts'

/** Whoever may not know of every check-up says which count. */
export const knownNeeds = (store: Records, student: Student, counts: (checkUp: CheckUp) => boolean = () => true) =>
  needsOf(student, store.find(CheckUps, { studentID: student._id }).filter(counts))
