/*
 * Loads rows into the sheets of people, classes and class lists as the principal, then checks the
 * store or reads the sheets back. The tests run in order on one sample school: the first makes
 * class 13-A of 2031 with its people, and those after it refuse, change or move what it made.
 * Running a later one by itself would miss these records.
 */
import { describe, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Cell } from '../../contract/sheets/load.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

/**
 * `cls` matters to the sheets of a single class; the others name the class in their rows. An empty
 * answer from `load` means that no row was refused.
 */
async function sheet(dtype: string, cls?: string) {
  const principal = await as('principal')
  const about = { schl: 'GRN', dtype, cls }
  return {
    rows: async () => (await principal.call('returnData', about)).alist,
    /** Answers why rows were refused. */
    load: async (...data: Cell[][]) =>
      (await principal.call('load', { ...about, data })).refused.map(each => each.text),
  }
}
const loads = async (dtype: string, ...rows: Cell[][]) => expect(await (await sheet(dtype)).load(...rows)).toEqual([])

describe('sheets of people and classes', () => {
  test('make a class with its people, subjects and terms', async () => {
    // The order matters: people come before the class that names T900, and the class before its
    // roll and subjects.
    await loads('0', ['I', 'T900', '', 'Leela Rao', 'Female'])
    await loads('1', ['I', 'S900', '', '', '', '', 'Kabir Rao'], ['I', 'S901', '', '', '', '', 'Tara Rao', 'Inactive'])
    // The 99 beside the 30 seats doesn't stick: `currFilledSeat` is 1 below, after one student has
    // joined.
    await loads('2', ['Insert', '13', 'A', '', '', '', '', '2031', 30, 99, '', '', '', '', 'T900'])
    await loads('3', ['I', '13', 'A', '2031', 'S900', '', '', 7])
    await loads('12', ['I', '13', 'A', '2031', 'eng', 'True', 'T900'])
    const term = (await (await sheet('7')).rows())[0]![1]!
    // This sheet has no class columns, so the id says which class is meant: school, year, class
    // and section joined by hyphens.
    expect(await (await sheet('24', 'GRN-2031-13-A')).load(['U', term, '', '60%'])).toEqual([])
    expect(store.get(Classes, 'GRN-2031-13-A')).toMatchObject({
      typeOfClass: 'Main',
      currFilledSeat: 1,
      studentList: [{ studentName: 'Kabir Rao', rollNo: '7' }],
      classTeacher: [{ teacherName: 'Leela Rao', headTeacher: 'Class-Teacher' }],
      subList: [{ subId: 'ENG', elective: true, teacherId: 'T900' }],
      termList: [{ termId: term, contribution: 60 }],
    })
    expect(store.need(Students, 'GRN-S900').currClasses).toMatchObject([{ classId: 'GRN-2031-13-A' }])
    expect(store.need(Students, 'GRN-S901').status).toBe(false)
  })

  // Several cases lean on the first test: S901 was loaded as inactive, and S900 without an
  // admission number, yet 'S900' counts as one in use.
  test.each([
    ['1', ['I', 'S 9', '', '', '', '', 'Blank'], 'cannot have spaces'],
    ['1', ['I', 'S902', 'S900', '', '', '', 'Twin'], 'Admission No already exists'],
    ['1', ['I', 'S902', '', '', '', '', 'Homeless', '', '', '', '', '', 'NOHOUSE'], 'no house NOHOUSE'],
    ['2', ['Update', '14', 'A', '', '', '', '', '2031'], 'no class 14 A 2031'],
    ['2', ['Insert', '14', 'A', '', 'Secret', '', '', '2031'], 'no class type Secret'],
    ['2', ['Insert', '14', 'A', '', '', '', '', '2031', '', '', '', '', '', '', 'NOBODY'], 'no employee NOBODY'],
    ['3', ['I', '13', 'A', '2031', 'S901'], 'has left the school'],
    ['3', ['I', '13', 'A', '2031', 'S900', '', '', '', '', 'FREE'], 'no fee template FREE'],
    ['4', ['I', '13', 'A', '2031', 'T900', '', '', 'Boss'], 'is none of'],
  ])('sheet %s refuses %j, and leaves nothing of it', async (dtype, row, text) => {
    const { rows, load } = await sheet(dtype)
    const before = await rows()
    expect(await load(row)).toEqual([expect.stringContaining(text)])
    // Comparing the whole sheet shows that a refused row leaves no half-made student or class
    // behind.
    expect(await rows()).toEqual(before)
  })

  test('put another class teacher in the place of the one they show', async () => {
    await loads('2', ['Update', '13', 'A', '', '', '', '', '2031', '', '', '', '', '', '', 'E101'])
    // `toMatchObject` also compares the length of arrays, so these two are the entire staff: T900
    // steps down but isn't removed.
    expect(store.need(Classes, 'GRN-2031-13-A').classTeacher).toMatchObject([
      { teacherID: 'T900', headTeacher: 'Teacher' },
      { teacherID: 'E101', headTeacher: 'Class-Teacher' },
    ])
  })

  test('find a class in the year to which it was changed, and a year has it once', async () => {
    const principal = await as('principal')
    const inYear = (id: string, year: string) => principal.update('Classyear', id, { set: { year } })
    await inYear('GRN-2031-13-A', '2032')
    // The first row meets the class just moved to 2032 and gives it 35 seats, although it says
    // Insert; the second finds none in 2033 and makes one.
    await loads('2', ['Insert', '13', 'A', '', '', '', '', '2032', 35], ['Insert', '13', 'A', '', '', '', '', '2033'])
    // S900 is on the roll already, so roll number 8 replaces 7 and adds no second line.
    await loads('3', ['I', '13', 'A', '2032', 'S900', '', '', 8])
    expect(store.find(Classes, { class1: '13', year: '2032' })).toMatchObject([
      { maxSeats: 35, studentList: [{ rollNo: '8' }] },
    ])
    await expect(inYear('GRN-2033-13-A', '2032')).rejects.toThrow('13-A already')
    const twin = { schoolID: 'GRN', year: '2032', class1: '13', section: 'A', typeOfClass: 'Main' }
    // Unlike an Insert row of the sheet, the direct call refuses a class that exists.
    await expect(principal.call('insClass', twin)).rejects.toThrow('already exists')
  })

  test('reach no class of another school', async () => {
    const other = store.first(Classes, { schoolID: { $ne: 'GRN' } })!._id
    await expect((await sheet('23', other)).rows()).rejects.toThrow('not authorised')
  })
})
