/*
 * Lists the coming events of the whole school, with a button to add one and a link for loading
 * them from Excel.
 */
import { CalendarCog } from 'lucide-preact'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Page } from '../../kit/Page.tsx'
import { EventCards } from './EventCards.tsx'
import { AddEvent } from './EventForm.tsx'

/** The events of the school and of all its classes. */
export default function EventList() {
  // Subscribed without a class, unlike the class's list; the selector below then narrows the cache
  // to this school.
  const events = useSubscription('eventsub')
  return (
    <Page
      title={_('eventListCls_1', 'Events List')}
      icon={CalendarCog}
      wide
      actions={
        <>
          <AddEvent />
          <a class="btn btn-soft" href="/eventsL">
            Load in Excel format
          </a>
        </>
      }
    >
      <EventCards of={{ eventSchool: state.school }} asked={events} />
    </Page>
  )
}
