/*
 * Tests the public side of a school through the calls, subscriptions and updates that its users
 * make: who may change what is shown, how a news item and its published message stay together, and
 * how a visitor's question arrives. All tests work on one sample store, so what one changes the
 * next one finds. They therefore compare with a count or record taken beforehand, or use a school
 * that the others leave alone.
 */
import { expect, it } from 'vitest'
import { dateOf } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { NewsItems, Thoughts, WebPages } from '../../contract/website/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, sentTo } = sampleSchool()

const item = {
  schoolId: 'GRN',
  creationId: 'user-teacher',
  creationDate: dateOf('2026-03-05'),
  msgSubject: 'Kites',
  msg: 'Bring string.',
}

// The last row takes Green Valley's principal to MINI, which shows that being an administrator
// counts only in one's own school.
it.each([
  ['a visitor', undefined, 'GRN'],
  ['a teacher', 'teacher', 'GRN'],
  ['a parent', 'parent', 'GRN'],
  ['the administrator of another school', 'principal', 'MINI'],
])('lets %s change nothing that a school shows', async (_, name, schoolId) => {
  const person = await as(name)
  // Taken from the store directly, so that the update, removal and publishing below aim at an item
  // that exists and cannot fail merely for want of one.
  const news = store.first(NewsItems, { schoolId })!._id
  const deeds = [
    () => person.update(WebPages, schoolId, { set: { sklSlogan: 'Ours now' } }),
    () => person.insert(NewsItems, { ...item, schoolId }),
    () => person.insert(Thoughts, { schoolId, creationId: 'x', creationDate: new Date(), msg: 'Hm.' }),
    () => person.update(NewsItems, news, { set: { msg: 'Ours now' } }),
    () => person.remove(NewsItems, news),
    () => person.call('publishNewsSchl', news, 'GRN'),
  ]
  // The deeds are functions, so each starts only when its turn comes. The source of the deed is
  // the message, which tells which of the six went through.
  for (const deed of deeds) await expect(deed(), String(deed)).rejects.toThrow()
})

it('changes of the web record only what is named, and never whose it is', async () => {
  const principal = await as('principal')
  // The slogan is taken out because the blank one set below must leave the record without any.
  const { sklSlogan: _, ...before } = store.need(WebPages, 'GRN')
  // No title or image here: the comparison then shows that cards2 is replaced whole, not merged
  // with the old card.
  const cards2 = { content: 'Two galleries', cardGal: [{ imggalDesc: 'Summer' }, { imggalDesc: 'Winter' }] }
  await principal.update(WebPages, 'GRN', { set: { cards2, sklSlogan: ' ' } })
  expect(store.need(WebPages, 'GRN')).toEqual({ ...before, cards2 })
  await expect(principal.update(WebPages, 'GRN', { set: { sklID: 'MINI' } })).rejects.toThrow()
  await expect(principal.update(WebPages, 'GRN', { set: { sklNavClr: 'red; top: 0' } })).rejects.toThrow('not a colour')
})

it('signs a news item itself, and publishes it as a message that families are told of', async () => {
  const [principal, parent] = [await as('principal'), await as('parent')]
  await principal.insert(NewsItems, item)
  // The item was sent with user-teacher as its author, yet the principal's id is expected.
  const { _id, creationId } = store.first(NewsItems, { msgSubject: 'Kites' })!
  expect(creationId).toBe('user-principal')
  await expect(principal.update(NewsItems, _id, { set: { creationId: 'user-teacher' } })).rejects.toThrow()

  const notices = () => store.count(Notices, { userId: 'user-parent' })
  const before = notices()
  await principal.call('publishNewsSchl', _id, 'GRN')
  // This subscription stays open, so the later checks see corrections and the removal without
  // asking again.
  parent.subscribe('messagesAnnounce', { limit: 1 })
  expect(parent.holds('Messages')).toMatchObject([{ msgSubject: 'Kites', message: 'Bring string.' }])
  expect(notices()).toBe(before + 1)

  await principal.update(NewsItems, _id, { set: { msg: 'Bring long string.' } })
  expect(parent.holds('Messages')).toMatchObject([{ msgSubject: 'Kites', message: 'Bring long string.' }])
  await principal.call('publishNewsSchl', _id, 'GRN')
  // Publishing again replaces the message under the same id, and the parent still has one notice
  // for it, not two.
  expect(notices()).toBe(before + 1)

  await principal.remove(NewsItems, _id, 'change')
  expect(parent.holds('Messages').filter(each => each.msgSubject === 'Kites')).toEqual([])
  // Removing the item takes its message away, and the notice with it.
  expect(notices()).toBe(before)
})

it('brings a visitor all the news, however many', async () => {
  // SHUT has no news until now, so the visitor's total must be exactly the 60 put here.
  await store.change(() => {
    for (let count = 0; count < 60; count++) store.put(NewsItems, { ...item, schoolId: 'SHUT' })
  })
  const visitor = await as()
  visitor.subscribe('sklweb', 'SHUT')
  expect(visitor.holds(NewsItems)).toHaveLength(60)
})

it('reaches the administrators with a question from the site where the school has no mail address', async () => {
  const ask = async (message: string) =>
    (await as()).call('sendEmailQuery', {
      name: 'Mira',
      mailID: 'm@home.example',
      mobileNo: '9',
      message,
      schoolId: 'GRN',
      check: false,
    })
  const { contact = [] } = store.need(Schools, 'GRN')
  // Copies the first contact once for each address given and changes only its mailID, so the other
  // details stay valid.
  const put = (mails: (string | undefined)[]) =>
    store.change(() =>
      store.update(Schools, 'GRN', { set: { contact: mails.map(mailID => ({ ...contact[0]!, mailID })) } }),
    )
  // The first contact has no address, so the question must go to the second.
  await put([undefined, 'second@school.example'])
  await ask('Is there a place?')
  expect(sentTo('second@school.example')[0]!.body).toContain('Is there a place?')
  // Now no contact has an address, and the question must reach the principal as a notice.
  await put([undefined])
  await ask('And in class 3?')
  expect(store.find(Notices, { userId: 'user-principal' }).map(each => each.data.post!.msg)).toContainEqual(
    expect.stringContaining('And in class 3?'),
  )
})
