/*
 * Checks the doubts that the service raises about rows before they are loaded. The office takes a
 * row from the held list as its copy, somebody else changes one cell of the record, and the copy
 * is then asked about again. Only the cell that still says the former value may be reported, with
 * what is held now.
 */
import { expect, test } from 'vitest'
import { isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dayOf } from '../../contract/days.ts'
import { measures, wireKey } from '../../contract/fees/uniform.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { sheetOf } from '../../contract/sheets/sheets.ts'
import { sampleSchool } from '../testing.ts'
import { type Cells, sheetFor } from './testing.ts'

/** A list that was copied before somebody changed what it says. */

const { store, as, listsOf } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

/**
 * Looked up afresh at each call, because a change replaces the list of passengers. Two stops are
 * the least that allows a move.
 */
const route = () => store.find(Classes).find(each => isRoute(each) && (each.busStop?.length ?? 0) > 1)!
/**
 * All other measures stay at 30, so two calls with different chests differ in that one column.
 */
const measure = (chest: number) => (parent: Person) => {
  const all = Object.fromEntries(measures.map(each => [wireKey(each), 30]))
  return parent.call('addMeasure', { ...all, [wireKey('chest')]: chest, measure15: 0 }, 'GRN-S1001', 0, 'GRN')
}

/**
 * What the case is called, the sheet, who makes the change, how to find the row, the column that
 * changes, and the change itself.
 */
const cases: [string, string, string, (row: Cells) => boolean, string, (person: Person) => Promise<unknown>][] = [
  [
    'a family’s address',
    '1',
    'parent',
    row => row.studentID === 'S1001',
    'address',
    parent => parent.update(Students, 'GRN-S1001', { set: { address: '7 Mango Grove' } }),
  ],
  [
    'a teacher’s own number',
    '0',
    'teacher',
    row => `GRN-${row.teacherID}` === listsOf('teacher').empIdf,
    'mobile',
    teacher => teacher.update(Employees, listsOf('teacher').empIdf!, { set: { mobileNo: '9876500002' } }),
  ],
  ['a child’s measure', '62', 'parent', row => row.studentID === 'S1001', 'chest', measure(91)],
  [
    'a passenger’s stop',
    '19',
    'transport',
    row => row.studentID === route().studentList![0]!.studentID && row.route === route().class1,
    'stop',
    transport => {
      const { _id, busStop, studentList } = route()
      // The new stop must differ from the present one, or nothing would have changed.
      const stop = busStop!.find(each => each.code !== studentList![0]!.bstop)!
      const moved = studentList!.with(0, { ...studentList![0], bstop: stop.code })
      return transport.update(Classes, _id, { set: { studentList: moved } })
    },
  ],
]

test('names the child who is here already, where a row adds one of the same name and birthday', async () => {
  const office = await as('principal')
  const { cellsOf } = sheetFor(office, '1')
  const { studentID, studentName, dob } = store.need(Students, 'GRN-S1001')
  const rows = [studentID, 'S9001', 'S9002'].map(id => ({ studentID: id, name: studentName!, dob: dayOf(dob!) }))
  // The first row is the child herself or himself, the second has a new id with the same name and
  // birthday, and the third another birthday. So only the second is a repetition.
  const data = [...rows.slice(0, 2), { ...rows[2]!, dob: '2011-01-02' }].map(cellsOf)
  const { repeated } = await office.call('doubtsIn', { schl: 'GRN', dtype: '1', data })
  expect(repeated).toEqual([`${studentName} (S1001)`])
})

test.each(cases)(
  'finds %s in an older copy of sheet %s, and only that',
  async (_, dtype, who, isIt, column, change) => {
    const [office, person] = [await as('principal'), await as(who)]
    // A cell that was empty leaves no former value behind, so a chest of 88 must be there before
    // 91 replaces it.
    if (dtype === '62') await measure(88)(person)
    const { held, cellsOf } = sheetFor(office, dtype)
    const doubts = async (...rows: Cells[]) => {
      const { older } = await office.call('doubtsIn', { schl: 'GRN', dtype, data: rows.map(cellsOf) })
      return older.map(({ row, column, now }) => [row, Object.keys(sheetOf(dtype)!.columns)[column], now])
    }
    const { action: _action, ...copied } = (await held()).find(isIt)!
    expect(await doubts(copied)).toEqual([])
    await change(person)
    const now = (await held()).find(isIt)!
    expect(now[column]).not.toBe(copied[column])
    // Rows are counted from 0 and the empty one counts too, so the copy is row 1. For the chest,
    // 88 in the copy is answered with 91.
    expect(await doubts({}, copied)).toEqual([[1, column, String(now[column])]])
    // Neither a cell that says the present value nor an empty one repeats the former value, so
    // nobody is asked.
    expect(await doubts({ ...copied, [column]: now[column]! }, { ...copied, [column]: '' })).toEqual([])
  },
)
