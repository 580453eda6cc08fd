/*
 * Checks how the periods of a class's timetable cover one another, on Mondays alone. Each row
 * lists periods as entered and the lessons that should remain, written as first day, last day and
 * subject. Lessons come in the order of their periods, and one that is cut in two gives both parts
 * in a row, so the order of the expected texts matters.
 */
import { expect, test } from 'vitest'
import type { subTObj } from '../classes/classyear.ts'
import { dateOf } from '../days.ts'
import { lessonsOf, type TimetablePeriod } from './timetable.ts'

/** A period of Mondays, "08:20" to "09:00" unless it says otherwise. */
const period = (from: string, to: string, eMonday: string | undefined, times = '08:20 09:00') => {
  const [eventStartTime, eventEndTime] = times.split(' ')
  const days = { eventStart: dateOf(from), eventEnd: dateOf(to) }
  // With `frees` set, "NA" takes a lesson away; the row about older periods unsets it again. There
  // is no `replaces`, so periods that begin on the same day don't cover each other.
  return { ...days, eventStartTime, eventEndTime, eMonday, frees: true } as TimetablePeriod
}
/**
 * Begins before the other periods in most rows, so it is the one that gets covered. Without
 * `times`, the default of `period` still applies.
 */
const year = (subject: string, times?: string) => period('2026-06-01', '2027-05-31', subject, times)
/**
 * Subjects not named here, such as Maths, are for the whole class: they cover electives and are
 * covered by them, while two different electives leave each other alone.
 */
const electives = ['Hindi', 'French', 'Art'].map(subject => ({ subject, subId: subject, elective: true }) as subTObj)

// In the first row Chess begins later at the same hours, so Maths stops the day before it,
// 2026-12-28, and resumes the day after it, 2027-01-12. Periods that only touch, one ending at
// 09:00 and the next starting then, don't meet and are both kept whole.
test.each<[what: string, periods: TimetablePeriod[], held: string[]]>([
  [
    'a substitute for two weeks',
    [year('Maths'), period('2026-12-29', '2027-01-11', 'Chess')],
    ['2026-06-01 2026-12-28 Maths', '2027-01-12 2027-05-31 Maths', '2026-12-29 2027-01-11 Chess'],
  ],
  [
    'a substitute, with a new timetable in between, at other times',
    [
      period('2026-12-29', '2027-01-11', 'Chess'),
      period('2027-01-04', '2027-05-31', 'Art', '08:10 08:50'),
      year('Maths'),
    ],
    ['2026-12-29 2027-01-03 Chess', '2027-01-04 2027-05-31 Art', '2026-06-01 2026-12-28 Maths'],
  ],
  [
    'the week of examinations, which takes the place of two lessons',
    [year('Maths'), year('Music', '09:00 09:40'), period('2027-03-01', '2027-03-05', 'Examination', '08:00 10:00')],
    [
      ...['2026-06-01 2027-02-28 Maths', '2027-03-06 2027-05-31 Maths'],
      ...['2026-06-01 2027-02-28 Music', '2027-03-06 2027-05-31 Music'],
      '2027-03-01 2027-03-05 Examination',
    ],
  ],
  [
    'a lesson beside another',
    [year('Maths'), year('Music', '09:00 09:40')],
    ['2026-06-01 2027-05-31 Maths', '2026-06-01 2027-05-31 Music'],
  ],
  [
    'a day of which the new period says nothing, and one without a lesson',
    [year('Maths'), period('2026-12-29', '2027-01-11', undefined), period('2027-05-01', '2027-05-31', 'NA')],
    ['2026-06-01 2027-04-30 Maths'],
  ],
  [
    'periods that were cut for one another',
    [
      period('2026-06-01', '2026-12-28', 'Maths'),
      period('2026-12-29', '2027-01-11', 'Chess'),
      period('2027-01-12', '2027-05-31', 'Maths'),
    ],
    ['2026-06-01 2026-12-28 Maths', '2026-12-29 2027-01-11 Chess', '2027-01-12 2027-05-31 Maths'],
  ],
  [
    'a period from before “NA” took lessons away',
    [year('Maths'), { ...period('2027-01-04', '2027-05-31', 'NA'), frees: undefined }],
    ['2026-06-01 2027-05-31 Maths'],
  ],
  [
    'electives: a new teacher of one, and one more to choose',
    [
      year('Hindi'),
      year('French'),
      period('2027-01-04', '2027-05-31', 'french'),
      period('2027-02-01', '2027-05-31', 'Art'),
    ],
    [
      '2026-06-01 2027-05-31 Hindi',
      '2026-06-01 2027-01-03 French',
      '2027-01-04 2027-05-31 french',
      '2027-02-01 2027-05-31 Art',
    ],
  ],
  [
    'electives in place of a lesson for all, and the other way round',
    [year('Maths'), period('2026-07-01', '2027-05-31', 'Hindi'), period('2027-01-04', '2027-05-31', 'Music')],
    ['2026-06-01 2026-06-30 Maths', '2026-07-01 2027-01-03 Hindi', '2027-01-04 2027-05-31 Music'],
  ],
])('%s', (_, periods, held) => {
  const mondays = lessonsOf(periods, { subList: electives }).filter(each => each.day === 1)
  // The subject is printed as its period spells it, so "french" covers "French" yet keeps its
  // small letter.
  expect(mondays.map(({ from, to, subject }) => `${from} ${to} ${subject}`)).toEqual(held)
})
