/*
 * Sets up Roster for the reviews of the class in context. It supplies the subscription and the
 * texts, and Roster picks the review panels and filter from 'reviews'.
 */
import { MessageSquareText } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Roster } from './Roster.tsx'

/**
 * A review also carries its thumb and an internal state, but Roster handles both from the record
 * itself, so nothing about them is passed here.
 */
export default function ClsReviewList() {
  return (
    <Roster
      of="reviews"
      asked={useSubscription('clsstudentotherReview', state.class)}
      title={`${formatcls(state.class)} - ${_('clsReviewList_1', 'Review and Feedback')}`}
      icon={MessageSquareText}
      lead={_('clsReviewList_2', 'Review and Feedback for Students in the Class')}
      none={_('clsReviewList_7', 'No Review records')}
    />
  )
}
