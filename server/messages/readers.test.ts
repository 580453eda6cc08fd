/*
 * Runs the selector that `readableBy` builds against hand-made people and messages, without a
 * store or a standing. For each message of the table it collects the names of those whose selector
 * matches, and compares them with the expected names as one sorted line. So a row fails both when
 * somebody reads too much and when somebody is left out.
 */
import { expect, it } from 'vitest'
import { rolesOf } from '../../contract/access.ts'
import type { RoleList, UsrRole } from '../../contract/accounts/user.ts'
import type { Message } from '../../contract/messages/message.ts'
import { matcher } from '../../contract/query.ts'
import { readableBy } from './readers.ts'

/**
 * The roles are worked out from the finished record, so they can't disagree with its flags. What
 * `role` holds is spread after the defaults and wins, which gives the stranger another `schoolId`.
 */
const person = (userId: string, role: Partial<UsrRole>, addInfo: RoleList = {}) => {
  const record = { _id: userId, userId, schoolId: 'GRN', oDate: new Date(), ...role, alist: { addInfo } }
  return { userId, role: record, roles: rolesOf(record) }
}
/**
 * The parent and the stranger share this, so it is the school alone that keeps the stranger out.
 */
const inA = { classlistKey: ['GRN-1-5-A'], stdlistKey: ['GRN-S1'] }
const people = {
  parent: person('parent', { parent: true }, inA),
  student: person('student', { student: true }, { classlistKey: ['GRN-1-5-B'], stdlistKey: ['GRN-S2'] }),
  teacher: person('teacher', { employee: true, employeeId: 'E1', teacher: true }, { classtlistKey: ['GRN-1-5-A'] }),
  nurse: person('nurse', { employee: true, employeeId: 'E2', nurse: true }),
  principal: person('principal', { employee: true, employeeId: 'E3', admin: true }),
  deputy: person('deputy', { superApprover: true }),
  stranger: person('stranger', { schoolId: 'OWN', parent: true, admin: true }, inA),
  newcomer: { userId: 'newcomer', role: undefined, roles: [] },
}

// The principal and the deputy read all that the school publishes.
it.each<[what: string, message: Partial<Message>, readers: string]>([
  ['to the school', { msgSchool: 'GRN', stdTeachMsg: ['Students', 'Teachers'] }, 'nurse parent student teacher'],
  ['to the families of a class', { msgClass: ['GRN-1-5-A'], stdTeachMsg: ['Students'] }, 'parent teacher'],
  ['to a student', { msgClass2: ['GRN-1-5-A'], msgStudent: ['S2'] }, 'student'],
  ['from a parent to a teacher', { msgTeacher: ['E1'], creationId: 'parent' }, 'parent teacher'],
  ['to the management, let through by the nurse', { msgFor: 'Mgmt', apprId: 'nurse' }, 'nurse'],
  ['to nobody', {}, ''],
])('a message %s is read by nobody else', (_, message, readers) => {
  const published = { _id: '1', school: 'GRN', appr: 'GRN', ...message }
  const reads = Object.entries(people).flatMap(([name, who]) => (matcher(readableBy(who))(published) ? [name] : []))
  // For the row 'to nobody', splitting '' gives one empty name, which `filter(Boolean)` drops;
  // 'deputy principal' is left.
  expect(reads.sort().join(' ')).toBe([...readers.split(' '), 'deputy', 'principal'].filter(Boolean).sort().join(' '))
})
