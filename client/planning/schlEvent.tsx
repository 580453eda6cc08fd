/*
 * Shows the upcoming events of the person as a list and as a calendar, and below them the
 * timetables of the classes. `useCalendars` asks for the data, and `Calendars` reads it through
 * the helpers of `personal.ts`, which take the range of days that the calendar hands them.
 */
import { CalendarDays } from 'lucide-preact'
import { formatcls } from '../core/school/helpers.ts'
import { _ } from '../core/texts/index.ts'
import { Card, Page } from '../kit/Page.tsx'
import { Arrived, NoData } from '../kit/states.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { EventCalendar } from './EventCalendar.tsx'
import { classesWithLessons, classTimetable, ownEntries, useCalendars } from './personal.ts'
import { Upcoming } from './Upcoming.tsx'

/**
 * Shared by the list and the calendar, so that a lesson looks the same in both.
 */
const lessonColour = '#53a93f'

/** Everything dated that concerns the signed-in person, and the timetables of the classes. */
export default function SchlEvent() {
  // `Calendars` is passed as an element, so its lookups run only when `Arrived` renders it.
  const events = useCalendars()
  return (
    <Page title={_('schlEvent_0', 'Future Upcoming Events & Reminders!')} icon={CalendarDays}>
      <Arrived of={events} rows={8}>
        <Calendars />
      </Arrived>
    </Page>
  )
}

const Calendars = () => (
  <>
    <Card title={_('schlEvent_1', 'Upcoming List of Events')}>
      <Upcoming lessonColour={lessonColour} />
    </Card>
    <Card>
      <EventCalendar times={false} entries={(from, to) => ownEntries({ from, to }, lessonColour)} />
    </Card>
    <Card title={_('schlEvent_2', 'Class Timetable Calendar')}>
      <Timetables />
    </Card>
  </>
)

/** One class at a time: the lessons of several would hide one another. */
function Timetables() {
  const classes = classesWithLessons()
  const timetable = (classId: string) => (
    <EventCalendar opens="week" times={false} entries={(from, to) => classTimetable(classId, { from, to })} />
  )
  if (!classes.length) return <NoData>None of your classes has a timetable</NoData>
  // A single class needs no tabs around it.
  if (classes.length === 1) return timetable(classes[0]!)
  return (
    <div class="grid gap-3">
      <Tabs tabs={classes.map(each => [formatcls(each), () => timetable(each)])} />
    </div>
  )
}
