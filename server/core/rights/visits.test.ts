/*
 * Follows an operator whose role belongs to school GRN while the pages of school OWN are open,
 * which the `visited` option of `as` stands for. Lists, messages and new records must then be
 * those of OWN, and the stored role must stay with GRN. A principal who gives the same option is
 * refused.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { type Cache, collections } from '../../../contract/collections.ts'
import { type Publication, publications } from '../../../contract/index.ts'
import { schoolOf } from '../../../contract/kinds.ts'
import { WaitingMessages } from '../../../contract/messages/kinds.ts'
import { Departments } from '../../../contract/setup/kinds.ts'
import { sampleSchool } from '../../testing.ts'

const { as, store } = sampleSchool()

/** What concerns all schools, and what everybody holds of himself. */
const ofAll: string[] = ['adminSchool'] satisfies Publication[]
/**
 * These caches can rightly hold the operator's own records, which belong to GRN, so the search for
 * strays leaves them out.
 */
const own: Cache[] = ['Users', 'UsrRole', 'Notifications']

test('an operator gets the lists of the school whose pages are open, and of no other', async () => {
  const operator = await as('operator', { visited: 'OWN' })
  // Going through the contract's own table takes in later publications too, as long as they need
  // no arguments.
  for (const [name, { args }] of Object.entries(publications))
    if (!args.length && !ofAll.includes(name)) operator.subscribe(name as 'teachers')
  const schoolsIn = (cache: Cache) => new Set(operator.holds(cache).map(record => schoolOf(cache, record)))
  for (const cache of ['Student', 'Teacher', 'Classyear'] as const) expect(schoolsIn(cache)).toEqual(new Set(['OWN']))
  const others = (Object.keys(collections) as Cache[]).filter(cache => !own.includes(cache))
  expect(others.filter(cache => schoolsIn(cache).has('GRN'))).toEqual([])
})

test('an operator writes messages there as its administrators do', async () => {
  const operator = await as('operator', { visited: 'OWN' })
  const sent = { school: 'OWN', appr: 'OWN', msgSchool: 'OWN', msgRole: 'SchoolAdmin', msgFor: 'Admin' } as const
  await operator.insert(WaitingMessages, { ...sent, msgSubject: 'Holiday', stdTeachMsg: ['Students'] })
  expect(operator.subscribe('messagesApproveNew')).toBe(true)
  expect(operator.holds(WaitingMessages).map(message => message.msgSubject)).toEqual(['Holiday'])
})

test('what an operator writes there is that school’s, and the operator’s own school stays what it was', async () => {
  const operator = await as('operator', { visited: 'OWN' })
  // Neither this record nor the call after it names a school. insert in writes.ts fills it in from
  // the asker's role, so that role has to point to OWN during a visit.
  await operator.insert(Departments, { code: 'LAB', desc: 'Laboratory' })
  expect((await operator.call('getSchlDept')).dept).toContainEqual({ value: 'LAB', label: 'Laboratory' })
  await operator.call('usrAList')
  // The visit may change the role in use, but not the stored one.
  expect(store.first(RoleRecords, { userId: 'user-operator' })).toMatchObject({
    schoolId: 'GRN',
    alist: { addInfo: { sId: ['GRN'] } },
  })
})

test('nobody else visits another school', async () => {
  const principal = await as('principal', { visited: 'OWN' })
  // A refused subscription answers false, whereas calls and inserts throw.
  expect(principal.subscribe('teachers')).toBe(false)
  await expect(principal.call('getSchlDept')).rejects.toThrow('not authorised')
  await expect(principal.insert(Departments, { code: 'LAB', desc: 'Laboratory' })).rejects.toThrow('not authorised')
})
