/*
 * Loads single rows through the office's sheets and checks what the list or the store says
 * afterwards. For a correction, a row is entered, read back from the held list and sent again with
 * some cells changed, beside the row as it was read. The other tests look at refusals and at the
 * class or parent that a row reaches. They share one sample school and one signed-in principal, so
 * what an earlier test has loaded is still there for the next.
 */
import { beforeAll, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, addMonths, dateOf, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { CalendarEvents } from '../../contract/planning/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** A list is read by all that it says, and what nobody has touched stays. */

const { store, as, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  office = await as('principal')
  // The cases of sheets 52 and 53 name this code, so it is entered before they run. `sheet` is
  // declared further down, which works because the callback runs only after the module has been
  // evaluated.
  await sheet('51').load([{ code: 'TIE-W7', desc: 'Tie' }])
})

/**
 * Takes `office` as it is at the moment of the call, so call it inside tests and hooks: while the
 * module is evaluated nobody has signed in yet.
 */
const sheet = (dtype: string, cls?: string) => sheetFor(office, dtype, cls)
const yesterday = addDays(today(), -1)
const mark = () => {
  const { class1, section = '', year, studentList } = classNamed('5')
  const of = { studentID: studentList![0]!.studentID!, class1, section, year: year!, reference: 'W7' }
  return { ...of, resultType: 'FA1', category: 'Theory', subject: 'English', range: '50', marks: '41' }
}
const fine = () => ({
  year: store.need(Schools, 'GRN').currYear!,
  studentID: 'S1010',
  desc: 'Broken window',
  payBy: addDays(today(), 20),
  amount: '500',
})
const delivery = { code: 'TIE-W7', quantity: '40', date: yesterday, comment: 'W7' }
/**
 * The case of leaving takes the first person present, so a route without one wouldn't do.
 */
const onRoute = () => store.find(Classes, { typeOfClass: 'BusRoute' }).find(aClass => presentIn(aClass).length)!._id

// The table is built before `beforeAll` has run, so entered rows and class ids come as functions
// that a case calls when its turn comes.
test.each<[what: string, dtype: string, entered: () => Cells, corrected: Cells, cls?: () => string]>([
  ['the quantity of a delivery', '52', () => ({ ...delivery, rate: '99' }), { quantity: '50' }],
  ['the day of an issue', '53', () => ({ ...delivery, quantity: '3', studentID: 'S1077' }), { date: today() }],
  ['the day on which a fine is due', '11', fine, { payBy: addDays(today(), 50) }],
  ['what a fine is for', '11', () => ({ ...fine(), desc: 'Atlas' }), { desc: 'Old atlas' }],
  ['the subject of a mark', 'Results', mark, { subject: 'English Grammar' }],
  ['the category of a mark', 'Results', () => ({ ...mark(), reference: 'W8' }), { category: 'Practice' }],
  [
    'a day of leaving that was a slip',
    '191',
    () => ({ studentID: presentIn(store.need(Classes, onRoute()))[0]!.studentID!, dol: yesterday }),
    { dol: '' },
    onRoute,
  ],
])('%s is corrected, and nothing else', async (_, dtype, entered, corrected, cls) => {
  const { load, held } = sheet(dtype, cls?.())
  const row = entered()
  expect(await load([row])).toMatchObject({ refused: [] })
  const before = await held()
  // Cells are compared as text, since a held one may be a number. If no row matches, `at` is -1
  // and the next line throws instead of letting the case go on without a row.
  const at = before.findIndex(each => Object.entries(row).every(([name, cell]) => String(each[name]) === cell))
  const { action: _action, ...brought } = before[at]!
  // An emptied cell is sent as null: { dol: '' } goes out as { dol: null }, while the comparison
  // at the end still expects ''.
  const emptied = Object.fromEntries(Object.entries(corrected).map(([name, cell]) => [name, cell || null]))
  // Both rows lack the action and differ in the corrected cells alone. With nothing added and
  // nothing gone, the old record can't have been left standing beside a new one.
  expect(await load([{ ...brought, ...emptied }], [brought], 'slip')).toMatchObject({
    refused: [],
    added: [],
    gone: [],
  })
  const inOrder = (rows: Cells[]) => rows.map(each => Object.values(each).join('|')).sort()
  const typed = 'quantity' in corrected ? { quantity: Number(corrected.quantity) } : corrected
  // Spreading over cells that exist keeps their order, so the joined texts can be compared.
  // Sorting them leaves aside that a new day or subject may move the row within the list.
  expect(inOrder(await held())).toEqual(inOrder(before.with(at, { ...before[at]!, ...typed })))
})

test('an instalment keeps the id by which it was charged', async () => {
  const { load, held } = sheet('5')
  const before = await held()
  const { action: _, ...row } = before[0]!
  // Only the id differs from the row that was brought, so the refusal must be about that.
  expect(await load([{ ...row, id: 'OTHER' }], [row])).toMatchObject({ refused: [{ row: 1 }] })
  expect(await held()).toEqual(before)
})

test('an event of next year’s class stays with it when its list comes again', async () => {
  const { class1, section = '', year } = classNamed('5')
  const begins = addMonths(today(), 8)
  await sheet('2').load([{ action: 'Insert', class1, section, year: String(Number(year) + 1) }])
  const next = store.first(Classes, { class1, section, year: String(Number(year) + 1) })!
  // The two classes share a name, so their days must not overlap. If next year's begins on 1
  // December, this one ends on 30 November and the picnic on 11 December falls to the next.
  await office.update('Classyear', classNamed('5')._id, { set: { validEnDt: dateOf(addDays(begins, -1)) } })
  await office.update('Classyear', next._id, { set: { validStDt: dateOf(begins) } })
  const day = addDays(begins, 10)
  const picnic = { eventId: 'P1', type: 'Others', eventFor: `${class1}-${section}`, startDate: day, endDate: day }
  const { load } = sheet('Events')
  // First the event is new, then it comes again unchanged, then with another title. Each time the
  // name of the class has to lead to next year's id.
  for (const title of ['Picnic', 'Picnic', 'Class picnic']) {
    expect(await load([{ ...picnic, title }])).toMatchObject({ refused: [] })
    expect(store.first(CalendarEvents, { eventID: 'P1' })).toMatchObject({ eventFor: [next._id] })
  }
})

test('this year’s class keeps its name in lists while next year’s has no first day', async () => {
  const { class1, section = '', year, _id } = classNamed('6')
  await sheet('2').load([{ action: 'Insert', class1, section, year: String(Number(year) + 1) }])
  const event = { eventId: 'P6', type: 'Others', eventFor: `${class1}-${section}`, title: 'Test' }
  // The class just inserted was given no dates here, so an event of today has to go to the running
  // one.
  expect(await sheet('Events').load([{ ...event, startDate: today(), endDate: today() }])).toMatchObject({
    refused: [],
  })
  expect(store.first(CalendarEvents, { eventID: 'P6' })).toMatchObject({ eventFor: [_id] })
})

test.each<[dtype: string, key: string, cls?: () => string]>([
  ['2', 'class1'],
  ['21', 'subject', () => classNamed('9')._id],
])('in sheet %s a column of ids that has slipped against the names is refused', async (dtype, key, cls) => {
  const { load, held } = sheet(dtype, cls?.())
  const before = await held()
  const row = before.find(each => each.teacherName)!
  const other = store.find(Employees, { status: true }).find(each => each.teacherID !== row.teacherID)!
  const { action: _, ...cells } = row
  expect(row[key]).toBeTruthy()
  // The id now belongs to another active employee while the name is still the old one. The list of
  // refusals must hold exactly this one.
  expect(await load([{ ...cells, teacherID: other.teacherID }])).toMatchObject({
    refused: [{ text: expect.stringContaining(`isn’t called ${row.teacherName}`) }],
  })
  expect(await held()).toEqual(before)
})

test('what a list says of the mother reaches her, also where the father’s cell says the same', async () => {
  const { load } = sheet('1')
  const father = { name1: 'Arun Saxena', relation1: 'Father', mobile1: '5550061907', occupation1: 'Baker' }
  const mother = { name2: 'Rekha Saxena', relation2: 'Mother', mobile2: '5550061908' }
  await load([{ studentID: 'M1', name: 'Tara Saxena', ...father, ...mother }])
  // Number and occupation are those the father has already, but the relation in the same columns
  // is now the mother's. Dropping them as unchanged would leave her with her old number and no
  // occupation.
  const now = { name1: 'Rekha Saxena', relation1: 'Mother', mobile1: '5550061907', occupation1: 'Baker' }
  expect(await load([{ studentID: 'M1', ...now }])).toMatchObject({ loaded: 1 })
  expect(store.need(Students, 'GRN-M1').contact).toMatchObject([
    { name: 'Arun Saxena', mobileNo: '5550061907' },
    { name: 'Rekha Saxena', mobileNo: '5550061907', occu: 'Baker' },
  ])
})
