import { subjectCalled } from '../../../contract/people/names.ts'
import type { ClassResults as MarkSheet } from '../../../contract/results/records.ts'
import { ClassResults } from '../../core/service/caches.ts'

export const testCalled = (of: MarkSheet) => `${of.termId} - ${subjectCalled(of)} ${of.description}`

/** Names the tests that a report of a class is without for as long as nobody makes them final. */
export function Drafts({ of: classId, terms }: { of: string; terms?: string[] }) {
  const left = ClassResults.find({ classId, status: 'Draft', ...(terms && { termId: { $in: terms } }) })
  return left.length ? (
    <p class="alert alert-warning alert-soft" role="note">
      Not final yet, and so left out: {left.map(each => `${testCalled(each)} (${each.teacherName})`).join('; ')}
    </p>
  ) : null
}
