/*
 * Pins down who may open what: roles against a requirement, and a user's record against classes,
 * students and memberships. Most cases build a record with `role` and compare the outcome with the
 * row's last values.
 */
import { expect, test } from 'vitest'
import { canAccessClass, isOwnStudent, looksAfter, may, membershipsWith, rolesOf, servesClass } from './access.ts'
import type { UsrRole } from './accounts/user.ts'

// Undefined stands for nobody signed in, an empty list for a user without roles. An empty
// requirement admits the super-admin alone.
test.each([
  [undefined, 'anyone', true],
  [undefined, 'signedIn', false],
  [[], 'signedIn', true],
  [[], [], false],
  [['parent'], ['teacher', 'parent'], true],
  [['parent'], ['teacher'], false],
  [['super-admin'], ['finance'], true],
  [['super-admin'], [], true],
] as const)('holders of %j may open what is for %j: %s', (roles, who, allowed) => {
  expect(may(roles, who)).toBe(allowed)
})

/**
 * The record belongs to school 'GRN', and the lists of classes and students go under
 * `alist.addInfo`, where the rules look for them.
 */
const role = (flags: Partial<UsrRole>, lists = {}) =>
  ({ _id: 'r', userId: 'u', schoolId: 'GRN', ...flags, alist: { addInfo: lists } }) as UsrRole

// The last two values are opening and serving: a parent may open a child's class but does not
// serve it. A flag and its list must go together, so a class left in `classtlistKey` is worth
// nothing without `teacher`.
test.each([
  ['an administrator', role({ admin: true }), 'GRN-2026-5-A', true, true],
  ['another school’s administrator', role({ admin: true }), 'OWN-2026-5-A', false, false],
  ['a parent', role({ parent: true }, { classlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', true, false],
  [
    'a parent who teaches others',
    role({ parent: true, teacher: true }, { classlistKey: ['GRN-2026-5-A'], classtlistKey: ['GRN-2026-5-B'] }),
    'GRN-2026-5-A',
    true,
    false,
  ],
  [
    'a parent of another class',
    role({ parent: true }, { classlistKey: ['GRN-2026-5-B'] }),
    'GRN-2026-5-A',
    false,
    false,
  ],
  ['a teacher of it', role({ teacher: true }, { classtlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', true, true],
  ['who taught it', role({ parent: true }, { classtlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', false, false],
  ['nobody', undefined, 'GRN-2026-5-A', false, false],
] as const)('%s opens the class: %s', (_, record, classId, opens, serves) => {
  expect([canAccessClass(record, classId), servesClass(record, classId)]).toEqual([opens, serves])
})

test.each([
  ['the student', role({ student: true }, { stdlistKey: ['GRN-1'] }), true],
  ['a parent', role({ parent: true }, { stdlistKey: ['GRN-2', 'GRN-1'] }), true],
  ['another child’s parent', role({ parent: true }, { stdlistKey: ['GRN-2'] }), false],
  ['a teacher', role({ teacher: true }), false],
  ['nobody', undefined, false],
] as const)('to %s the student is family: %s', (_, record, expected) => {
  expect(isOwnStudent(record, 'GRN-1')).toBe(expected)
})

/**
 * One class teacher and one ordinary teacher, so that the switch can make a difference.
 */
const classTeacher = [
  { _id: 'GRN-E1', teacherID: 'E1', teacherName: 'Asha', headTeacher: 'Class-Teacher' },
  { _id: 'GRN-E2', teacherID: 'E2', teacherName: 'Omkar', headTeacher: 'Teacher' },
]

// The switch extends the care to every teacher of a 'Main' class. For other types even the
// 'Class-Teacher' is turned down with the switch on.
test.each([
  ['the class teacher', 'GRN-E1', 'Main', false, true],
  ['another teacher of the class', 'GRN-E2', 'Main', false, false],
  ['another teacher of the class', 'GRN-E2', 'Main', true, true],
  ['the crew of a bus', 'GRN-E1', 'BusRoute', true, false],
  ['who leads a group', 'GRN-E1', 'Sport', true, false],
])('%s (%s, %s) looks after its students, with the switch %s: %s', (_, id, typeOfClass, optSklStdTeacher, expected) => {
  expect(looksAfter(id, { typeOfClass, classTeacher }, { optSklStdTeacher })).toBe(expected)
})

/**
 * Called without keys, it gives a teacher who has no class at all.
 */
const teacher = (...classtlistKey: string[]) => role({ teacher: true }, { classtlistKey })

test.each([
  ['a teacher of the class', teacher('GRN-2026-5-A'), 1],
  ['a teacher of the group that a teacher put him in', teacher('GRN-2026-Chess'), 0],
  ['the class teacher of before', teacher(), 0],
  ['another school’s administrator', { ...role({ admin: true }), schoolId: 'OWN' }, 0],
  ['a parent', role({ parent: true }, { classlistKey: ['GRN-2026-5-A'] }), 0],
  ['nobody', undefined, 0],
])('%s works with a student in so many places', (_, record, expected) => {
  // The second membership was entered by a teacher, and such a one does not count, even for
  // somebody who teaches that group.
  const currClasses = [{ classId: 'GRN-2026-5-A' }, { classId: 'GRN-2026-Chess', enteredBy: 'GRN-E2' }]
  expect(membershipsWith(record, { currClasses })).toHaveLength(expected)
})

test('flags give the roles that go by other names', () => {
  // A flag that is false gives no role.
  expect(rolesOf({ feeMgmt: true, fleetMgmt: true, teacher: false })).toEqual(['finance', 'gpsadmin'])
})
