import { useEffect, useRef } from 'preact/hooks'
import { type Day, dateOf } from '../../../contract/days.ts'
import { state } from '../../core/person/state.ts'
import { type Answered, useAnswer } from '../../core/service/answers.ts'
import { ClassOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'

/**
 * Asks again when the records that an answer was made of are no longer those that arrived: what somebody records elsewhere
 * shows here at once. The stamp tells one state of these records from another.
 */
export function useNews(answer: Answered<unknown>, arrived: boolean, stamp: unknown) {
  const seen = useRef<{ stamp: unknown }>(undefined)
  useEffect(() => {
    if (!arrived) return
    if (seen.current && seen.current.stamp !== stamp) answer.again()
    seen.current = { stamp }
  }, [arrived, stamp])
}

/** Who of the class in context is away on that day, as its attendance is taken and corrected. */
export function useClassDay(day: Day) {
  const { ready } = useSubscription('abscls', state.class)
  const answer = useAnswer('absCheckToday', state.school, state.class, dateOf(day))
  const newest = ClassOther.findOne({ type: 'Absence', classId: state.class }, { sort: { takenAt: -1 } })
  useNews(answer, ready, newest?.takenAt.getTime())
  return answer
}
