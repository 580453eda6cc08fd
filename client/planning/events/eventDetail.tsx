/*
 * Shows one event in full, with buttons to edit or delete it for those who may. Two subscriptions
 * can bring the event, and it is then looked up in the EventList cache under state.record,
 * whichever of them delivered it. While it is not found, NotThere gets both subscriptions.
 */
import { CalendarCog } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import type { CalendarEvent } from '../../../contract/planning/events.ts'
import { yesOrNo } from '../../../contract/words.ts'
import { backToList } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { EventList } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { mayChange } from './changing.ts'
import { daysOf, targetsOf } from './EventCards.tsx'
import { EditEvent } from './EventForm.tsx'

export default function EventDetail() {
  // The second has those that are over, too.
  const events = [useSubscription('eventsub'), useSubscription('eventsAll', state.class ?? [])]
  const event = EventList.findOne(state.record)
  // Without an event there are no actions. With one, mayChange asks for management, or for a
  // person who serves every target of the event; serving one of two classes is not enough.
  const actions = event && mayChange(event) && (
    <>
      <EditEvent of={event} />
      <DeleteButton run={() => EventList.remove(event._id)} done="Event has been deleted." after={backToList} />
    </>
  )
  return (
    <Page title="Events Detail" icon={CalendarCog} about={formatcls()} actions={actions}>
      {event ? <Particulars of={event} /> : <NotThere of={events} />}
    </Page>
  )
}

function Particulars({ of }: { of: CalendarEvent }) {
  // The time rows hold false for an all-day event, so a stored time is not shown. Weekdays are
  // read only when the event recurs, since eventDOW may hold days that do not count.
  return (
    <Card title={of.eventTitle}>
      <Details
        sparse
        of={[
          ['Event For :', targetsOf(of)],
          ['Event Type :', of.eventType],
          ['All Day :', yesOrNo(of.eventAllDay)],
          ['Recurring :', yesOrNo(of.eventReccur)],
          ['Recurring Days :', of.eventReccur ? daysOf(of) : 'Not recurring event'],
          ['Start Date :', formatDay(of.eventStart)],
          ['Start Time :', !of.eventAllDay && of.eventStartTime],
          ['End Date :', formatDay(of.eventEnd)],
          ['End Time :', !of.eventAllDay && of.eventEndTime],
        ]}
      />
    </Card>
  )
}
