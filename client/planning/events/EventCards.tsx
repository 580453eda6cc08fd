/*
 * Lists coming events as cards, and puts an event's targets and weekdays into words for this and
 * other pages. The selector passed in is narrowed to events that end today or later, so one that
 * ends today is still listed. Events of the same day are ordered by their start time.
 */
import { dateOf, formatDay, today } from '../../../contract/days.ts'
import { type CalendarEvent, weekdayNames, weekdaysIn } from '../../../contract/planning/events.ts'
import type { Selector } from '../../../contract/query.ts'
import { go } from '../../core/navigation/router.ts'
import { school } from '../../core/person/session.ts'
import { formatcls } from '../../core/school/helpers.ts'
import type { Asked } from '../../core/service/answers.ts'
import { EventList } from '../../core/service/caches.ts'
import { Button } from '../../kit/Button.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { pageOf } from './changing.ts'

/** Those that are not over, the earliest first. The calendars bring past ones too. */
export const comingEvents = (selector: Selector<CalendarEvent>) =>
  EventList.find({ ...selector, eventEnd: { $gte: dateOf(today()) } }, { sort: { eventStart: 1, eventStartTime: 1 } })

/**
 * An id equal to eventSchool means the whole school and takes the name of the session's school, or
 * stays an id while that is unknown. Other ids are taken as classes.
 */
export const targetsOf = ({ eventFor, eventSchool }: CalendarEvent) =>
  eventFor.map(id => (id === eventSchool ? (school()?.schoolName ?? id) : formatcls(id))).join(', ')

/**
 * The weekdays keep the order in which they were entered, without repeats: '3,1,3' names day 3 and
 * then day 1.
 */
export const daysOf = ({ eventDOW }: CalendarEvent) =>
  [...weekdaysIn(eventDOW)].map(day => weekdayNames[day]).join(', ')

export const EventCards = ({ of, asked }: { of: Selector<CalendarEvent>; asked: Asked }) => (
  <Cards of={comingEvents(of)} asked={asked} empty="No Current or Future Events">
    {event => (
      <RecordCard
        title={event.eventTitle}
        actions={
          <Button look="ghost" class="text-primary" onClick={() => go(pageOf(event))}>
            Select
          </Button>
        }
      >
        <Details
          of={[
            ['Event For', targetsOf(event)],
            ['Event Start Date', formatDay(event.eventStart)],
          ]}
        />
      </RecordCard>
    )}
  </Cards>
)
