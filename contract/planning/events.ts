/*
 * Describes the events of a school's calendar and checks what the form can't say field by field.
 * The record asks for some fields only under a condition, such as clock times when the event
 * doesn't last all day. `eventProblem` then looks at fields together and stops at the first thing
 * amiss, reading the recurring days through the same parser that turns written weekdays into
 * numbers. The clock time and authorship fields are shared with the timetable's periods.
 */
import { daysBetween } from '../days.ts'
import { colour, day, hidden, list, moment, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'
import type { Selector } from '../query.ts'

/**
 * Hours must have two digits: times are compared as texts, and "9:30" would sort after "10:00".
 */
export const clockTime = (label: string, when?: Selector) =>
  text(label, { input: 'time', like: /^([01]\d|2[0-3]):[0-5]\d$/, message: 'is not a time like 09:30', when })

export const written = {
  creationId: text('', hidden),
  creationDate: moment('', hidden),
  creationBy: text('', hidden),
}

const timed = { eventAllDay: { $ne: true } }

export const EventL = record({
  eventType: required(
    text('Event Type', {
      input: 'select',
      choices: ['Holiday', 'Others', { value: 'VC', label: 'Online Video Conf' }, 'Meeting'],
    }),
  ),
  eventSchool: required(text('Event For School')),
  /** The school code, class ids, or both. */
  eventFor: required(list(text(), 'Event For(School/Class)')),
  eventTitle: required(text('Event Title')),
  eventReccur: required(yesNo('Recurring Event', { input: 'radio' })),
  eventDOW: text('Recurring Event Days(Separate days by comma 0 is Sunday)', { when: { eventReccur: true } }),
  eventAllDay: required(yesNo('All Day Event', { input: 'radio' })),
  eventStartTime: clockTime('Event Start Time', timed),
  eventEndTime: clockTime('Event End Time', timed),
  eventStart: day('Event Start Date'),
  eventEnd: day('Event End Date'),
  eventColor: colour('Event Color'),
  eventURL: text('Event URL', { like: /^https?:\/\/\S/i, message: 'must begin with https:// or http://' }),
  ...written,
  eventID: text('', hidden),
})

/** An event of the school's calendar or of classes. */
export const CalendarEvents = kind('EventList', {}, 'eventSchool', EventL)
export type CalendarEvent = RecordOfKind<typeof CalendarEvents>

/** The types that a class lists as its online meetings. */
export const meetingTypes = ['VC', 'Others', 'Meeting']

export const weekdayNames = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday']

/** Weekdays as people and records write them: "1, 3", "Monday", 0 or 7 for Sunday. What is no weekday is left out. */
export function weekdaysIn(text: string | number | undefined) {
  // Needs three letters or more: "tue" gives 2, "tu" gives -1. An empty piece would otherwise
  // count as Sunday, since every name starts with it.
  const named = (piece: string) =>
    weekdayNames.findIndex(name => piece.length > 2 && name.toLowerCase().startsWith(piece))
  const days = String(text ?? '')
    .toLowerCase()
    .split(',')
    .map(piece => piece.trim())
    .map(piece => (/^\d+$/.test(piece) ? Number(piece) % 7 : named(piece)))
  // Drops the -1 of unknown names; the set makes "0,7" a single Sunday.
  return new Set(days.filter(day => day >= 0))
}

/** What would keep an event off the calendars, said at the field that it is about. */
export function eventProblem(event: RecordOf<typeof EventL>): Record<string, string> | undefined {
  const { eventReccur, eventDOW, eventAllDay, eventStart, eventEnd, eventStartTime = '', eventEndTime = '' } = event
  if (eventReccur && !eventDOW?.replaceAll(',', '').trim())
    return { eventDOW: 'Days on which event will recur has to be mandatory' }
  // Tries the pieces one at a time, because `weekdaysIn` silently drops what it can't read:
  // "1,foo" as a whole would pass as Monday. Blank pieces are let through, so "1,,3" is fine.
  if (eventReccur && eventDOW?.split(',').some(piece => piece.trim() && !weekdaysIn(piece).size))
    return { eventDOW: 'Write the days as numbers with commas between them: 1,3 is Monday and Wednesday' }

  const dates = ['eventStart', 'eventEnd'] as const
  const needed = eventAllDay ? dates : (['eventStartTime', 'eventEndTime', ...dates] as const)
  const missing = needed.filter(field => !event[field])
  const why = eventAllDay
    ? 'Event Start Date and End Date is mandatory'
    : 'Event Start Date, Start Time, End Date, End Time is mandatory'
  if (missing.length) return Object.fromEntries(missing.map(field => [field, why]))

  // Both dates are there by now, as a missing one has returned above.
  const length = daysBetween(eventStart!, eventEnd!)
  if (length < 0) return { eventEnd: 'Event End Date can’t be before Event Start Date' }
  // The clock counts only within one day or for a recurring event. A single event from 22:00 to
  // 06:00 the next day passes; a recurring one with these times doesn't. Equal times pass.
  if (!eventAllDay && (eventReccur || !length) && eventEndTime < eventStartTime)
    return { eventEndTime: 'Event End Time can’t be before Event Start Time' }
}
