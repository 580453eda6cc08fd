import { type Day, dateOf } from '../../../contract/days.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer, useNews } from '../../core/service/answers.ts'
import { ClassOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/** Who of the class in context is away on that day, as its attendance is taken and corrected. */
export function useClassDay(day: Day) {
  const { ready } = useSubscription('abscls', state.class)
  const answer = useAnswer('absCheckToday', state.school, state.class, dateOf(day))
  const taken = ClassOther.find({ type: 'Absence', classId: state.class, createdDt: dateOf(day) })
  useNews(answer, ready, taken.map(each => each.takenAt.getTime()).join())
  return answer
}
