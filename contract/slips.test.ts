/*
 * Holds the checks on mistyped dates, telephone numbers and addresses to their limits. A record
 * checked alone shows each limit by itself; one checked beside its stored state shows that a slip
 * already stored is excused, while a new one is told.
 */
import { describe, expect, it, vi } from 'vitest'
import { checkRecord, checkSlips } from './check.ts'
import { addDays, past, soon, toCome, today } from './days.ts'
import { day, list, moment, record, text } from './fields.ts'

describe('a date', () => {
  const schema = record({
    born: day('Date of Birth', past),
    interview: moment('Interview', toCome),
    doj: day('Date of Joining', soon),
    inYear: text('Leave from', { input: 'day', ...soon }),
  })
  const inDays = (count: number) => new Date(addDays(today(), count))

  it.each<[string, unknown, string | undefined]>([
    ['born', inDays(0), undefined],
    ['born', inDays(3), 'Date of Birth can’t lie in the future'],
    ['interview', new Date(), undefined],
    ['interview', inDays(-3), 'Interview can’t lie in the past'],
    ['doj', inDays(300), undefined],
    ['doj', '2062-01-05', 'Date of Joining must lie in the years 1900 to'],
    ['inYear', '2062-01-05', 'Leave from must lie in the years 1900 to'],
  ])('keeps to its side of today: %s %s', (field, value, text) => {
    const { problems } = checkRecord(schema, { [field]: value })
    // An expected text of undefined stays undefined through `&&`, so those rows demand that there
    // is no problem.
    expect(problems?.[0]?.text).toEqual(text && expect.stringContaining(text))
  })

  it.each<[string, string, string, boolean]>([
    ['to the end of today in America', '2026-12-28T09:05Z', '2026-12-29T07:59Z', true],
    ['no further than that', '2026-12-28T09:05Z', '2026-12-29T09:06Z', false],
    ['to the beginning of today in India', '2026-12-28T17:30Z', '2026-12-27T18:30Z', true],
  ])('allows a moment %s', (_, now, at, isAllowed) => {
    // Only Date is faked, and it is given back before the expectation, which may throw and would
    // leave later tests with the wrong clock.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) })
    // Both texts are UTC in one format, so their order as text is their order in time. A later
    // moment is tried on the field for the past, an earlier one on the field for the future.
    const field = at > now ? 'left' : 'interview'
    const { problems } = checkRecord(record({ left: moment('Left', past), interview: moment('Interview', toCome) }), {
      [field]: new Date(at),
    })
    vi.useRealTimers()
    expect(!problems).toBe(isAllowed)
  })

  it('that was stored once lets other changes pass, and its own correction', () => {
    // Both dates break their rules: a birth in 2062, and an interview 300 days ago that should be
    // to come.
    const slip = { born: new Date('2062-01-05'), interview: inDays(-300) } as never
    expect(checkSlips(schema, { ...(slip as object), doj: inDays(0) } as never, slip).problems).toBeUndefined()
    expect(checkSlips(schema, { born: inDays(-9), interview: inDays(-300) } as never, slip).problems).toBeUndefined()
    // Nine days ahead is a new slip, so it is told; the interview, unchanged, still isn't.
    expect(checkSlips(schema, { born: inDays(9), interview: inDays(-300) } as never, slip).problems).toHaveLength(1)
  })
})

it('a number or an address that reaches nobody is told when it is entered, and locks no old record', () => {
  const schema = record({ contact: list(record({ mobileNo: text('Mobile', { input: 'tel' }) }), 'Contacts') })
  const of = (...numbers: string[]) => ({ contact: numbers.map(mobileNo => ({ mobileNo })) })
  // The stored 98480 is too short, yet passes at index 0 and index 2 alike: a slip is known by its
  // field and value, not by its place in the list.
  const problems = (...numbers: string[]) => checkSlips(schema, of(...numbers), of('98480')).problems
  expect(problems('98480 22338, +91 98480 22339', 'NA', '98480')).toBeUndefined()
  expect(problems('98480', '984802233')).toMatchObject([{ path: 'contact.1.mobileNo' }])
})
