/*
 * Checks what stays in people's feeds and notices when children move or leave, classes are hidden
 * or closed, and old notices are deleted. The tests share one sample school and run in order, so
 * messages, moves and closed classes of earlier tests are still there in later ones; ids must
 * therefore differ, and feeds are mostly compared with what they held before. `publish` sends a
 * message through approval, and `feedOf` gives a live view of one person's list.
 */
import { describe, expect, test } from 'vitest'
import { unreadMessages } from '../../client/home/counts.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { Notices, PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Students } from '../../contract/people/kinds.ts'
import { counted } from '../../contract/words.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { sampleSchool } from '../testing.ts'
import { forgetNotices } from './forgetting.ts'

const { store, as, sentTo, classNamed, listsOf, student } = sampleSchool()

const everyone = ['Students', 'Teachers']
const toClass = (id: string) => ({ msgFor: 'Admin1', msgClass: [id], stdTeachMsg: everyone })
const toSchool = { msgFor: 'Admin', msgSchool: 'GRN', stdTeachMsg: everyone }
const change = (work: (rolls: Rolls) => unknown) => store.change(() => changeMembership(store, work))

/**
 * Goes the way of a real message, first waiting and then approved by the principal, so that
 * `publish` in messages.ts also sends the notices that later tests count.
 */
async function publish(_id: string, message: Partial<Message>) {
  const principal = await as('principal')
  await principal.insert('MessagesTemp', { _id, school: 'GRN', appr: 'GRN', msgRole: 'SchoolAdmin', ...message })
  await principal.call('addMessages', _id, 'user-principal')
}

/**
 * Returns a function, not a list: each call reads what the open subscription holds at that moment.
 * Sorting makes two readings comparable whatever order the messages came in. The high limit keeps
 * older messages from falling out, as the default would be 30.
 */
async function feedOf(person: string, filter: object = {}) {
  const reader = await as(person)
  reader.subscribe('messages', { limit: 1000, ...filter })
  return () =>
    reader
      .holds('Messages')
      .map(message => message._id)
      .sort()
}

describe('a message to chosen students', () => {
  const chosen = () => [student('Ishaan Krishnan'), student('Kabir Anand')]

  test('names to a family only its own child, and shows it no other family’s comment', async () => {
    const msgStudent = chosen().map(each => each.studentID)
    const msgFor1 = chosen().map(each => each.studentName!)
    await publish('overdue', { msgFor: 'Admin3', msgStudent, msgFor1 })
    const principal = await as('principal')
    for (const person of ['parent', 'student', 'principal']) {
      await (await as(person)).call('addComment', { parent: 'overdue', comment: person })
      // Each comment is approved before the next is written, so the first one found waiting under
      // this parent is the one just added.
      await principal.call('addMessages', store.first(WaitingMessages, { parent: 'overdue' })!._id, 'user-principal')
    }
    const seenBy = async (person: string) => {
      const reader = await as(person)
      reader.subscribe('messagesID', 'overdue')
      reader.subscribe('getComments', 'overdue')
      // Counts on the message being held ahead of its comments, hence the order of the two
      // subscriptions.
      const [message, ...comments] = reader.holds('Messages')
      return [message!.msgStudent, message!.msgFor1, comments.map(each => each.comment)]
    }
    // The two lists are cut at the same place: the parent gets student 0 with name 0, and the
    // student gets 1 with 1. The principal's comment reaches both families, theirs don't reach
    // each other.
    expect(await seenBy('parent')).toEqual([[msgStudent[0]], [msgFor1[0]], ['parent', 'principal']])
    expect(await seenBy('student')).toEqual([[msgStudent[1]], [msgFor1[1]], ['student', 'principal']])
    expect(await seenBy('principal')).toEqual([msgStudent, msgFor1, ['parent', 'student', 'principal']])
  })

  test('doesn’t tell the others to who filters for them', async () => {
    const about = async (person: string, place: number) =>
      (await feedOf(person, { mtype: 'Student', mstd: [chosen()[place]!.studentID] }))()
    expect(await about('parent', 0)).toContain('overdue')
    // Asking for the other family's child gives nothing at all, not just a list without this
    // message.
    expect(await about('parent', 1)).toEqual([])
    expect(await about('principal', 1)).toContain('overdue')
    // Shows that messages about this child exist, so the parent's empty list comes from the
    // filter.
    expect(await about('teacher', 1)).not.toEqual([])
  })
})

test('a class’s list is as long as asked for, whatever its families ask the teacher', async () => {
  const { _id: cls } = classNamed('5')
  // Has the class in `appr` but not in `msgClass`, and is dated now. In one common list of five it
  // would take a place and leave four messages to the class.
  const asked = { school: 'GRN', appr: cls, msgFor: 'Teacher', msgTeacher: ['E1'], creationDateChg: new Date() }
  await store.change(() => store.put(PublishedMessages, { _id: 'on paper?', ...asked }))
  const reader = await as('teacher')
  reader.subscribe('messages', { cls, limit: 5 })
  expect(reader.holds('Messages').filter(each => each.msgClass?.includes(cls))).toHaveLength(5)
})

test('as many messages are unread, and told by a push, as the list still has of them', async () => {
  const { _id } = classNamed('5')
  await publish('to-the-class', toClass(_id))
  await publish('to-the-school', toSchool)
  const [parent, feed, operator] = [await as('parent'), await feedOf('parent'), await as('operator')]
  const both = ['to-the-class', 'to-the-school']
  const agree = async (...expected: string[]) => {
    const notices = parent.holds(Notices)
    const unread = notices.flatMap(({ data }) => data.post?.msgid ?? [])
    // Both sides are reduced to the two messages of this test, in the order of `both`, so other
    // messages in the sample school don't matter.
    expect([unread, feed()].map(ids => both.filter(id => ids.includes(id)))).toEqual([expected, expected])
    await operator.call('pushMsg')
    expect(sentTo('user-parent')[0]!.body).toContain(`You have ${counted(unreadMessages(notices), 'unread message')}.`)
  }
  await agree(...both)
  // Hiding the class takes its message from the feed and from the unread notices alike; showing it
  // again brings both back, so nothing may be deleted for good meanwhile.
  for (const hideClass of [true, false]) {
    await change(rolls => rolls.change(_id, { hideClass }))
    await agree(...(hideClass ? ['to-the-school'] : both))
  }
})

describe('what people got stays theirs, and what comes after they left does not', () => {
  test('when a child moves', async () => {
    const [from, to] = [classNamed('5')._id, classNamed('5', 'B')._id]
    await publish('before-the-move', toClass(from))
    const feed = await feedOf('parent')
    const before = feed()
    const ishaan = student('Ishaan Krishnan')
    // Leaving and joining happen in one change, so no state is stored in which the child has no
    // class.
    await change(rolls => [rolls.leave(from, ishaan._id), rolls.join(to, ishaan)])
    await publish('after-the-move', toClass(from))
    expect(feed()).toEqual(expect.arrayContaining(before))
    expect(feed()).not.toContain('after-the-move')
    // Has no expectation of its own: `messageFor` would throw, and fail the test, if the parent
    // could no longer read the message.
    await (await as('parent')).call('updWhoRead', { id: 'user-parent', mid: 'before-the-move' })
  })

  test('when a child leaves the school', async () => {
    await publish('before-leaving', toSchool)
    const feed = await feedOf('student')
    const before = feed()
    const [idSelected = ''] = listsOf('student').stdlistKey!
    // The office notes it a week late.
    await (await as('principal')).call('exitStd', { idSelected, lastDate: dateOf(addDays(today(), -7)) })
    await publish('after-leaving', toSchool)
    expect(feed()).toContain('before-leaving')
    // With a last day a week ago, some messages may go, but at least half must stay. The next line
    // makes sure that none is added.
    expect(feed().length).toBeGreaterThan(before.length / 2)
    expect(before).toEqual(expect.arrayContaining(feed()))
    const { call } = await as('student')
    // The two refusals have different causes. What came after leaving can't be read, so
    // `messageFor` stops it; what came before can be read, but `mayAnswer` says no.
    await expect(call('addComment', { parent: 'after-leaving', comment: 'Hi' })).rejects.toThrow('no longer exists')
    await expect(call('addComment', { parent: 'before-leaving', comment: 'Hi' })).rejects.toThrow('left the school')
    // A message sent to the former student by id, after the exit, can still be answered.
    await publish('certificate', { msgFor: 'Admin3', msgStudent: [store.need(Students, idSelected).studentID] })
    await call('addComment', { parent: 'certificate', comment: 'We will fetch it.' })
  })

  test('when the classes are closed', async () => {
    // Meant for teachers alone, so the two feeds compared below don't rest on messages to families
    // only.
    await publish('to-teachers', { ...toClass(classNamed('5')._id), stdTeachMsg: ['Teachers'] })
    const feeds = [await feedOf('parent'), await feedOf('teacher')]
    const before = feeds.map(feed => feed())
    await change(rolls => {
      for (const { _id } of store.find(Classes, { schoolID: 'GRN' })) rolls.change(_id, { status: false })
    })
    expect(feeds.map(feed => feed())).toEqual(before)
  })
})

test('notices go after a month, read or not, without anybody losing a message', async () => {
  const feeds = await Promise.all(['parent', 'student', 'teacher'].map(person => feedOf(person)))
  const [before, reminder] = [feeds.map(feed => feed()), 'pay-the-bus']
  // 40 days back is beyond the 30 that notices are kept, while a `tdate` 3 days ahead must save
  // the reminder although its timestamp is just as old.
  const [timestamp, tdate] = [-40, 3].map(days => momentOn(addDays(today(), days))) as [Date, Date]
  await store.change(() => {
    const [notice] = store.find(Notices, { userId: 'user-parent' })
    store.put(Notices, { ...notice!, _id: reminder, data: { post: { msg: '', tdate } } })
    // Backdates the notices that exist by now, the reminder included. The message published next
    // is left out of this on purpose: its notices must survive.
    for (const { _id } of store.find(Notices)) store.update(Notices, _id, { set: { timestamp } })
  })
  await publish('today', toSchool)
  const ofMessages = () => store.count(Notices, { courier: 'inAppMsg' })
  const [all, fresh] = [ofMessages(), store.count(Notices, { 'data.post.msgid': 'today' })]
  await forgetNotices(store)
  expect(store.get(Notices, reminder)).toBeDefined()
  expect(store.count(Notices, { 'data.post.msgid': 'today' })).toBe(fresh)
  // Not zero, because `forgetNotices` spares what `provesPresence` still needs. Of 200 old
  // notices, fewer than 20 may remain.
  expect(ofMessages() - fresh).toBeLessThan((all - fresh) / 10)
  // Without the message added meanwhile, the feeds are as before: deleting a notice takes no
  // message away.
  expect(feeds.map(feed => feed().filter(id => id !== 'today'))).toEqual(before)
})
