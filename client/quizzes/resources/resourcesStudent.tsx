/*
 * Lists the resources given to the student in context. The selector looks for numberIn of the id,
 * the same form in which PersonalResource stores it.
 */
import { studentCalled } from '../../../contract/people/names.ts'
import { numberIn } from '../../../contract/quizzes/resources.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { ResourceList } from './ResourceList.tsx'

export default function ResourcesStudent() {
  // The first brings the student's record for the name under the title, the second the resources.
  const asked = [useSubscription('studentone', state.student), useSubscription('resList', 'student', state.student)]
  return (
    <ResourceList
      about={studentCalled(Student.findOne(state.student) ?? {})}
      of={{ rType: 'student', typeIdStudent: numberIn(state.student ?? '') }}
      asked={asked}
      add="loadResourceStudent"
    />
  )
}
