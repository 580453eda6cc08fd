/*
 * Runs the office's calls for hiring, postings, class membership and leaving against a sample
 * school and reads the outcome back from its store. The school is set up once and shared, so what
 * one test leaves there is still there for the next. That is why newly hired people get a number
 * of their own in each test, N1 here and N4 there. Calls go through the handle of a named user, so
 * rights are tried together with the logic, while daily is run by hand in place of the passing of
 * a night.
 */
import { expect, test } from 'vitest'
import { rolesOf } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Employees, Postings, Students } from '../../contract/people/kinds.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './leaving.ts'

const { store, as } = sampleSchool()

const fiveA = () => store.need(Students, 'GRN-S1001').currClasses![0]!.classId!
/**
 * Counts from today, so the tests hold on whatever day they run: days(-9) is nine days ago and
 * days(1) is tomorrow.
 */
const days = (count: number) => dateOf(addDays(today(), count))

/**
 * The record's id is the school and the number joined, as in GRN-N1. The record is read anew at
 * each now(), so a test sees what its last call did.
 */
async function hire(teacherID: string, empID = teacherID) {
  const office = await as('principal')
  await office.call('insTeacher', {
    schoolID: 'GRN',
    teacherID,
    empID,
    teacherName: 'New',
    status: true,
    doj: days(-9),
  })
  return { office, id: `GRN-${teacherID}`, now: () => store.need(Employees, `GRN-${teacherID}`) }
}

test('no id is given twice', async () => {
  await expect(hire('E101')).rejects.toThrow('Employee ID already exists!')
  // N0 itself is free here, so it is the second number alone that gets the refusal.
  await expect(hire('N0', 'GV2001')).rejects.toThrow('Alternate ID already exists!')
})

test('a last working day in the future takes the employee out of all groups once it is over', async () => {
  const { office, id, now } = await hire('N1')
  await office.call('empAddGroup', {
    idSelected: id,
    groupsName: [fiveA()],
    classTeacher: 'Assistant',
    joinDate: days(-9),
  })
  // No last day is noted yet, so there is nothing to take back and a date is demanded.
  await expect(office.call('removeEmp', { idSelected: id })).rejects.toThrow('Enter the last day')
  await office.call('removeEmp', { idSelected: id, lastDate: days(1) })
  await store.change(() => daily(store))
  expect(now()).toMatchObject({ status: true, clsList: [{ cls: '5-A', role: 'Assistant', status: true }] })

  // Moving the last day to yesterday stands in for two days of waiting. The status changes only
  // with the daily run after it.
  await store.change(() => store.update(Employees, id, { set: { dol: days(-1) } }))
  await store.change(() => daily(store))
  expect(now()).toMatchObject({ status: false, clsList: [{ status: false }] })
})

test('a last working day can be taken back, be it noted in advance or entered by mistake some days ago', async () => {
  const { office, id, now } = await hire('N4')
  await office.call('removeEmp', { idSelected: id, lastDate: days(3) })
  expect(await office.call('removeEmp', { idSelected: id })).toContain('stays')
  expect(now()).not.toHaveProperty('dol')

  // A last day that is already over takes effect with the call itself, without a daily run.
  await office.call('removeEmp', { idSelected: id, lastDate: days(-1) })
  expect(now().status).toBe(false)
  expect(await office.call('removeEmp', { idSelected: id })).toContain('stays')
  expect(now().status).toBe(true)
})

test('only the management ends a colleague’s employment', async () => {
  const change = async (username: string) =>
    (await as(username)).call('changeTeacher', 'E109', fiveA(), 'GRN', 'change')
  await expect(change('teacher')).rejects.toThrow(/not authori/i)
  await change('principal')
  expect(store.need(Employees, 'GRN-E109').status).toBe(false)
})

test('each posting ends when the next begins, in whatever order they are noted, and one of a department leaves the place', async () => {
  const { office, id, now } = await hire('N2')
  // The later posting is noted first on purpose: the one from five days ago must still end on day
  // 4, the day before this one begins.
  await office.call('addStaffDeptLoc', { id, department: 'LIB', dt: days(5) })
  await office.call('addStaffDeptLoc', { id, department: 'ACA', location: 'STAFF', dt: days(-5) })
  expect(store.find(Postings, { id }, { sort: { sDt: 1 } })).toMatchObject([
    { deptId: 'ACA', active: 'Y', eDt: addDays(today(), 4) },
    { deptId: 'LIB', active: 'N' },
  ])
  expect(now()).toMatchObject({ deptId: 'ACA', locId: 'STAFF' })
  // This posting names no location, so STAFF has to come from the earlier one.
  await office.call('addStaffDeptLoc', { id, department: 'LIB', dt: days(0) })
  expect(now()).toMatchObject({ deptId: 'LIB', locId: 'STAFF' })
  await expect(office.call('addStaffDeptLoc', { id, department: 'NONE', dt: days(0) })).rejects.toThrow('NONE')
  await expect(office.call('addStaffDeptLoc', { id, dt: days(0) })).rejects.toThrow('Choose')
})

test('families know their teachers by the shareable number only', async () => {
  const parent = await as('parent')
  parent.subscribe('teachersCls', fiveA())
  const teacher = parent.holds('Teacher').find(each => each.teacherName === 'Asha Sundaram')
  expect(teacher).toHaveProperty('phoneNo')
  for (const field of ['mobileNo', 'mailID', 'address']) expect(teacher).not.toHaveProperty(field)
})

test('who has left keeps the last day, and of the account’s roles only a parent’s', async () => {
  const [office, teacher] = [await as('principal'), await as('teacher')]
  const roleOf = (name: string) => store.first(RoleRecords, { userId: `user-${name}` })
  const leave = (name: string) =>
    office.call('removeEmp', { idSelected: roleOf(name)!.alist!.addInfo!.empIdf!, lastDate: days(-2) })
  const { employeeId } = roleOf('teacher')!
  // The nurse becomes a parent as well, so that one role is left over once the employment ends.
  await store.change(() =>
    store.update(RoleRecords, roleOf('nurse')!._id, { set: { parent: true, parentOf: ['S1004'] } }),
  )
  teacher.subscribe('studentshortlist')
  expect(teacher.holds('Student')).not.toEqual([])

  for (const name of ['teacher', 'nurse']) await leave(name)
  await expect(leave('principal')).rejects.toThrow('last administrator')
  // The subscription was opened before the teacher left and is not renewed: it has to empty by
  // itself.
  expect(teacher.holds('Student')).toEqual([])
  expect(rolesOf(roleOf('nurse')!)).toEqual(['parent'])
  expect(roleOf('principal')?.admin).toBe(true)

  // Ending the employment a second time must not move the last day that was noted first.
  await office.call('changeTeacher', employeeId!, fiveA(), 'GRN', 'change')
  expect(store.need(Employees, `GRN-${employeeId}`).dol).toEqual(days(-2))
})

test('the number of a deleted employee is given again only when no record is left of it', async () => {
  const { office, id } = await hire('N9')
  await office.remove('Teacher', id)
  await hire('N9')
  await office.remove('Teacher', 'GRN-E104')
  await expect(hire('E104')).rejects.toThrow('still has records')
})
