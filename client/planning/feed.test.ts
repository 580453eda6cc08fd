// @vitest-environment jsdom
import { describe, expect, test } from 'vitest'
import { dateOf } from '../../contract/days.ts'
import type { Message } from '../../contract/messages/message.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { type CalendarEvent, weekdaysIn } from '../../contract/planning/events.ts'
import type { TimetablePeriod } from '../../contract/planning/timetable.ts'
import type { CalendarEntry } from '../kit/calendar/calendarEntries.ts'
import { beginning, classEntries, personalEntries, timetableEntries } from './feed.ts'

// A Wednesday, and the days that its month shows.
const today = '2026-06-03'
/**
 * Sunday to Saturday, five full weeks. Entries are expected only inside this range, which the
 * tests of recurring events rely on.
 */
const shown = { from: '2026-05-31', to: '2026-07-04' }

/**
 * Without a zone in the text, Date reads it as local time.
 */
const clock = (date: string, time: string) => new Date(`${date}T${time}`)
const stretch = ({ start, end }: CalendarEntry) => `${start} ${end}`
/**
 * A whole day ends at 24:00 of its last day, not at 00:00 of the next.
 */
const whole = (from: string, to = from) => `${from}T00:00 ${to}T24:00`

/**
 * Kinds of records that a test does not name stay empty, so the entries it sees come only from
 * what it gives.
 */
const personal = (records: Partial<Parameters<typeof personalEntries>[0]>) =>
  personalEntries({ notices: [], messages: [], lessons: [], events: [], ...records }, shown, today, 'orange')

// Numbers from 7 on wrap around, 7 to 0 (Sunday) and 8 to 1. Names may be shortened and in any
// case, repeats fall away, and what names no single day, such as 's', is skipped.
test.each([
  ['1,3', [1, 3]],
  [' 1, 3 ,3', [1, 3]],
  ['7', [0]],
  ['8', [1]],
  ['Monday, sun', [1, 0]],
  ['s,,never', []],
  [4, [4]],
  [undefined, []],
])('%j names the weekdays %j', (text, days) => {
  expect([...weekdaysIn(text)]).toEqual(days)
})

describe('a reminder', () => {
  // The post is what the reminder says; more is spread last, so a case can override read or
  // courier.
  const notice = (post: object, more: Partial<InAppNotice> = {}) =>
    ({ _id: 'n', courier: 'inAppMsgR', read: false, data: { post: { msg: 'Come', ...post } }, ...more }) as InAppNotice
  const [nine, noon] = [clock('2026-06-05', '09:00'), clock('2026-06-05', '12:00')]

  test.each([
    ['of a moment takes the day', notice({ tdate: nine }), [whole('2026-06-05')]],
    ['of a time takes it', notice({ tdate: nine, stdt: nine, endt: noon }), ['2026-06-05T09:00 2026-06-05T12:00']],
    ['without a date takes nothing', notice({}), []],
    ['that was read is gone', notice({ tdate: nine }, { read: true }), []],
    ['is no message', notice({ tdate: nine }, { courier: 'inAppMsg' }), []],
  ])('%s', (_, given, expected) => {
    expect(personal({ notices: [given] }).map(stretch)).toEqual(expected)
  })

  // A reminder with a date stands in for message a, and its title joins the subject and its own
  // words. Without a date it takes no place in the calendar, so message a has to stay.
  test('takes the place of the message that it is about', () => {
    const messages = ['a', 'b'].map(_id => ({ _id, msgSubject: _id, targetDate: dateOf('2026-06-05') }) as Message)
    const titles = (post: object) => personal({ notices: [notice(post)], messages }).map(each => each.title)
    expect(titles({ sub: 'a', msgid: 'a', tdate: nine })).toEqual(['a Come', 'b'])
    expect(titles({ sub: 'a', msgid: 'a' })).toEqual(['a', 'b'])
  })
})

describe('a message', () => {
  const week = { validFrom: clock('2026-06-02', '10:00'), validTo: clock('2026-06-08', '10:00') }
  // The two lists are what a person and a class see of the same message. A person sees the whole
  // week from 2 to 8 June, even with a target day inside it; a class sees that target day, or only
  // today if there is none.
  test.each<[string, Partial<Message>, person: string[], ofClass: string[]]>([
    ['for tomorrow', { targetDate: dateOf('2026-06-04') }, [whole('2026-06-04')], [whole('2026-06-04')]],
    ['for today', { targetDate: dateOf('2026-06-03') }, [whole('2026-06-03')], [whole('2026-06-03')]],
    ['for yesterday', { targetDate: dateOf('2026-06-02') }, [], []],
    [
      'for a day and a week',
      { targetDate: dateOf('2026-06-04'), ...week },
      [whole('2026-06-02', '2026-06-08')],
      [whole('2026-06-04')],
    ],
    ['for a week', week, [whole('2026-06-02', '2026-06-08')], [whole(today)]],
    ['about no day', {}, [], []],
    ['that is a comment', { targetDate: dateOf('2026-06-04'), parent: 'm' }, [], []],
  ])('%s', (_, fields, person, ofClass) => {
    const messages = [{ _id: 'm', msgSubject: 'Hello', ...fields } as Message]
    expect(personal({ messages }).map(stretch)).toEqual(person)
    expect(classEntries({ messages, events: [] }, shown, today).map(stretch)).toEqual(ofClass)
  })
})

// The title falls back to the message's text with its tags removed.
test('a message without a subject stands in the calendar by its words', () => {
  const message = { _id: 'm', message: '<p>Bring water</p>', targetDate: dateOf('2026-06-04') } as Message
  expect(classEntries({ messages: [message], events: [] }, shown, today)).toMatchObject([{ title: 'Bring water' }])
})

describe('an event', () => {
  const weekly = { eventReccur: true, eventAllDay: true }
  // 1, 3 and 8 June are a Monday, a Wednesday and a Monday, so the last day counts. From Wednesday
  // 10 June the Sundays are 14, 21 and 28; the next, 5 July, is past the shown range, so that
  // range and not the event's end bounds the work. An event without times or an end still takes
  // its whole first day.
  test.each<[string, Partial<CalendarEvent>, string[]]>([
    [
      'of three days',
      { eventAllDay: true, eventStart: dateOf('2026-06-05'), eventEnd: dateOf('2026-06-07') },
      [whole('2026-06-05', '2026-06-07')],
    ],
    [
      'with times',
      {
        eventStart: dateOf('2026-06-05'),
        eventEnd: dateOf('2026-06-05'),
        eventStartTime: '09:00',
        eventEndTime: '10:30',
      },
      ['2026-06-05T09:00 2026-06-05T10:30'],
    ],
    ['whose times are missing', { eventStart: dateOf('2026-06-05') }, [whole('2026-06-05')]],
    [
      'of Mondays and Wednesdays, the last day included',
      { ...weekly, eventDOW: '1, 3', eventStart: dateOf('2026-06-01'), eventEnd: dateOf('2026-06-08') },
      ['2026-06-01', '2026-06-03', '2026-06-08'].map(date => whole(date)),
    ],
    [
      'of every Sunday, by a slip for ten thousand years',
      { ...weekly, eventDOW: '0', eventStart: dateOf('2026-06-10'), eventEnd: dateOf('+012026-06-10') },
      ['2026-06-14', '2026-06-21', '2026-06-28'].map(date => whole(date)),
    ],
    [
      'that ends before it begins',
      { ...weekly, eventDOW: '1', eventStart: dateOf('2026-06-08'), eventEnd: dateOf(today) },
      [],
    ],
    ['of every week on no day', { ...weekly, eventStart: dateOf('2026-06-01'), eventEnd: dateOf('2026-06-08') }, []],
    ['without a date', { eventAllDay: true }, []],
  ])('%s', (_, fields, expected) => {
    // The case's fields come last and override these defaults.
    const event = { _id: 'e', eventTitle: 'Fair', eventReccur: false, eventAllDay: false, ...fields } as CalendarEvent
    expect(personal({ events: [event] }).map(stretch)).toEqual(expected)
  })
})

test('lessons come on their weekday, for as long as they hold, and on no holiday', () => {
  const lesson = {
    ...({ _id: 'l', type: 'timetable', schoolId: 'GRN', teacherId: 'GRN-E1', classId: 'GRN-2026-5-A' } as const),
    subject: 'Maths',
    day: 5,
    sDt: dateOf('2026-06-05'),
    eDt: dateOf('2026-06-19'),
    sTime: '08:20',
    eTime: '09:00',
  }
  // A holiday for one day and one target, the school or a class; more can give it hours instead of
  // the whole day.
  const holiday = (eventFor: string, day: string, more: Partial<CalendarEvent> = {}) =>
    ({
      ...{ _id: day, eventType: 'Holiday', eventFor: [eventFor], eventTitle: 'Free', eventAllDay: true },
      ...{ eventStart: dateOf(day), eventEnd: dateOf(day), ...more },
    }) as CalendarEvent
  // The lesson's Fridays are 5, 12 and 19 June. The school's holiday removes the 12th. The one on
  // the 5th is for another class, and the one on the 19th runs from 12:00, after the lesson ends
  // at 09:00, so both lessons stay. The 8th is a Monday and matters only to the timetable below.
  const events = [
    holiday('GRN', '2026-06-12'),
    holiday('GRN-2026-5-B', '2026-06-05'),
    holiday('GRN-2026-5-A', '2026-06-08'),
    holiday('GRN', '2026-06-19', { eventAllDay: false, eventStartTime: '12:00', eventEndTime: '14:00' }),
  ]
  // Holidays are events and give entries too; routine keeps only the lessons.
  const entries = personal({ lessons: [lesson], events }).filter(each => each.routine)
  expect(entries[0]).toMatchObject({ title: '2026-5-A Maths', backgroundColor: 'orange', allDay: false })
  expect(entries.map(each => each.start)).toEqual(['2026-06-05T08:20', '2026-06-19T08:20'])

  const period = {
    _id: 'p',
    eventSchool: 'GRN',
    eventFor: 'GRN-2026-5-A',
    eventStartTime: '08:20',
    eventEndTime: '09:00',
    eventStart: dateOf('2025-06-01'),
    eventEnd: dateOf('2027-05-31'),
    eMonday: 'Art',
    eFriday: 'NA',
    eSaturday: '',
  } as TimetablePeriod
  // Mondays in this range are 1 and 8 June, and the class's own holiday takes the 8th. Friday's
  // 'NA' gives no lesson, so a single Art lesson is left.
  const ofClass = timetableEntries([period], undefined, events, { from: '2026-06-01', to: '2026-06-14' })
  expect(ofClass.map(each => `${each.title} ${each.start}`)).toEqual(['Art 5 A - 2026 2026-06-01T08:20'])
})

test('the next days hold what begins then, in order', () => {
  const entry = (start: string, end = start): CalendarEntry => ({ title: '', start, end })
  // Kept out of order on purpose, as the expected result names entries by their place here. Place
  // 1 still runs on 3 June but began on the 2nd, and place 2 begins after the 6th, so neither is
  // expected.
  const entries = [
    entry('2026-06-06T23:00'),
    entry('2026-06-02T00:00', '2026-06-04T24:00'),
    entry('2026-06-07T08:00'),
    entry('2026-06-04T10:00'),
    entry('2026-06-04T00:00', '2026-06-04T24:00'),
    entry('2026-06-03T09:00'),
  ]
  const soon = beginning(entries, { from: today, to: '2026-06-06' })
  // The last day counts in full, so 23:00 on the 6th is in. On the 4th the entry from 00:00 comes
  // before the one at 10:00. Finding them with indexOf works only because the very same entry
  // objects are handed back.
  expect(soon.map(each => entries.indexOf(each.entry))).toEqual([5, 4, 3, 0])
})
