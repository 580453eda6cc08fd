/*
 * Checks who is picked to be told, that nobody is told twice, and whose ids a new record bears.
 * All tests share one in-memory store, filled once from the sample for a fixed day, so what one
 * test writes is there for the next.
 */
import { expect, it } from 'vitest'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { MemoryRecords } from '../../../test/memoryRecords.ts'
import { buildSample } from '../../sample/sample.ts'
import { samples } from '../../samples.ts'
import { created, createdByEmployee } from '../rights/writer.ts'
import { familyOf, holdersOf, notify, staffOf, usersOfEmployee } from './notify.ts'

const store = new MemoryRecords()
const { setup, people, accounts } = samples
buildSample(store, { setup, people, accounts }, { today: '2026-12-01', size: 7 })

it.each([
  ['the family of Ishaan', familyOf(store, 'GRN-S1001'), 'parent'],
  ['who drives the first bus', staffOf(store, 'GRN-2026-Route1'), 'driver'],
  ['an employee', usersOfEmployee(store, 'GRN-E101'), 'principal'],
  ['the administrators of one school', holdersOf(store, 'MINI', ['admin']), 'mini'],
])('finds %s', (_, found, names) => {
  // The comparison is strict: one user too many fails as well.
  expect(found).toEqual(names.split(' ').map(name => `user-${name}`))
})

it('tells each person once', () => {
  // `notify` counts only accounts in use, so this one gets a sign-in first. The repeated id and
  // the undefined one drop out, which leaves one notice and a count of 1.
  store.update(Accounts, 'user-parent', { set: { 'services.signIns': [{ hash: '', since: new Date() }] } })
  expect(notify(store, ['user-parent', undefined, 'user-parent'], { schoolId: 'GRN', text: 'Due' })).toBe(1)
  expect(store.find(Notices)).toMatchObject([{ userId: 'user-parent', data: { post: { msg: 'Due' } } }])
})

it('stamps a record with the account, or with the employee where there is one', () => {
  const as = (userId: string) => ({ store, asker: { userId, role: store.first(RoleRecords, { userId }) } })
  expect(created(as('user-parent'))).toMatchObject({ creationId: 'user-parent', creationBy: 'Deepa Krishnan' })
  // With an employee behind the account, `creationId` is the employee's id and the user id moves
  // to `modiUId`.
  expect(createdByEmployee(as('user-teacher'))).toMatchObject({ creationId: 'E104', modiUId: 'user-teacher' })
  expect(createdByEmployee(as('user-parent'))).toMatchObject({ modiId: undefined, modiBy: 'Deepa Krishnan' })
})
