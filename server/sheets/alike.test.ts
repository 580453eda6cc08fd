/*
 * Writes ids, codes and class names in another case or with a blank added, sends them through the
 * service's create calls and sheet loads, and checks that they meet the record already there.
 * Creating such a twin has to be refused, while loading it as a sheet row has to land on the
 * existing record. The last two tests turn to classes moved between years and to employees who
 * share a name. One sample school serves the whole run, so what a test adds stays for those after
 * it.
 */
import { expect, it } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'

/** Ids, codes and class names that differ only in capitals or blanks are one. */

const { store, as, listsOf, classNamed } = sampleSchool()
const schoolID = 'GRN'
const bare = { schoolID, doj: dateOf(today()), status: true }
/**
 * Puts a blank in front and flips the case: 'GRN-S1001' becomes ' grn-s1001', and 'a' becomes '
 * A'. An id of digits alone differs by the blank only.
 */
const otherwise = (id = '') => ` ${id === id.toLowerCase() ? id.toUpperCase() : id.toLowerCase()}`

it('creates nobody and nothing twice by writing the id another way', async () => {
  const principal = await as('principal')
  const student = store.need(Students, 'GRN-S1001')
  const { teacherID, empID } = store.need(Employees, listsOf('teacher').empIdf)
  const { year = '', class1, section } = classNamed('5')
  const [subject] = store.find(Subjects, { schoolID })
  // Students and employees have two identifiers. Where one is rewritten the other is the unused
  // 'N', so the refusal points to the rewritten one. These are functions so that a creation starts
  // only when the loop reaches it.
  const twins = {
    student: () => principal.call('insStudent', { ...bare, studentID: otherwise(student.studentID), admissionNo: 'N' }),
    admission: () => principal.call('insStudent', { ...bare, studentID: 'N', admissionNo: `${student.admissionNo} ` }),
    employee: () =>
      principal.call('insTeacher', { ...bare, teacherID: otherwise(teacherID), empID: 'N', teacherName: 'Twin' }),
    alternate: () =>
      principal.call('insTeacher', { ...bare, teacherID: 'N', empID: otherwise(empID), teacherName: 'Twin' }),
    class: () =>
      principal.call('insClass', { schoolID, year, class1, section: otherwise(section), typeOfClass: 'Main' }),
    subject: () => principal.insert(Subjects, { schoolID, code: otherwise(subject!.code), subject: 'Twin' }),
  }
  for (const [what, create] of Object.entries(twins)) await expect(create(), what).rejects.toThrow('exists')
})

it.each([
  ['1', 'Student'],
  ['0', 'Teacher'],
] as const)('takes a row of sheet %s for the one whose id it writes another way', async (dtype, cache) => {
  const known =
    cache === 'Student'
      ? store.need(cache, 'GRN-S1002').studentID
      : store.need(cache, listsOf('teacher').empIdf).teacherID
  const before = store.count(cache)
  const outcome = await (await as('principal')).call('load', { schl: schoolID, dtype, data: [['I', otherwise(known)]] })
  expect(outcome).toMatchObject({ loaded: 1, refused: [] })
  // `loaded: 1` would hold for a newly made record too; the unchanged count shows that the known
  // one was taken.
  expect(store.count(cache)).toBe(before)
})

it('takes “5 a” in the sheet of classes and of their students for 5-A', async () => {
  const principal = await as('principal')
  const before = store.count(Classes)
  const aClass = classNamed('5')
  // Neither row names a year, so the school's current one is used.
  const rows = { '2': ['Insert', '5', 'a'], '3': ['I', '5', 'a', '', aClass.studentList![0]!.studentID!] }
  for (const [dtype, row] of Object.entries(rows))
    expect(await principal.call('load', { schl: schoolID, dtype, data: [row] })).toMatchObject({
      loaded: 1,
      refused: [],
    })
  expect(store.count(Classes)).toBe(before)
})

it('makes next year’s class although one that was made for it has been given to another year', async () => {
  const principal = await as('principal')
  const make = (year: string) =>
    principal.call('insClass', { schoolID, year, class1: 'Nursery', section: 'A', typeOfClass: 'Main' })
  await make('2037')
  // The class leaves 2037 after an id was formed from that year, so the second `make` can't rely
  // on that id being free.
  await principal.update('Classyear', 'GRN-2037-Nursery-A', { set: { year: '2036' } })
  await make('2037')
  const classes = store.find(Classes, {
    schoolID,
    class1: 'Nursery',
    section: 'A',
    year: { $in: ['2036', '2037'] },
  })
  expect(classes.map(aClass => aClass.year).sort()).toEqual(['2036', '2037'])
  for (const year of ['2036', '2037']) await expect(make(year)).rejects.toThrow('exists')
})

it('tells employees of one name apart where a task is given', async () => {
  const { teacherName, teacherID } = store.first(Employees, { schoolID: 'GRN', status: true })!
  const namesake = { schoolID: 'GRN', teacherID: 'N7', empID: 'N7', teacherName, status: true, doj: dateOf(today()) }
  const office = await as('principal')
  await office.call('insTeacher', namesake)
  // Both namesakes carry their id in the label, not just the newcomer. Sorting both sides keeps
  // the order of the list out of the test.
  const labels = (await office.call('teachListKey', 'GRN')).a!.map(each => each.label)
  expect(labels.filter(each => each.startsWith(teacherName)).sort()).toEqual(
    [`${teacherName} (${teacherID})`, `${teacherName} (N7)`].sort(),
  )
})
