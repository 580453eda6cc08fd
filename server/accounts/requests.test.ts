/*
 * Follows a request for access from the person who asks to the school's answer. Both tests work on
 * one sample school, and each adds its own accounts and finds the request again by who created it.
 * The request goes out through accessOne, then the principal either saves roles or writes an
 * answer on it, and the stored status and comment show the result.
 */
import { expect, test } from 'vitest'
import { Accounts, OfficeRequests } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { sampleSchool } from '../testing.ts'
import { addAccount } from './credentials.ts'
import { request } from './testing.ts'

const { store, as, sentTo } = sampleSchool()

const child = { preqStudentName: 'Ravi Rao', preqStudentClass: '5 A', preqStudentParent: 'Usha Rao' }
const asParent = { pchk: true, ...child, preqStudentContact: '9848022330' }
const asTeacher = { tchk: true, treqTeacherName: 'Usha Rao', treqTeacherId: 'E1', treqTeacherContact: '9848022330' }
const parent = { parent: true, parentOf: ['S1001'] }
const employee = { employee: true, employeeId: 'E110' }

// Each row ends with the roles saved in turn and the status expected after each save. Whoever
// asked as teacher and parent stays 'in Progress' with the parent role alone, as tchk still lacks
// an employee role; the second save adds it and completes the request.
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

test('whoever is asked which child it is can say so, and the request is with the school again', async () => {
  await store.change(() => addAccount(store, { username: 'asked back' }))
  const [person, office] = [await as('asked back'), await as('principal')]
  await person.call('accessOne', { ...request, optionType: 'opt3', ...asParent })
  const { _id } = store.first(OfficeRequests, { creationId: store.first(Accounts, { username: 'asked back' })!._id })!
  await office.update(OfficeRequests, _id, { set: { rst: 'Clarification', rcom: 'Which child?' } })
  await person.update(OfficeRequests, _id, { set: { oreq: 'The younger one', rst: 'in Progress' } })
  const now = store.need(OfficeRequests, _id)
  expect(now).toMatchObject({ ...asParent, rst: 'in Progress', oreq: 'The younger one' })
  // No earlier words were replaced, since oreq was empty before, so the note must end without "It
  // had said:". The pattern makes sure of that by allowing no colon after the date.
  expect(now.rcom).toMatch(/^Which child\?<p>Answered before the request was changed on [^:]*<\/p>$/)
  expect(sentTo('user-principal')[0]!.body).toContain('has changed a request that had been answered')
})
