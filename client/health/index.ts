import { needsOf } from '../../contract/health/needs.ts'
import type { Student } from '../../contract/people/student.ts'
import { withheld } from '../../contract/words.ts'
import { StudentOther } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'

/** What is known of a student's needs and allergies, as far as the check-ups have arrived. */
export const needsNow = (of: Partial<Student> = {}) =>
  needsOf(of, StudentOther.find({ msgType: 'MedicalDiary', studentID: of._id }))

/** What a student's page says of them. Whoever isn't told of the check-ups is told no "No" either. */
export function useNeeds(of: Student | undefined) {
  const { ready, error } = useSubscription('studentotherMed', of?._id)
  const { any, details } = needsNow(of)
  const none = error === undefined ? ready && 'No' : withheld
  return { any: any ? 'Yes' : none, details: details || none }
}
