/*
 * Checks who is reached by a message and how a family is told which child it concerns. The first
 * table runs the selector from addressedTo against sample messages for four people; the second
 * gives namingChildren a family of three. Both work on plain objects, without a database.
 */
import { expect, test } from 'vitest'
import type { RoleList, UsrRole } from '../accounts/user.ts'
import { matcher } from '../query.ts'
import { addressedTo, namingChildren } from './addressees.ts'

/**
 * The lists are set after the flags, so an alist among the flags would be overwritten.
 */
const person = (flags: Partial<UsrRole>, lists: RoleList = {}) =>
  ({ _id: 'r', userId: 'u', schoolId: 'GRN', oDate: new Date(), ...flags, alist: { addInfo: lists } }) as UsrRole

/**
 * Their order counts: the expected names below are joined in it.
 */
const people = {
  principal: person({ admin: true, employee: true, employeeId: 'E1' }),
  teacher: person({ teacher: true, employee: true, employeeId: 'E4' }, { classtlistKey: ['GRN-2026-5-A'] }),
  parent: person(
    { parent: true },
    { stdlistKey: ['GRN-S1', 'GRN-S2'], classlistKey: ['GRN-2026-5-A', 'GRN-2026-8-A'] },
  ),
  nurse: person({ nurse: true, employee: true, employeeId: 'E9' }),
}

// Each row holds a label, a message and the exact readers, where an empty text means nobody. S22
// shows that ids are compared whole, since the parent's child S2 must not match it.
test.each([
  ['the school', { msgSchool: 'GRN', stdTeachMsg: ['Students', 'Teachers'] }, 'principal teacher parent nurse'],
  ['its families', { msgSchool: 'GRN', stdTeachMsg: ['Students'] }, 'parent'],
  ['its staff', { msgSchool: 'GRN', stdTeachMsg: ['Teachers'] }, 'principal teacher nurse'],
  ['a class', { msgClass: ['GRN-2026-5-A'], stdTeachMsg: ['Students', 'Teachers'] }, 'teacher parent'],
  ['the families of a class', { msgClass: ['GRN-2026-5-A'], stdTeachMsg: ['Students'] }, 'parent'],
  ['another class', { msgClass: ['GRN-2026-1-A'], stdTeachMsg: ['Students', 'Teachers'] }, ''],
  ['a student', { msgStudent: ['S2'] }, 'parent'],
  ['a student by the whole id', { msgStudent: ['GRN-S2'] }, 'parent'],
  ['another student', { msgStudent: ['S22'] }, ''],
  ['an employee', { msgTeacher: ['E9'] }, 'nurse'],
  ['the management', { msgFor: 'Mgmt' }, 'principal'],
])('a message to %s reaches nobody else', (_, message, reached) => {
  // A condition with a single value, such as stdTeachMsg: 'Students', also matches a list that
  // contains it.
  const readers = Object.entries(people).filter(([, role]) => matcher(addressedTo(role))(message))
  expect(readers.map(([name]) => name).join(' ')).toBe(reached)
})

// Names appear only where some of the children are meant. Classes 5-A, 2-A and 8-A cover all
// three, so the text stays bare, as it does when nobody is matched.
test.each([
  [{ classes: ['5-A'] }, 'Ishaan: Bring a leaf'],
  [{ classes: ['5-A', '8-A'] }, 'Ishaan, Rohan: Bring a leaf'],
  [{ students: ['S2'] }, 'Diya: Bring a leaf'],
  [{ students: ['GRN-S2'] }, 'Diya: Bring a leaf'],
  [{ classes: ['5-A', '2-A', '8-A'] }, 'Bring a leaf'],
  [{}, 'Bring a leaf'],
])('a family of three reads for whom it is: %j', (meant, text) => {
  const children = { S1: ['Ishaan', '5-A'], S2: ['Diya', '2-A'], S3: ['Rohan', '8-A'] }
  const lines = Object.entries(children).map(([id, [studentName = '', classId = '']]) => {
    // The studentId must equal the child's whole id, because childrenMeant joins the two lists on
    // it.
    const of = { id: classId, desc: '', type: 'Main', classNo: classId, studentId: `GRN-${id}`, studentName }
    return [{ id: `GRN-${id}`, studentName, picture: '', left: false }, of] as const
  })
  const family = person(
    { parent: true },
    { stdlist: lines.map(([child]) => child), classlist: lines.map(([, of]) => of) },
  )
  expect(namingChildren(family, 'Bring a leaf', meant)).toBe(text)
})
