/*
 * Runs messages, comments, approvals and office requests through one sample school and checks who
 * is told what, both in stored notices and in the letters sent. Two helpers do the usual work: a
 * message or comment is entered by its writer, lands in the waiting list and is published by the
 * principal. The tests share one store and run in order. Later ones lean on what earlier ones left
 * behind, such as the message 'lunch', so a setting that a test changes for its own purpose has to
 * be put back.
 */
import { expect, test } from 'vitest'
import { OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { actingLine } from '../../contract/messages/audiences.ts'
import { Notices, PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sampleSchool } from '../testing.ts'

/**
 * Created once and not reset between tests, so message ids must differ throughout, and a test that
 * counts notices or letters takes the number beforehand.
 */
const { store, as, sentTo, listsOf, classNamed } = sampleSchool()

/** Who has been told of a message that the teacher of 5 A has sent, and what. */
const toldOf = (message: string) =>
  Object.fromEntries(
    store.find(Notices, { 'data.post.msgid': message }).map(each => [each.userId.slice(5), each.data.post!.msg]),
  )

/**
 * Enters a message as the teacher of 5 A and has the principal publish it at once, so that on
 * return its notices can be looked up by the id given.
 */
async function write(_id: string, audience: Partial<Message>) {
  const [teacher, principal] = [await as('teacher'), await as('principal')]
  const appr = classNamed('5')._id
  // The sender line is built from the teacher's own list entry for the class, so this helper works
  // for a class that she teaches and no other.
  const line = listsOf('teacher').classtlist!.find(each => each.id === appr)!
  const from = { school: 'GRN', msgRole: 'Teacher', msgFrom: `from ${actingLine('Teacher', line)}`, appr }
  // The audience is spread last and may therefore override the subject or the text. Unless it
  // does, notices call the message 'The trip'.
  await teacher.insert('MessagesTemp', { _id, ...from, msgSubject: 'The trip', message: 'Hello', ...audience })
  await principal.call('addMessages', _id, new Date())
}

/**
 * Posts a comment and publishes it as the principal. The waiting comment is found again by its
 * text, so no other waiting comment may have the same words.
 */
async function comment(username: string, parent: string, comment: string) {
  await (await as(username)).call('addComment', { parent, comment })
  const principal = await as('principal')
  // The subscription has to come first: the comment is looked up among what the principal holds,
  // not in the store.
  principal.subscribe('messagesApproveNew')
  await principal.call('addMessages', principal.holds('MessagesTemp').find(each => each.comment === comment)!._id, '')
}

// The parent asks, the teacher answers, and each is told of the other's words. In the lookup the
// first five characters of a user id are cut off, so 'user-parent2' is read as parent2.
test('a question is told to who wrote the message, and the answer to who has asked', async () => {
  await write('trip', { msgFor: 'Class', msgClass: [classNamed('5')._id], stdTeachMsg: ['Students'] })
  expect(toldOf('trip')).toMatchObject({ parent: expect.stringContaining('The trip') })
  // The number of families not signed in may be anything from 20 to 29, so small changes to the
  // sample data don't break the test.
  expect(toldOf('trip').teacher).toMatch(/^Nobody is signed in for 2\d of 25 students in 5-A, .*: The trip$/)
  await comment('parent', 'trip', 'When do they come back?')
  // The lookup keeps one text for each user, the last one found. That the older note still stands
  // beside this one is checked in a test of its own below.
  expect(toldOf('trip').teacher).toBe('New comment on: The trip')
  expect(toldOf('trip').parent).not.toContain('New comment')
  await comment('teacher', 'trip', 'At four.')
  expect(toldOf('trip').parent).toBe('New comment on: The trip')
  // The second parent got the message too but has asked nothing, so the answer is no news for that
  // account.
  expect(toldOf('trip').parent2).not.toContain('New comment')

  // Deleting the message clears the notices that carry its id. The parent who had commented gets a
  // new one, which doesn't carry that id and is therefore searched for by user.
  await (await as('teacher')).call('msgdel1', { id: 'trip', userl: '' })
  expect(toldOf('trip')).toEqual({})
  expect(store.find(Notices, { userId: 'user-parent' }).map(each => each.data.post!.msg)).toContain(
    'The trip: deleted by its writer, and with it your comment “When do they come back?”',
  )
})

test('who writes to somebody for whom nobody is signed in is told so', async () => {
  // Two children are addressed, and the note names just Chetan, whose family has no account. For
  // Ishaan somebody is signed in.
  await write('lunch', { msgFor: 'Student', msgStudent: ['S1001', 'S1297'], msgFor1: ['Ishaan', 'Chetan'] })
  await write('staff', { msgFor: 'Teacher', msgTeacher: ['E104'], msgFor1: ['Asha'] })
  // The message to a colleague leaves no notice under its id, so no note about missing accounts
  // either.
  expect(toldOf('staff')).toEqual({})
  expect(toldOf('lunch').teacher).toBe('Nobody is signed in for Chetan, so this doesn’t reach them: The trip')
})

// While the class is hidden its families can't be expected to read anything, so a note that they
// aren't signed in would mislead the teacher.
test('of a class that is hidden from its families, nobody is said not to be signed in', async () => {
  const { _id } = classNamed('5')
  const hide = async (hideClass: boolean) => (await as('principal')).update('Classyear', _id, { set: { hideClass } })
  await hide(true)
  await write('early', { msgFor: 'Class', msgClass: [_id], stdTeachMsg: ['Students'] })
  // Shown again before the check, so that a failing expectation doesn't leave the class hidden for
  // the tests that follow.
  await hide(false)
  expect(toldOf('early')).toEqual({})
})

// Continues with 'lunch' from above, on which the teacher already has the note about Chetan.
test('a comment doesn’t take away the note for whom nobody has signed in', async () => {
  await comment('parent', 'lunch', 'Thank you')
  // Read straight from the store, because the lookup by user would show one of the two notices.
  // Sorting makes the comparison independent of their order.
  const told = store.find(Notices, { userId: 'user-teacher', 'data.post.msgid': 'lunch' })
  expect(told.map(each => each.data.post!.msg).sort()).toEqual([
    'New comment on: The trip',
    'Nobody is signed in for Chetan, so this doesn’t reach them: The trip',
  ])
})

test('who approves a message hears that it waits, for as long as it does', async () => {
  const teacher = await as('teacher')
  // A function, since the notices are counted three times: before the comment, while it waits and
  // after its approval.
  const waiting = () => teacher.holds(Notices).filter(each => each.data.post!.msg.includes('waits for your approval'))
  const before = waiting().length
  // Called directly and not through the helper, which would approve the comment at once and end
  // the waiting.
  await (await as('parent')).call('addComment', { parent: 'lunch', comment: 'He has it' })
  // The newest letter comes first, so index 0 is the one that this comment has caused.
  expect([waiting().length - before, sentTo('user-teacher')[0]!.body]).toEqual([
    1,
    expect.stringMatching(/^What Deepa Krishnan has written waits for your approval: /),
  ])
  // Here the teacher approves, not the principal: the comment is on a message of her own class.
  const { _id } = store.first(WaitingMessages, { comment: 'He has it' })!
  await teacher.call('addMessages', _id, '')
  // With the approval the notice is gone, and the count is back at its old value. A letter can't
  // be called back and stays.
  expect(waiting()).toHaveLength(before)
  // She has read it.
  expect(sentTo('user-teacher')[0]!.body).toMatch(/waits for your approval/)

  // What she writes herself, she approves.
  const told = sentTo('user-principal').length
  // The teacher's own comment waits for herself. The principal's letters are counted before and
  // after, so a letter of whatever wording to the principal would fail the test.
  await teacher.call('addComment', { parent: 'lunch', comment: 'Thank you' })
  expect(sentTo('user-principal')).toHaveLength(told)
  expect(sentTo('user-teacher')[0]!.body).toMatch(/^What you have written waits for your approval: /)
})

// The note about families without access comes with the first message to the class and isn't
// repeated on the next one.
test('who writes to a class hears once whom its messages don’t reach', async () => {
  // Written one after the other, because the second must find the first already published.
  for (const id of ['monday', 'tuesday'])
    await write(id, { msgFor: 'Class', msgClass: [classNamed('5')._id], stdTeachMsg: ['Students'] })
  expect([toldOf('monday').teacher, toldOf('tuesday').teacher]).toEqual([
    expect.stringMatching(/ in 5-A, so messages like this don’t reach them: The trip$/),
    undefined,
  ])
})

// Takes one comment through refusal, sending again, a second refusal, publication and removal, and
// reads after the steps what its writer has been told.
test('a parent whose comment is refused or taken down reads that it was hers, until it is published after all', async () => {
  await write('consent', { msgFor: 'Class', msgClass: [classNamed('5')._id], stdTeachMsg: ['Students'] })
  const [parent, principal] = [await as('parent'), await as('principal')]
  // Texts that don't quote the comment become an empty list and drop out, so the result holds just
  // the notices about this comment.
  const told = () =>
    parent.holds(Notices).flatMap(({ data }) => (data.post!.msg.includes('Is it far?') ? data.post!.msg : []))
  await parent.call('addComment', { parent: 'consent', comment: 'Is it far?' })
  const { _id } = store.first(WaitingMessages, { comment: 'Is it far?' })!
  // A refusal takes two steps: the status is set on the waiting comment, then the call tells its
  // writer.
  const refuse = async () => {
    await principal.update(WaitingMessages, _id, { set: { status: 'Rejected', statusDesc: 'Reason: See above by:x' } })
    await principal.call('rMsgNotify', _id, 'See above')
  }
  await refuse()
  // The notice ends with the bare reason 'See above'. Neither 'Reason:' nor 'by:x' from the stored
  // description appears in it.
  expect(told()).toEqual(['Not approved: comment “Is it far?” on The trip. See above'])
  // Removing the status puts the comment back among those waiting, which also withdraws the notice
  // of its refusal.
  const sendAgain = () => parent.update(WaitingMessages, _id, { unset: ['status', 'statusDesc'] })
  await sendAgain()
  expect(told()).toEqual([])
  await refuse()
  await sendAgain()
  // The approver is asked anew after a comment was refused and sent again, with its words and the
  // title of the message.
  expect(sentTo('user-teacher')[0]!.body).toMatch(/waits for your approval: comment “Is it far\?” on The trip$/)
  await principal.call('addMessages', _id, '')
  expect(told()).toEqual([])
  // The published comment has kept the id that it had while waiting, so the same id takes it down.
  await principal.call('msgdel1', { id: _id, userl: '' })
  expect(told()).toEqual(['Taken down by the school: comment “Is it far?” on The trip'])
})

// Covers three kinds of class: one that a child joins in five days, one without students, and one
// whose single future student has nobody signed in.
test('a message to a class reaches the families of those who are to come, and its writer hears where nobody is', async () => {
  const { _id } = classNamed('5', 'B')
  const soon = { doj: dateOf(addDays(today(), 5)) }
  // The groups and the places in them are made in one change. A group's id is put together from
  // school, year and name, as in 'GRN-2041-Next'.
  await store.change(() =>
    changeMembership(store, rolls => {
      const group = { schoolID: 'GRN', year: '2041', section: '', typeOfClass: 'Other' }
      rolls.create({ ...group, class1: 'Robotics' })
      rolls.create({ ...group, class1: 'Next' })
      rolls.join(_id, store.need(Students, 'GRN-S1001'), soon)
      rolls.join('GRN-2041-Next', store.need(Students, 'GRN-S1297'), soon)
    }),
  )
  const principal = await as('principal')
  const from = { school: 'GRN', msgRole: 'SchoolAdmin', msgFrom: 'from Admin', appr: 'GRN', msgFor: 'Admin1' }
  // Sends as the school's administration and uses the id as subject too, so that each notice can
  // be recognised by its title.
  const send = async (id: string, ...msgClass: string[]) => {
    const to = { msgClass, stdTeachMsg: ['Students'], msgSubject: id, message: '.' }
    await principal.insert('MessagesTemp', { _id: id, ...from, ...to })
    await principal.call('addMessages', id, new Date())
  }
  await send('Monday at ten', _id)
  expect(toldOf('Monday at ten').parent).toContain('Monday at ten')
  const parent = await as('parent')
  parent.subscribe('messagesID', 'Monday at ten')
  // Being told isn't enough: the parent must also be able to open the message, although the child
  // isn't in the class yet.
  expect(parent.holds(PublishedMessages)).toHaveLength(1)
  await send('Robots', 'GRN-2041-Robotics')
  expect(toldOf('Robots').principal).toMatch('No student is in Robotics')
  await send('Books', 'GRN-2041-Next')
  // Chetan joins in five days and already counts as a student of the group, hence 1 of 1.
  expect(toldOf('Books').principal).toMatch('Nobody is signed in for 1 of 1 students in Next')
})

// A second parent is given another child, comments on a message about it and then loses that child
// again.
test('who has lost the access to a child has no private news of it any more, nor of answers to what can’t be read', async () => {
  const role = store.first(RoleRecords, { userId: 'user-parent2' })!
  // Replaces the whole list of children and doesn't add to it, so a child that is left out is
  // taken away.
  const give = (...parentOf: string[]) =>
    store.change(() => assignRoles(store, { ...role, alist: undefined, parentOf, oDate: new Date() }))
  const zoya = role.parentOf![0]!
  await give(zoya, 'S1004')
  await write('private', { msgFor: 'Student', msgStudent: ['S1004'], msgFor1: ['Kabir'] })
  // This message concerns both children, so it must outlast the loss of one of them.
  await write('both', { msgFor: 'Student', msgStudent: [zoya, 'S1004'], msgFor1: ['Zoya', 'Kabir'] })
  await comment('parent2', 'private', 'Who saw it?')
  // From here on she has Zoya alone. The notice about Kabir disappears, while the one that also
  // concerns Zoya stays.
  await give(zoya)
  expect([toldOf('private').parent2, toldOf('both').parent2]).toEqual([undefined, expect.any(String)])
  // An answer normally goes to whoever has asked, as in the first test. She can no longer read the
  // message, so she hears nothing of it.
  await comment('teacher', 'private', 'I did.')
  expect(toldOf('private').parent2).toBeUndefined()
})

// The newcomer asks for access, the principal completes the request, and the notice names the
// outcome and the kind of request.
test('who asks a school for access hears of its answer', async () => {
  const [newcomer, principal] = [await as('newcomer'), await as('principal')]
  const who = { creationId: 'user-newcomer', creationBy: 'newcomer', creationDate: new Date() }
  const asked = {
    schk: true,
    preqStudentName: 'Tara',
    preqStudentClass: '5',
    preqStudentParent: 'Mira',
    preqStudentContact: '9845012345',
  }
  await newcomer.call('accessOne', { schoolID: 'GRN', optionType: 'opt3', accessType: 'opt1', ...asked, ...who })
  // Sorted by date, newest first, so that an earlier request of the same user isn't picked up
  // instead.
  const request = store.first(OfficeRequests, { creationId: 'user-newcomer' }, { sort: { creationDate: -1 } })!
  await principal.update('WrkFlw', request._id, { set: { rst: 'Completed', rcom: 'Welcome' } })
  expect(newcomer.holds('Notifications').map(each => each.data.post!.msg)).toContain(
    'Your request has been answered: Completed (Change Access to App - Request)',
  )
})

// The family changes its request twice after the office has asked back. Each time the words that
// stood before must survive in the office's comment.
test('an answer of the office keeps the words that it answered, and the office hears of what is added and replaced', async () => {
  const [parent, principal] = [await as('parent'), await as('principal')]
  const id = 'GRN-request-6'
  const words = store.need(OfficeRequests, id).oreq!
  const told = () =>
    sentTo('user-principal').filter(each => each.body.includes('Deepa Krishnan has changed a request')).length
  await principal.update(OfficeRequests, id, { set: { rst: 'Clarification', rcom: 'From when?' } })
  // The first round adds to the original words, the second replaces everything. The index is the
  // number of letters sent before, so 1 is expected after round 0 and 2 after round 1.
  for (const [count, oreq] of [`${words}<p>From Monday.</p>`, 'No fees at all?'].entries()) {
    // Read before the update, which overwrites these words in the request itself.
    const { oreq: answered } = store.need(OfficeRequests, id)
    await parent.update(OfficeRequests, id, { set: { oreq } })
    expect([told(), store.need(OfficeRequests, id).rcom]).toEqual([count + 1, expect.stringContaining(answered!)])
  }
  // The office's own question stays in front, and the family's former words follow it.
  expect(store.need(OfficeRequests, id).rcom).toMatch(/^From when\?.*had said:/)
})

// Each row gives the audience, the commenter, the message and the expected readers. The same
// message to two children has different readers: a parent's comment reaches that parent's own
// child, a teacher's comment both families.
test.each<[string, string, Partial<Message>, string]>([
  ['class', 'parent', { msgFor: 'Class', msgClass: ['5-A'] }, 'all families and teachers of Class 5 A'],
  [
    'class, without its families',
    'teacher',
    { msgFor: 'Class', msgClass: ['5-A'], stdTeachMsg: ['Teachers'] },
    'all teachers of Class 5 A',
  ],
  ['child', 'parent', { msgFor: 'Student', msgStudent: ['S1001'] }, 'the school, this child and its parents'],
  [
    'few children',
    'parent',
    { msgFor: 'Student', msgStudent: ['S1001', 'S1004'] },
    'the school, this child and its parents',
  ],
  [
    'few children',
    'teacher',
    { msgFor: 'Student', msgStudent: ['S1001', 'S1004'] },
    'the school and the families of all 2 students',
  ],
])('who approves a comment on a message to a %s by a %s reads who will read it', async (to, who, audience, readers) => {
  const id = `readers ${who} ${to}`
  // The '5-A' in the table stands for the id of the class, which is looked up here. Rows about
  // students have no class, and the value stays undefined.
  const msgClass = audience.msgClass && [classNamed('5')._id]
  // The audience of the row follows the defaults, so the row for teachers alone can narrow them.
  // The id of the class comes last and replaces the table's value.
  await write(id, { stdTeachMsg: ['Students', 'Teachers'], msgFor1: ['Class 5 A'], ...audience, msgClass })
  await (await as(who)).call('addComment', { parent: id, comment: 'He was up all night' })
  const principal = await as('principal')
  principal.subscribe('messagesApproveNew')
  // Read while the comment still waits, since the approver needs to know the readers before
  // publishing it.
  expect(principal.holds(WaitingMessages).find(each => each.parent === id)?.readers).toBe(readers)
})

test('whoever comments on a message to a teacher who has left doesn’t read that she gets it', async () => {
  const { _id, msgTeacher } = store.first(PublishedMessages, { msgSubject: 'Ishaan’s glasses' })!
  const parent = await as('parent')
  parent.subscribe('messagesID', _id)
  // Read anew on each call, because the published text changes when the teacher's status does.
  const readers = () => parent.holds(PublishedMessages)[0]!.readers
  // Writes past the usual rules, as the test needs nothing but the changed status.
  const works = (status: boolean) =>
    store.change(() => store.withoutRules.update(Employees, `GRN-${msgTeacher![0]}`, { set: { status } }))
  expect(readers()).toBe('Deepa Krishnan, Asha Sundaram(E104) and the school’s management')
  await works(false)
  expect(readers()).toBe('Deepa Krishnan and the school’s management')
  // She works here again for the tests that follow.
  await works(true)
})

// A single teacher is named, as the test above shows. Here the names give way to their number, so
// that the line stays readable.
test('whoever comments on a message to the whole staff reads how many get it, not all their names', async () => {
  const staff = store.find(Employees, { schoolID: 'GRN', status: true })
  const to = { msgTeacher: staff.map(each => each.teacherID), msgFor1: staff.map(each => each.teacherName) }
  // A copy of an existing message under a new id, which brings along the fields that this test
  // doesn't care about.
  const message = { ...store.need(PublishedMessages, 'GRN-message-1'), _id: 'to all', msgSchool: undefined }
  await store.change(() =>
    store.put(PublishedMessages, { ...message, msgFor: 'Admin2', stdTeachMsg: undefined, ...to }),
  )
  const teacher = await as('teacher')
  teacher.subscribe('messagesID', 'to all')
  expect(teacher.holds(PublishedMessages)[0]!.readers).toMatch(
    new RegExp(`, ${staff.length} employees and the school’s management$`),
  )
})

test('a family knows who lets its message through before the teacher has it', async () => {
  const [parent, principal] = [await as('parent'), await as('principal')]
  const { _id } = classNamed('5')
  // Asked while approval is switched on. The names are compared further down, after the switch has
  // been tried in both positions.
  const names = await parent.call('approversOf', _id)
  await principal.update(Schools, 'GRN', { set: { msgApprove: false } })
  // Without approval at the school nobody stands between family and teacher, so the list is empty.
  expect(await parent.call('approversOf', _id)).toEqual([])
  await principal.update(Schools, 'GRN', { set: { msgApprove: true } })
  expect(names).toEqual(['Asha Sundaram'])
  parent.subscribe('messagesApproveNew')
  // A message that already waits shows its sender the same names as the call gave beforehand.
  expect(parent.holds(WaitingMessages).find(each => each.appr === _id)?.approvers).toEqual(names)
})

test('no file of a message stands elsewhere, where it could be exchanged after the approval', async () => {
  const attachURL = [{ src: 'https://elsewhere.example/plan.pdf', filename: 'plan.pdf' }]
  const toClass = { msgFor: 'Class', msgClass: [classNamed('5')._id], attachURL } as Partial<Message>
  // The helper waits for both entering and publishing, so a refusal at either step arrives here.
  await expect(write('outside', toClass)).rejects.toThrow('A file is not stored at the school')
})
