/*
 * Checks without a browser what each person may call, write, subscribe to and find. A client's
 * call answers with a result or an error, write with an empty object or an error, and subscribe
 * with true or false, while delivered documents gather in a map under keys such as "school GRN".
 * One server runs for the whole file, so what a test changes stays for those after it. Therefore
 * the search test puts its option back, and the tests that change a password sign in as people
 * whom no other test here uses.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { RollLine } from '../contract/classes/classyear.ts'
import { dayAt } from '../contract/days.ts'
import { keptSecret } from '../contract/fields.ts'
import type { Student } from '../contract/people/student.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { School } from './server.ts'

const school = new School()
beforeAll(() => school.start())
afterAll(() => school.close())

/**
 * Class ids contain the year of the sample data, so they are built from it and not written out.
 */
const { year } = sampleYear()
const own = `GRN-${year}-5-A`
const today = dayAt(new Date())

// Each row gives the person, the method and then its arguments. Where the person is undefined, the
// client connects without signing in.
test.each([
  ['parent', 'absCheck', 'GRN', own, today, 'All Day', 'None'],
  ['parent', 'absRecord', 'GRN', own, today, [], 'All Day', 'None'],
  ['parent', 'clsAbs', `GRN-${year}-12-A`],
  ['parent', 'stdAbs', 'GRN-S1004'],
  ['student', 'stdAbs', 'GRN-S1005'],
  ['parent', 'leaveStudentApply', { studentID: 'GRN-S1004', selectClass: [own] }],
  ['parent', 'approveStudLeave', 'GRN-S1001-leave-after', 'Granted', ''],
  ['parent2', 'addCommentL', 'GRN-S1001-leave-after', 'Really?', ''],
  ['parent2', 'stdLeaveDel', 'GRN-S1001-leave-after', true, ''],
  // Her own child's class, in which she doesn't teach.
  ['staffparent', 'absCheck', 'GRN', `GRN-${year}-4-A`, today, 'All Day', 'None'],
  ['parent', 'search', 'StudentIndex', 'a', {}],
  ['parent', 'stdList', 'GRN'],
  ['teacher', 'clsAbs', `OWN-${year}-5-A`],
  ['own', 'clsAbs', own],
  [undefined, 'userschool'],
  // Of a blocked school.
  ['shut', 'search', 'StudentIndex', 'a', {}],
  ['student', 'createFeeList', 'GRN', 'user-student'],
  ['teacher', 'updStdCurrCls', 'GRN'],
  ['finance', 'calcInventory', 'GRN'],
  ['principal', 'createNotificationListSklOn', 'OWN'],
  ['principal', 'deleteSchool', { schoolId: 'GRN' }],
])('%s may not ask for %s of %s', async (person, method, ...args) => {
  const client = await connectTo(school, person)
  // The error must be marked as refused. One that merely complains about its arguments would not
  // pass, so a row needs arguments that get as far as the check of rights.
  expect((await client.call(method, ...args)).error).toMatchObject({ refused: true })
  client.close()
})

// Rows of input that doesn't fit: objects and lists in place of text, a 31st of February, names
// that are no method. An object whose toString is a number throws when it is turned into text, and
// "constructor" is a name that plain objects inherit, so a careless lookup would find it.
test.each([
  ['absCheckToday', 'GRN', { $ne: '' }, new Date()],
  ['absCheckToday', 'GRN', { toString: 1 }, new Date()],
  ['absCheck', 'GRN', own, [today], 'All Day', 'None'],
  ['absCheck', 'GRN', own, `${year}-02-31`, 'All Day', 'None'],
  // Without its subject it would take the place of any sheet of that day.
  ['absRecord', 'GRN', own, today, [{ _id: 'GRN-S1001', checked: true }]],
  ['changeStd', 'GRN-S1001', 'S1001', own, 'GRN', 'chnage', new Date()],
  ['search', 'StudentIndex', { toString: 1 }, {}],
  ['signIn', { $ne: '' }, 'orbilane'],
  ['upload', 'otherLoad'],
  ['constructor'],
  ['nosuchthing'],
])('%s with %j is an error and no answer', async (method, ...args) => {
  const client = await connectTo(school, 'teacher')
  // toEqual leaves no room for a result beside the error, and the error has to carry a text.
  expect(await client.call(method, ...args)).toEqual({ error: expect.objectContaining({ text: expect.any(String) }) })
  client.close()
})

test('what makes no sense changes nothing, and does not end the server', async () => {
  const visitor = await connectTo(school)
  // The cast gets an object past the type checker where a name belongs.
  expect(await visitor.subscribe({ toString: 1 } as never)).toBe(false)
  expect(await visitor.subscribe('sklweb', { toString: 1 })).toBe(false)
  const operator = await connectTo(school, 'operator')
  // From nothing at all to nearly right: no operation, an id of 5000 characters, an id that is a
  // number, an update without a change. Each must be answered with an error.
  for (const write of [null, 'x', {}, { insert: { _id: 'x'.repeat(5000) } }, { insert: { _id: 7 } }, { update: 'GRN' }])
    expect(await operator.write('schoolopt', write)).toEqual({ error: expect.anything() })
  // The same connection that sent nonsense before can still subscribe and receive, so neither it
  // nor the server was lost.
  expect(await visitor.subscribe('sklweb', 'GRN')).toBe(true)
  expect(visitor.documents.has('school GRN')).toBe(true)
  visitor.close()
  operator.close()
})

test('a password can be guessed a few times, and not by who asks for all at once', async () => {
  const client = await connectTo(school)
  // All thirty are sent before any answer is awaited, so a limit that counted only finished
  // attempts would let them all through.
  const guesses = Array.from({ length: 30 }, (_, number) => client.call('signIn', 'librarian', `guess ${number}`))
  // Of the thirty, 21 are told that the login is wrong: the twenty and the one that came due. The
  // other 9 get a different text.
  const errors = (await Promise.all(guesses)).map(answer => answer.error!.text)
  // Beyond the twenty there is one every ten seconds.
  expect(errors.filter(text => text === 'Login forbidden')).toHaveLength(21)
  // The password that opens finance on the next line is told to wait here. As that sign-in uses
  // the same connection, the limit goes by the name and not by the connection.
  expect((await client.call('signIn', 'librarian', 'orbilane')).error!.text).toContain('wait ten seconds')
  expect(await client.call('signIn', 'finance', 'orbilane')).toEqual({})
  client.close()
})

test('a new password ends what was opened with the old one', async () => {
  const [here, elsewhere] = [await connectTo(school, 'counsellor'), await connectTo(school, 'counsellor')]
  await here.call('forgotPassword', 'counsellor@orbilane.example')
  // The token is taken from the link in the first mail that the school sent to this address.
  const [, token] = school.sentTo('counsellor@orbilane.example')[0]!.body.match(/token=(\S+)/)!
  expect(await here.call('resetPassword', token, 'orbilane')).toEqual({})
  expect(await here.call('userschool')).toEqual({ result: { schl: 'GRN' } })
  // The connection that used the token goes on as the same person, while the other one is no
  // longer served.
  expect((await elsewhere.call('userschool')).error).toMatchObject({ refused: true })
  // Documents delivered earlier are taken back too, not just further calls refused.
  expect([...elsewhere.documents.keys()]).toEqual([])
  here.close()
  elsewhere.close()
})

test('a search tells the staff no more of a student than they may see', async () => {
  const principal = await connectTo(school, 'principal')
  const teacher = await connectTo(school, 'teacher')
  const find = async (text: string) =>
    ((await teacher.call('search', 'StudentIndex', text, {})).result as { hits: Student[] }).hits
  // Switches the option that decides whether teachers see such details of students. It is written
  // by the principal, since the test needs it both on and off.
  const shown = (optSklTeachNoInfo: boolean) =>
    principal.write('school', { update: 'GRN', change: { set: { optSklTeachNoInfo } } })
  await shown(true)
  const [found] = await find('Ishaan Krishnan')
  const driver = await connectTo(school, 'driver')
  const { hits } = (await driver.call('search', 'StudentIndex', '', {})).result as { hits: Student[] }
  // Where his own riders live, a driver has to know.
  const strangers = hits.filter(each => !each.currClasses?.some(of => of.classId === `GRN-${year}-Route1`))
  // Without this check the next one would also pass on an empty list.
  expect(strangers).not.toEqual([])
  // Looks for the quoted field names in the whole text, so a field is found however deep it is
  // nested.
  expect(JSON.stringify(strangers)).not.toMatch(/"(address|offAddress|mailID|allergies)"/)
  driver.close()
  const { mobileNo } = found!.contact![0]!
  expect(await find(mobileNo!)).not.toEqual([])
  await shown(false)
  // The hit alone would tell whose number it is, even if the number were left out of the answer.
  // So a hidden field must not be searchable either.
  expect(await find(mobileNo!)).toEqual([])
  // Puts the option back on for the tests that follow.
  await shown(true)
  teacher.close()
  principal.close()
})

test('nobody writes what is not theirs', async () => {
  const parent = await connectTo(school, 'parent')
  const set = (set: object) => ({ set })
  const refused = { error: expect.objectContaining({ refused: true }) }
  const mine = 'user-parent'
  expect(await parent.write('users', { update: 'user-parent2', change: set({ 'profile.userName': 'X' }) })).toEqual(
    refused,
  )
  // Rights go by field as well as by document: in the own record the school may not be changed,
  // while the name may, as a later write shows.
  expect(await parent.write('users', { update: mine, change: set({ 'profile.schoolID': 'OWN' }) })).toEqual(refused)
  expect(await parent.write('school', { update: 'GRN', change: set({ schoolName: 'X' }) })).toEqual(refused)
  expect(await parent.write('usrrole', { update: 'role-parent', change: set({ admin: true }) })).toEqual(refused)
  expect(await parent.write('users', { update: mine, change: set({ 'profile.userName': 'Deepa K.' }) })).toEqual({})
  // The accepted change has to come back through the documents that the client receives, not just
  // be answered without an error.
  expect(parent.documents.get(`users ${mine}`)).toMatchObject({ profile: { userName: 'Deepa K.' } })
  // The id of a notification starts with its receiver, as in user-parent-GRN-message-1, so the
  // same message has one id for each person.
  const notice = (person: string) => `${person}-GRN-message-1`
  expect(await parent.write('notifications', { update: notice('user-parent2'), change: set({ read: true }) })).toEqual(
    refused,
  )
  // Of the own notification the content is refused, while the mark that it was read is accepted.
  expect(await parent.write('notifications', { update: notice(mine), change: set({ data: {} }) })).toEqual(refused)
  expect(await parent.write('notifications', { update: notice(mine), change: set({ read: true }) })).toEqual({})

  const principal = await connectTo(school, 'principal')
  expect((await principal.write('school', { update: 'OWN', change: set({ schoolName: 'X' }) })).error).toBeDefined()
  parent.close()
  principal.close()
})

test('what is delivered holds no secrets and no other school', async () => {
  const [parent, own] = [await connectTo(school, 'parent'), await connectTo(school, 'own')]
  // These ask for another class, for another child, and for the leave requests of a whole class.
  // Each is turned down with false.
  expect(await parent.subscribe('abscls', `GRN-${year}-12-A`)).toBe(false)
  expect(await parent.subscribe('studentother', 'GRN-S1004', 'Absent', 'Teacher')).toBe(false)
  expect(await parent.subscribe('leaveAppsStudent', 'GRN', 'GRN-S1004')).toBe(false)
  expect(await parent.subscribe('studLvRqsts', 'GRN', `GRN-${year}-5-A`)).toBe(false)
  expect(await parent.subscribe('schools')).toBe(true)
  expect(await parent.subscribe('classes1')).toBe(true)
  const keys = [...parent.documents.keys()]
  // The space after the name matters: without it, keys of collections whose names merely begin
  // with "school" would be counted too.
  expect(keys.filter(key => key.startsWith('school '))).toEqual(['school GRN'])
  expect(keys.filter(key => key.startsWith('classyear ')).every(key => key.startsWith('classyear GRN'))).toBe(true)
  const all = JSON.stringify([...parent.documents.values()])
  // Searching the text of all documents at once also finds these names in nested objects.
  expect(all).not.toMatch(/"(services|pcloudkey|telegramkey|tapikey)"/)
  expect(await own.call('stdList', 'GRN')).toMatchObject({ error: { refused: true } })
  // Who may set a key is told that it is set.
  expect(await own.subscribe('schools')).toBe(true)
  expect(await own.write('school', { update: 'OWN', change: { set: { pcloudkey: 'hidden' } } })).toEqual({})
  // What was just written comes back as the marker keptSecret and not as the value.
  expect(own.documents.get('school OWN')).toMatchObject({ pcloudkey: keptSecret })
  parent.close()
  own.close()
})

// Each row names a person, the end of a class id, the field that is held back and the only child
// for whom it may be filled.
test.each([
  ['parent', 'Route1', 'loc', 'Diya Krishnan'],
  // A teacher, but not of her own child's class.
  ['staffparent', '4-A', 'admissionNo', 'Bhuvan Reddy'],
] as const)('%s sees in %s the %s of the own child only', async (person, name, field, child) => {
  const parent = await connectTo(school, person)
  await parent.subscribe('classes1')
  const { studentList } = parent.documents.get(`classyear GRN-${year}-${name}`) as { studentList: RollLine[] }
  // The whole class must be listed, or the next check would say little. The rows of other children
  // remain, but without the field.
  expect(studentList.length).toBeGreaterThan(5)
  expect(studentList.filter(each => each[field]).map(each => each.studentName)).toEqual([child])
  parent.close()
})

test('only approvers see what waits for approval, and everybody the own messages', async () => {
  // Counts what one person gets to see. The documents stay readable after the client has closed.
  const waiting = async (person: string) => {
    const client = await connectTo(school, person)
    await client.subscribe('messagesApproveNew')
    client.close()
    return [...client.documents.keys()].filter(key => key.startsWith('msgstemp ')).length
  }
  // The sample data fixes these numbers, so a message added there changes them. Promise.all keeps
  // the order of the names, whoever finishes first.
  expect(await Promise.all(['principal', 'teacher', 'parent', 'parent2'].map(waiting))).toEqual([7, 6, 3, 0])
})

test('a dashboard gathers nothing that is about others, whatever it asks for', async () => {
  const parent = await connectTo(school, 'parent2')
  // Here the own class is mixed with a foreign one. The answers to the subscriptions are not
  // looked at, since only what was delivered counts.
  const [others, now] = [`GRN-${year}-8-A`, new Date()]
  await parent.subscribe('eventsAll', [own, others])
  await parent.subscribe('oneononeOpen', now, ['GRN-S1001'], 'GRN-E104')
  await parent.subscribe('oneononeStaffOpen', now, 'GRN-E104')
  await parent.subscribe('todolistdash', 'GRN', 'GRN-E104', now)
  await parent.subscribe('messages', { cls: others, role: 'Teacher', limit: 100 })
  await parent.subscribe('camplistopen')
  parent.close()

  // Gives pairs of key and document for one collection.
  const got = (collection: string) => [...parent.documents].filter(([key]) => key.startsWith(`${collection} `))
  for (const collection of ['oneonone', 'oneononestaff', 'todo', 'teacherother']) expect(got(collection)).toEqual([])
  // Comparing sets demands both things: periods of the own class did arrive, and none of another
  // class did.
  expect(new Set(got('eventtimetable').map(([, period]) => period.eventFor))).toEqual(new Set([own]))
  expect(got('eventlist').filter(([, event]) => (event.eventFor as string[]).includes(others))).toEqual([])
  expect(got('msgs').filter(([, message]) => message.msgFor === 'Mgmt')).toEqual([])
  // Two campaigns arrive, and the target list of each is cut down to a single entry.
  expect(got('campaign').map(([, campaign]) => (campaign.targetList as unknown[]).length)).toEqual([1, 1])
})

test('a new password ends what was opened with the old one, but for the device that changed it', async () => {
  const here = await connectTo(school, 'doctor')
  const elsewhere = await connectTo(school, 'doctor')
  // Unlike the reset by mail, this change asks for the old password. The connection that made it
  // stays signed in, and the other one is ended.
  expect(await here.call('changePassword', 'orbilane', 'another one')).toEqual({})
  expect((await here.call('userschool')).result).toEqual({ schl: 'GRN' })
  expect((await elsewhere.call('userschool')).error).toMatchObject({ refused: true })
  here.close()
  elsewhere.close()
})
