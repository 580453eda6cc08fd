/*
 * Draws a calendar for the class in context. Two subscriptions fill the Messages and EventList
 * caches, and classEntries turns what is found there into calendar entries for the range asked
 * for.
 */
import { CalendarDays } from 'lucide-preact'
import { today } from '../../contract/days.ts'
import { acting } from '../core/person/acting.ts'
import { state } from '../core/person/state.ts'
import { useClass } from '../core/school/classInContext.ts'
import { EventList, Messages } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived } from '../kit/states.tsx'
import { EventCalendar } from './EventCalendar.tsx'
import { classEntries } from './feed.ts'

/** What the class in context has before it: its own events, the school's, and the days that its messages are about. */
export default function ClsEvent() {
  const { class: classId = '', school } = state
  const { heading } = useClass()
  // The result is not kept: the calendar waits only for the events, and messages may join it
  // later.
  useSubscription('messages', { cls: classId, role: acting.value ?? '', limit: 30 })
  const events = useSubscription('eventsAll', classId)
  // A function of the range, so the caches are searched anew for each stretch of days asked for.
  // Further down, key={classId} gives another class a fresh calendar.
  const entries = (from: string, to: string) =>
    classEntries(
      {
        messages: Messages.find({ $or: [{ msgClass: classId }, { appr: classId }] }),
        events: EventList.find({ eventFor: { $in: [classId, school] } }),
      },
      { from, to },
      today(),
    )
  return (
    <Page title={_('clsEvent_1', 'Upcoming Events!')} icon={CalendarDays} about={heading}>
      <Card>
        <Arrived of={events} rows={8}>
          <EventCalendar key={classId} entries={entries} />
        </Arrived>
      </Card>
    </Page>
  )
}
