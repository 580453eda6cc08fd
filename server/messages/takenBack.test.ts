/*
 * Checks what people still see and hear once a message or a news item they were told of is deleted
 * or corrected. Tests publish by one of two roads, change or delete as the principal, and then
 * read what reached the parent. They share one sample school, so each uses ids and titles of its
 * own to pick out its notices.
 */
import { expect, test, vi } from 'vitest'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import { NewsItems } from '../../contract/website/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, sentTo } = sampleSchool()

/** By the form for messages, and by the news. */
const roads = {
  // Inserted as waiting first, then published by the call, which finds it by the same id.
  async message(_id: string, msgSubject: string) {
    const principal = await as('principal')
    const from = { school: 'GRN', msgRole: 'SchoolAdmin', msgFrom: 'from Admin', appr: 'GRN' }
    const to = { msgFor: 'Admin', msgSchool: 'GRN', stdTeachMsg: ['Students'] }
    await principal.insert('MessagesTemp', { _id, ...from, ...to, msgSubject, message: '.' })
    await principal.call('addMessages', _id, new Date())
  },
  async news(_id: string, msgSubject: string) {
    const principal = await as('principal')
    const written = { schoolId: 'GRN', creationId: 'x', creationDate: dateOf(today()) }
    await principal.insert(NewsItems, { _id, ...written, msgSubject, msg: '.' })
    await principal.call('publishNewsSchl', _id, 'GRN')
  },
}

// A slip is something that should never have been sent, so its readers are told. A change goes
// quietly.
test.each([
  ['message', 'slip', 35],
  ['message', 'change', 1],
  ['news', 'slip', 1],
  ['news', 'change', 1],
] as const)(
  'whoever has had a %s hears that it is gone if it was a %s, after %i days too',
  async (road, meant, days) => {
    const id = `${road} ${meant}`
    await roads[road](id, `Closed: ${id}`)
    // Only Date is faked, so timers and promises run on as usual while the deletion happens days
    // later.
    vi.useFakeTimers({ toFake: ['Date'], now: momentOn(addDays(today(), days), '10:00') })
    const principal = await as('principal')
    if (road === 'news') await principal.remove(NewsItems, id, meant)
    else await principal.call('msgdel1', { id, userl: '' }, meant)
    vi.useRealTimers()
    const told = sentTo('user-parent').flatMap(({ body }) => (body.includes(id) ? body : []))
    // The latest comes first. What was sent stays sent, so the first text is there in both cases.
    expect(told).toEqual([...(meant === 'slip' ? [`Taken back: Closed: ${id}`] : []), `Closed: ${id}`])
  },
)

test('news that is corrected reads so in the notices of it', async () => {
  await roads.news('friday', 'No school on Friday')
  await (await as('principal')).update(NewsItems, 'friday', { set: { msgSubject: 'No school on Saturday' } })
  // The notice itself is reworded: the new title is found and the old one is gone.
  const said = store.find(Notices, { userId: 'user-parent' }).map(each => each.data.post!.msg)
  expect([said.includes('No school on Saturday'), said.includes('No school on Friday')]).toEqual([true, false])
})

test.each(['message', 'news'] as const)('who has commented on a %s hears once that it is gone', async road => {
  const id = `${road} with comment`
  await roads[road](id, `Fair: ${id}`)
  const { _id } = store.first(PublishedMessages, { msgSubject: `Fair: ${id}` })!
  const comment = { _id: `${road} comment`, parent: _id, comment: 'Nice', creationId: 'user-parent' }
  // A copy of the message with its own id, a parent and another writer counts as the parent's
  // comment, and keeps the school and audience.
  await store.change(() => store.put(PublishedMessages, { ...store.need(PublishedMessages, _id), ...comment }))
  const principal = await as('principal')
  if (road === 'news') await principal.remove(NewsItems, id, 'slip')
  else await principal.call('msgdel1', { id, userl: '' }, 'slip')
  const told = store.find(Notices, { userId: 'user-parent' }).flatMap(({ data }) => data.post!.msg)
  // Exactly one notice is left: the one about the comment replaces the original and spares the
  // parent a second about the message.
  expect(told.filter(each => each.includes(id))).toEqual([expect.stringContaining('and with it your comment “Nice”')])
})
