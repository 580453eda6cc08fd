/*
 * Lists a student's latest records of one kind by pairing a subscription with a query on the
 * StudentAppr cache. The subscription asks for the records, the query picks those to show, and
 * GivenList draws them. The two are linked only through the props, so a caller has to name a
 * subscription that delivers the `msgType` it asks for.
 */
import type { ComponentChildren } from 'preact'
import type { Appraisal } from '../../../contract/diary/appraisals.ts'
import { state } from '../../core/person/state.ts'
import { StudentAppr } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Arrived } from '../../kit/states.tsx'
import { GivenList } from './GivenParts.tsx'

/**
 * Apart from `msgType` and `by`, the props go to GivenList untouched.
 */
interface Props {
  /**
   * Filters the cache, which may hold records of other kinds and students too.
   */
  msgType: Appraisal['msgType']
  /**
   * Name of the subscription. The template allows exactly `studentotherApprA`, `studentotherApprB`
   * and `studentotherApprR` besides `awardsStd`.
   */
  by: 'awardsStd' | `studentotherAppr${'A' | 'B' | 'R'}`
  title: string
  action?: ComponentChildren
}

/** The last ten of a kind that the student in context was given. */
export function Newest({ msgType, by, ...list }: Props) {
  // Its result is used just for the empty state; the records themselves come from the cache.
  const asked = useSubscription(by, state.student)
  return (
    <GivenList
      {...list}
      of={StudentAppr.find({ studentID: state.student, msgType }, { sort: { creationDate: -1 }, limit: 10 })}
      empty={
        <Arrived of={asked} rows={1}>
          {_('noData', 'No Data available')}
        </Arrived>
      }
    />
  )
}
