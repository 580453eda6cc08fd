/*
 * Checks who is told about messages and leave requests that wait, as approvers refuse, leave, or
 * are switched on and off. The tests share one sample school and must run in order: the Chickenpox
 * message written in the second still waits in the third, and the roles set in one test hold in
 * the next. Notices are judged by their text, so a change of wording in the server shows up here.
 */
import { beforeAll, expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Notices, WaitingMessages } from '../../contract/messages/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed, listsOf } = sampleSchool()

/**
 * Assumes that a user's notices all have a post; one without it would make the test throw.
 */
const told = (username: string) => store.find(Notices, { userId: `user-${username}` }).map(each => each.data.post!.msg)
const tellsOf = (username: string, what: string) => told(username).some(each => each.includes(what))

/**
 * Starts from the role as it stands now, so earlier changes are kept and only the given fields
 * differ.
 */
const setRole = (username: string, change: object) =>
  store.change(() => assignRoles(store, { ...store.first(RoleRecords, { userId: `user-${username}` })!, ...change }))

// The attendance user plays the office in these tests, and needs admin before the first of them
// runs.
beforeAll(() => setRole('attendance', { admin: true }))

test('who has refused a message hears when it is sent again', async () => {
  const [parent, classId] = [await as('parent'), classNamed('5')._id]
  const from = { school: 'GRN', msgRole: 'Parent', msgFrom: 'from Parent of Ishaan Krishnan in Class 5 A' }
  const message = { msgFor: 'Class', msgClass: [classId], appr: classId, msgSubject: 'Lost cap', message: '.' }
  await parent.insert(WaitingMessages, { _id: 'cap', ...from, ...message })
  const refusal = { status: 'Rejected', statusDesc: 'Reason: Which colour? by:teacher' } as const
  await (await as('teacher')).update(WaitingMessages, 'cap', { set: refusal })
  const asked = () => told('teacher').filter(each => each.includes('waits for your approval: Lost cap')).length
  // None are counted after the refusal, so the one found below can only come from sending again.
  expect(asked()).toBe(0)
  // Taking away status as well as statusDesc is what makes the refused message wait again.
  await parent.update(WaitingMessages, 'cap', { set: { message: 'A red one.' }, unset: ['status', 'statusDesc'] })
  expect(asked()).toBe(1)
  // Removed so that it is not among the messages that wait in the later tests.
  await parent.remove(WaitingMessages, 'cap')
})

test('what families have written and asked for is told to others when the class teacher leaves', async () => {
  const [parent, classId] = [await as('parent'), classNamed('5')._id]
  const from = {
    school: 'GRN',
    msgRole: 'Parent',
    msgFrom: 'from Parent of Ishaan Krishnan in Class 5 A',
    appr: classId,
  }
  const message = { msgFor: 'Class', msgClass: [classId], msgSubject: 'Chickenpox', message: '.' }
  await parent.insert(WaitingMessages, { _id: 'pox', ...from, ...message })
  await parent.call('leaveStudentApply', {
    studentID: 'GRN-S1001',
    selectClass: [classId],
    leaveStartDate: addDays(today(), 1),
    leaveEndDate: addDays(today(), 3),
    leaveNote: 'Chickenpox',
  } as never)
  const news = ['waits for your approval: Chickenpox', 'has asked for leave for Ishaan Krishnan']
  // Gives a pair in the order of news: first the approval, then the leave request.
  const knows = (username: string) => news.map(each => tellsOf(username, each))
  // The principal knows nothing yet, which shows that the news further down comes from the
  // teacher's leaving.
  expect([knows('teacher'), knows('principal')]).toEqual([
    [true, true],
    [false, false],
  ])
  // With yesterday as the last day, the teacher has already left when the call is made.
  await (await as('principal')).call('removeEmp', {
    idSelected: listsOf('teacher').empIdf!,
    lastDate: dateOf(addDays(today(), -1)),
  })
  // The two kinds of news go different ways: the message to the principal, the leave request to
  // the attendance user.
  expect(knows('principal')[0]).toBe(true)
  expect(knows('attendance')[1]).toBe(true)
})

test('the office hears when nobody approves for the whole school any more, and who does so next hears what waits', async () => {
  await setRole('principal', { superApprover: false })
  // at(-1) takes the last notice found, so this one must be the newest the user has.
  expect(told('attendance').at(-1)).toContain('No approver is named for the messages of the whole school')
  // False here, so that the true below is owed to the new role alone.
  expect(tellsOf('attendance', 'Chickenpox')).toBe(false)
  await setRole('attendance', { superApprover: true })
  expect(tellsOf('attendance', 'waits for your approval: Chickenpox')).toBe(true)
})

test('where approval is switched off, each approver hears what is left to her', async () => {
  const { _id: classId } = classNamed('4')
  await setRole('librarian', { primaryApprover: true, primaryApproverOf: [classId] })
  // Counted before approval is switched off, because the notice is expected to name this number.
  const left = store.count(WaitingMessages, { appr: classId, status: { $ne: 'Rejected' } })
  await store.change(() => store.update(Schools, 'GRN', { set: { msgApprove: false } }))
  // Holds with or without waiting messages in the sample: if left is 0, no notice saying “0 still
  // wait for you” may exist.
  expect(tellsOf('librarian', `${left} still wait for you`)).toBe(left > 0)
})

// Builds on the two tests before: approval is still switched off, and the attendance user is still
// superApprover.
test('where messages need no approval, the office is asked for approvers only while some wait', async () => {
  const asked = () => told('attendance').filter(each => each.includes('No approver is named')).length
  const before = asked()
  await setRole('attendance', { superApprover: false })
  // Compared with the count from before, because the third test already caused a notice with the
  // same words.
  expect(asked()).toBe(before + 1)
  await setRole('attendance', { superApprover: true })
  await store.change(() => {
    // Clears the waiting messages past the rules, so the second withdrawal of the role differs
    // from the first only in that nothing waits.
    for (const { _id } of store.find(WaitingMessages)) store.withoutRules.remove(WaitingMessages, _id)
  })
  await setRole('attendance', { superApprover: false })
  // Still one more than at the start: the second withdrawal added no notice.
  expect(asked()).toBe(before + 1)
})
