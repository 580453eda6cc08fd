import { expect, test } from 'vitest'
import { actingLine } from '../../contract/messages/audiences.ts'
import type { Message } from '../../contract/messages/message.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, listsOf } = sampleSchool()

/** A message as somebody would write it in their first class. */
function writtenBy(username: string, msgRole: 'Parent' | 'Teacher', msgFor: string) {
  const { classlist, classtlist } = listsOf(username)
  const of = (msgRole === 'Parent' ? classlist : classtlist)!.find(each => each.id.endsWith('-5-A'))!
  const appr = msgFor === 'Mgmt' ? 'GRN' : of.id
  return { school: 'GRN', msgRole, msgFor, msgFrom: `from ${actingLine(msgRole, of)}`, appr, message: 'Hello' }
}

test.each<[string, Partial<Message>]>([
  ['Mgmt', { msgSchool: 'GRN', stdTeachMsg: ['Students'] }],
  ['Mgmt', { msgClass: ['GRN-2026-8-A'], stdTeachMsg: ['Students'] }],
  ['Mgmt', { msgStudent: ['S1004'] }],
  ['Mgmt', { msgTeacher: ['E104'] }],
  ['Teacher', { msgSchool: 'GRN', stdTeachMsg: ['Students'] }],
  ['Teacher', { msgStudent: ['S1001'] }],
])('a parent’s message for %s can’t carry %j', async (msgFor, more) => {
  const parent = await as('parent')
  const message = writtenBy('parent', 'Parent', msgFor)
  await parent.insert('MessagesTemp', message)
  await expect(parent.insert('MessagesTemp', { ...message, ...more })).rejects.toThrow('not authorised')
})

test('a message that waits never takes the place of a published one', async () => {
  const teacher = await as('teacher')
  // Under an id such as clients make: the sample's are composed ones, which no teacher may even insert.
  const published = await store.change(() =>
    store.put('Messages', { ...store.need('Messages', 'GRN-message-1'), _id: 'toAll' }),
  )
  await teacher.insert('MessagesTemp', { ...writtenBy('teacher', 'Teacher', 'Class'), _id: published._id })
  await expect(teacher.call('addMessages', published._id, 'user-teacher')).rejects.toThrow('Another message')
  expect(store.get('Messages', published._id)).toBe(published)
})
