/*
 * Loads rows into the sheets of one sample school as its principal, and compares what the sheets
 * give back and how many records the store holds. `sheet` does the translating: cells named by
 * columns go out as arrays and come back as objects. The store is shared and isn't reset, so the
 * order of the tests counts: the first run over `news` makes the employees, students and class
 * that later tests load again, update or make inactive.
 */
import { beforeAll, expect, test } from 'vitest'
import { type Cache, collections } from '../../contract/collections.ts'
import { classSheets, sheetOf } from '../../contract/setup/sheets.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed } = sampleSchool()

type Cells = Record<string, string>

/**
 * School, year, class and section make up the class id `GRN-2031-9-Z`, which `sheet` takes by
 * default and the last tests look up. Changing the year here means changing it there.
 */
const year = '2031'
const day = '2031-06-02'
const ofClass = { class1: '9', section: 'Z', year }
const ofRoute = { route: 'R9', year }
const instalment = { validFrom: day, validTo: day, payFrom: day, payTo: day }

/** A new row for each kind of sheet. Later ones name what earlier ones have made. */
// biome-ignore format: a row of a sheet is a line
const news: [dtype: number, cells: Cells][] = [
  [0, { teacherID: 'E1', name: 'Ela Menon', gender: 'Female', dob: '1990-02-28' }],
  [0, { teacherID: 'E2', name: 'Omar Khan' }],
  [1, { studentID: 'N1', name: 'Nila Rao', dob: '2020-02-29', name1: 'Ravi Rao' }],
  [1, { studentID: 'N2', name: 'Noor Ali' }],
  [1, { studentID: 'N3', name: 'Neel Das' }],
  [5, { code: 'NINE', desc: 'Ninth', title: 'Term 1', id: 'A', payment: '1200.5', ...instalment }],
  [6, { code: 'LAT', subject: 'Latin' }],
  [6, { code: 'GRK', subject: 'Greek' }],
  [7, { code: 'T8', desc: 'Eighth term' }],
  [16, { code: 'T9', desc: 'Ninth term' }],
  [8, { code: 'OWL', type: 'Badge', desc: 'Owl', points: '5', applicableFor: 'Student' }],
  [10, { code: 'FOX', type: 'Note', desc: 'Fox', points: '2', applicableFor: 'Teacher' }],
  [2, { action: 'Insert', ...ofClass, typeOfClass: 'Main', feeTemplate: 'NINE' }],
  [3, { ...ofClass, studentID: 'N1', rollNo: '1', feeId: 'NINE' }],
  [14, { ...ofClass, studentID: 'N2', doj: day }],
  [4, { ...ofClass, teacherID: 'E1', role: 'Class-Teacher' }],
  [13, { ...ofClass, teacherID: 'E2', role: 'Assistant' }],
  [12, { ...ofClass, subject: 'LAT', elective: 'True', teacherID: 'E1' }],
  [15, { ...ofClass, subject: 'GRK', teacherID: 'E1' }],
  [21, { subject: 'GRK', teacherID: 'E2' }],
  [22, { teacherID: 'E2', role: 'Teacher' }],
  [23, { studentID: 'N3', rollNo: '3' }],
  [24, { term: 'T8', share: '40' }],
  [9, { cls: 'GRN-2031-9-Z', validFrom: day, validTo: day, start: '09:00', end: '09:45', monSubject: 'LAT', monTeacher: 'E1' }],
  [11, { year, studentID: 'N1', desc: 'Lost book', payBy: day, amount: '250' }],
  [32, { status: 'true', code: 'D9', name: 'Ninth tracker', imei: '490154203237518', sim: '9000000009' }],
  [31, { status: 'true', code: 'V9', registration: 'TN 09 Z 9', make: 'Tusker', model: 'Mini', capacity: '20' }],
  [18, { code: 'ST9', name: 'Ninth Street', position: '13.05,80.25', charge: '500' }],
  [17, { ...ofRoute, desc: 'Ninth route', busNo: 'V9', driverID: 'E2' }],
  [30, { ...ofRoute, stop: 'ST9', pickUp: '07:30', number: '1' }],
  [19, { ...ofRoute, studentID: 'N1', stop: 'ST9' }],
  [20, { ...ofRoute, teacherID: 'E1', role: 'Assistant' }],
  [51, { code: 'CAP9', desc: 'Cap' }],
  [52, { code: 'CAP9', quantity: '10', date: day, rate: '80' }],
  [53, { code: 'CAP9', quantity: '2', date: day, studentID: 'N1' }],
  [54, { packId: 'P9', packDesc: 'Ninth pack', code: 'CAP9', quantity: '1' }],
  [61, { code: 'CAP9', desc: 'Cap', sizes: 'S,M', inventoryCode: 'CAP9' }],
  [62, { studentID: 'N1', neck: '11' }],
  [63, { holder: 'N1', tagId: 'TAG-N1' }],
  [64, { holder: 'E1', tagId: 'TAG-E1' }],
]

/**
 * Signing in is asynchronous, while `test.each` reads its tables as the tests are collected.
 * `sheet` touches `office` only inside `load` and `held`, when `beforeAll` has filled it.
 */
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})

/** A kind of sheet as the office works with it, its cells named by their columns. */
function sheet(key: number, classId = 'GRN-2031-9-Z') {
  const dtype = String(key)
  const query = { schl: 'GRN', dtype, ...(classSheets.includes(dtype) && { cls: classId }) }
  const { columns } = sheetOf(dtype)!
  // The order of the columns is the order of the cells, both ways: `load` writes by it and `held`
  // reads by it.
  const names = Object.keys(columns)
  // The first choice of the action column stands in for a missing or empty action. Rows from
  // `held` have theirs empty, so they can be loaded as they are. Other missing cells go out as
  // empty texts.
  const action = columns.action![1]![0]!
  return {
    load: (rows: Cells[]) =>
      office.call('load', {
        ...query,
        data: rows.map(row => names.map(name => row[name] || (name === 'action' ? action : ''))),
      }),
    held: async () =>
      (await office.call('returnData', query)).alist.map(cells =>
        Object.fromEntries(names.map((name, column) => [name, String(cells[column])])),
      ),
  }
}

/**
 * Counts every collection, so a duplicate shows even where no sheet would list it.
 */
const counts = () => (Object.keys(collections) as Cache[]).map(cache => [cache, store.count(cache)])

test.each(news)('sheet %i takes a new row, gives it back, and takes it once only', async (key, row) => {
  const { load, held } = sheet(key)
  const { action, ...cells } = row
  expect(await held()).not.toContainEqual(expect.objectContaining(cells))
  expect(await load([row])).toEqual({ loaded: 1, passed: 0, refused: [] })
  const before = { rows: await held(), counts: counts() }
  expect(before.rows).toContainEqual(expect.objectContaining(cells))
  // What this load answers isn't checked: it may take the row or refuse it, as long as rows and
  // counts stay.
  await load([row])
  expect({ rows: await held(), counts: counts() }).toEqual(before)
})

// The set names each kind once, though `news` has several rows for some, such as three for sheet
// 1.
test.each([...new Set(news.map(([key]) => key))])('sheet %i takes back all that it gives, unchanged', async key => {
  const { load, held } = sheet(key, classNamed('5')._id)
  // A set compares the rows without regard to their order, which loading may change. Equal rows
  // stay apart in it, being separate objects, so its size is the number of rows.
  const state = async () => ({ rows: new Set(await held()), counts: counts() })
  const before = await state()
  expect(await load([...before.rows])).toEqual({ loaded: before.rows.size, passed: 0, refused: [] })
  expect(await state()).toEqual(before)
})

// biome-ignore format: a row of a sheet is a line
test.each<[dtype: number, naming: Cells, more: Cells]>([
  [0, { teacherID: 'E1', name: 'Ela Menon' }, { address: '1 Lake Road' }],
  [1, { studentID: 'N1', name: 'Nila Rao' }, { name1: 'Ravi Rao', address: '2 Lake Road' }],
  [2, { action: 'Insert', ...ofClass }, { desc: 'Ninth', maxSeats: '30' }],
  [6, { code: 'lat', subject: 'Latin' }, { applicableFor: '9' }],
  [7, { code: 'T8' }, { desc: 'Eighth term' }],
  [8, { code: 'OWL', type: 'Badge', desc: 'Owl', points: '5' }, { image: 'https://pictures.example/owl.png' }],
  [17, ofRoute, { desc: 'Ninth route' }],
  [18, { code: 'ST9', name: 'Ninth Street', position: '13.05,80.25' }, { charge: '500' }],
  [30, { ...ofRoute, stop: 'ST9' }, { pickUp: '07:30' }],
  [31, { code: 'V9', registration: 'TN 09 Z 9' }, { make: 'Tusker' }],
  [32, { code: 'D9', name: 'Ninth tracker', imei: '490154203237518' }, { sim: '9000000009' }],
  [51, { code: 'CAP9', desc: 'Cap' }, { applicableFor: '9' }],
  [61, { code: 'CAP9', desc: 'Cap', sizes: 'S,M' }, { inventoryCode: 'CAP9' }],
])('sheet %i erases nothing when what it holds is inserted again', async (key, naming, more) => {
  const { load, held } = sheet(key)
  // The second load below sends the cells of `more` empty. In the case of sheet 7 that is `desc`,
  // which must still read `Eighth term`.
  await load([{ ...naming, ...more }])
  const before = await held()
  expect(before).toContainEqual(expect.objectContaining(more))
  expect(await load([naming])).toMatchObject({ loaded: 1 })
  expect(await held()).toEqual(before)
})

test('an update empties what its cells leave empty', async () => {
  // The test before left `Ninth` in the `desc` of this class. An insert with that cell empty kept
  // it; an update clears it.
  await sheet(2).load([{ action: 'Update', ...ofClass }])
  expect(store.need('Classyear', 'GRN-2031-9-Z').classDescription).toBeUndefined()
})

test('students whom a sheet makes inactive leave their classes, and one whose row is refused stays', async () => {
  const { refused } = await sheet(1).load([
    { studentID: 'N1', name: 'Nila Rao', status: 'Inactive' },
    { studentID: 'N2', name: 'Noor Ali', status: 'Inactive', house: 'NONE' },
    { studentID: 'N3', name: 'Neel Das', status: 'Inactive' },
  ])
  expect(refused).toMatchObject([{ row: 2 }])
  // N2's row asks for `Inactive` too, but being refused it must leave N2 in its one class. The
  // seat that is still filled below is N2's.
  expect(['N1', 'N2', 'N3'].map(id => store.need('Student', `GRN-${id}`).currClasses?.length)).toEqual([0, 1, 0])
  expect(store.need('Classyear', 'GRN-2031-9-Z').currFilledSeat).toBe(1)
})
