/*
 * Pins down how dates are reckoned, read and written, above all that a calendar date stays the
 * same day in every zone tried. Tests whose result depends on today freeze `Date` first and
 * release it at their end. The zone tests run once for each zone, which is set before them and
 * restored after them. The rest are tables of inputs with the results expected.
 */
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest'
import { checkRecord } from './check.ts'
import * as days from './days.ts'
import { day, record } from './fields.ts'

const { dateOf } = days

// With today at 5 January 2027, 15 August 2026 lies 143 days back, and 143 / 30.4 rounds to 5
// months. 1 June 2019 comes to 91 months, told as 7 full years. 36 days back or 354 ahead is near
// enough to say nothing, and text that is no valid day gets no remark either.
it.each<[days.Day, string | undefined]>([
  ['2026-01-05', '5 January 2026 was 12 months ago'],
  ['2026-08-15', '15 August 2026 was 5 months ago'],
  ['2026-11-30', undefined],
  ['2027-12-25', undefined],
  ['2028-01-26', '26 January 2028 is in 13 months'],
  ['2019-06-01', '1 June 2019 was 7 years ago'],
  ['0002-01-05', undefined],
  ['unfinished', undefined],
])('a day that lies oddly far off in January is told in words: %s', (day, said) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-05T10:00') })
  // `far` silences the remark in every row, whatever the distance.
  expect([days.oddDay(day), days.oddDay(day, days.far)]).toEqual([said, undefined])
  vi.useRealTimers()
})

it('a time that should have been is told where it lies later today, and no other', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-05T09:15') })
  // Only 21:05 lies after the frozen 09:15. Without `past`, as in the last case, the same time
  // gets no remark, since it may well be meant.
  const said = ['2027-01-05T21:05', '2027-01-05T09:05'].map(time => days.oddMoment(new Date(time), days.past))
  expect([...said, days.oddMoment(new Date('2027-01-05T21:05'))]).toEqual([
    '9:05 PM is still to come',
    undefined,
    undefined,
  ])
  vi.useRealTimers()
})

// Santiago skips midnight on the 6th of September 2026.
describe.each(['America/Los_Angeles', 'America/Santiago', 'UTC', 'Pacific/Kiritimati'])('in %s', zone => {
  // Set in a hook because the bodies of all `describe` blocks run before the first test: set
  // there, the last zone would hold for all of them.
  beforeAll(() => void vi.stubEnv('TZ', zone))
  afterAll(() => void vi.unstubAllEnvs())

  it('a calendar date reads the same', () => {
    const stored = dateOf('2026-12-27')
    expect(stored).toEqual(new Date('2026-12-27T00:00Z'))
    expect([days.formatDay(stored), days.weekdayOf(stored), days.monthOf(stored)]).toEqual([
      '27-Dec-26',
      0,
      '2026-12-01',
    ])
    expect(days.formatDay('2026-09-06')).toBe('06-Sep-26')
  })

  it('days are counted across changes of the clock', () => {
    // Los Angeles has a day of 23 hours on 8 March 2026; adding days in UTC neither skips nor
    // repeats a date.
    expect(days.eachDay('2026-03-07', '2026-03-09')).toEqual(['2026-03-07', '2026-03-08', '2026-03-09'])
    expect(days.eachDay('2026-03-09', '2026-03-07')).toEqual([])
    expect(days.daysBetween('2026-09-01', dateOf('2026-11-02'))).toBe(62)
    expect(days.addMonths('2026-01-31', 1)).toBe('2026-02-28')
    expect(days.eachMonth('2026-12-31', '2027-02-01')).toEqual(['2026-12-01', '2027-01-01', '2027-02-01'])
  })

  it('a moment falls on the day that the clocks show', () => {
    // Where midnight is skipped, 00:00 becomes 01:00, which is still the 6th.
    for (const time of ['00:00', '23:59']) expect(days.dayAt(days.momentOn('2026-09-06', time))).toBe('2026-09-06')
    expect(days.isWithin(days.today(), days.todayAnywhere().earliest, days.todayAnywhere().latest)).toBe(true)
  })
})

it.each([
  ['2026-05-31', false, false],
  ['2026-06-01', true, true],
  ['2026-06-03', true, false],
  ['2026-06-04', false, false],
])('%s between the 1st and the 3rd: within %s, belongs %s', (day, within, belongs) => {
  // The 3rd is the day of leaving: inside the range, but no longer a day of belonging.
  const [doj, dol] = [dateOf('2026-06-01'), dateOf('2026-06-03')]
  expect([days.isWithin(day, doj, dol), days.belongsOn(day, { doj, dol })]).toEqual([within, belongs])
})

it.each([
  ['2026-03-15', '2026-03-15'],
  [' 15/03/2026 ', '2026-03-15'],
  ['5.3.2026', '2026-03-05'],
  ['15-Mar-26', '2026-03-15'],
  ['15 march, 2026', '2026-03-15'],
  ['March 15, 2026', '2026-03-15'],
  ['1st Sept 2026', '2026-09-01'],
  ['Sunday, March 15, 2026', '2026-03-15'],
  ['15/03/2026 00:00:00', '2026-03-15'],
  ['28-Feb-90', '1990-02-28'],
  ['03/15/2026', undefined],
  ['29/02/2026', undefined],
  ['15-Mar-45', undefined],
  ['15-Mat-26', undefined],
  ['15-03/2026', undefined],
  ['2026-03-15T18:30:00.000Z', undefined],
  ['46096', undefined],
  ['', undefined],
])('%j is the date %s', (text, day) => expect(days.readDay(text)).toBe(day))

it('a field for a day keeps no time of day', () => {
  const { value } = checkRecord(record({ on: day() }), { on: new Date('2026-06-01T18:30Z') })
  expect(value?.on).toEqual(dateOf('2026-06-01'))
})

it('the compiler keeps days and moments apart', () => {
  // @ts-expect-error A calendar date is no moment.
  days.dayAt(dateOf('2026-06-01'))
  // @ts-expect-error Nor the reverse.
  days.formatDay(new Date())
})
