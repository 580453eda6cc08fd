/*
 * Checks which days an entry covers and how a week's bars are laid out. The first part tries
 * `place` alone; the others run `placedBetween` and then `barsOf`, as the calendar does, because
 * the layout builds on the order that the first gives.
 */
import { describe, expect, test } from 'vitest'
import { barsOf, type CalendarEntry, place, placedBetween } from './calendarEntries.ts'

const entry = (start: string, end: string, allDay?: boolean): CalendarEntry => ({ title: start, start, end, allDay })

describe('the days of an entry', () => {
  test.each([
    ['a lesson', entry('2026-06-03T09:00', '2026-06-03T09:45'), ['2026-06-03', '2026-06-03', '09:00']],
    [
      'whole days end with the last',
      entry('2026-06-05T00:00', '2026-06-07T24:00', true),
      ['2026-06-05', '2026-06-07', ''],
    ],
    ['a message for a day', entry('2026-06-05T00:00', '2026-06-05T23:59'), ['2026-06-05', '2026-06-05', '']],
    ['over midnight', entry('2026-06-05T20:00', '2026-06-06T07:00'), ['2026-06-05', '2026-06-06', '20:00']],
    ['an end before the start', entry('2026-06-05T10:00', '2026-06-04T09:00'), ['2026-06-05', '2026-06-05', '10:00']],
    ['no time', entry('2026-06-05Tundefined', ''), undefined],
  ])('%s', (_, given, expected) => {
    const placed = place(given)
    // An entry without a moment gives undefined, which is compared as it is.
    expect(placed && [placed.from, placed.to, placed.time]).toEqual(expected)
  })
})

test('a week shows each entry once, beside and under the others, and cuts what reaches beyond it', () => {
  const week = ['2026-06-07', '2026-06-08', '2026-06-09', '2026-06-10', '2026-06-11', '2026-06-12', '2026-06-13']
  const entries = [
    entry('2026-06-08T09:00', '2026-06-08T10:00'),
    entry('2026-06-05T00:00', '2026-06-08T24:00', true),
    entry('2026-06-09T08:00', '2026-06-09T09:00'),
    entry('2026-06-12T00:00', '2026-06-20T24:00', true),
    entry('2026-06-06T09:00', '2026-06-07T00:00'),
    entry('2026-06-14T09:00', '2026-06-14T10:00'),
  ]
  const bars = barsOf(placedBetween(entries, week[0]!, week[6]!), week)
  expect(bars.map(({ entry, column, span, line }) => [entries.indexOf(entry), column, span, line])).toEqual([
    [1, 0, 2, 0],
    [3, 5, 2, 0],
    [2, 2, 1, 0],
    [0, 1, 1, 1],
  ])
})

test('a meeting in the afternoon stands above the lessons of its day', () => {
  const lessons = ['08', '09', '10'].map(hour => entry(`2026-06-08T${hour}:00`, `2026-06-08T${hour}:45`))
  const meeting = entry('2026-06-08T15:00', '2026-06-08T16:00')
  const placed = placedBetween(
    [...lessons.map(each => ({ ...each, routine: true })), meeting],
    '2026-06-08',
    '2026-06-08',
  )
  expect(barsOf(placed, ['2026-06-08']).map(bar => bar.time)).toEqual(['15:00', '08:00', '09:00', '10:00'])
})
