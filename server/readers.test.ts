/*
 * Checks which people a published message reaches, by running the selector of `readableBy` against
 * single messages in memory, with no store. A fixed cast of seven people, differing in roles, keys
 * and school, is tried with each kind of address. Each case names its expected readers in one
 * string; the principal is added to every expectation.
 */
import { expect, it } from 'vitest'
import { rolesOf } from '../contract/access.ts'
import { matcher } from '../contract/query.ts'
import type { Message } from '../contract/records/message.ts'
import type { RoleList, UsrRole } from '../contract/records/user.ts'
import { readableBy } from './readers.ts'

/**
 * `role` is spread after the defaults, so a case can replace them, as the stranger does with
 * `schoolId`. The roles are derived from the finished record.
 */
const person = (userId: string, role: Partial<UsrRole>, addInfo: RoleList = {}) => {
  const record = { _id: userId, userId, schoolId: 'GRN', oDate: new Date(), ...role, alist: { addInfo } }
  return { userId, role: record, roles: rolesOf(record) }
}
/**
 * The parent and the stranger share these keys, so only the school can keep the stranger from
 * reading the same messages.
 */
const inA = { classlistKey: ['GRN-1-5-A'], stdlistKey: ['GRN-S1'] }
/**
 * The keys of the names are what the cases below list as readers. The newcomer has no role record,
 * for which `readableBy` selects nothing.
 */
const people = {
  parent: person('parent', { parent: true }, inA),
  student: person('student', { student: true }, { classlistKey: ['GRN-1-5-B'], stdlistKey: ['GRN-S2'] }),
  teacher: person('teacher', { employee: true, teacher: true }, { classtlistKey: ['GRN-1-5-A'], empId: 'E1' }),
  nurse: person('nurse', { employee: true, nurse: true }, { empId: 'E2' }),
  principal: person('principal', { employee: true, admin: true }, { empId: 'E3' }),
  stranger: person('stranger', { schoolId: 'OWN', parent: true }, inA),
  newcomer: { userId: 'newcomer', role: undefined, roles: [] },
}

const everyone = ['Students', 'Teachers']
/**
 * Base for the class cases, which spread it and replace one or two fields. With `stdTeachMsg`
 * undefined it still reaches both groups, because the selector accepts null beside the group's own
 * word.
 */
const toA = { msgFor: 'Class', msgClass: ['GRN-1-5-A'], stdTeachMsg: everyone }

// The principal reads all that the school publishes.
it.each<[what: string, message: Partial<Message>, readers: string]>([
  ['to the school', { msgFor: 'Admin', stdTeachMsg: everyone }, 'parent student teacher nurse'],
  ['to all employees', { msgFor: 'Admin', stdTeachMsg: ['Teachers'] }, 'teacher nurse'],
  ['to all families', { msgFor: 'Admin', stdTeachMsg: ['Students'] }, 'parent student'],
  ['to a class', toA, 'parent teacher'],
  ['to a class, with nobody ticked', { ...toA, stdTeachMsg: undefined }, 'parent teacher'],
  ['to the families of a class', { ...toA, stdTeachMsg: ['Students'] }, 'parent'],
  ['to several classes', { ...toA, msgFor: 'Admin1', msgClass: ['GRN-1-5-A', 'GRN-1-5-B'] }, 'parent student teacher'],
  ['to a student', { msgFor: 'Student', msgStudent: ['S2'] }, 'student'],
  [
    'to a student whose class was offered',
    { msgFor: 'Admin3', msgClass2: ['GRN-1-5-A'], msgStudent: ['S2'] },
    'student',
  ],
  ['of a fee that was paid', { msgFor: 'Student', msgStudent: ['GRN-S1'] }, 'parent'],
  ['to an employee', { msgFor: 'Admin2', msgTeacher: ['E2'] }, 'nurse'],
  [
    'to a class teacher, from a parent',
    { msgFor: 'Teacher', msgTeacher: ['E1'], creationId: 'parent' },
    'parent teacher',
  ],
  ['to the management, let through by the teacher', { msgFor: 'Mgmt', apprId: 'teacher' }, 'teacher'],
  ['to nobody', {}, ''],
])('a message %s reaches whom it is for', (_, message, readers) => {
  // The message is spread last and has no `parent`, which the selector's `parent: null` accepts.
  const published = { _id: '1', school: 'GRN', appr: 'GRN', ...message }
  const reads = Object.entries(people).flatMap(([name, who]) => (matcher(readableBy(who))(published) ? [name] : []))
  // Splitting the empty string gives one empty name, which the filter drops; so "to nobody" leaves
  // the principal alone. Both sides are sorted because the order of the people means nothing.
  expect(reads.sort()).toEqual([...readers.split(' ').filter(Boolean), 'principal'].sort())
})
