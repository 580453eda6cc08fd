/*
 * Plays through corrections of joining and leaving dates with a clock that the tests set, then
 * compares first days on the rolls and fees owed. The school and its office are shared, and
 * `beforeAll` prepares classes, fee items and the next year once for all tests. Each case admits a
 * child of its own, so earlier cases don't disturb its places or its account.
 */
import { beforeAll, expect, test } from 'vitest'
import { type Day, dateOf, dayOf } from '../../contract/days.ts'
import { total } from '../../contract/money.ts'
import { Students } from '../../contract/people/kinds.ts'
import { feeOffice, item, type Office, setDay } from '../fees/testing.ts'
import { sampleSchool } from '../testing.ts'

/** After a correction a child is where it would be, and owes what it would owe, had it been right at first. */

setDay('2026-12-26')
/**
 * Built only after `setDay`, so that the sample school already starts from the fixed day.
 */
const school = sampleSchool()
const { store } = school
let office: Office
let made = 0

beforeAll(async () => {
  office = await feeOffice(school)
  await office.openYear('2027')
  for (const name of ['5A', 'Club', 'R1']) await office.change(name, { validStDt: dateOf('2026-06-01') })
  await office.setItems('SENIOR', items => [...items, item('Next', 62_000, '2027-06-01', 12)])
  await office.open()
})

const lineIn = (name: string, child: string) =>
  office.classOf(name).studentList?.find(line => line._id === office.idOf(child))
/**
 * Gives undefined when the child isn't on the roll at all, which is how the tests see that a place
 * is gone.
 */
const firstDayIn = (name: string, child: string) => {
  const { doj } = lineIn(name, child) ?? {}
  return doj && dayOf(doj)
}
const owed = (child: string, year?: string) => total(office.accountOf(child, year)?.feePay ?? [], ({ payIn }) => payIn)
const setJoining = (child: string, day: Day) =>
  office.principal().update(Students, office.idOf(child), { set: { doj: dateOf(day) } })
/**
 * Without a day no `joinDate` is sent, and the server has to find the first day itself.
 */
const add = (child: string, name: string, day = '') =>
  office.principal().call('stdAddGroup', {
    idSelected: office.idOf(child),
    groupsName: office.classId(name),
    ...(day && { joinDate: dateOf(day) }),
  })

// `entered` is the day on the clock, `start` the day given for the classes, if any. The first of
// `noted` is on the child's record before it joins; the others are corrections, in order. A first
// day that equals the noted one follows its correction, while 2026-06-08, chosen apart from the
// noted 2026-06-01, stays when that becomes 2026-06-03. Starting in June owes 48,000, in September
// 36,000.
test.each<[string, { entered: Day; start?: Day; noted: Day[]; first: Day; owes: number }]>([
  [
    'put right again',
    {
      entered: '2026-06-10',
      start: '2026-06-01',
      noted: ['2026-06-01', '2026-12-01', '2026-06-01'],
      first: '2026-06-01',
      owes: 48_000,
    },
  ],
  [
    'a year late for some days',
    {
      entered: '2026-06-10',
      start: '2026-06-01',
      noted: ['2026-06-01', '2027-06-01', '2026-06-01'],
      first: '2026-06-01',
      owes: 48_000,
    },
  ],
  [
    'wrong from the beginning',
    {
      entered: '2026-12-10',
      start: '2026-12-01',
      noted: ['2026-12-01', '2026-06-01'],
      first: '2026-06-01',
      owes: 48_000,
    },
  ],
  [
    'wrong before the school has begun',
    { entered: '2026-05-25', noted: ['2026-12-01', '2026-06-01'], first: '2026-06-01', owes: 48_000 },
  ],
  [
    'last year’s by a slip',
    { entered: '2026-08-20', noted: ['2025-09-01', '2026-09-01'], first: '2026-09-01', owes: 36_000 },
  ],
  [
    'that of who is entered later, without a day',
    { entered: '2026-09-10', noted: ['2026-12-01', '2026-06-01'], first: '2026-09-10', owes: 36_000 },
  ],
  [
    'another one than that of the class',
    {
      entered: '2026-06-10',
      start: '2026-06-08',
      noted: ['2026-06-01', '2026-06-03'],
      first: '2026-06-08',
      owes: 48_000,
    },
  ],
])('a date of joining that is %s leaves the right days and fees', async (_, { entered, start, noted, first, owes }) => {
  const child = `New${++made}`
  // The clock may also go back from one case to the next, as from 2026-12-10 to 2026-05-25.
  await office.passTo(entered)
  await office.admit(child)
  await setJoining(child, noted[0]!)
  const places = ['5A', 'Club', 'R1']
  for (const name of places) await add(child, name, start)
  for (const day of noted.slice(1)) await setJoining(child, day)
  expect(places.map(name => firstDayIn(name, child))).toEqual(places.map(() => first))
  // Club and bus may have fees of their own, so only those of 5A are added up.
  const { feePay = [] } = office.accountOf(child)!
  expect(
    total(
      feePay.filter(each => each.classId === office.classId('5A')),
      ({ payIn }) => payIn,
    ),
  ).toBe(owes)
})

test('next year’s places go with the last day that comes before them, and come back with its correction', async () => {
  const child = `New${++made}`
  await office.passTo('2026-06-01')
  await office.admit(child)
  await add(child, '5A')
  await office.passTo('2027-04-10')
  const places = ['6A 2027', 'Club 2027', 'R1 2027']
  for (const name of places) await add(child, name, '2027-06-01')
  // Somebody is charged for that year whatever becomes of this one.
  await add('Other', '6A 2027', '2027-06-01')
  await office.recalculate()
  // Called without a day, it sends no `lastDate`, which takes the leaving back.
  const leave = (day?: Day) =>
    office.principal().call('exitStd', { idSelected: office.idOf(child), ...(day && { lastDate: dateOf(day) }) })
  const seen = () => [...places.map(name => firstDayIn(name, child)), owed(child, '2027') > 0]
  const [there, gone] = [
    [...places.map(() => '2027-06-01'), true],
    [...places.map(() => undefined), false],
  ]
  expect(seen()).toEqual(there)
  // The places start on 2027-06-01. A last day of 2027-05-31 comes just before and removes them,
  // 2027-07-15 leaves them standing, and no day at all brings them back. Each step starts from
  // what the one before has left.
  for (const [day, expected] of [
    ['2027-04-30', gone],
    ['2027-07-15', there],
    ['2027-05-31', gone],
    [undefined, there],
    ['2027-04-30', gone],
  ] as const) {
    await leave(day)
    // The day stands on both sides only so that a failure tells which step it was.
    expect([day, ...seen()]).toEqual([day, ...expected])
    // These last days are still to come on 2027-04-10, so the place in this year's class must not
    // be ended yet.
    expect(lineIn('5A', child)!.dol).toBeUndefined()
  }
  // Also once the day has come.
  await leave('2027-04-09')
  expect(seen()).toEqual(gone)
  await leave()
  expect(seen()).toEqual(there)
  // 5A and the three places of next year: going and coming back has neither lost nor doubled one.
  expect(store.need(Students, office.idOf(child)).currClasses).toHaveLength(4)
})
