import { beforeAll, expect, test } from 'vitest'
import { presentIn, servingIn } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, dayOf, today } from '../../contract/days.ts'
import { Pasts } from '../../contract/fees/kinds.ts'
import type { Meant } from '../../contract/meant.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { figuresOf } from '../setup/figures.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** A row is about whom its key and its name say, and one that was brought stays that of its record. */

const { store, as, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
let year: string
beforeAll(async () => {
  office = await as('principal')
  year = store.need(Schools, 'GRN').currYear!
})

const sheet = (dtype: string, cls?: string) => sheetFor(office, dtype, cls)
const inAMonth = addDays(today(), 30)

const enter = async (dtype: string, ...rows: Cells[]) =>
  expect(await sheet(dtype).load(rows)).toMatchObject({ refused: [] })

test.each<[string, string, Cells, (row: Cells) => boolean, Cells]>([
  [
    'a fine’s last day',
    '11',
    { studentID: 'S1010', desc: 'Atlas', payBy: '2031-01-20', amount: '99.5' },
    row => row.desc === 'Atlas',
    { payBy: '2031-01-25' },
  ],
  [
    'its description and amount',
    '11',
    { studentID: 'S1011', desc: 'Windw', payBy: '2031-01-20', amount: '99.5' },
    row => row.desc === 'Windw',
    { desc: 'Window', amount: '90' },
  ],
  [
    'a lesson’s start',
    '9',
    {
      cls: '5-A',
      validFrom: inAMonth,
      validTo: inAMonth,
      start: '09:05',
      end: '09:45',
      monSubject: 'ENG',
    },
    row => row.validFrom === inAMonth,
    { start: '09:10' },
  ],
  [
    'an instalment’s id',
    '5',
    {
      code: 'KEYS',
      desc: 'Keys',
      title: 'Term 1',
      id: '1',
      payment: '500',
      validFrom: '2031-06-02',
      validTo: '2031-06-30',
      payFrom: '2031-06-02',
      payTo: '2031-06-30',
    },
    row => row.code === 'KEYS',
    { id: 'T1' },
  ],
])('%s that is corrected in a brought row corrects that record', async (_, dtype, row, isIt, corrected) => {
  await enter(dtype, { year, ...row })
  const { held, correct } = sheet(dtype)
  const before = await held()
  expect(await correct(isIt, corrected)).toEqual([])
  const expected = before.map(each => (isIt(each) ? { ...each, ...corrected } : each))
  const plain = (rows: Cells[]) => rows.map(each => Object.values(each).join('|')).sort()
  expect(plain(await held())).toEqual(plain(expected))
})

test('a section that is corrected moves the child, and an id that is corrected puts the right one in the place', async () => {
  const [a, b] = [classNamed('3'), classNamed('4')]
  const ids = (cls: string) => presentIn(store.need(Classes, cls)).map(each => each.studentID)
  const [child, wrong] = ids(a._id)
  expect(await sheet('3').correct(row => row.studentID === child, { class1: '4', section: b.section! })).toEqual([])
  expect([ids(a._id).includes(child), ids(b._id).includes(child)]).toEqual([false, true])

  expect(store.need(Classes, a._id).studentList!.some(line => line.studentID === child)).toBe(false)
  const back = { class1: '3', section: a.section! }
  expect(await sheet('3').correct(row => row.studentID === child, back, 'change')).toEqual([])
  expect(store.need(Classes, b._id).studentList!.find(line => line.studentID === child)).toMatchObject({
    dol: dateOf(today()),
  })

  const right = { studentID: 'K1', name: 'Kavya Nair' }
  await enter('1', right)
  const { correct } = sheet('23', a._id)
  const { rollNo } = presentIn(store.need(Classes, a._id)).find(each => each.studentID === wrong)!
  expect(await correct(row => row.studentID === wrong, { studentID: 'K1' })).toEqual([
    expect.stringContaining('is called otherwise'),
  ])
  expect(await correct(row => row.studentID === wrong, right)).toEqual([])
  expect(ids(a._id)).not.toContain(wrong)
  expect(presentIn(store.need(Classes, a._id))).toContainEqual(expect.objectContaining({ studentID: 'K1', rollNo }))
})

test.each<[string, Meant]>([
  ['8', 'slip'],
  ['9', 'change'],
])('in class %s two children whose ids are exchanged in the list (%s) both stay', async (class1, meant) => {
  const { _id } = classNamed(class1)
  const roll = () => store.need(Classes, _id).studentList!.map(each => [each.studentID, each.dol])
  const { held, load } = sheet('23', _id)
  const [before, [one, other]] = [roll(), await held()]
  const about = (row: Cells, { studentID, name }: Cells) => ({ ...row, studentID: studentID!, name: name! })
  expect(await load([about(one!, other!), about(other!, one!)], [one!, other!], meant)).toMatchObject({ refused: [] })
  expect(roll().sort()).toEqual(before.sort())
  const rollNo = async (row: Cells) => (await held()).find(each => each.studentID === row.studentID)!.rollNo
  expect([await rollNo(one!), await rollNo(other!)]).toEqual([other!.rollNo, one!.rollNo])
})

test.each([
  ['12', 'subject', 'MAT'],
  ['21', 'subject', 'MAT'],
  ['2', 'status', 'Active'],
])('a wrong teacher who is put right in sheet %s was never on the staff of the class', async (dtype, name, cell) => {
  const { _id, class1, section } = classNamed('9')
  const { correct, held } = sheet(dtype, dtype === '21' ? _id : undefined)
  const isIt = (row: Cells) =>
    row[name] === cell && (dtype === '21' || (row.class1 === class1 && row.section === section))
  const { teacherID } = (await held()).find(isIt)!
  const staff = () => servingIn(store.need(Classes, _id)).map(each => each.teacherID)
  const before = staff()
  const wrong = store.find(Employees, { status: true }).find(each => !before.includes(each.teacherID))!.teacherID
  expect(await correct(isIt, { teacherID: wrong, teacherName: '' }, 'change')).toEqual([])
  expect(staff()).toEqual([...before, wrong])
  expect(await correct(isIt, { teacherID: teacherID!, teacherName: '' }, 'slip')).toEqual([])
  expect(staff()).toEqual(before)
})

test.each(['19', '191'])('another stop in sheet %s changes the price of the past only as a slip', async dtype => {
  const route = store.first(Classes, { class1: 'Route1' })!._id
  const { correct, held, load } = sheet(dtype, dtype === '191' ? route : undefined)
  const isIt = ({ stop, route = 'Route1' }: Cells) => !!stop && route === 'Route1'
  const rows = (await held()).filter(isIt)
  const other = rows.find(({ stop }) => stop !== rows[0]!.stop)!.stop!
  const past = () => store.find(Pasts).flatMap(({ stops = [] }) => stops).length
  const before = past()
  expect(await correct(isIt, { stop: other }, 'slip')).toEqual([])
  expect(past()).toBe(before)
  expect(await correct(isIt, { stop: rows[0]!.stop! }, 'change')).toEqual([])
  expect(past()).toBe(before + 1)

  // Asked about the child in one row, nobody has said that the stop in the next was wrong.
  const on = new Set(rows.map(({ studentID }) => studentID))
  const child = store.find(Students, { status: true }).find(({ studentID }) => !on.has(studentID))!.studentID
  const slips: Cells[] = [{ studentID: child, name: '' }, ...(dtype === '19' ? [{ action: 'D' }] : [])]
  for (const slip of slips) {
    const known = past()
    const [one, two] = (await held()).filter(isIt).map(({ action, ...row }): Cells => row) as [Cells, Cells]
    const next = { ...two, stop: rows.find(({ stop }) => stop !== two.stop)!.stop! }
    expect(await load([{ ...one, ...slip }, next], [one, two], 'slip')).toMatchObject({ loaded: 2 })
    expect(past()).toBeGreaterThan(known)
  }
})

test.each([
  ['0', 'altId'],
  ['1', 'admissionNo'],
  ['32', 'imei'],
])(
  'in sheet %s a column of numbers (%s) that stood a row too low is put right, whole or not at all',
  async (dtype, name) => {
    const { held, load } = sheet(dtype)
    const rows = (await held()).slice(0, 4).map(({ action, ...row }): Cells => row)
    const numbers = rows.map(row => row[name]!)
    const now = async () => (await held()).slice(0, 4).map(row => row[name])
    const moved = rows.map((row, at) => ({ ...row, [name]: numbers[(at + 1) % rows.length]! }))
    const taken = (await held())[4]?.[name] ?? null
    expect(await load(moved.with(2, { ...moved[2]!, [name]: taken }), rows, 'slip')).toMatchObject({ loaded: 0 })
    expect(await now()).toEqual(numbers)
    expect(await load(moved, rows, 'slip')).toMatchObject({ loaded: rows.length, refused: [] })
    expect(await now()).toEqual([...numbers.slice(1), numbers[0]])
  },
)

test.each([
  ['1', 'studentID', 'S9999'],
  ['0', 'teacherID', 'E9999'],
  ['6', 'code', 'NEWCODE'],
  ['2', 'section', 'Q'],
  ['3', 'year', '2030'],
  ['11', 'studentID', 'S1003'],
])(
  'sheet %s refuses another %s for a record that can’t have it, and makes none beside it',
  async (dtype, name, cell) => {
    const { held, correct } = sheet(dtype)
    const before = await held()
    expect(await correct(row => !!row[name], { [name]: cell })).toEqual([expect.stringContaining('Use a new row')])
    expect(await held()).toEqual(before)
  },
)

test('a name beside an id is that person’s, or the row is refused', async () => {
  const [one, other] = presentIn(classNamed('5'))
  const fine = (name: string) => ({
    year,
    studentID: one!.studentID!,
    name,
    desc: 'Slate',
    payBy: '2031-02-01',
    amount: '10',
  })
  const { load } = sheet('11')
  for (const name of [other!.studentName!, 'Zzyzx'])
    expect(await load([fine(name)])).toMatchObject({
      refused: [{ text: expect.stringContaining('is called otherwise') }],
    })
  const [first, last] = one!.studentName!.split(' ')
  for (const name of [`${last}, ${first}`, `${first![0]}. ${last}`, first!.toUpperCase()])
    expect(await load([fine(name)])).toMatchObject({ refused: [] })
})

test('a second class that numbers its children from 1 doesn’t replace the first', async () => {
  const { load } = sheet('1')
  const pupils = (...names: string[]) =>
    names.map((name, at) => ({ studentID: `${at + 1}`, admissionNo: `${name[0]}${at}`, name }))
  expect(await load(pupils('Arun Rao', 'Bela Sen'))).toMatchObject({ loaded: 2 })
  expect(await load(pupils('Zara Rao', 'Yash Sen'))).toMatchObject({
    loaded: 0,
    refused: [{ text: expect.stringContaining('ID already exists') }, {}],
  })
  expect(store.need(Students, 'GRN-1')).toMatchObject({ studentName: 'Arun Rao' })
  // A name alone is corrected.
  expect(await load([{ studentID: '1', admissionNo: 'A0', name: 'Tarun Mehta' }])).toMatchObject({ loaded: 1 })
})

test.each([
  ['1', 'studentID'],
  ['0', 'teacherID'],
])('nor does it in sheet %s where the rows say no more than ids and names', async (dtype, id) => {
  const { load, held, correct } = sheet(dtype)
  const named = (...names: string[]) => names.map((name, at) => ({ [id]: `${dtype}N${at}`, name }))
  const called = async () => (await held()).filter(row => `${row[id]}`.startsWith(`${dtype}N`)).map(row => row.name)
  const first = ['Arun Kumar', 'Bela Sen', 'Chitra Iyer']
  await enter(dtype, ...named(...first))
  // Two classes have more than one Kumar.
  expect(await load(named('Ved Kumar', 'Yash Das', 'Uma Pillai'))).toMatchObject({ loaded: 0 })
  expect(await called()).toEqual(first)
  expect(await load(named('Arun Mehta', 'Bela Senn', 'C. Iyer'))).toMatchObject({ loaded: 3 })
  expect(await correct(row => row.name === 'Bela Senn', { name: 'Dora Rao' })).toEqual([])
  expect(await called()).toEqual(['Arun Mehta', 'Dora Rao', 'C. Iyer'])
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
  expect(await load([{ ...row, ...lost }])).toMatchObject({
    refused: [{ text: expect.stringContaining('seems to be 0') }],
  })
  expect(await held()).toEqual(before)
})

test('no child comes to stand in two main classes', async () => {
  const child = presentIn(classNamed('2'))[0]!
  const row = { class1: '5', section: 'A', studentID: child.studentID!, doj: today() }
  expect(await sheet('3').load([row])).toMatchObject({ refused: [{ text: expect.stringContaining('Move Students') }] })
  // Whoever does it by hand reads of it in the school's figures.
  const inError = () => figuresOf(store, store.need(Schools, 'GRN')).wrongallocStudents.map(each => each.studentID)
  expect(inError()).not.toContain(child.studentID)
  const { _id: class1 } = classNamed('5')
  await office.call('insertStudentToClass', { schoolID: 'GRN', class1, studentID: [child._id!], doj: dateOf(today()) })
  expect(inError()).toContain(child.studentID)
})

test('what was taken on Monday and corrected on Tuesday stays so, whatever else the saved sheet says', async () => {
  const { load, held } = sheet('1')
  const monday = { studentID: 'S1020', mobile: '9848022338' }
  expect(await load([monday])).toMatchObject({ loaded: 1 })
  await office.update('Student', 'GRN-S1020', { set: { studentMobileNo: '9849011111' } })
  const seen = Object.fromEntries(Object.keys(sheetLayouts.students.columns).map(name => [name, null]))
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
    await enter(others, namesake)
    await enter(dtype, row)
    await office.remove(cache, `GRN-${Object.values(row)[0]}`)
    await enter(dtype, row)
  },
)

test('who joins without a day of joining never joins before the class begins', async () => {
  const begins = addDays(today(), 9)
  await enter('2', { class1: '11', section: 'N' })
  const { _id } = store.first(Classes, { class1: '11', section: 'N' })!
  await office.update('Classyear', _id, { set: { validStDt: dateOf(begins) } })
  await enter('1', { studentID: 'J1', name: 'Jaya Rao' })
  expect(await sheet('23', _id).load([{ studentID: 'J1' }])).toMatchObject({ refused: [] })
  expect(dayOf(store.need(Classes, _id).studentList![0]!.doj!)).toBe(begins)
})

test.each<[string, Meant | undefined]>([
  ['leaves the route today', undefined],
  ['was never on it, where the office says so', 'slip'],
])('a passenger who is taken off by “D” %s', async (_, meant) => {
  const route = store.find(Classes, { typeOfClass: 'BusRoute' }).find(aClass => presentIn(aClass).length)!
  const { studentID, _id } = presentIn(route)[0]!
  const row = { action: 'D', route: route.class1, year: route.year!, studentID: studentID! }
  expect(await sheet('19').load([row], undefined, meant)).toMatchObject({ loaded: 1 })
  const line = store.need(Classes, route._id).studentList!.find(each => each._id === _id)
  expect(line?.dol && dayOf(line.dol)).toBe(meant ? undefined : today())
})
