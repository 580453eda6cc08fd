import { expect, test } from 'vitest'
import { canAccessClass, isOwnStudent, looksAfter, may, rolesOf, servesClass } from './access.ts'
import type { UsrRole } from './accounts/user.ts'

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

const role = (flags: Partial<UsrRole>, lists = {}) =>
  ({ _id: 'r', userId: 'u', schoolId: 'GRN', ...flags, alist: { addInfo: lists } }) as UsrRole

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

const classes = [
  {
    _id: 'GRN-2026-5-A',
    classTeacher: [
      { _id: 'GRN-E1', teacherID: 'E1', teacherName: 'Asha', headTeacher: 'Class-Teacher' },
      { _id: 'GRN-E2', teacherID: 'E2', teacherName: 'Omkar', headTeacher: 'Teacher' },
    ],
  },
]
const teacher = (empIdf: string, ...classtlistKey: string[]) => role({ teacher: true }, { empIdf, classtlistKey })

test.each([
  ['an administrator', role({ admin: true }), false, true],
  ['the management', role({ seniorMgmt: true }), false, true],
  ['the class teacher', teacher('GRN-E1', 'GRN-2026-5-A'), false, true],
  ['the class teacher of before', teacher('GRN-E1'), false, false],
  ['another teacher of the class', teacher('GRN-E2', 'GRN-2026-5-A'), false, false],
  ['any employee, where the school says so', role({ employee: true }), true, true],
  ['another school’s administrator', { ...role({ admin: true }), schoolId: 'OWN' }, true, false],
  ['a parent', role({ parent: true }, { stdlistKey: ['GRN-1'] }), true, false],
  ['nobody', undefined, true, false],
] as const)('%s looks after the student, with the switch %s: %s', (_, record, optSklStdTeacher, expected) => {
  expect(looksAfter(record, { schoolID: 'GRN' }, { optSklStdTeacher }, classes)).toBe(expected)
})

test('flags give the roles that go by other names', () => {
  expect(rolesOf({ feeMgmt: true, fleetMgmt: true, teacher: false })).toEqual(['finance', 'gpsadmin'])
})
