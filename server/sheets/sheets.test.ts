/*
 * Puts each kind of sheet through the same round: a pasted row is stored, read back, loaded again,
 * emptied cell by cell and spoilt. The rows in `news` drive most tests, and `sheet` turns them
 * into calls and the answers back into cells by name. All tests share one school and need their
 * order, because later rows name classes, routes and people that earlier ones made, and later
 * tests work on what the first has stored. After the rounds come rules of single sheets, such as
 * leaving classes, lost zeros and totals.
 */
import { beforeAll, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { type Cache, collections } from '../../contract/collections.ts'
import { Students } from '../../contract/people/kinds.ts'
import { type GivenCell, type LoadOutcome, noChanges } from '../../contract/sheets/load.ts'
import { classSheets, routeSheets, sheetOf } from '../../contract/sheets/sheets.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed } = sampleSchool()

type Cells = Record<string, string>

const year = '2031'
const day = '2031-06-02'
/**
 * Together with the school these make the ids GRN-2031-9-Z and GRN-2031-R9 that `sheet` takes by
 * default.
 */
const ofClass = { class1: '9', section: 'Z', year }
const ofRoute = { route: 'R9', year }
/**
 * The row of sheet 5 writes this one day in four ways, and all have to read as 2031-06-02. In
 * 02/06/2031 the day comes before the month.
 */
const instalment = { validFrom: day, validTo: day, payFrom: day, payTo: day }

/**
 * A new row for each kind of sheet as people paste it, and how its cells read where that is another text. Later ones name
 * what earlier ones have made.
 */
// biome-ignore format: a row of a sheet is a line
const news: [dtype: string, pasted: Cells, read?: Cells][] = [
  ['0', { teacherID: 'E1', name: 'Ela Menon', gender: 'f', status: 'ACTIVE', dob: '28/02/1990', doj: '1-Jun-20', mobile: '98480 22338, 98490 11111' }, { gender: 'Female', status: 'Active', dob: '1990-02-28', doj: '2020-06-01' }],
  ['0', { teacherID: 'E2', name: 'Omar Khan' }],
  ['1', { studentID: 'N1', name: 'Nila Rao', dob: '29-Feb-2020', doj: '3.6.2025', gender: 'FEMALE', studentType: 'rte', address: '=SUM(A1:A9)', name1: 'Ravi Rao', mobile1: '+91 98480-22338' }, { dob: '2020-02-29', doj: '2025-06-03', gender: 'Female', studentType: 'RTE' }],
  ['1', { studentID: 'N2', name: 'Noor Ali' }],
  ['1', { studentID: 'N3', name: 'Neel Das' }],
  ['5', { code: 'NINE', desc: 'Ninth', title: 'Term 1', id: 'A', payment: '₹ 1,200.50', validFrom: '02/06/2031', validTo: '2-Jun-2031', payFrom: '2 June 2031', payTo: day, year: '2031' }, { payment: '1200.5', ...instalment }],
  ['6', { code: 'LAT', subject: 'Latin', assessmentType: 'SUB' }, { assessmentType: 'sub' }],
  ['6', { code: 'GRK', subject: 'Greek' }],
  ['7', { code: 'T8', desc: 'Eighth term' }],
  ['16', { code: 'T9', desc: 'Ninth term' }],
  ['8', { code: 'OWL', type: 'badge', desc: 'Owl', points: '5', applicableFor: 'student' }, { type: 'Badge', applicableFor: 'Student' }],
  ['10', { code: 'FOX', type: 'Note', desc: 'Fox', points: '2', applicableFor: 'Teacher' }],
  ['2', { action: 'insert', ...ofClass, typeOfClass: 'main', enrol: 'Yes', autoEnrol: 'FALSE', enrolFrom: '01/06/2031', enrolTo: '30/06/2031', maxSeats: '1,000', feeTemplate: 'NINE' }, { typeOfClass: 'Main', enrol: 'true', autoEnrol: 'false', enrolFrom: '2031-06-01', enrolTo: '2031-06-30', maxSeats: '1000' }],
  ['3', { ...ofClass, studentID: 'N1', rollNo: '1', doj: '02/06/2031', feeId: 'NINE' }, { doj: day }],
  ['14', { ...ofClass, studentID: 'N2', doj: day }],
  ['4', { ...ofClass, teacherID: 'E1', doj: '02/06/2031', role: 'class teacher' }, { doj: day, role: 'Class-Teacher' }],
  ['13', { ...ofClass, teacherID: 'E2', role: 'Assistant' }],
  ['12', { ...ofClass, subject: 'LAT', elective: 'TRUE', teacherID: 'E1' }, { elective: 'True' }],
  ['15', { ...ofClass, subject: 'GRK', elective: 'no', teacherID: 'E1' }, { elective: 'False' }],
  ['21', { subject: 'GRK', teacherID: 'E2' }],
  ['22', { teacherID: 'E2', doj: '3 Jun 2031', role: 'teacher' }, { doj: '2031-06-03', role: 'Teacher' }],
  ['23', { studentID: 'N3', rollNo: '3', doj: '02/06/2031', dol: '27/12/2031' }, { doj: day, dol: '2031-12-27' }],
  ['24', { term: 'T8', share: '40%' }, { share: '40' }],
  ['9', { cls: 'GRN-2031-9-Z', validFrom: '02/06/2031', validTo: day, start: '9:00', end: '9:45 AM', monSubject: 'LAT', monTeacher: 'E1' }, { cls: '9-Z', validFrom: day, start: '09:00', end: '09:45' }],
  ['11', { year, studentID: 'N1', desc: 'Lost book', payBy: '02/06/2031', amount: 'Rs. 1,250/-' }, { payBy: day, amount: '1250' }],
  ['32', { status: 'TRUE', code: 'D9', name: 'Ninth tracker', imei: '490154203237518', sim: '9000000009' }, { status: 'true' }],
  ['31', { status: 'Yes', code: 'V9', registration: 'TN 09 Z 9', make: 'Tusker', model: 'Mini', capacity: '20', insurance: '31/12/2031', serviced: '15-Mar-26' }, { status: 'true', insurance: '2031-12-31', serviced: '2026-03-15' }],
  ['18', { code: 'ST9', name: 'Ninth Street', position: '13.05,80.25', charge: '₹ 1,200' }, { charge: '1200' }],
  ['18', { code: 'ST8', name: 'Eighth Street', position: '13.06,80.25', charge: '500/-' }, { charge: '500' }],
  ['17', { ...ofRoute, desc: 'Ninth route', busNo: 'V9', driverID: 'E2', status: 'ACTIVE' }, { status: 'Active' }],
  ['30', { ...ofRoute, stop: 'ST9', pickUp: '7:30', drop: '4:15 PM', number: '1' }, { pickUp: '07:30', drop: '16:15' }],
  ['19', { ...ofRoute, studentID: 'N1', doj: '02/06/2031', dol: '27/12/2031', stop: 'ST9' }, { doj: day, dol: '2031-12-27' }],
  ['20', { ...ofRoute, teacherID: 'E1', doj: '02/06/2031', role: 'assistant' }, { doj: day, role: 'Assistant' }],
  ['301', { stop: 'ST8', pickUp: '07:40:00', number: '2' }, { pickUp: '07:40' }],
  ['191', { studentID: 'N2', doj: '02/06/2031', stop: 'ST8' }, { doj: day }],
  ['201', { teacherID: 'E2', doj: '02/06/2031', role: 'support staff' }, { doj: day, role: 'Support-staff' }],
  ['51', { code: 'CAP9', desc: 'Cap' }],
  ['52', { code: 'CAP9', quantity: '1,000', date: '02/06/2031', rate: '₹80.50' }, { quantity: '1000', date: day, rate: '80.5' }],
  ['53', { code: 'CAP9', quantity: '2', date: '2-Jun-31', studentID: 'N1' }, { date: day }],
  ['54', { packId: 'P9', packDesc: 'Ninth pack', code: 'CAP9', quantity: '1' }],
  ['61', { code: 'CAP9', desc: 'Cap', sizes: 'S,M', inventoryCode: 'CAP9' }],
  ['62', { studentID: 'N1', neck: '11' }],
  ['63', { holder: 'N1', tagId: 'TAG-N1', active: 'yes', from: '15/03/2026' }, { active: 'Y', from: '2026-03-15' }],
  ['64', { holder: 'E1', tagId: 'TAG-E1' }],
  ['Results', { studentID: 'N1', class1: '9', section: 'Z', reference: '77', year, resultType: 'FA1', category: 'Main', subjectCode: 'HIN', subject: 'Language', range: '100-0', marks: '30', status: 'show' }, { status: 'Show' }],
  ['Medical', { studentID: 'N1', cls: 'GRN-2031-9-Z', date: '15/03/2026', hgt: '120', wgt: '25' }, { date: '2026-03-15' }],
  ['book', { action: 'insert', bookId: 'B9', bookTitle: 'Nine', bookPublishYear: '1999', bookPurchaseDate: '15/03/2026', bookPurchasePrice: '₹ 1,250', bookStatus: 'ACTIVE' }, { bookPurchaseDate: '2026-03-15', bookPurchasePrice: '1250', bookStatus: 'Active' }],
  ['Events', { eventId: 'EV9', type: 'holiday', eventFor: 'GRN', title: 'Ninth day', allDay: 'TRUE', recurring: 'no', startDate: '02/06/2031', endDate: '2-Jun-2031' }, { type: 'Holiday', allDay: 'true', recurring: 'false', startDate: day, endDate: day }],
]

let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
})

/** Cells by the names of their columns. Nothing empties what is stored. */
type Given = Record<string, GivenCell>

/** A kind of sheet as the office works with it. */
function sheet(dtype: string, classId = 'GRN-2031-9-Z', routeId = 'GRN-2031-R9') {
  // Sheets of a class or a route are asked for by its id, and the others without one. The defaults
  // exist only once the rows of sheets 2 and 17 are loaded.
  const cls = classSheets.includes(dtype) ? classId : routeSheets[dtype] ? routeId : undefined
  const query = { schl: 'GRN', dtype, cls }
  const { columns } = sheetOf(dtype)!
  const isBook = dtype === 'book'
  const names = Object.keys(columns)
  // What stands in the action cell when a row gives none: the first choice that the column offers,
  // or nothing where it has no such column.
  const action = isBook ? 'Insert' : (columns.action?.[1]?.[0] ?? '')
  return {
    async load(rows: Given[]): Promise<LoadOutcome> {
      // Puts the cells in the order of the columns. A name that the row lacks becomes an empty
      // text, which says nothing, while a `null` is passed on and empties what is stored.
      const data = rows.map(row =>
        names.map(name => (name === 'action' ? row[name] || action : name in row ? row[name]! : '')),
      )
      return isBook
        ? office.call('loadLibBook', { schl: 'GRN', dtype: 'book', data })
        : office.call('load', { ...query, data })
    },
    async held(): Promise<Cells[]> {
      const rows = isBook
        ? await office.call('returnLibBook', { schl: 'GRN' })
        : (await office.call('returnData', query)).alist
      // Numbers and truth values become text here, so that they can be compared with what was
      // pasted.
      return rows.map(cells => Object.fromEntries(names.map((name, column) => [name, String(cells[column])])))
    },
  }
}

/**
 * How many records each collection has. This also shows a record that was made on the side and
 * doesn't appear in the rows of the sheet.
 */
const counts = () => (Object.keys(collections) as Cache[]).map(cache => [cache, store.count(cache)])

test.each(news)(
  'sheet %s stores a new row as it reads, gives it back, and takes it once only',
  async (key, row, read) => {
    const { load, held } = sheet(key)
    // What is read goes over what was pasted: ₹ 1,200.50 is expected back as 1200.5. The action
    // tells what to do with a row and isn't part of what is stored.
    const { action, ...cells } = { ...row, ...read }
    // Without this a row that the school had from the start would pass as stored.
    expect(await held()).not.toContainEqual(expect.objectContaining(cells))
    expect(await load([row])).toMatchObject({ loaded: 1, passed: 0, refused: [] })
    const before = { rows: await held(), counts: counts() }
    expect(before.rows).toContainEqual(expect.objectContaining(cells))
    // The outcome of the second load is left open. What counts is that rows and records stay the
    // same.
    await load([row])
    expect({ rows: await held(), counts: counts() }).toEqual(before)
  },
)

// Several rows share a sheet, so each is taken once here. The class is one that the sample school
// came with, not the new 9-Z.
test.each([...new Set(news.map(([key]) => key))])('sheet %s takes back all that it gives, unchanged', async key => {
  const { load, held } = sheet(key, classNamed('5')._id)
  // `toEqual` compares sets without regard to order. Nothing is merged, since every row is an
  // object of its own, and so the size is still the number of rows.
  const state = async () => ({ rows: new Set(await held()), counts: counts() })
  const before = await state()
  // Notes may be given and aren't compared. All else has to say that each row was loaded and
  // nothing changed.
  const { notes: _, ...outcome } = await load([...before.rows])
  expect(outcome).toEqual({ loaded: before.rows.size, passed: 0, refused: [], ...noChanges })
  expect(await state()).toEqual(before)
})

/** Of a row that the school holds, what says which one it is and can't be left out, and the other cells that say something. */
async function heldOf(key: string, row: Cells, read?: Cells) {
  const { action: _, ...cells } = { ...row, ...read }
  const layout = sheetOf(key)!
  // Looks the row up only by the key cells that were pasted, as some may have been filled in by
  // the school.
  const said = [...layout.key, ...layout.needs].filter(name => cells[name])
  const line = (await sheet(key).held()).find(each => said.every(name => each[name] === cells[name]))
  // Taken from the held row, not from the pasted one, so that it also has the cells which the
  // sender left out.
  const naming = Object.fromEntries([...layout.key, ...layout.needs].map(name => [name, line![name]!]))
  return { line: line!, naming, others: Object.keys(cells).filter(name => !(name in naming)) }
}

/** What shows in place of nothing. */
const none: Cells = { elective: 'False', monTeacher: 'NA' }
/** It follows the id. */
const nameBeside: Cells = { teacherID: 'teacherName', driverID: 'driverName', studentID: 'name' }

test.each(news)(
  'sheet %s changes nothing by cells that say nothing, and empties one by one',
  async (key, row, read) => {
    const { load, held } = sheet(key)
    const { line, naming, others } = await heldOf(key, row, read)
    const before = await held()
    // Only the cells that name the row are filled, and all others are empty texts.
    await load([{ ...naming, action: row.action! }])
    expect(await held()).toEqual(before)
    for (const name of others) {
      // A cell may refuse to be emptied. Then the whole line has to be as before; otherwise
      // exactly this cell is empty.
      const { refused } = await load([{ ...naming, action: row.action ?? '', [name]: null }])
      const beside = nameBeside[name]
      // Some columns show a word in place of nothing, such as False for `elective`. Where an id
      // has a name beside it in the same sheet, that name goes with it.
      const emptied = { [name]: none[name] ?? '', ...(beside && beside in line && { [beside]: '' }) }
      // When the row was refused, `false` is spread, which adds nothing, and the old line is
      // expected.
      expect((await heldOf(key, naming)).line).toEqual({ ...line, ...(!refused.length && emptied) })
      // Puts the cell back, so that the next one is tried on the full line and later tests find
      // the row complete.
      await load([{ ...naming, action: row.action ?? '', [name]: line[name]! }])
    }
  },
)

test.each(news)(
  'sheet %s refuses what a spreadsheet has spoilt, and both of two rows about the same',
  async (key, row) => {
    const { load, held } = sheet(key)
    const before = await held()
    const { columns, key: names } = sheetOf(key)!
    // The first column that is neither the action nor part of the key, so that the row still names
    // the same thing when this cell is changed.
    const name = Object.keys(columns).find(each => each !== 'action' && !names.includes(each))!
    // An error value, and a long number that was shortened to its first digits. Neither can be
    // turned back into what was typed, and the refusal has to quote it.
    for (const spoilt of ['#N/A', '2.0261E+11'])
      expect(await load([{ ...row, [name]: spoilt }])).toMatchObject({
        loaded: 0,
        refused: [{ row: 1, text: expect.stringContaining(spoilt) }],
      })
    // Two rows are known to be about the same only if the pasted row has a cell of the key. Which
    // of them is right can't be told, so both are refused.
    if (names.some(each => row[each]))
      expect(await load([row, { ...row, [name]: '77' }])).toMatchObject({
        loaded: 0,
        refused: [{ row: 1 }, { row: 2 }],
      })
    expect(await held()).toEqual(before)
  },
)

// Needs the three students as the rows above have put them into class 9-Z. The house in the second
// row gets that row refused, and with it the status it brings.
test('students whom a sheet makes inactive leave their classes, and one whose row is refused stays', async () => {
  const { refused } = await sheet('1').load([
    { studentID: 'N1', name: 'Nila Rao', status: 'Inactive' },
    { studentID: 'N2', name: 'Noor Ali', status: 'Inactive', house: 'NONE' },
    { studentID: 'N3', name: 'Neel Das', status: 'Inactive' },
  ])
  expect(refused).toMatchObject([{ row: 2 }])
  // The student whose row was refused keeps both of his entries, and the two others have none
  // left.
  expect(['N1', 'N2', 'N3'].map(id => store.need(Students, `GRN-${id}`).currClasses?.length)).toEqual([0, 2, 0])
  // Only his seat is still taken, so the count has to follow those who left.
  expect(store.need(Classes, 'GRN-2031-9-Z').currFilledSeat).toBe(1)
})

test('nobody is new whose id has only lost its zeros in a spreadsheet', async () => {
  for (const key of ['0', '1']) {
    const row = (id: string) => ({ [key === '0' ? 'teacherID' : 'studentID']: id, name: 'Asha Rao' })
    expect(await sheet(key).load([row('0071')])).toMatchObject({ loaded: 1 })
    // 71 is 0071 without its zeros and is refused with a hint at that id. 1 is merely the end of
    // it, and is taken as somebody new.
    expect(await sheet(key).load([row('71'), row('1')])).toMatchObject({
      loaded: 1,
      refused: [{ row: 1, text: expect.stringContaining('71 seems to be 0071') }],
    })
  }
})

test('the total of a fee template follows its instalments where the sheet still says the old sum', async () => {
  const { load, held } = sheet('5')
  const ofTemplate = async () => (await held()).filter(({ code }) => code === 'JUNIOR')
  // One entry means that all instalments of the template show the same total.
  const totals = async () => [...new Set((await ofTemplate()).map(({ total }) => total))]
  const rows = await ofTemplate()
  // Every payment rises by 100 while the total cell keeps its old sum. With four rows the total
  // would have to grow by 400.
  const dearer = rows.map(row => ({ ...row, payment: String(Number(row.payment) + 100) }))
  await load(dearer)
  expect(await totals()).toEqual([String(Number(rows[0]!.total) + 100 * rows.length)])
  await load([{ ...dearer[0]!, total: '40000' }])
  // Here all rows bring their earlier payments together with the typed total, and that total has
  // to show on each of them.
  await load(rows.map(row => ({ ...row, total: '40000' })))
  expect(await totals()).toEqual(['40000'])
})

test('a fine stays with its class, and a row that names another is refused', async () => {
  const { load, held } = sheet('11')
  const [{ action: _, ...fine }] = (await held()) as [Cells]
  // The refusal has to name the class where the fine stands, not the one that the row asks for.
  expect(await load([{ ...fine, cls: 'elsewhere' }])).toMatchObject({
    refused: [{ row: 1, text: expect.stringContaining(`stands under ${fine.cls}`) }],
  })
})
