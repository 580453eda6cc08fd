import { studentCalled } from '../../../contract/people/names.ts'
import type { ClassStanding } from '../../../contract/results/analytics.ts'
import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { state } from '../../core/person/state.ts'
import { Student, StudentOther } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { groundLData } from '../../core/service/deviceStore.ts'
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

export const askStanding = ({ resCls, reference, studentID, schoolId, classId, msgFrom }: StudentResultSheet) =>
  call('stdAnalytics', { resCls, reference, stdId: studentID, schoolId, classId, msgFrom })

/** The device keeps answers under this type, each with the id of its sheet. */
export const standings = { type: 'stdanalytics' }

export const keptStanding = (sheet: StudentResultSheet): ClassStanding | undefined =>
  groundLData.findOne({ ...standings, id: sheet._id })?.data
