import { expect, test } from 'vitest'
import { canAccessClass, may, rolesOf } from './access.ts'
import type { UsrRole } from './records/user.ts'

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
  ['an administrator', role({ admin: true }), 'GRN-2026-5-A', true],
  ['another school’s administrator', role({ admin: true }), 'OWN-2026-5-A', false],
  ['a parent', role({ parent: true }, { classlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', true],
  ['a parent of another class', role({ parent: true }, { classlistKey: ['GRN-2026-5-B'] }), 'GRN-2026-5-A', false],
  ['a teacher of it', role({ teacher: true }, { classtlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', true],
  ['a parent who is no teacher', role({ parent: true }, { classtlistKey: ['GRN-2026-5-A'] }), 'GRN-2026-5-A', false],
  ['nobody', undefined, 'GRN-2026-5-A', false],
] as const)('%s opens the class: %s', (_, record, classId, allowed) => {
  expect(canAccessClass(record, classId)).toBe(allowed)
})

test('flags give the roles that go by other names', () => {
  expect(rolesOf({ feeMgmt: true, fleetMgmt: true, teacher: false })).toEqual(['finance', 'gpsadmin'])
})
