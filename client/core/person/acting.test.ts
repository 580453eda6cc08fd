// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { may, type Role, rolesOf } from '../../../contract/access.ts'
import type { RoleList, UsrRole } from '../../../contract/accounts/user.ts'
import { actingIn } from './acting.ts'
import type { Subject } from './state.ts'

const five = { id: 'GRN-2026-5-A', desc: 'Class 5 A', type: 'Main', classNo: '5-A' }
/**
 * Only the id differs, which is all that the class lookups compare. The teacher has this class but
 * the family doesn't, so a page about it and GRN-S2 gives "Teacher" even though that child is in
 * class 5 A.
 */
const six = { ...five, id: 'GRN-2026-6-A' }
/**
 * A family's entry is the class itself with the child added, so its id has to stay that of `five`
 * for the two lists to overlap.
 */
const diya = { ...five, studentId: 'GRN-S2', studentName: 'Diya' }
const families: RoleList = { stdlistKey: ['GRN-S2'], classlist: [diya] }

const parent = { parent: true }
const teacher = { employee: true, teacher: true }
/**
 * Class 5 A is then in both lists, and the student decides: without one the staff list gives
 * "Teacher", with GRN-S2 the family entry is found first and gives "Parent".
 */
const both = { ...teacher, ...parent }
const principal = { ...both, admin: true }
/**
 * Without the teacher flag there is no class list to match, so a class page gets as far as the
 * question about management.
 */
const senior = { employee: true, seniorMgmt: true }

// An expected undefined means that no flag gives a part to act: a driver at home is neither
// student, parent, teacher nor employee.
test.each<[who: string, where: string, as: string | undefined, Partial<UsrRole>, Partial<Subject>]>([
  ['an administrator with classes and children', 'at home', 'SchoolAdmin', principal, {}],
  ['a student', 'at home', 'Student', { student: true }, {}],
  ['a parent who works here', 'at home', 'Parent', both, {}],
  ['a driver', 'at home', undefined, { driver: true }, {}],
  ['who approves all messages', 'at home', 'SchoolAdmin', { ...teacher, superApprover: true }, {}],
  ['an administrator', 'on her own page as an employee', 'SchoolAdmin', principal, { employee: 'GRN-E1' }],

  ['a teacher', 'in her class', 'Teacher', teacher, { class: five.id }],
  ['a parent', 'in a child’s class', 'Parent', parent, { class: five.id }],
  ['a parent who teaches the class', 'in it', 'Teacher', both, { class: five.id }],
  ['a parent who teaches the class', 'in it for her child', 'Parent', both, { class: five.id, student: 'GRN-S2' }],
  ['a teacher', 'in her class for somebody else’s child', 'Teacher', teacher, { class: six.id, student: 'GRN-S2' }],
  ['an administrator', 'in any class', 'SchoolAdmin', { admin: true }, { class: 'GRN-2026-1-A' }],
  ['senior management', 'in any class', 'SchoolAdmin', senior, { class: 'GRN-2026-1-A' }],

  ['a parent', 'with her child', 'Parent', parent, { student: 'GRN-S2' }],
  ['a parent', 'with her child, claiming to be staff', 'Parent', parent, { student: 'GRN-S2', as: 'staff' }],
  ['a parent who teaches', 'with a pupil', 'Teacher', both, { student: 'GRN-S9' }],
  ['a parent who teaches', 'with her child', 'Parent', both, { student: 'GRN-S2' }],
  ['a parent who teaches', 'with her child as its teacher', 'Teacher', both, { student: 'GRN-S2', as: 'staff' }],
  ['an administrator', 'with a pupil', 'SchoolAdmin', principal, { student: 'GRN-S9' }],
])('%s %s acts as %s', (_who, _where, as, flags, about) => {
  const roles: Role[] = rolesOf(flags)
  // Spreading a missing flag adds nothing, so an administrator without other flags has neither
  // list.
  const addInfo = { ...(flags.parent && families), ...(flags.teacher && { classtlist: [five, six] }) }
  const role = { _id: 'r', userId: 'u', schoolId: 'GRN', oDate: new Date(), ...flags, alist: { addInfo } } as UsrRole
  // The roles of the row answer here in place of the session's `allowed`, so nobody has to be
  // signed in.
  expect(actingIn(role, about, who => may(roles, who))).toBe(as)
})
