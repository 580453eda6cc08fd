import dayjs from 'dayjs'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { type AnyDay, type Day, dayAt, dayOf, eachDay, isWithin, weekdayOf } from '../../contract/days.ts'
import type { Message } from '../../contract/messages/message.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { subjectOf } from '../../contract/messages/wording.ts'
import { type CalendarEvent, weekdaysIn } from '../../contract/planning/events.ts'
import { lessonsOf, slotOf, type TeachingSlot, type TimetablePeriod } from '../../contract/planning/timetable.ts'
import { compare } from '../../contract/query.ts'
import { formatcls } from '../core/school/helpers.ts'
import { type CalendarEntry, type Placed, placedBetween } from '../kit/calendar/calendarEntries.ts'

/** What stands in the calendars, source by source, worked out for the days that are on display. */

/** Days in a row, the last one included. */
export interface Period {
  from: Day
  to: Day
}

type Look = Omit<CalendarEntry, 'start' | 'end' | 'allDay'>

const wholeDays = (from: Day, to: Day, look: Look): CalendarEntry => ({
  ...look,
  start: `${from}T00:00`,
  end: `${to}T24:00`,
  allDay: true,
})

// Weeks

/** The dates on these weekdays that lie on display, from one day to another. */
const datesOn = (days: ReadonlySet<number>, shown: Period, from?: AnyDay, to?: AnyDay): Day[] =>
  from && to ? eachDay(shown.from, shown.to).filter(day => days.has(weekdayOf(day)) && isWithin(day, from, to)) : []

// Sources

/** A reminder on its day, or from when to when it lasts. */
function reminderEntry({ courier, read, about, data: { post } }: InAppNotice): CalendarEntry | undefined {
  // An event stands in the calendar itself.
  if (courier !== 'inAppMsgR' || read || about || !post) return undefined
  const [start, end] = post.stdt && post.endt ? [post.stdt, post.endt] : [post.tdate, post.tdate]
  if (!start || !end) return undefined
  const title = `${post.sub ?? ''} ${post.msg}`.trim()
  const day = dayAt(start)
  return Number(start) === Number(end)
    ? wholeDays(day, day, { title })
    : { title, start: dayjs(start).format(minute), end: dayjs(end).format(minute) }
}
const minute = 'YYYY-MM-DDTHH:mm'

/** Messages about a day that is still to come, or valid until one. */
const messageEntries = (messages: readonly Message[], today: Day, { spans }: { spans: boolean }) =>
  messages.flatMap(message => {
    const { parent, targetDate, validFrom, validTo } = message
    const title = subjectOf(message)
    const about = targetDate && dayOf(targetDate)
    const [from, to] = [validFrom, validTo].map(moment => moment && dayAt(moment))
    if (parent || !((about && about >= today) || (to && to >= today))) return []
    return spans && from && to ? wholeDays(from, to, { title }) : wholeDays(about ?? today, about ?? today, { title })
  })

/** An event, or one that comes back every week once for each date. Without times it takes the whole day. */
export function eventEntries(event: CalendarEvent, shown: Period) {
  const { eventStart: first, eventEnd: last = first, eventAllDay, eventStartTime, eventEndTime } = event
  const look = { title: event.eventTitle, url: event.eventURL, backgroundColor: event.eventColor, event: event._id }
  const entry = (from: Day, to: Day): CalendarEntry =>
    eventAllDay || !eventStartTime
      ? wholeDays(from, to, look)
      : { ...look, start: `${from}T${eventStartTime}`, end: `${to}T${eventEndTime}`, allDay: false }
  if (event.eventReccur) return datesOn(weekdaysIn(event.eventDOW), shown, first, last).map(date => entry(date, date))
  return first && last ? [entry(dayOf(first), dayOf(last))] : []
}

/** Lessons on their weekdays, except on holidays of the school or of their class. */
function lessonEntries(
  slots: readonly ReturnType<typeof slotOf>[],
  events: readonly CalendarEvent[],
  shown: Period,
  lookOf: (subject: string, classId: string) => Look,
) {
  const holidays = events
    .filter(each => each.eventType === 'Holiday')
    .map(event => ({ eventFor: event.eventFor, days: eventEntries(event, shown) }))
  return slots.flatMap(({ schoolId, classId, subject, day, sDt, eDt, sTime, eTime }) => {
    const free = holidays.flatMap(({ eventFor, days }) =>
      eventFor.includes(schoolId) || eventFor.includes(classId) ? days : [],
    )
    return datesOn(weekdaysIn(day), shown, sDt, eDt)
      .map(
        (date): CalendarEntry => ({
          ...lookOf(subject, classId),
          start: `${date}T${sTime}`,
          end: `${date}T${eTime}`,
          allDay: false,
          routine: true,
        }),
      )
      .filter(({ start, end }) => !free.some(holiday => start < holiday.end && holiday.start < end))
  })
}

const withClass = (subject: string, classId: string): Look => ({ title: `${subject} ${formatcls(classId)}` })

/** The lessons of a class, named after subject and class unless they are to look otherwise. */
export const timetableEntries = (
  periods: readonly TimetablePeriod[],
  aClass: Classyear | undefined,
  events: readonly CalendarEvent[],
  shown: Period,
  lookOf = withClass,
) => lessonEntries(lessonsOf(periods, aClass).map(slotOf), events, shown, lookOf)

// Feeds

interface Dated {
  messages: readonly Message[]
  events: readonly CalendarEvent[]
}

/** Everything dated that concerns one person. A message that comes back as a reminder shows once. */
export function personalEntries(
  { notices, messages, lessons, events }: Dated & { notices: readonly InAppNotice[]; lessons: readonly TeachingSlot[] },
  shown: Period,
  today: Day,
  lessonColour: string,
): CalendarEntry[] {
  const reminded = new Set(notices.filter(reminderEntry).map(notice => notice.data.post!.msgid))
  return [
    ...notices.flatMap(notice => reminderEntry(notice) ?? []),
    ...messageEntries(
      messages.filter(({ _id }) => !reminded.has(_id)),
      today,
      { spans: true },
    ),
    ...lessonEntries(lessons, events, shown, (subject, classId) => ({
      title: `${classId.slice(classId.indexOf('-') + 1)} ${subject}`,
      backgroundColor: lessonColour,
    })),
    ...events.flatMap(event => eventEntries(event, shown)),
  ]
}

/** What is dated in a class: its messages on the day that they are about, and its events and the school's. */
export const classEntries = ({ messages, events }: Dated, shown: Period, today: Day): CalendarEntry[] => [
  ...messageEntries(messages, today, { spans: false }),
  ...events.flatMap(event => eventEntries(event, shown)),
]

/** What begins on one of these days, in order. */
export const beginning = (entries: readonly CalendarEntry[], { from, to }: Period): Placed[] =>
  placedBetween(entries, from, to)
    .filter(each => each.from >= from)
    .sort((a, b) => compare(a.from, b.from) || compare(a.time, b.time))
