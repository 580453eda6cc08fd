/*
 * Checks that the records of a student and an employee who share the id GRN-S1001 are kept apart,
 * in help requests and in the library. The parent acts for the student, and a newly entered
 * employee for themselves. The one test is a chain on one store: the reservations made in the
 * middle are what the renaming and the removal of the student are measured by at the end.
 */
import { expect, test } from 'vitest'
import { addDays, dateOf, dayAt, today } from '../../contract/days.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { payUp } from '../fees/testing.ts'
import { sampleSchool } from '../testing.ts'

/** A student and an employee may bear one number, and then the ids of their records are alike. */

const { store, as } = sampleSchool()
const id = 'GRN-S1001'

/**
 * The order counts: the principal enters the employee, the role ties user-newcomer to that number,
 * and the newcomer acts only after that, with the role in place.
 */
async function employeeWithThatNumber() {
  const bare = { schoolID: 'GRN', doj: dateOf(today()), status: true }
  await (await as('principal')).call('insTeacher', {
    ...bare,
    teacherID: 'S1001',
    empID: 'E1',
    teacherName: 'Namesake',
  })
  const role = { userId: 'user-newcomer', schoolId: 'GRN', employee: true, employeeId: 'S1001', oDate: new Date() }
  await store.change(() => void assignRoles(store, role))
  return as('newcomer')
}

test('what is one’s own is not the other’s', async () => {
  const [parent, employee] = [await as('parent'), await employeeWithThatNumber()]

  const day = dayAt(new Date())
  const asks = (who: typeof parent, about: object, more: object) =>
    who.call('gdfUpdate', {
      schoolID: 'GRN',
      creationDate: new Date(),
      regDate: day,
      sparm: { ...about, gdfDt: day, gdfFlgType: 'Pre' },
      ...more,
    })
  // Requests that are in the store already go first, so that the list of kinds below holds just
  // the two made here.
  for (const { _id } of store.find(HelpRequests)) await store.change(() => store.remove(HelpRequests, _id))
  await asks(parent, { student1: true, studentId1: id }, { happy1: 'Sad', happyChk1Help: 'Yes1' })
  await asks(employee, { staff: true, staffId: id }, { happyS: 'Sad', happyChkSHelp: 'Yes1' })
  expect(store.find(HelpRequests, { recId: id }).map(each => each.recType)).toEqual(['Student', 'Staff'])

  await store.change(() => void store.update(Schools, 'GRN', { set: { optSklLib: true } }))
  const [first, second] = store.find(Books, { schoolID: 'GRN', bookAvailable: 'Available', bookStatus: 'Active' })
  // The letter before the id says whose it is: SGRN-S1001 is the student, TGRN-S1001 the employee.
  const reserve = (who: typeof parent, { _id }: { _id: string }, key: string) =>
    who.call('reservelibBook', 'GRN', _id, '', '', addDays(today(), 1), key)
  await reserve(parent, first!, `S${id}`)
  await reserve(employee, second!, `T${id}`)
  const names = (who: typeof parent) => {
    who.subscribe('libBookRequest', 'GRN', [id])
    return who
      .holds(Lendings)
      .filter(each => each.loanerInternalId === id && each.recType === 'Reserved')
      .map(each => each.bookInternalId)
  }
  expect(names(parent)).toEqual([first!._id])
  expect(names(employee)).toEqual([second!._id])
  // The employee asks for the very book that the student has reserved. The student’s reservation
  // has to outlive this, or the new name would be missing from the loaners below.
  await employee.call('requestlibBook', 'GRN', first!._id, '', '', new Date(), `T${id}`)

  await (await as('principal')).update('Student', id, { set: { studentName: 'Another Name' } })
  const loaners = () => store.find(Lendings, { loanerInternalId: id, recType: 'Reserved' }).map(each => each.loanerName)
  expect(loaners()).toEqual(expect.arrayContaining(['Another Name', 'Namesake']))
  await payUp(store, id)
  await (await as('principal')).remove('Student', id)
  expect(loaners()).toEqual(['Namesake'])
})
