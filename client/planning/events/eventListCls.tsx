/*
 * Lists the coming events of the class in context and adds new ones to it.
 */
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { EventCards } from './EventCards.tsx'
import { AddEvent } from './EventForm.tsx'

export default function EventListCls() {
  // One class id drives the subscription, the search and the form, so an added event belongs to
  // this list.
  const classId = state.class
  const events = useSubscription('eventsub', classId)
  return (
    <Page
      title={_('eventListCls_1', 'Events List')}
      classMenu
      about={formatcls(classId)}
      actions={<AddEvent classId={classId} />}
    >
      <EventCards of={{ eventFor: classId }} asked={events} />
    </Page>
  )
}
