/*
 * Checks what becomes of rows whose ids or names match something that the school already holds,
 * although their sender may have meant another thing. All tests work on one sample school as its
 * principal, and what a test loads stays there for the later ones, so each case brings ids or
 * words of its own. The usual course is to load a first row, load or correct a second one, and
 * then compare what `held` gives or what the store has. A refusal has to leave the held rows as
 * they were.
 */
import { beforeAll, expect, test } from 'vitest'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** Lists that weren't brought from the school's records: another one that is numbered alike, and an old one. */

const { store, as } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})

/**
 * Matches an outcome in which nothing was loaded and exactly one row was refused, as an array in
 * `toMatchObject` has to have the same length.
 */
const refused = (text: string) => ({ loaded: 0, refused: [{ text: expect.stringContaining(text) }] })

/**
 * An event of a single day, which starts and ends on `day`. Cases that move the start later on
 * have to set `endDate` themselves.
 */
const event = (eventId: string, title: string, day: string): Cells => ({
  ...{ type: 'Holiday', eventFor: 'GRN' },
  ...{ eventId, title, startDate: day, endDate: day },
})
// In each pair the id is the same and the rest tells two things apart. Independence Day shows that
// an equal title isn't enough when the day is a year later, and D2 that another first name is
// enough when no birthday is given.
test.each<[what: string, dtype: string, first: Cells, second: Cells]>([
  ['another event', 'Events', event('1', 'Gandhi Jayanti', '2031-10-02'), event('1', 'Sports Day', '2032-02-12')],
  [
    'the holiday of another year',
    'Events',
    event('2', 'Independence Day', '2031-08-15'),
    event('2', 'Independence Day', '2032-08-15'),
  ],
  ['another subject', '6', { code: 'ED', subject: 'Education' }, { code: 'ED', subject: 'Mechanical Drawing' }],
  [
    'another stop',
    '18',
    { code: '1', name: 'Lake Road', position: '13.05,80.25' },
    { code: '1', name: 'Market', position: '13.07,80.25' },
  ],
  ['another item', '51', { code: '1', desc: 'Slate' }, { code: '1', desc: 'Tie' }],
  [
    'a brother, in the row of his sister with her numbers',
    '1',
    { studentID: 'D1', admissionNo: '77/1', name: 'Diya Krishnan', gender: 'Female', dob: '2018-11-03' },
    { studentID: 'D1', admissionNo: '77/1', name: 'Aarav Krishnan', gender: 'Male', dob: '2021-02-02' },
  ],
  [
    'a brother of whom no more is said',
    '1',
    { studentID: 'D2', name: 'Diya Krishnan' },
    { studentID: 'D2', name: 'Aarav Krishnan' },
  ],
])('%s doesn’t take the place of what bears the id', async (_, dtype, first, second) => {
  const { load, held } = sheetFor(office, dtype)
  expect(await load([first])).toMatchObject({ loaded: 1 })
  const before = await held()
  expect(await load([second])).toMatchObject(refused('ID already exists'))
  expect(await held()).toEqual(before)
  // The first row is still taken after the refusal, so an id that exists is no obstacle to the row
  // it belongs to.
  expect(await load([first])).toMatchObject({ loaded: 1 })
})

// The holiday ends on 2031-12-31 instead of on its first day, because its start moves to December
// here and would otherwise come after its end.
test.each<[what: string, dtype: string, day: string, name: string, first: Cells]>([
  ['a charge', '11', 'payBy', 'desc', { studentID: 'S1006', desc: 'Mess', payBy: '2031-01-31', amount: '2000' }],
  ['a purchase', '52', 'date', 'comment', { code: 'DIARY', quantity: '796', date: '2026-06-01', comment: 'Mess' }],
  ['a holiday', 'Events', 'startDate', 'title', { ...event('9', 'Mess', '2031-01-15'), endDate: '2031-12-31' }],
])(
  '%s that was brought and has another day now is one more, or the same put right',
  async (_, dtype, day, name, first) => {
    const { load, held, correct } = sheetFor(office, dtype)
    const year = store.need(Schools, 'GRN').currYear!
    expect(await load([{ year, ...first }])).toMatchObject({ loaded: 1 })
    const days = async () => (await held()).flatMap(row => (row[name] === 'Mess' ? row[day] : []))
    const isIt = (row: Cells) => row[name] === 'Mess'
    // Meant as a change, the new day makes a second row and the first keeps its own. The charge
    // then stands at 2031-01-31 and at 2031-12-01.
    expect(await correct(isIt, { [day]: '2031-12-01' }, 'change')).toEqual([])
    expect(await days()).toEqual([first[day], '2031-12-01'])
    // Meant as a slip, the new day replaces the old one. Of the two charges, 2031-01-31 becomes
    // 2031-11-01 while 2031-12-01 stays, so there are still two. Their order isn't checked here.
    expect(await correct(isIt, { [day]: '2031-11-01' }, 'slip')).toEqual([])
    expect(await days()).toEqual(expect.arrayContaining(['2031-11-01', '2031-12-01']))
    expect(await days()).toHaveLength(2)
  },
)

test.each<[what: string, dtype: string, day: string, changed: string, first: Cells]>([
  ['purchase', '52', 'date', 'quantity', { code: 'DIARY', quantity: '7', date: '2026-07-01', comment: 'Again' }],
  ['event', 'Events', 'startDate', 'title', { ...event('10', 'Again', '2031-03-15'), endDate: '2031-12-31' }],
])('the kept row that was made of another %s doesn’t correct that one', async (_, dtype, day, changed, first) => {
  const { load, held } = sheetFor(office, dtype)
  await load([first])
  // The word stands in `comment` for a purchase and in `title` for an event, so all cells are
  // searched.
  const isIt = (row: Cells) => Object.values(row).includes('Again')
  const { action: _action, ...row } = (await held()).find(isIt)!
  const next = { ...row, [day]: '2031-04-01' }
  expect(await load([next], [row], 'change')).toMatchObject({ loaded: 1 })
  const before = await held()
  // `next` was sent to make one more row, but apart from its day it still has the cells of the
  // first. Sent again as what was seen, it must not pass for a view of the first row, whose day is
  // another, and so the changed cell is refused instead of being written there.
  const { refused } = await load([{ ...next, [changed]: '8' }], [next])
  expect(refused).toMatchObject([{ text: expect.stringContaining('Please load the data again') }])
  expect(await held()).toEqual(before)
})

// The second step changes the day by two and the title by one letter, and the third gives another
// title on the same day. Both stay event 3, unlike the pairs above that are refused, where the
// title is a wholly different one or the day is a year away.
test('an event that is postponed or renamed in its list stays the same', async () => {
  const { load, held } = sheetFor(office, 'Events')
  for (const [title, day] of [
    ['Sport Day', '2031-02-12'],
    ['Sports Day', '2031-02-14'],
    ['Games', '2031-02-14'],
  ] as const)
    expect(await load([event('3', title, day)])).toMatchObject({ loaded: 1 })
  // The array has one element, so this also proves that no second event was made under the id.
  expect((await held()).filter(row => row.eventId === '3')).toMatchObject([{ title: 'Games' }])
})

test.each([
  ['0', 'teacherID', 'E110'],
  ['1', 'studentID', 'S1003'],
  ['2', 'class1', '7'],
  ['17', 'route', 'Route2'],
])('an old list of sheet %s makes nothing active again, and a brought row does', async (dtype, key, id) => {
  const { load, held, correct } = sheetFor(office, dtype)
  const isIt = (row: Cells) => row[key] === id
  const { action: _, ...old } = (await held()).find(isIt)!
  expect(await correct(isIt, { status: 'Inactive' })).toEqual([])
  // `old` still says that the row is active, but it comes without the rows that were brought. It
  // therefore can't show that its sender knew of the change to Inactive, and is refused instead of
  // undoing it.
  expect(await load([old])).toMatchObject(refused('no longer active'))
  expect((await held()).find(isIt)).toMatchObject({ status: 'Inactive' })
  expect(await correct(isIt, { status: 'Active' })).toEqual([])
  expect((await held()).find(isIt)).toMatchObject({ status: 'Active' })
})

test.each<[what: string, cells: Cells, contacts: object[]]>([
  [
    'the mother in the father’s place',
    { name1: 'Deepa Krishnan', relation1: 'Mother', mobile1: '5550031367' },
    [
      { name: 'Mohan Krishnan', relation: 'Father', mobileNo: '5550038488' },
      { name: 'Deepa Krishnan', relation: 'Mother', mobileNo: '5550031367' },
    ],
  ],
  [
    'her by her name alone',
    { name1: 'Deepa Krishnan', mobile1: '5550031368' },
    [{ mobileNo: '5550038488' }, { mobileNo: '5550031368' }],
  ],
  [
    'somebody who isn’t on record yet',
    { name1: 'Lata Rao', relation1: 'Guardian', mobile1: '5550031369' },
    [{ relation: 'Father' }, { relation: 'Mother' }, { name: 'Lata Rao', mobileNo: '5550031369' }],
  ],
  [
    'the father with his new number',
    { name1: 'M. Krishnan', mobile1: '5550031370' },
    [{ relation: 'Father', mobileNo: '5550031370' }, { relation: 'Mother' }],
  ],
])('a list that names %s changes no other contact', async (_, cells, contacts) => {
  const { load } = sheetFor(office, '1')
  const family = {
    ...{ name1: 'Mohan Krishnan', relation1: 'Father', mobile1: '5550038488', mail1: 'mohan@example.org' },
    ...{ name2: 'Deepa Krishnan', relation2: 'Mother', mobile2: '5550030000' },
  }
  // The number differs from case to case, so every case gets a student of its own with both
  // parents fresh on record.
  const studentID = `C${cells.mobile1}`
  expect(await load([{ studentID, name: 'Diya Krishnan', ...family }])).toMatchObject({ loaded: 1 })
  // The second load has to find the contact that the first one changed or added. Otherwise Lata
  // Rao would be there twice, and the list below would be too long.
  for (const _ of ['first', 'again']) expect(await load([{ studentID, ...cells }])).toMatchObject({ loaded: 1 })
  const { contact } = store.need(Students, `GRN-${studentID}`)
  expect(contact).toMatchObject(contacts)
  // Only the father was given a mail address. It must neither go to whoever is named in his place
  // nor get lost when his own number changes.
  expect(contact!.filter(each => each.mailID)).toMatchObject([{ relation: 'Father' }])
})

test('a mail address that is added to the list of mothers that was loaded isn’t the father’s', async () => {
  const { load } = sheetFor(office, '1')
  const parents = { name1: 'Ravi Sen', relation1: 'Father', name2: 'Mala Sen', relation2: 'Mother' }
  await load([{ studentID: 'L1', name: 'Tara Sen', ...parents }])
  const mother = { studentID: 'L1', name1: 'Mala Sen', relation1: 'Mother' }
  expect(await load([mother])).toMatchObject({ loaded: 1 })
  // A cell that was brought as `null` counts as not known and is never taken for a change by
  // somebody else. So only the three cells of `mother` are compared: she was seen as the first
  // contact, where the school has the father, and the address is refused with the title of that
  // column.
  const unknown = Object.fromEntries(Object.keys(sheetLayouts.students.columns).map(name => [name, null]))
  expect(await load([{ ...mother, mail1: 'mala@example.org' }], [{ ...unknown, ...mother }])).toMatchObject(
    refused('Somebody else has changed Relation1 Name'),
  )
  expect(store.need(Students, 'GRN-L1').contact![0]!.mailID).toBeUndefined()
})

test('another plan of instalments is refused beside the one that is there, and takes its place under its ids', async () => {
  const { load, held } = sheetFor(office, '5')
  const plan = async () => (await held()).flatMap(({ action, ...row }): Cells[] => (row.code === 'SENIOR' ? [row] : []))
  const before = await plan()
  // Two halves made of four quarters: T0 runs from the start of the first to the end of the
  // second, and T1 from the start of the third to the end of the fourth.
  const halves = before.slice(0, 2).map((row, at) => ({
    ...row,
    ...{ id: `T${at}`, payment: 31_000, validTo: before[2 * at + 1]!.validTo!, validFrom: before[2 * at]!.validFrom! },
  }))
  expect(await load(halves)).toMatchObject({ loaded: 0, refused: [{ text: expect.stringContaining('Q1, Q2') }, {}] })
  expect(await plan()).toEqual(before)

  // It has the dates of the first instalment too, but is one more payment with its own id and
  // title, not another plan, and so it is taken.
  const kit = { ...before[0]!, id: 'KIT', title: 'Kit', payment: 500 }
  expect(await load([kit])).toMatchObject({ loaded: 1 })
  // Under the ids that are there the plan may change: four payments of 16,000 make the total of
  // 64,000.
  expect(await load(before.map(row => ({ ...row, payment: 16_000, total: 64_000 })))).toMatchObject({ loaded: 4 })
})
