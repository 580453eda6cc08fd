import { studentCalled } from '../../../contract/people/names.ts'
import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { useAnswer, useNews } from '../../core/service/answers.ts'
import { Student, StudentOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/** The result sheet in context, and the student whom it names: never whoever else is in context. */
export function useOpenResult() {
  const asked = useSubscription('studentotherS', state.record)
  const found = StudentOther.findOne(state.record)
  const sheet = found?.msgType === 'Results' ? found : undefined
  useSubscription('studentone', sheet?.studentID)
  const student = Student.findOne(sheet?.studentID)
  return { asked, sheet, student, named: student && `${studentCalled(student)} (${student.studentID})` }
}

/** How the student stands in the class by this sheet; asked again when the sheet is issued anew. */
export function useStanding(sheet: StudentResultSheet) {
  const { resCls, reference, studentID: stdId, schoolId, classId, msgFrom, creationDate } = sheet
  const named = { resCls, reference, stdId, schoolId, classId, msgFrom }
  const standing = useAnswer('stdAnalytics', shows('marksAnalytics') ? named : undefined)
  useNews(standing, true, creationDate.getTime())
  return standing
}
