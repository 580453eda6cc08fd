import { expect, test } from 'vitest'
import { Accounts, OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { request } from './testing.ts'

const { store, as } = sampleSchool()

const child = { preqStudentName: 'Ravi Rao', preqStudentClass: '5 A', preqStudentParent: 'Usha Rao' }
const asParent = { pchk: true, ...child, preqStudentContact: '9848022330' }
const asTeacher = { tchk: true, treqTeacherName: 'Usha Rao', treqTeacherId: 'E1', treqTeacherContact: '9848022330' }
const parent = { parent: true, parentOf: ['S1001'] }
const employee = { employee: true, employeeId: 'E110' }

test.each<[string, object, Partial<UsrRole>[], string[]]>([
  ['a parent', asParent, [parent], ['Completed']],
  [
    'a teacher who is a parent',
    { ...asParent, ...asTeacher },
    [parent, { ...parent, ...employee }],
    ['in Progress', 'Completed'],
  ],
  ['a parent who works there', asParent, [employee, { ...parent, ...employee }], ['in Progress', 'Completed']],
])('the request of %s is answered by the access that was asked for', async (name, asked, given, expected) => {
  await store.change(() => addAccount(store, { username: name }))
  await (await as(name)).call('accessOne', { ...request, optionType: 'opt3', ...asked })
  const userId = store.first(Accounts, { username: name })!._id
  const office = await as('principal')
  const answers = []
  for (const role of given) {
    await office.call('users.roleUpdate', { userId, schoolId: 'GRN', oDate: new Date(), ...role })
    answers.push(store.first(OfficeRequests, { creationId: userId })!.rst)
  }
  expect(answers).toEqual(expected)
})
