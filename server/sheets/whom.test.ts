/*
 * Sends rows to the sheets of a sample school as its principal and checks which record each one
 * reaches, and what the sender is refused, asked or told. A test reads rows through `sheet(…)`,
 * alters cells, loads them and then looks at the sheet again or at `store` directly. One school
 * serves the whole run, so what a test writes is still there for the next; records that are
 * entered anew have ids of their own for that reason.
 */
import { beforeAll, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dateOf, dayOf, today } from '../../contract/days.ts'
import { type Meant, meanings } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { figuresOf } from '../setup/figures.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** A row is about whom its key says. */

const { store, as, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
let year: string
// The sign-in looks up an account of the sample, so it has to come after the hook that
// `sampleSchool()` registered above, which builds the school.
beforeAll(async () => {
  office = await as('principal')
  year = store.need(Schools, 'GRN').currYear!
})

/**
 * A function, because `office` is empty until the hook has run; tests call it only after that.
 */
const sheet = (dtype: string, cls?: string) => sheetFor(office, dtype, cls)

/**
 * For preparing a test: a refused row fails here at once, and not later as a puzzling result.
 * Notes are let through, since only `refused` is compared.
 */
const enter = async (dtype: string, ...rows: Cells[]) =>
  expect(await sheet(dtype).load(rows)).toMatchObject({ refused: [] })

test.each([
  ['0', 'altId'],
  ['1', 'admissionNo'],
  ['32', 'imei'],
])(
  'in sheet %s a column of numbers (%s) that stood a row too low is put right, whole or not at all',
  async (dtype, name) => {
    const { held, load } = sheet(dtype)
    // Without its own `action` a row gets the one that `sheetFor` picks for the sheet; if the key
    // stayed, the cell as it was read would be sent instead.
    const rows = (await held()).slice(0, 4).map(({ action, ...row }): Cells => row)
    const numbers = rows.map(row => row[name]!)
    const now = async () => (await held()).slice(0, 4).map(row => row[name])
    // Each row takes the number of the next and the last takes the first's: a, b, c, d become b,
    // c, d, a. No row can have its new number before another gives it up.
    const moved = rows.map((row, at) => ({ ...row, [name]: numbers[(at + 1) % rows.length]! }))
    const taken = (await held())[4]?.[name] ?? null
    // The third row asks for the number of a fifth that isn't in the list, or for none where there
    // is no fifth. The ring can't close, so the other three must fall too: `loaded` is 0. `with`
    // copies, which leaves `moved` whole for the second try.
    expect(await load(moved.with(2, { ...moved[2]!, [name]: taken }), rows, 'slip')).toMatchObject({ loaded: 0 })
    expect(await now()).toEqual(numbers)
    expect(await load(moved, rows, 'slip')).toMatchObject({ loaded: rows.length, refused: [] })
    expect(await now()).toEqual([...numbers.slice(1), numbers[0]])
  },
)

test('of rows that exchange their numbers, only the one that is wrong bears the reason', async () => {
  const { held, load } = sheet('1')
  const rows = (await held()).slice(0, 3).map(({ action, ...row }): Cells => row)
  const moved = rows.map((row, at): Cells => ({ ...row, admissionNo: rows[(at + 1) % 3]!.admissionNo! }))
  // The unknown house stands in the middle row alone. The first and the third are faultless, but
  // each belongs to the same ring of three, so they are refused with the general text and only the
  // second names the house.
  const { refused } = await load(moved.with(1, { ...moved[1]!, house: 'NOHOUSE' }), rows)
  const other = 'It exchanges its number with a row that is refused.'
  expect(refused.map(({ text }) => text)).toEqual([other, expect.stringContaining('NOHOUSE'), other])
})

test.each<[string, Cells, Cells]>([
  [
    '5',
    {
      code: 'ZEROS',
      desc: 'Zeros',
      title: 'Term 1',
      id: '01',
      payment: '500',
      validFrom: '2031-06-02',
      validTo: '2031-06-30',
      payFrom: '2031-06-02',
      payTo: '2031-06-30',
      year: '2031',
    },
    { id: '1' },
  ],
  ['6', { code: '007', subject: 'Spying' }, { code: '7' }],
  ['18', { code: '0042', name: 'Lake', position: '13.05,80.25' }, { code: '42' }],
  ['1', { studentID: 'Z7', admissionNo: '0123', altId: '0045', name: 'Zoe Das' }, { altId: '45' }],
])('sheet %s refuses a number that has lost its zeros', async (dtype, row, lost) => {
  const { load, held } = sheet(dtype)
  await enter(dtype, row)
  const before = await held()
  // The whole numbers of these cases begin with 0, so one piece of text fits them. In the last
  // case `studentID` is unchanged: the row still finds its student, and it is the shortened
  // `altId` that gets it refused.
  expect(await load([{ ...row, ...lost }])).toMatchObject({
    refused: [{ text: expect.stringContaining('seems to be 0') }],
  })
  // Neither has the stored number become shorter nor has a second record appeared under the short
  // one.
  expect(await held()).toEqual(before)
})

test.each<[dtype: string, isIt: (row: Cells) => boolean, cells: Cells, choice: Record<Meant, string> | undefined]>([
  ['1', row => row.studentID === 'S1004', { religion: 'Jain' }, undefined],
  ['6', row => row.code === 'ENG', { subject: 'English language' }, meanings.subject],
  ['8', row => !!row.points, { points: '77' }, meanings.badge],
  ['18', row => !!row.charge, { charge: '999' }, meanings.charge],
  ['63', row => !!row.tagId, { action: 'U', tagId: 'ANOTHER' }, meanings.tag],
])('sheet %s asks what is meant where the past depends on it', async (dtype, isIt, cells, choice) => {
  const { held, load } = sheet(dtype)
  // The action is dropped so that the sheet’s usual one is sent; the case of sheet 63 sets `U`
  // itself, as `sheetFor` prefers an action that begins with I.
  const { action: _, ...row } = (await held()).find(isIt)!
  // Loaded without a meaning, so that the answer has to carry the question. A child’s religion has
  // no past that depends on it and brings none.
  expect((await load([{ ...row, ...cells }])).choice).toEqual(choice)
})

test('a mother’s corrected name and a boy who is active again, in one list, are each taken as they stand', async () => {
  const contactsOf = () => store.need(Students, 'GRN-S1005').contact!
  const [father, mother] = contactsOf()
  // No relation is given here, so the first place means the father. Below, the same column `name1`
  // comes with the mother’s relation and has to reach her instead.
  await enter('1', { studentID: 'S1005', name1: 'Mohan', mobile1: '9111111111' })
  const gone = await sheet('1').load([{ studentID: 'S1006', status: 'Inactive' }])
  expect(gone.notes).toEqual([expect.stringContaining('has the last day today')])
  const classes = (id: string) => presentIn(classNamed('5')).some(line => line._id === id)
  const rows: Cells[] = [
    { studentID: 'S1005', name1: 'Lata', relation1: mother!.relation! },
    { studentID: 'S1006', status: 'Active' },
  ]
  // One answer, `slip`, goes with both rows, though they differ in kind. Nothing is asked back; a
  // note for each tells how it was taken.
  const { choice, notes } = await sheet('1').load(rows, undefined, 'slip')
  expect(choice).toBeUndefined()
  expect(notes).toEqual([expect.stringContaining('the same person'), expect.stringContaining('comes back today')])
  // The ids are compared as well as the names: Lata is the mother’s record corrected, not a new
  // person in her place.
  expect(contactsOf()).toMatchObject([
    { _id: father!._id, name: 'Mohan', mobileNo: '9111111111' },
    { _id: mother!._id, name: 'Lata' },
  ])
  // Even with `slip` his absence isn’t wiped out: it stays as one earlier entry that ends today.
  expect(store.need(Students, 'GRN-S1006')).toMatchObject({ status: true, earlier: [{ back: dateOf(today()) }] })
  expect(classes('GRN-S1006')).toBe(false)
})

test('a father and a mother who change places in a list stay who they are', async () => {
  const before = store.need(Students, 'GRN-S1007').contact!
  const { held, load } = sheet('1')
  const { action: _, ...row } = (await held()).find(each => each.studentID === 'S1007')!
  const swapped = Object.entries(row).map(([name]) => {
    // `name1` gets what `name2` held and the other way round. A column without such a digit keeps
    // its own cell, and so does one whose counterpart doesn’t exist.
    const other = name.replace(/[12]$/, place => (place === '1' ? '2' : '1'))
    return [name, /^spare/.test(name) ? '' : (row[other] ?? row[name]!)]
  })
  expect(await load([Object.fromEntries(swapped)], [row])).toMatchObject({ refused: [], changes: [] })
  expect(store.need(Students, 'GRN-S1007').contact).toEqual(before)
})

test('the mother’s mail address in a list isn’t the father’s, whoever is named first there by now', async () => {
  const parents = { name1: 'Ravi Sen', relation1: 'Father', name2: 'Mala Sen', relation2: 'Mother' }
  await enter('1', { studentID: 'L1', name: 'Tara Sen', ...parents })
  // `sheetFor` would fill columns left out with empty texts. Here `null` is written for those that
  // this sender’s sheet doesn’t vouch for, and only the id, name and relation are claimed as seen.
  const unknown = Object.fromEntries(Object.keys(sheetLayouts.students.columns).map(name => [name, null]))
  const shown = { ...unknown, studentID: 'L1', name1: 'Mala Sen', relation1: 'Mother' }
  // The sender saw Mala in first place, but the record has Ravi there. Taken by its column alone,
  // `mail1` would give him her address, so the row is refused.
  const outcome = await sheet('1').load([{ studentID: 'L1', mail1: 'mala@example.org' }], [shown])
  expect(outcome.refused).toMatchObject([{ text: expect.stringContaining('Somebody else has changed Relation1 Name') }])
})

test.each([
  ['12', 'subject', 'MAT'],
  ['2', 'status', 'Active'],
])('sheet %s says that the former teacher stays on the staff of the class', async (dtype, name, cell) => {
  const { class1, section = '' } = classNamed('9')
  const isIt = (row: Cells) => row[name] === cell && row.class1 === class1 && row.section === section
  const { held, load } = sheet(dtype)
  const others = store.find(Employees, { status: true }).map(each => each.teacherID)
  const { teacherID: former } = (await held()).find(isIt)!
  const change = (teacherID: string) => load([{ class1, section, [name]: cell, teacherID }])
  const next = others.find(id => id !== former)!
  // This first change only prepares the second. When `former` comes back, `next` is the one
  // replaced, and the note is about that.
  await change(next)
  expect((await change(`${former}`)).notes ?? []).toEqual([expect.stringContaining(`in ${class1}-${section} now`)])
})

test('a child who stands in two main classes from former times is named in the school’s figures', async () => {
  const child = store.need(Students, presentIn(classNamed('2'))[0]!._id)
  const inError = () => figuresOf(store, store.need(Schools, 'GRN')).wrongallocStudents.map(each => each.studentID)
  expect(inError()).not.toContain(child.studentID)
  // The child joins 5-A without leaving class 2, straight through the membership and not by a
  // sheet.
  await store.change(() => void changeMembership(store, rolls => rolls.join(classNamed('5')._id, child)))
  expect(inError()).toContain(child.studentID)
})

test('what was taken on Monday and corrected on Tuesday stays so, whatever else the saved sheet says', async () => {
  const { load, held } = sheet('1')
  const monday = { studentID: 'S1020', mobile: '9848022338' }
  expect(await load([monday])).toMatchObject({ loaded: 1 })
  await office.update('Student', 'GRN-S1020', { set: { studentMobileNo: '9849011111' } })
  const seen = Object.fromEntries(Object.keys(sheetLayouts.students.columns).map(name => [name, null]))
  // The old mobile number is the same in the row and in what was seen, so it says nothing new and
  // Tuesday’s correction stands. Only the address differs from what was seen and is stored.
  expect(await load([{ ...monday, address: 'Lake Road 7' }], [{ ...seen, ...monday }])).toMatchObject({ loaded: 1 })
  expect((await held()).find(row => row.studentID === 'S1020')).toMatchObject({
    mobile: '9849011111',
    address: 'Lake Road 7',
  })
})

test('a correction that writes “ENGLISH” or “fa1” finds the mark that is there', async () => {
  const { studentID } = presentIn(classNamed('5'))[0]!
  const mark = {
    studentID: studentID!,
    class1: '5',
    section: 'A',
    reference: 'W1',
    year,
    resultType: 'FA1',
    category: 'Theory',
  }
  const { load, held } = sheet('Results')
  await load([{ ...mark, subjectCode: 'EN', subject: 'English', marks: '45' }])
  const again = { ...mark, section: 'a', reference: 'w1', resultType: 'fa1', category: 'theory' }
  expect(await load([{ ...again, subjectCode: 'EN', subject: 'ENGLISH', marks: '54' }])).toMatchObject({ loaded: 1 })
  const rows = (await held()).filter(row => row.reference === 'W1')
  // The filter finds only the spelling `W1`. Had the second load added a mark under `w1`, this one
  // would still show 45; 54 proves that it was found and changed, while its texts kept their first
  // spelling.
  expect(rows).toMatchObject([{ resultType: 'FA1', category: 'Theory', subject: 'English', marks: '54' }])
})

test('a teacher’s number is stored as the school writes it', async () => {
  const { _id } = classNamed('5')
  const { teacherID } = store.find(Employees, { status: true })[0]!
  expect(await sheet('21', _id).load([{ subject: 'eng', teacherID: teacherID.toLowerCase() }])).toMatchObject({
    loaded: 1,
  })
  expect(store.need(Classes, _id).subList).toContainEqual(
    expect.objectContaining({ subId: 'ENG', teacherId: teacherID }),
  )
})

test.each([
  ['a child', '1', { studentID: '7777', name: 'Ivo Rao' }, 'Student', '0', { teacherID: '7777', name: 'Mona Iyer' }],
  [
    'an employee',
    '0',
    { teacherID: '7778', name: 'Mona Iyer' },
    'Teacher',
    '1',
    { studentID: '7778', name: 'Ivo Rao' },
  ],
] as const)(
  '%s entered wrongly and deleted can be entered again, though somebody else has that number',
  async (_, dtype, row, cache, others, namesake) => {
    // The namesake comes first, so the number is in use among the other kind of people during both
    // entries and the removal.
    await enter(others, namesake)
    await enter(dtype, row)
    // Takes the first value of the row as the number, so the id must stay the first key in the
    // cases above: `7777` gives `GRN-7777`.
    await office.remove(cache, `GRN-${Object.values(row)[0]}`)
    await enter(dtype, row)
  },
)

test('who joins without a day of joining never joins before the class begins', async () => {
  const begins = addDays(today(), 9)
  await enter('2', { class1: '11', section: 'N' })
  const { _id } = store.first(Classes, { class1: '11', section: 'N' })!
  // The class now begins nine days ahead, so today, the day of the entry, would lie before it.
  await office.update('Classyear', _id, { set: { validStDt: dateOf(begins) } })
  await enter('1', { studentID: 'J1', name: 'Jaya Rao' })
  expect(await sheet('23', _id).load([{ studentID: 'J1' }])).toMatchObject({ refused: [] })
  expect(dayOf(store.need(Classes, _id).studentList![0]!.doj!)).toBe(begins)
})

test('a passenger who is taken off by “D” leaves the route today, whatever else the list corrects', async () => {
  const route = store.find(Classes, { typeOfClass: 'BusRoute' }).find(aClass => presentIn(aClass).length)!
  const { studentID, _id } = presentIn(route)[0]!
  const row = { action: 'D', route: route.class1, year: route.year!, studentID: studentID! }
  expect(await sheet('19').load([row], undefined, 'slip')).toMatchObject({ loaded: 1 })
  // The line must still be there, found by its id, with today as its last day: `D` ends the ride
  // and keeps its past, although the list came with `slip`.
  const line = store.need(Classes, route._id).studentList!.find(each => each._id === _id)
  expect(dayOf(line!.dol!)).toBe(today())
})
