/*
 * Checks who may write, approve, publish, correct and take down messages, by letting people of one
 * sample school act on its store. A message is inserted into `MessagesTemp` and waits there until
 * `addMessages` publishes it; where the school's `msgApprove` is off, the insert publishes it at
 * once. The store is shared by all tests, so what one changes in roles or settings is there for
 * the next, unless it is put back.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { actingLine } from '../../contract/messages/audiences.ts'
import { PublishedMessages, WaitingMessages } from '../../contract/messages/kinds.ts'
import type { Message } from '../../contract/messages/message.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { assignRoles } from '../accounts/roleLists.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { sampleYear } from '../sample/year.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, listsOf, classNamed, sentTo } = sampleSchool()

/** A message as somebody would write it in their first class. */
function writtenBy(username: string, msgRole: 'Parent' | 'Teacher', msgFor: string) {
  // Classes that somebody belongs to through a child and classes that somebody teaches are in
  // separate lists, so the role decides which one to search. The user needs a class there whose id
  // ends in '-5-A'.
  const { classlist, classtlist } = listsOf(username)
  const of = (msgRole === 'Parent' ? classlist : classtlist)!.find(each => each.id.endsWith('-5-A'))!
  // `appr` says where the message waits for approval: for 'Mgmt' that is the school, 'GRN', and
  // for 'Teacher' or 'Class' the id of the class.
  const appr = msgFor === 'Mgmt' ? 'GRN' : of.id
  return { school: 'GRN', msgRole, msgFor, msgFrom: `from ${actingLine(msgRole, of)}`, appr, message: 'Hello' }
}

test.each<[string, Partial<Message>]>([
  ['Mgmt', { msgSchool: 'GRN', stdTeachMsg: ['Students'] }],
  ['Mgmt', { msgClass: [`GRN-${sampleYear().year}-8-A`], stdTeachMsg: ['Students'] }],
  ['Mgmt', { msgStudent: ['S1004'] }],
  ['Mgmt', { msgTeacher: ['E104'] }],
  ['Teacher', { msgSchool: 'GRN', stdTeachMsg: ['Students'] }],
  ['Teacher', { msgStudent: ['S1001'] }],
])('a parent’s message for %s can’t carry %j', async (msgFor, more) => {
  const parent = await as('parent')
  const message = writtenBy('parent', 'Parent', msgFor)
  // The plain message has to pass first. That shows that the refusal after it is due to the added
  // addressees and not to the message itself.
  await parent.insert('MessagesTemp', message)
  await expect(parent.insert('MessagesTemp', { ...message, ...more })).rejects.toThrow('not authorised')
})

test('of two classes with one name, the writer’s line says which year is meant', async () => {
  const year = `${Number(sampleYear().year) + 1}`
  const { _id: appr } = await store.change(() =>
    changeMembership(store, rolls => {
      const next = rolls.create({ schoolID: 'GRN', typeOfClass: 'Main', class1: '5', section: 'A', year })
      // The same teacher now teaches two classes called 5-A, one in each year, so the name alone
      // no longer tells them apart.
      rolls.employ(next._id, store.need(Employees, listsOf('teacher').empIdf!), { headTeacher: 'Teacher' })
      return next
    }),
  )
  const message = { ...writtenBy('teacher', 'Teacher', 'Class'), appr, msgClass: [appr] }
  const written = async (msgFrom: string) => (await as('teacher')).insert('MessagesTemp', { ...message, msgFrom })
  // The line without a year is refused although `appr` and `msgClass` give the new class by its
  // id. With the year added, the same message goes through.
  await expect(written('from Teacher of 5-A')).rejects.toThrow('not authorised')
  await written(`from Teacher of 5-A (${year})`)
})

test('a message that waits never takes the place of a published one', async () => {
  const teacher = await as('teacher')
  // Under an id such as clients make: the sample's are composed ones, which no teacher may even insert.
  const published = await store.change(() =>
    store.put(PublishedMessages, { ...store.need(PublishedMessages, 'GRN-message-1'), _id: 'toAll' }),
  )
  // The insert under the id of a published message is accepted; it is the publishing that has to
  // fail.
  await teacher.insert('MessagesTemp', { ...writtenBy('teacher', 'Teacher', 'Class'), _id: published._id })
  await expect(teacher.call('addMessages', published._id, 'user-teacher')).rejects.toThrow('Another message')
  // `toBe` asks for the very same object, so even an equal copy put in its place would fail here.
  expect(store.get(PublishedMessages, published._id)).toBe(published)
})

// An empty last column marks the row that must be refused. For 'Class' the column is no more than
// that mark, since the test looks up the id of the class itself.
test.each([
  ['the management, in a class that is not its own', 'leaves', { seniorMgmt: true }, 'Class', 'GRN-5-A'],
  ['who approves all messages', 'leaves', { superApprover: true }, 'Admin', 'GRN'],
  ['nobody else on the staff', 'leaves', {}, 'Class', ''],
])('for the school writes %s', async (_, username, flags, msgFor, appr) => {
  const role = store.first(RoleRecords, { userId: `user-${username}` })!
  await store.change(() => assignRoles(store, { ...role, ...flags }))
  const classId = classNamed('5')._id
  const to = msgFor === 'Class' ? { appr: classId, msgClass: [classId] } : { appr, msgSchool: 'GRN' }
  // The promise is kept without waiting for it, so that the lines below can either wait for it or
  // expect it to be rejected.
  const written = (await as(username)).insert('MessagesTemp', {
    school: 'GRN',
    msgRole: 'SchoolAdmin',
    msgFrom: 'Admin',
    msgFor,
    message: 'Hello',
    ...to,
  })
  if (appr) await written
  else await expect(written).rejects.toThrow('not authorised')
  // All rows use the same account, so the flags of one must be gone before the next begins.
  // Otherwise the last row, which adds none, could pass for the wrong reason.
  await store.change(() => assignRoles(store, role))
})

test('no message waits where nobody can reach it', async () => {
  const parent = await as('parent')
  const message = { ...writtenBy('parent', 'Parent', 'Mgmt'), message: 'May we visit?' }
  const approver = store.first(RoleRecords, { userId: 'user-principal' })!
  // Without this flag on the principal nobody is left who approves what waits under 'GRN', and the
  // insert is refused instead of leaving a message that nobody sees.
  await store.change(() => assignRoles(store, { ...approver, superApprover: false }))
  await expect(parent.insert('MessagesTemp', message)).rejects.toThrow('Nobody approves these messages')
  const { userId } = store.first(RoleRecords, { userId: 'user-leaves' })!
  const role = store.first(RoleRecords, { userId })!
  // One approver named for 'GRN' is enough: the same message, unchanged, is now accepted.
  await store.change(() => assignRoles(store, { ...role, primaryApprover: true, primaryApproverOf: ['GRN'] }))
  await parent.insert('MessagesTemp', message)
  const office = await as('leaves')
  office.subscribe('messagesApproveNew')
  expect(office.holds('MessagesTemp').map(each => each.message)).toContain('May we visit?')
  await store.change(() => {
    assignRoles(store, role)
    assignRoles(store, approver)
  })
})

test('where the school wants no approval, a message is published as it is sent', async () => {
  await store.change(() => store.update(Schools, 'GRN', { set: { msgApprove: false } }))
  await (await as('teacher')).insert('MessagesTemp', {
    ...writtenBy('teacher', 'Teacher', 'Class'),
    message: 'At once',
    msgClass: [classNamed('5')._id],
  })
  // Approval is put back ahead of the checks, so that a failing check doesn't leave it off for the
  // tests that follow.
  await store.change(() => store.update(Schools, 'GRN', { set: { msgApprove: true } }))
  expect(store.count(PublishedMessages, { message: 'At once' })).toBe(1)
  expect(store.count(WaitingMessages, { message: 'At once' })).toBe(0)
})

test('where approval is switched off, what has waited still does, and what was refused is published once it is sent again', async () => {
  const [teacher, principal] = [await as('teacher'), await as('principal')]
  const msgClass = [classNamed('5')._id]
  for (const message of ['Waits', 'Refused'])
    await teacher.insert('MessagesTemp', {
      ...writtenBy('teacher', 'Teacher', 'Class'),
      _id: message,
      message,
      msgClass,
    })
  const refusal = { status: 'Rejected', statusDesc: 'Reason: Too long by:principal' }
  // A refused message stays among the waiting ones with its status set, which is why it can be
  // sent again further down.
  await principal.update('MessagesTemp', 'Refused', { set: refusal })
  // Switching approval off publishes nothing by itself. The message that waits still needs
  // `addMessages`, and the principal gets a letter with the number of those waiting.
  await principal.update('School', 'GRN', { set: { msgApprove: false } })
  expect(store.get(PublishedMessages, 'Waits')).toBeUndefined()
  expect(sentTo('user-principal')[0]!.body).toMatch(/need no approval any more.* \d+ still wait/)
  await principal.call('addMessages', 'Waits', new Date())
  expect(store.get(PublishedMessages, 'Waits')).toBeDefined()
  expect(store.get(PublishedMessages, 'Refused')).toBeUndefined()
  // Taking the status away sends the message again, and as approval is off by now, that publishes
  // it. The check before shows that it had not been published until then.
  await teacher.update('MessagesTemp', 'Refused', { unset: ['status', 'statusDesc'] })
  expect(store.get(PublishedMessages, 'Refused')).toBeDefined()
  await principal.update('School', 'GRN', { set: { msgApprove: true } })
})

test.each(['Meenakshi Rao', 'Principal Meenakshi', 'PRINCIPAL'])('a parent is not announced as %s', async name => {
  const parent = await as('parent')
  // With approval off, the letter goes out before anybody at the school could notice a false name.
  await store.change(() =>
    store.update(Schools, 'GRN', { set: { msgApprove: false, optSklMsgParentClass: true, optSklPStudentInfo: true } }),
  )
  const { contact = [] } = store.need(Students, 'GRN-S1001')
  // The parent sets the name in both places that she can change, the child's contacts and her own
  // profile. Neither may decide how she is announced.
  await parent.update('Student', 'GRN-S1001', { set: { contact: [...contact, { name }] } })
  await parent.update('Users', 'user-parent', { set: { 'profile.userName': name } })
  const msgClass = [classNamed('5')._id]
  await parent.insert('MessagesTemp', {
    ...writtenBy('parent', 'Parent', 'Class'),
    msgClass,
    stdTeachMsg: ['Students'],
    msgSubject: 'No school tomorrow',
  })
  const [letter] = sentTo('user-parent2')
  expect(letter!.body).toContain('No school')
  // The pattern is tied to the start of the subject, where the writer is announced.
  expect(letter!.subject).toMatch(/^Deepa Krishnan/)
  await store.change(() => store.update(Schools, 'GRN', { set: { msgApprove: true } }))
})

test('who approves all messages finds the students of any class to write to, and no more of them than that', async () => {
  const role = store.first(RoleRecords, { userId: 'user-leaves' })!
  await store.change(() => assignRoles(store, { ...role, superApprover: true }))
  const approver = await as('leaves')
  const { _id } = classNamed('5')
  approver.subscribe('classesone', _id)
  const [line] = approver.holds('Classyear').find(each => each._id === _id)!.studentList!
  // The line has to carry what is needed to write to a student, while the field about fees must be
  // left out.
  expect(line).toHaveProperty('studentID')
  expect(line).not.toHaveProperty('feeId')
  await store.change(() => assignRoles(store, role))
})

/** A parent's message to the class, as it waits or is published. */
async function fromParent(_id: string, isPublished = true) {
  await (await as('parent')).insert(WaitingMessages, { _id, ...writtenBy('parent', 'Parent', 'Class') })
  // Without this step the message keeps waiting, as the test of a correction before publishing
  // needs it.
  if (isPublished) await (await as('principal')).call('addMessages', _id, '')
}

test.each(['principal', 'teacher'])(
  '%s takes down what should never have been published, and its writer hears of it',
  async username => {
    await fromParent(`down by ${username}`)
    const id = { id: `down by ${username}`, userl: '' }
    // The student tries while the message is still there, so the refusal is about rights and not
    // about a missing message.
    await expect((await as('student')).call('msgdel1', id)).rejects.toThrow('not authorised')
    await (await as(username)).call('msgdel1', id)
    expect(store.get(PublishedMessages, id.id)).toBeUndefined()
    expect(sentTo('user-parent')[0]!.body).toBe('Taken down by the school: Hello')
  },
)

test('a parent whose words are corrected before they are published reads what she had written', async () => {
  await fromParent('corrected', false)
  await (await as('teacher')).update(WaitingMessages, 'corrected', { set: { message: 'All is well' } })
  // The update has already replaced the words in the message, so the letter is where the parent
  // can still read her own.
  expect(sentTo('user-parent')[0]!.body).toContain('“Hello”')
})

test('who leaves a class approves its messages no longer, the office hears when nobody else does, and a slip is put right', async () => {
  const classId = classNamed('5')._id
  // These are looked up before the flag is cleared. A search by the flag afterwards would find
  // nobody to give it back to.
  const supers = store.find(RoleRecords, { schoolId: 'GRN', superApprover: true })
  const isSuper = (superApprover: boolean) =>
    store.change(() => {
      for (const { _id } of supers) store.update(RoleRecords, _id, { set: { superApprover } })
    })
  await isSuper(false)
  const principal = await as('principal')
  const approves = () => store.first(RoleRecords, { userId: 'user-teacher' })!.primaryApproverOf
  // Closes the class and opens it again: with `status` false the teacher approves for no class,
  // and with true the class is back in her list.
  for (const status of [false, true]) {
    await principal.update(Classes, classId, { set: { status } })
    expect(approves()).toEqual(status ? [classId] : [])
  }
  // Unlike the closing, this ends her part in the class. As no super approver is left either,
  // nobody approves its messages, and the office has to hear of it.
  await principal.call('removeTeacher', 'E104', classId, 'GRN', 'remove')
  expect(approves()).toEqual([])
  const heard = sentTo('user-principal').map(each => each.body)
  expect(heard).toContainEqual(expect.stringContaining('No approver is named for the messages of 5-A.'))
  await isSuper(true)
})

test('with a new school year the office hears which classes have no approver yet', async () => {
  const { _id, currYear } = store.need(Schools, 'GRN')
  const year = `${Number(currYear) + 1}`
  // The class of the coming year has to exist before the school turns to that year, since the turn
  // is what makes the office hear of it.
  await store.change(() => store.put(Classes, { ...classNamed('5'), _id: `GRN-${year}-5-A`, year, studentList: [] }))
  // The year may be undefined because the school's own `currYear`, which is put back at the end,
  // may be unset.
  const turnTo = async (year: string | undefined) =>
    (await as('principal')).update(Schools, _id, { set: { currYear: year } })
  await turnTo(year)
  const told = sentTo('user-principal').map(letter => letter.body)
  expect(told).toContainEqual(expect.stringContaining('No approver is named for the messages of 5-A.'))
  await turnTo(currYear)
})

test('a dismissed teacher reads as a parent neither what she wrote nor what she let through for the school', async () => {
  const { employeeId } = store.first(RoleRecords, { userId: 'user-staffparent' })!
  const written = { school: 'GRN', appr: 'GRN-2026-1-A', msgStudent: ['S1300'], message: 'How is it going?' }
  // Three messages to one student differ in what ties her to them: she wrote the first as a
  // teacher, let the second through, and wrote the third as a parent.
  await store.change(() => {
    store.put(PublishedMessages, { _id: 'as staff', ...written, msgRole: 'Teacher', creationId: 'user-staffparent' })
    store.put(PublishedMessages, { _id: 'let through', ...written, msgRole: 'Parent', apprId: 'user-staffparent' })
    store.put(PublishedMessages, { _id: 'as parent', ...written, msgRole: 'Parent', creationId: 'user-staffparent' })
  })
  const read = async () => {
    const person = await as('staffparent')
    // The subscription comes first, as `holds` shows what it has brought. An id drops out when
    // either of the two fails.
    return ['as staff', 'let through', 'as parent'].filter(
      id => person.subscribe('messagesID', id) && person.holds(PublishedMessages).some(each => each._id === id),
    )
  }
  expect(await read()).toHaveLength(3)
  // The last day is yesterday, so the employment is already over when the messages are read again.
  await (await as('principal')).call('removeEmp', {
    idSelected: `GRN-${employeeId}`,
    lastDate: dateOf(addDays(today(), -1)),
  } as never)
  expect(await read()).toEqual(['as parent'])
})

test('where nothing needs approval, a student can’t flood the phones of the class', async () => {
  const student = await as('student')
  await store.change(() => store.update(Schools, 'GRN', { set: { msgApprove: false } }))
  const { classlist } = listsOf('student')
  const of = classlist!.find(each => each.type === 'Main')!
  const send = () =>
    student.insert(WaitingMessages, {
      school: 'GRN',
      msgRole: 'Student',
      msgFor: 'Class',
      msgClass: [of.id],
      msgFrom: `from ${actingLine('Student', of)}`,
      appr: of.id,
      message: 'lol',
    })
  // Twenty messages in a row go through, with `count` from 0 to 19, and the twenty-first is
  // refused.
  for (let count = 0; count < 20; count++) await send()
  await expect(send()).rejects.toThrow('too often')
})
