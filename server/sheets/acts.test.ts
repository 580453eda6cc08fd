/*
 * Checks what a load tells the office before it counts, its `outlook`: changes, additions, notes,
 * oddities, refusals, who is told and what is owed. `tried` loads with a `press`, expects the load
 * to be rejected with an outlook, and makes sure that the sheet and a parent's messages are as
 * before. Loads by a plain `as('principal')` do count. All tests share one school: `beforeAll`
 * enters the child K1, a meeting and a fine, and trying leaves them as they were for the next
 * case.
 */
import { beforeAll, expect, test } from 'vitest'
import { addDays, today } from '../../contract/days.ts'
import type { Outlook } from '../../contract/outlook.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import type { LoadOutcome } from '../../contract/sheets/load.ts'
import { newId } from '../core/records/records.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** What offices do with lists of their own, and what they read of it before it counts. */

const { store, as, sentTo } = sampleSchool()
const year = () => store.need(Schools, 'GRN').currYear!
const held = async (dtype: string) => sheetFor(await as('principal'), dtype).held()

/** What the rows would do. Nothing of it has happened. */
async function tried(dtype: string, rows: Cells[], was?: Cells[]): Promise<Outlook<LoadOutcome>> {
  // The parent's messages are counted too, so a try that stores nothing but writes to that parent
  // fails as well.
  const state = async () => [await held(dtype), sentTo('user-parent').length]
  const before = await state()
  const office = await as('principal', { press: { number: newId(), seen: '' } })
  // The load has to reject. With both handlers in one `then`, the failure thrown by the first
  // isn't caught by the second, so a load that goes through fails the test.
  const { outlook } = await sheetFor(office, dtype)
    .load(rows, was)
    .then(
      () => expect.unreachable(),
      (error: { outlook: Outlook<LoadOutcome> }) => error,
    )
  expect(await state()).toEqual(before)
  return outlook
}

const father = { name1: 'Mohan Krishnan', relation1: 'Father', mobile1: '5550038488' }
const mother = { name2: 'Deepa Krishnan', relation2: 'Mother', mobile2: '5550030000' }
const brother = { studentID: 'K1', name: 'Ishaan Krishnan', gender: 'Male', dob: '2018-11-03', religion: 'Hindu' }
const meeting = { eventId: '1', type: 'Others', eventFor: 'GRN', title: 'Parents meet the teachers' }
/**
 * 35 days reach past the longest month, so `nextMonth` falls in a later month on whatever day the
 * tests run.
 */
const [tomorrow, nextMonth] = [addDays(today(), 1), addDays(today(), 35)]
const fine = () => ({ year: year(), studentID: 'S1010', desc: 'Atlas', payBy: nextMonth, amount: '100' })

beforeAll(async () => {
  const office = await as('principal')
  const entered: [string, Cells][] = [
    ['1', { ...brother, ...father, ...mother }],
    ['Events', { ...meeting, startDate: tomorrow, endDate: tomorrow }],
    ['11', fine()],
  ]
  for (const [dtype, row] of entered) expect(await sheetFor(office, dtype).load([row])).toMatchObject({ loaded: 1 })
})

/**
 * Changes name a child as it is stored, so the old name stands here even where the row brings a
 * new one.
 */
const whom = 'Ishaan Krishnan (K1)'

// Parents are matched by what the row says of them and not by its columns. Deepa Krishnan as
// `Mother` in the first place changes only her own number, 5550030000 to 9111111111, though she is
// stored second. As `M` she matches nobody, so the same cells overwrite the father: name,
// relationship and number, three changes.
test.each<[act: string, dtype: string, rows: () => Cells[], changes: unknown[]]>([
  [
    'the next child’s religion',
    '1',
    () => [{ studentID: 'K1', religion: 'Muslim' }],
    [{ column: 'Religion', about: whom, before: 'Hindu', after: 'Muslim' }],
  ],
  [
    'a short name',
    '1',
    () => [{ studentID: 'K1', name: 'Ishaan', bloodGroup: 'A+' }],
    [
      { column: 'Student Name', about: whom, before: 'Ishaan Krishnan', after: 'Ishaan' },
      { column: 'BG', about: whom, before: '', after: 'A+' },
    ],
  ],
  [
    'a mother’s number beside the father’s place',
    '1',
    () => [{ studentID: 'K1', name1: 'Deepa Krishnan', relation1: 'Mother', mobile1: '9111111111' }],
    [{ column: 'Mobile No', about: `Deepa Krishnan for ${whom}`, before: '5550030000', after: '9111111111' }],
  ],
  [
    'her number where nobody is an “M”',
    '1',
    () => [{ studentID: 'K1', name1: 'Deepa Krishnan', relation1: 'M', mobile1: '9111111111' }],
    [
      { column: 'Relation1 Name', before: 'Mohan Krishnan', after: 'Deepa Krishnan' },
      { column: 'Relationship', before: 'Father', after: 'M' },
      { column: 'Mobile No', before: '5550038488', after: '9111111111' },
    ],
  ],
  [
    'a sister’s row with her brother’s id',
    '1',
    () => [{ ...brother, name: 'Isha Krishnan', gender: 'Female', dob: '2021-02-02' }],
    [
      { column: 'Student Name', about: whom, before: 'Ishaan Krishnan', after: 'Isha Krishnan' },
      { column: 'Gender', about: whom, before: 'Male', after: 'Female' },
      { column: 'DOB', about: whom, before: '2018-11-03', after: '2021-02-02' },
    ],
  ],
  [
    'next month’s events, numbered from 1 again',
    'Events',
    () => [{ ...meeting, startDate: nextMonth, endDate: nextMonth }],
    [
      { column: 'Start Date', about: 'Parents meet the teachers (1)', before: tomorrow, after: nextMonth },
      { column: 'End Date', before: tomorrow, after: nextMonth },
    ],
  ],
  [
    'an event of another type',
    'Events',
    () => [{ ...meeting, type: 'Holiday', startDate: tomorrow, endDate: tomorrow }],
    [{ column: 'Event Type', before: 'Others', after: 'Holiday' }],
  ],
  ['a list as it is stored', '1', () => [{ ...brother, ...father, ...mother }], []],
])('%s is shown', async (_, dtype, rows, changes) => {
  const { result } = await tried(dtype, rows())
  // Even a sister's row under her brother's id counts as a change to him: nothing is added, and
  // the three changes are what gives the mix-up away.
  expect(result).toMatchObject({ loaded: 1, refused: [], changes, added: [], gone: [] })
  expect(result.changes).toHaveLength(changes.length)
})

test('an event that moves says how many hear of it', async () => {
  const moved = { ...meeting, startDate: nextMonth, endDate: nextMonth }
  expect((await tried('Events', [moved])).told.length).toBeGreaterThan(50)
})

test('a fine that was brought is corrected, another is one more, and the very same is named', async () => {
  // The same fine at 75 instead of 100. Sent with the former row as `was`, it corrects that row
  // and 25 less is owed. Sent without, it is a second fine and 75 more is owed, while the
  // unchanged fine beside it is only noted.
  const lower = { ...fine(), amount: '75' }
  const brought = (await held('11')).find(each => each.desc === 'Atlas')!
  const corrected = await tried('11', [{ ...brought, action: 'I', amount: '75' }], [brought])
  expect(corrected.result.changes).toMatchObject([{ column: 'Amount', before: '100', after: '75' }])
  const another = await tried('11', [lower, fine()])
  expect(another.result).toMatchObject({
    added: [expect.any(String)],
    notes: [expect.stringMatching(/not charged again: Atlas for S1010/)],
  })
  expect([...corrected.owes, ...another.owes]).toMatchObject([{ more: -25 }, { more: 75 }])
})

test.each([
  ['Medical', { hgt: '199' }],
  ['Results', { action: 'Insert', marks: '1' }],
])('in sheet %s a child is called by the name', async (dtype, cells) => {
  const [{ studentID, ...row }] = (await held(dtype)) as [Cells]
  const { result } = await tried(dtype, [{ studentID: studentID!, ...row, ...cells }])
  const { studentName } = store.need(Students, `GRN-${studentID}`)
  expect(result.changes).toMatchObject([{ about: expect.stringContaining(`${studentName} (${studentID}`) }])
})

const onTime = { allDay: 'false', startDate: tomorrow, endDate: tomorrow }

// A time without AM or PM is read by the 24-hour clock: `3:00` is at night and odd, `15:00` is
// 3:00 PM and not. A date long past is odd for a fine, at 365 days, but not for a birth in 2012.
test.each<[what: string, dtype: string, row: () => Cells, odd: string | undefined, added: string]>([
  [
    'an event at 3:00',
    'Events',
    () => ({ ...meeting, ...onTime, eventId: 'N1', startTime: '3:00', endTime: '4:00 PM' }),
    'Start Time 3:00 AM is at night',
    'Start Time 3:00 AM',
  ],
  [
    'an event in the afternoon',
    'Events',
    () => ({ ...meeting, ...onTime, eventId: 'N2', startTime: '15:00', endTime: '16:00' }),
    undefined,
    'Start Time 3:00 PM',
  ],
  [
    'a fine that was due last year',
    '11',
    () => ({ ...fine(), desc: 'Globe', payBy: addDays(today(), -365) }),
    'was 12 months ago',
    'Amount 100',
  ],
  [
    'somebody born long ago',
    '1',
    () => ({ studentID: 'N3', name: 'Ila Sen', dob: '2012-03-04' }),
    undefined,
    'DOB 2012',
  ],
])('of new rows people read what they check, and first what is odd: %s', async (_, dtype, row, odd, added) => {
  const { result } = await tried(dtype, [row()])
  expect(result.odd).toEqual(odd && [expect.stringContaining(odd)])
  expect(result.added).toEqual([expect.stringContaining(added)])
})

test('who is new without a day of joining is said to join today', async () => {
  const notes = async (cells: Cells) =>
    (await tried('1', [{ studentID: 'K9', name: 'Ira Rao', ...cells }])).result.notes
  expect(await notes({})).toEqual([expect.stringContaining('joins the school today')])
  expect(await notes({ doj: '2021-06-01' })).toBeUndefined()
})

test('an instalment under another id is one more', async () => {
  // `id` tells the instalments of a template apart, so a copy with only that changed is added and
  // leaves the first alone.
  const { action: _, ...first } = (await held('5')).find(({ code }) => code === 'JUNIOR')!
  const { result } = await tried('5', [{ ...first, id: 'CQ4' }])
  expect(result).toMatchObject({ changes: [], added: [expect.stringContaining('CQ4')] })
})

test.each<[what: string, dtype: string, row: Cells, text: string]>([
  ['an id beside somebody else’s name', '1', { studentID: 'K1', name: 'Bela Nair' }, 'isn’t called Bela Nair'],
  [
    'the same in another list',
    '11',
    { desc: 'Slate', payBy: '2031-02-01', amount: 5, name: 'Bela Nair' },
    'isn’t called',
  ],
  ['a number without its zeros', '1', { studentID: '12', name: 'Asha Rao' }, '12 seems to be 0012'],
])('%s is refused', async (_, dtype, row, text) => {
  await sheetFor(await as('principal'), '1').load([{ studentID: '0012', name: 'Asha Rao' }])
  // The case's own cells come last: `12` takes the place of `K1`, while the other two cases keep
  // it.
  const { result } = await tried(dtype, [{ year: year(), studentID: 'K1', ...row }])
  expect(result).toMatchObject({ loaded: 0, refused: [{ row: 1, text: expect.stringContaining(text) }] })
})

test('a name is corrected where the old one was seen', async () => {
  const office = sheetFor(await as('principal'), '1')
  const isIt = ({ studentID }: Cells) => studentID === 'S1003'
  // In the test above, a name that isn't the child's is refused. Here the change goes through
  // `correct`, and the empty list and the stored name show that it is taken.
  expect(await office.correct(isIt, { name: 'Zoe Quill' })).toEqual([])
  expect(store.need(Students, 'GRN-S1003').studentName).toBe('Zoe Quill')
})

test('a parent’s new number is noted with a child who has the former one and no row of its own', async () => {
  const office = sheetFor(await as('principal'), '1')
  // The day of joining keeps the note on joining today out of `notes`, which the last line expects
  // to be missing.
  const parent = { doj: '2021-06-01', relation1: 'Father', mobile1: 9848033333 }
  const [zara, imran] = ['Zara', 'Imran'].map(name => ({ ...parent, studentID: name, name: `${name} Khan` }))
  await office.load([zara!, imran!])
  const news = { ...zara!, mobile1: 9900022222 }
  expect((await office.load([news])).notes).toEqual([expect.stringMatching(/keep it: Imran Khan/)])
  // Puts the old number back, so that both loads of `news` start from the same state. Alone it
  // leaves Imran with the former number; with his row beside it, nobody is left to note.
  await office.load([zara!])
  expect((await office.load([news, { ...imran!, mobile1: 9900022222 }])).notes).toBeUndefined()
})
