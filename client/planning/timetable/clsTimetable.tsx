/*
 * Shows the timetable of the class in context, as a text and as a calendar of the week. The
 * periods only decide whether the calendar appears; its entries come from `classTimetable`, for
 * the days in view.
 */
import { CalendarClock } from 'lucide-preact'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { EventCalendar } from '../EventCalendar.tsx'
import { classTimetable } from '../personal.ts'
import { useTimetable } from './periods.ts'

const bySubject = (title: string) => ({ title, backgroundColor: '#F98203' })

export default function ClsTimetable() {
  const { asked, periods, of, heading } = useTimetable()
  const { class: classId = '' } = state
  useSubscription('eventsAll', state.class ?? [])
  // Nothing is shown until the class record is there. Then its own text goes first, and a missing
  // or empty one falls back to that of the school.
  const text = of && (of.Timetable || school()?.schooltime)
  return (
    <Page title={_('clsTimetable_1', 'Class Timetable!')} icon={CalendarClock} about={heading}>
      {text && (
        <Card>
          <Html of={text} class="overflow-x-auto" />
        </Card>
      )}
      {periods.length ? (
        <Card>
          <EventCalendar opens="week" entries={(from, to) => classTimetable(classId, { from, to }, bySubject)} />
        </Card>
      ) : (
        <Missing of={asked} rows={8} />
      )}
    </Page>
  )
}
