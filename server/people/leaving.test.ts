import { expect, test } from 'vitest'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()
const days = (count: number) => dateOf(addDays(today(), count))

test.each([
  ['Student', 'studentList', 'exitStd'],
  ['Teacher', 'classTeacher', 'removeEmp'],
] as const)('the corrected last day of a %s reaches the rolls', async (kind, list, method) => {
  const office = await as('principal')
  const idSelected = `GRN-New${kind}`
  const person = { schoolID: 'GRN', status: true, doj: days(-90) }
  if (kind === 'Student') await office.call('insStudent', { ...person, studentID: 'NewStudent', admissionNo: 'N' })
  else await office.call('insTeacher', { ...person, teacherID: 'NewTeacher', empID: 'N', teacherName: 'New' })
  const ends = [undefined, days(-20), days(-60)]
  await store.change(() => {
    for (const [place, dol] of ends.entries()) {
      const line = { _id: idSelected, doj: days(-90), ...(dol && { dol }) }
      store.put('Classyear', { _id: `GRN-2040-${kind}${place}`, schoolID: 'GRN', class1: kind, [list]: [line] })
    }
  })
  async function leave(day: number) {
    await office.call(method, { idSelected, lastDate: days(day) })
    return store.find('Classyear', { class1: kind }, { sort: { _id: 1 } }).map(of => of[list]![0]!.dol)
  }
  expect(await leave(-10)).toEqual([days(-10), days(-20), days(-60)])
  expect(await leave(-5)).toEqual([days(-5), days(-20), days(-60)])
  expect(await leave(-30)).toEqual([days(-30), days(-30), days(-60)])
})
