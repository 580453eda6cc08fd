/*
 * Checks through `addNoti` which reminders are accepted, and through `msgdel1` which of them
 * outlive their message. Both tests share one sample school and their order matters: the first
 * expects a single notice titled Boots, and the second leaves another behind.
 */
import { expect, test } from 'vitest'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

test('a reminder is for a time that is still to come', async () => {
  const parent = await as('parent')
  const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)
  const remind = (dt: Date) =>
    parent.call('addNoti', { title: 'Boots', message: 'For the walk', schoolId: 'GRN', mobile: false, dt })
  await expect(remind(inMinutes(-1))).rejects.toThrow('has passed')
  const dt = inMinutes(1)
  await remind(dt)
  expect(store.find(Notices, { 'data.post.sub': 'Boots' }).map(each => each.data.post?.tdate)).toEqual([dt])
})

test.each([
  ['slip', []],
  ['change', ['Boots']],
] as const)('of a message that is deleted (%s) these reminders stay: %j', async (meant, left) => {
  const [parent, principal, stranger] = [await as('parent'), await as('principal'), await as('nurse')]
  const [id, to] = [`walk ${meant}`, { msgFor: 'Admin', msgSchool: 'GRN', stdTeachMsg: ['Students'] }]
  const from = { school: 'GRN', appr: 'GRN', msgRole: 'SchoolAdmin', msgFrom: 'from Admin' }
  await principal.insert('MessagesTemp', { _id: id, ...from, ...to, msgSubject: 'A walk', message: '.' })
  await principal.call('addMessages', id, new Date())
  const dt = new Date(Date.now() + 86_400_000)
  const reminder = { title: 'Boots', message: 'For the walk', schoolId: 'GRN', mobile: false, dt, msgid: id }
  // The nurse is not among the readers of a message to students, and is told the same as if there
  // were no such message.
  await expect(stranger.call('addNoti', reminder)).rejects.toThrow('no longer exists')
  await parent.call('addNoti', reminder)
  // With 'slip' the parent's reminder goes together with the message; with 'change' it stays,
  // though the message itself is gone in both cases.
  await principal.call('msgdel1', { id, userl: '' }, meant)
  expect(store.get(PublishedMessages, id)).toBeUndefined()
  const reminders = store.find(Notices, { courier: 'inAppMsgR', 'data.post.msgid': id })
  expect(reminders.map(({ data }) => data.post!.sub)).toEqual(left)
})
