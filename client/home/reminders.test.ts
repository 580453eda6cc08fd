// @vitest-environment jsdom
import dayjs from 'dayjs'
import { describe, expect, test } from 'vitest'
import { noMessage } from '../../contract/messages/ofMessage.ts'
import { alertsOf, type Notice, summaryOf } from './reminders.ts'

/**
 * Half a minute past the full minute, so that comparing by minutes differs from comparing exactly.
 * Without a zone it is local time, like the times in the alerts' titles.
 */
const now = new Date('2026-06-01T10:00:30')
const inMinutes = (minutes: number) => dayjs(now).add(minutes, 'minute').toDate()
/**
 * Both units count in minutes, as `inMinutes` takes them: a day is 1440.
 */
const hours = 60
const days = 24 * hours

/**
 * The id follows the start, so reminders with different starts differ in id too. `more` comes last
 * and replaces whole fields, `data` included.
 */
const reminder = (tdate?: number, endt?: number, more: Partial<Notice> = {}): Notice => ({
  _id: `r${tdate}`,
  courier: 'inAppMsgR',
  read: false,
  data: {
    post: {
      sub: 'Sports Day',
      msg: 'Bring water',
      tdate: tdate === undefined ? undefined : inMinutes(tdate),
      endt: endt === undefined ? undefined : inMinutes(endt),
    },
  },
  ...more,
})

describe('what a phone shows of a reminder', () => {
  test.each([
    ['tomorrow', reminder(days), [days - 60, days - 15, days]],
    [
      'a start and an end',
      reminder(days, 2 * days),
      [days - 60, days - 15, days, 2 * days - 60, 2 * days - 15, 2 * days],
    ],
    ['only what still lies ahead', reminder(20), [5, 20]],
    ['nothing within this minute', reminder(0), []],
    ['nothing that was read', reminder(days, undefined, { read: true }), []],
    ['nothing of a message', reminder(days, undefined, { courier: 'inAppMsg' }), []],
    ['nothing without a post', reminder(days, undefined, { data: {} }), []],
  ])('%s', (_, notice, expected) => {
    // For a start in 20 minutes the lead of 60 lies at -40 and drops out; 15 and 0 leave 5 and 20.
    expect(alertsOf(notice, now).map(({ at }) => dayjs(at).diff(now, 'minute'))).toEqual(expected)
  })

  test('each alert has a number of its own, the same on every run', () => {
    const all = [reminder(days, days + 12 * hours), reminder(days + 1)].flatMap(notice => alertsOf(notice, now))
    // Start and end give three alerts each, the second reminder's start another three: nine.
    expect(new Set(all.map(({ id }) => id)).size).toBe(9)
    // An added end leaves the numbers of the start's alerts as they were.
    expect(alertsOf(reminder(days), now)).toEqual(all.slice(0, 3))
    expect(all[0]!.title).toBe('Reminder for 26-06-02 10:00 Sports Day')
    expect(all[2]!.title).toBe('Sports Day for 26-06-02 10:00')
  })
})

test('the summary counts unread messages and what comes within two days', () => {
  const message = { ...reminder(), courier: 'inAppMsg', data: { post: { msgid: 'news', msg: 'News' } } } as const
  const ofFee = { ...message, data: { post: { ...message.data.post, msgid: noMessage } } }
  const notices = [
    message,
    message,
    ofFee,
    reminder(days),
    reminder(-5),
    reminder(2.5 * days),
    { ...message, read: true },
  ]
  // The fee, the read message, the reminder already past and the one after 2.5 days are not
  // counted.
  expect(summaryOf(notices, now)).toBe('You have 2 unread messages\n\nYou have 1 upcoming events in next 2 days')
  expect(summaryOf([reminder(3 * days)], now)).toBe('')
})
