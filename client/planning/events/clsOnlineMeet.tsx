/*
 * Shows the coming online meetings of the class in context, each with its times and, where it has
 * an address, a link to join. The records come through a subscription of their own, but are then
 * picked from the shared EventList cache by comingEvents, which drops those that are over.
 */
import { Video } from 'lucide-preact'
import { type CalendarDate, formatDay } from '../../../contract/days.ts'
import { type CalendarEvent, meetingTypes } from '../../../contract/planning/events.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { OutsideLink } from '../../kit/OutsideLink.tsx'
import { Page } from '../../kit/Page.tsx'
import { comingEvents, daysOf } from './EventCards.tsx'

export default function ClsOnlineMeet() {
  const classId = state.class
  const meetings = useSubscription('eventsAllMeet', classId)
  // The cache may hold events from other pages' subscriptions, so class and meeting types are both
  // asked for again here. Only the class id is searched, not the school's.
  return (
    <Page title={_('clsOnlineMeet_1', 'Online Class and Meeting')} icon={Video} about={formatcls(classId)}>
      <Cards of={comingEvents({ eventFor: classId, eventType: { $in: meetingTypes } })} asked={meetings}>
        {meeting => <EventSection of={meeting} />}
      </Cards>
    </Page>
  )
}

function EventSection({ of }: { of: CalendarEvent }) {
  // An all-day event shows its date alone, even if a time is stored with it. A missing time
  // becomes empty text, so the word undefined is not printed.
  const when = (day?: CalendarDate, time = '') => `${formatDay(day)} ${of.eventAllDay ? '' : time}`
  return (
    <RecordCard title={of.eventTitle}>
      {of.eventReccur && (
        <p>
          {_('eventSection_2', 'It is a Recurring Event')}: {daysOf(of)}
        </p>
      )}
      {of.eventAllDay && <p>{_('eventSection_3', 'All Day Event')}</p>}
      <Details
        of={[
          [_('eventSection_1', 'Type: '), of.eventType],
          [_('eventSection_4', 'Start: '), when(of.eventStart, of.eventStartTime)],
          [_('eventSection_5', 'End: '), when(of.eventEnd, of.eventEndTime)],
        ]}
      />
      {of.eventURL && (
        <div class="mt-auto self-end pt-2">
          <OutsideLink to={of.eventURL} class="btn btn-primary">
            <Video size={18} /> {_('eventSection_6', 'Join Conf')}
          </OutsideLink>
        </div>
      )}
    </RecordCard>
  )
}
