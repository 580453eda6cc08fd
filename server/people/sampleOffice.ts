/*
 * Completes the employees with a post in their department, gives accounts of employees a home
 * position, and adds one teacher who has left. Employees and role records must exist before, as
 * both loops work on what they find.
 */
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { dayOf } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { writePosition } from '../../contract/position.ts'
import type { Sample } from '../sample/sample.ts'
import { post } from './employees.ts'

/** What the office knows of the employees besides: where they work, and where those live who have said so. */
export default function office({ store, all, add, chance, at, day }: Sample) {
  // Employees of the small schools have no deptId and are passed over.
  for (const employee of all(Employees).filter(each => each.deptId)) {
    const place = { department: employee.deptId, location: employee.locId }
    post(store, employee, place, dayOf(employee.doj), at(-200))
  }
  for (const { userId } of store.find(RoleRecords, { schoolId: 'GRN', employee: true })) {
    // Moves a coordinate by up to 0.03 degrees either way; a chance of 0.5 leaves it unchanged.
    const near = (degrees: number) => degrees + (chance() - 0.5) * 0.06
    store.update(Accounts, userId, {
      set: { 'profile.location': { loc: writePosition([near(18.5204), near(73.8567)]) } },
    })
  }
  add(Employees, {
    _id: 'GRN-E099',
    schoolID: 'GRN',
    teacherID: 'E099',
    empID: 'GV1987',
    status: false,
    teacherName: 'Padma Gokhale',
    gender: 'Female',
    designation: 'Teacher',
    otherRole: 'Teaching',
    doj: day(-9000),
    dol: day(-210),
    clsList: [],
  })
}
