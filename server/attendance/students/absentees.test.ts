/*
 * Runs roll calls for students against a sample school and checks who is then proposed as absent,
 * what each role reads of it, and which messages and notices go out. The store made at the top is
 * shared by the tests, so they run in order and mostly clear the day's records through forget.
 * Rolls go in through take, which marks one child, or callRoll, which fetches the proposed roll
 * first and sends it back. Results are read from absCheckToday, from the notices a person holds,
 * or from sentTo, whose list starts with the newest message.
 */
import { beforeAll, expect, test } from 'vitest'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { addDays, dateOf, formatDay, today } from '../../../contract/days.ts'
import type { MedicalEvent } from '../../../contract/health/events.ts'
import { MedicalEvents } from '../../../contract/health/kinds.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { TimetablePeriods } from '../../../contract/planning/kinds.ts'
import { Schools, SmsGateways, SmsTemplates } from '../../../contract/setup/kinds.ts'
import { Passages } from '../../../contract/transport/kinds.ts'
import { assignRoles } from '../../accounts/roleLists.ts'
import { sampleSchool } from '../../testing.ts'

/**
 * One store serves the whole run, so a class, contact or roll that a test changes is what the next
 * test finds unless it is put back.
 */
const { store, as, sentTo, classNamed } = sampleSchool()

// Roll calls come here in the order in which they are called, and not in that of the timetable.
beforeAll(() =>
  store.change(() => {
    for (const { _id } of store.find(TimetablePeriods)) store.remove(TimetablePeriods, _id)
  }),
)

/**
 * Is on the roll of class 5 and is the child of the sample parent, which is why most tests look at
 * the messages of user-parent.
 */
const ishaan = 'GRN-S1001'
const cared = 'GRN-S1297'

/** Records one child on a roll of 5 A, or of another class. */
const take = async (
  checked: boolean,
  {
    child = ishaan,
    lesson = 'All Day',
    day = today(),
    classId = classNamed('5')._id,
    by = 'teacher',
    known = false,
  } = {},
) => (await as(by)).call('absRecord', 'GRN', classId, day, [marked(child, checked, known)], lesson, 'None')

/** Takes away today's roll calls, and who was seen coming or going. */
const forget = () =>
  store.change(() => {
    // Passages are found by the day itself but attendance by a date, so the same day has to be
    // given in two forms. Messages already sent stay in sentTo, which is why tests count from a
    // number noted earlier.
    for (const { _id } of store.find(Passages, { recordDt: today() })) store.remove(Passages, _id)
    for (const { _id } of store.find(AttendanceDays, { createdDt: dateOf(today()) })) store.remove(AttendanceDays, _id)
  })

// Two children are marked absent in both halves of the day, so that a count of 2 can be told apart
// from the single name a parent may read.
test('a family learns how many are absent, but no name besides its own child’s', async () => {
  const [teacher, parent] = [await as('teacher'), await as('parent')]
  const { _id } = classNamed('5')
  const marks = [ishaan, 'GRN-S1004'].map(id => marked(id, false))
  for (const lesson of ['First Half', 'Second Half'])
    await teacher.call('absRecord', 'GRN', _id, today(), marks, lesson, 'None')

  // Asks the same question as either person, so that the two answers differ only by who is asking.
  const now = (person: typeof parent) => person.call('absCheckToday', 'GRN', _id, dateOf(today()))
  expect((await now(teacher)).aids).toContain('GRN-S1004')
  const { aids, alist } = await now(parent)
  expect(aids).toEqual([ishaan])
  // The number still covers both children, though only one of them is named to this parent.
  expect(alist.find(each => each.subject === 'Second Half')).toMatchObject({ absence: 2 })
  // The class's history lists names as well, so it has to hold them back just as today's answer
  // does. Rolls with nobody to name carry an empty text, which the fallback to an empty list drops
  // from the set.
  const entries = [...alist, ...(await parent.call('clsAbs', _id)).alist]
  expect(new Set(entries.flatMap(each => each.absentees || []))).toEqual(new Set(['Ishaan Krishnan']))
})

/** Calls the roll once more as it is proposed, but for what somebody has ticked; answers what stood there for the child. */
async function callRoll(lesson: string, ticked?: boolean) {
  // The call function is taken off the client by itself, and the class is read anew for each roll.
  const [{ call }, { _id: classId }] = [await as('teacher'), classNamed('5')]
  const { aList, version } = await call('absCheck', 'GRN', classId, today(), lesson, 'None')
  // Only Ishaan's tick can be replaced. With ticked left out the proposal goes back unchanged,
  // which stands for a teacher who just confirms the roll; a plain false is kept, as ?? gives way
  // only to null and undefined.
  const marks = aList.map(({ _id, checked, checkedN }) =>
    marked(_id, _id === ishaan ? (ticked ?? checked) : checked, checkedN),
  )
  // The version that came with the proposal goes back with the marks, so the roll is recorded as
  // an answer to what was read.
  await call('absRecord', 'GRN', classId, today(), marks, lesson, 'None', version)
  // Gives the proposal from before the recording, so a case can check what each roll call started
  // from.
  return aList.find(each => each._id === ishaan)!.checked
}

// Each case has the rolls in order with an optional tick, what was proposed for the child at each,
// the messages in order, and whether the day counts as absent. In "late", All Day proposes true
// and is recorded as false, Second Half therefore proposes false and is recorded as true, and
// Hindi then proposes true: two messages, and not absent.
test.each<[string, [lesson: string, ticked?: boolean][], proposed: boolean[], told: string[], isAbsent: boolean]>([
  ['away all day', [['All Day', false], ['English'], ['Second Half']], [true, false, false], ['is not at'], true],
  [
    'late',
    [['All Day', false], ['Second Half', true], ['Hindi']],
    [true, false, true],
    ['is not at', 'has come to'],
    false,
  ],
  [
    'there for the lessons, as the class teacher notes last',
    [['All Day', false], ['English', true], ['Hindi'], ['All Day', true]],
    [true, false, true, false],
    ['is not at', 'has come to'],
    false,
  ],
  [
    'late, and the roll is corrected for somebody else',
    [['All Day', false], ['English', true], ['All Day'], ['Hindi']],
    [true, false, false, true],
    ['is not at', 'has come to'],
    false,
  ],
  [
    'late, and gone before the last lesson',
    [
      ['All Day', false],
      ['English', true],
      ['Hindi', false],
    ],
    [true, false, true],
    ['is not at', 'has come to', 'was missing from Hindi'],
    false,
  ],
  [
    'gone after the roll, and back for the last lesson',
    [['All Day', true], ['English', false], ['Science'], ['Hindi', true]],
    [true, true, false, false],
    ['was missing from English', 'has come to'],
    false,
  ],
  [
    'gone after the first lesson',
    [['English', true], ['Science', false], ['Hindi']],
    [true, true, false],
    ['was missing from Science'],
    false,
  ],
  [
    'away, as is noticed late',
    [['All Day', true], ['English'], ['All Day', false]],
    [true, true, true],
    ['is not at'],
    true,
  ],
  [
    'late, as is corrected after the first lesson',
    [['All Day', false], ['English'], ['All Day', true], ['Hindi']],
    [true, false, false, true],
    ['is not at', 'has come to'],
    false,
  ],
  [
    'in a class of lessons alone',
    [
      ['English', false],
      ['Hindi', true],
    ],
    [true, false],
    ['is not at', 'has come to'],
    false,
  ],
])(
  'the day’s roll says who was away, and the next roll call begins with it: %s',
  async (_, calls, proposed, told, away) => {
    // A roll left over from an earlier test would change the first proposal, which the cases
    // expect to be untouched by the day.
    await forget()
    // Messages of earlier tests are still in the list, so only those beyond this number belong to
    // the case.
    const before = sentTo('user-parent').length
    const stood: boolean[] = []
    // The rolls have to be awaited one by one, because each proposal depends on the roll recorded
    // before it.
    for (const [lesson, ticked] of calls) stood.push(await callRoll(lesson, ticked))
    expect(stood).toEqual(proposed)
    const news = sentTo('user-parent').map(each => each.body)
    // The newest come first: with 4 messages before and 6 now, slice takes the first 2 and reverse
    // puts them in the order of sending. Comparing whole lists also fails the case if a message
    // too many went out.
    expect(news.slice(0, news.length - before).reverse()).toEqual(told.map(text => expect.stringContaining(text)))
    const { aids } = await (await as('teacher')).call('absCheckToday', 'GRN', classNamed('5')._id, dateOf(today()))
    expect(aids.includes(ishaan)).toBe(away)
    await forget()
  },
)

test('whoever calls the roll of the class reads that a child is in the infirmary, and not why; a bus, and who has put the child there, doesn’t', async () => {
  const [{ _id: classId }, teacher, driver] = [classNamed('5'), await as('teacher'), await as('driver')]
  // The bus route is a class too, and its id is found through the role of the driver.
  const route = store.get(
    Classes,
    store.first(RoleRecords, { userId: 'user-driver' })!.alist!.addInfo!.classtlistKey![0],
  )!
  // Carries a reason, so that the exact pattern expected below would fail if "Fainted" got into
  // the note.
  const visit = { schoolID: 'GRN', classId, studentId: ishaan, shortDesc: 'Fainted', checkInTime: new Date() }
  const { _id } = await store.change(() => store.withoutRules.put(MedicalEvents, visit as MedicalEvent))
  // Keeps only the notes about the infirmary, since others may stand beside them. The child has to
  // be on the roll that is read, or the lookup fails.
  const reads = async ({ call }: typeof teacher, id: string) => {
    const { aList } = await call('absCheck', 'GRN', id, today(), 'Hindi', 'None')
    return aList.find(each => each._id === ishaan)!.notes?.filter(note => note.includes('infirmary'))
  }
  // Puts the child on a class list with a bare line, in place of any line it has there, so it
  // isn't listed twice. Gives back the list as it was, for restoring it later.
  const enter = (id: string, enteredBy?: string) =>
    store.change(() => {
      const { studentList = [] } = store.need(Classes, id)
      const others = studentList.filter(line => line._id !== ishaan)
      const line = { _id: ishaan, studentID: 'S1001', ...(enteredBy && { enteredBy }) }
      store.withoutRules.update(Classes, id, { set: { studentList: [...others, line] } })
      return studentList
    })
  // The list of class 5 is only read here and not yet changed. The order, route and then class, is
  // the one the restoring loop at the end counts on.
  const before = [await enter(route._id), store.need(Classes, classId).studentList!] as const
  // The pattern is tied to both ends, so the note may hold the place and the time and nothing
  // more.
  expect(await reads(teacher, classId)).toEqual([expect.stringMatching(/^In the infirmary \(\d+:\d\d [ap]m\)$/)])
  expect(await reads(driver, route._id)).toEqual([])
  // The same teacher and the same visit, but the child's line now names GRN-T1 as the one who
  // entered it, and the note is gone.
  await enter(classId, 'GRN-T1')
  expect(await reads(teacher, classId)).toEqual([])
  await store.change(() => {
    for (const [index, id] of [route._id, classId].entries())
      store.withoutRules.update(Classes, id, { set: { studentList: before[index]! } })
    store.withoutRules.remove(MedicalEvents, _id)
  })
})

// The day lies before anybody in the class joined it, so the roll has no lines and the reason
// comes in its place.
test('an empty roll says why: who is in the class now joined it later', async () => {
  const { call } = await as('teacher')
  const { aList, empty } = await call('absCheck', 'GRN', classNamed('5')._id, '2020-01-06', 'None', 'None')
  expect([aList, empty]).toEqual([
    [],
    expect.stringMatching(/^Joined the class after this day: .* and \d+ others\. A wrong day/),
  ])
})

test('who was seen in the morning is there at noon, though leave was asked for', async () => {
  await forget()
  // The leave covers today and names class 5, which is why the first roll of the day proposes the
  // child as absent.
  const leave = { leaveNote: 'A wedding', leaveStartDate: dateOf(today()), selectClass: [classNamed('5')._id] }
  await (await as('parent')).call('leaveStudentApply', { studentID: ishaan, ...leave })
  // The calls in the list run one after the other. The first proposes false because of the leave
  // and records true; the second then proposes true, so having been seen outweighs the request.
  expect([await callRoll('All Day', true), await callRoll('Second Half')]).toEqual([false, true])
  await store.change(() => {
    for (const { _id } of store.find(StudentLeaves, { studentID: ishaan, leaveNote: 'A wedding' }))
      store.remove(StudentLeaves, _id)
  })
  await forget()
})

test('parents hear on the day that their child is missing, once, unless they have said so or it came after all', async () => {
  const [teacher, parent] = [await as('teacher'), await as('parent')]
  // Counts the notices the parent holds now and not the messages sent, so the number falls again
  // when a notice is taken back.
  const told = () => parent.holds(Notices).filter(each => each.data.post?.msg.includes('is not at school today')).length
  await store.change(() => {
    for (const { _id } of store.find(AttendanceDays, { createdDt: dateOf(today()) })) store.remove(AttendanceDays, _id)
  })
  // An absence marked as known sends nothing, as the family has spoken of it already.
  await take(false, { known: true })
  expect(told()).toBe(0)
  await take(true)
  // Three rolls note the same absence, and the family still holds a single notice.
  for (const lesson of ['All Day', 'Third Lesson', 'All Day']) await take(false, { lesson })
  expect(told()).toBe(1)
  // Coming after all withdraws the notice and sends a message of its own, so the count drops to 0
  // while the newest message tells of the arrival.
  await take(true)
  expect(told()).toBe(0)
  const last = () => sentTo('user-parent')[0]?.body
  expect(last()).toContain('Ishaan Krishnan has come to school today')
  await take(false)
  expect(last()).toContain('is not at school today')
  // Removed through the teacher's own client, unlike in forget, because the family is expected to
  // hear that the absence no longer stands.
  for (const rollCall of store.find(AttendanceDays, { classId: classNamed('5')._id, createdDt: dateOf(today()) }))
    await teacher.remove(AttendanceDays, rollCall._id)
  expect(last()).toContain('is no longer noted as away')
})

test('and on the next day, where it is noted or put right only then', async () => {
  // Yesterday's roll is worded in the past and with its date, where today's says "today".
  const day = addDays(today(), -1)
  const last = () => sentTo('user-parent')[0]?.body
  await take(true, { day })
  await take(false, { day })
  expect(last()).toContain(`Ishaan Krishnan was not at school on ${formatDay(day)}`)
  await take(true, { day })
  const corrected = last()
  expect(corrected).toContain(`came to school on ${formatDay(day)}`)
  // An absence of twenty days ago is recorded without any message, so the newest one is still the
  // correction.
  await take(false, { day: addDays(today(), -20) })
  expect(last()).toBe(corrected)
})

// Each case gives who should be reached, what replaces parts of the father's contact, and the
// sign-ins of the account. An empty mobile number with no mail leaves nobody to reach, so the
// teacher who took the roll is told.
test.each([
  ['that nobody can reach is named to whoever took the roll', 'user-teacher', { mobileNo: '' }, []],
  ['whose account nobody uses any more gets a text message, where it has no other way', '9812345678', {}, []],
  ['whose account nobody uses any more gets a mail', 'ravi@home.example', { mailID: 'ravi@home.example' }, []],
  [
    'gets a mail to the father, though the mother looks into the application',
    'ravi@away.example',
    { mailID: 'ravi@away.example' },
    [{ hash: '', since: new Date() }],
  ],
])('a family %s', async (_, to, reach, signIns) => {
  const teacher = await as('teacher')
  await store.change(() => {
    // A provider that knows messages by ids is one among others.
    for (const template of store.find(SmsTemplates)) store.remove(SmsTemplates, template._id)
    // The case's fields come last, so an empty mobileNo takes the place of the number given here.
    const contact = [{ name: 'Ravi Sinha', relation: 'Father', mobileNo: '9812345678', ...reach }]
    store.withoutRules.update(Students, cared, { set: { contact } })
    // The address makes the account's id differ from case to case, so no case meets the account of
    // another.
    const userId = `user-once-${to}`
    // The only day of use lies 200 days back, which is what makes the account one that nobody uses
    // any more.
    const history = { days: [addDays(today(), -200)], last: new Date() }
    store.put(Accounts, { _id: userId, username: userId, createdAt: new Date(), services: { history, signIns } })
    assignRoles(store, { userId, schoolId: 'GRN', parent: true, parentOf: ['S1297'], oDate: new Date() })
  })
  const calls = () => teacher.holds(Notices).filter(each => /Nobody at home/.test(each.data.post!.msg)).length
  await take(false, { child: cared })
  // Exactly one message goes to the expected address, whether it is the news itself or the call
  // for somebody to ring.
  expect(sentTo(to).filter(({ body }) => /is not at school today|Nobody at home/.test(body))).toHaveLength(1)
  // Comes to 1 in the case where the teacher is the one to be told and to 0 in the others, where
  // the family was reached.
  expect(calls()).toBe(Number(to === 'user-teacher'))
  await take(true, { child: cared })
  // Once the child is there, nobody needs to ring the family, so the notice is taken back.
  expect(calls()).toBe(0)
  for (const rollCall of store.find(AttendanceDays, { createdDt: dateOf(today()) }))
    await store.change(() => store.remove(AttendanceDays, rollCall._id))
})

/** The father's, who is the only one that can be told of this child. */
const number = async (mobileNo: string) => {
  // Replaces the whole contact list, so no number of an earlier test remains. It is saved as the
  // principal would save it, because the tests wait for what follows from such a change.
  const contact = [{ _id: 'Father', name: 'Ravi Sinha', mobileNo }]
  await (await as('principal')).update(Students, cared, { set: { contact } })
}

test('a text message that went to a wrong number goes to the right one too, while it holds', async () => {
  // Cuts each message down to the phrase that matters, newest first, so the lists below read
  // backwards in time.
  const heard = (to: string) => sentTo(to).map(({ body }) => /is not at school|has come/.exec(body)?.[0])
  await number('9811111111')
  await take(false, { child: cared })
  await number('9822222222')
  // Saving the same number a second time must not send the news again; the second number is
  // expected to get it once.
  await number('9822222222')
  await take(true, { child: cared })
  // By now the child has come, so there is no absence left to tell and the third number gets
  // nothing.
  await number('9833333333')
  expect(['9811111111', '9822222222', '9833333333'].map(heard)).toEqual([
    ['is not at school'],
    ['has come', 'is not at school'],
    [],
  ])
  await forget()
})

test('who can call reads whom, where nobody at home could be told', async () => {
  await store.change(() => {
    // Without a gateway for text messages and without a family role for the child, no way of
    // telling the family is left. Neither is put back, so the tests after this one run without
    // them too.
    for (const gateway of store.find(SmsGateways)) store.remove(SmsGateways, gateway._id)
    for (const role of store.find(RoleRecords, { 'alist.addInfo.stdlistKey': cared }))
      store.remove(RoleRecords, role._id)
  })
  // This setting decides whether the teacher reads the family's number, as the two halves of the
  // test show.
  const show = (optSklTeachNoInfo: boolean) =>
    store.change(() => void store.withoutRules.update(Schools, 'GRN', { set: { optSklTeachNoInfo } }))
  // Answers, for each of the two, the numbers found in the notices held. A notice without a number
  // gives an empty list and not an error.
  const reads = async () =>
    Object.fromEntries(
      await Promise.all(
        ['teacher', 'attendance'].map(async who => [
          who,
          (await as(who))
            .holds(Notices)
            .flatMap(({ data }) => /Nobody at home.*family: (.*)\./.exec(data.post!.msg)?.[1] ?? []),
        ]),
      ),
    )
  await number('9812345678')
  await show(true)
  await take(false, { child: cared })
  expect(await reads()).toEqual({ teacher: ['9812345678'], attendance: [] })
  // A corrected number replaces the old one in the notice, and the teacher isn't left with both.
  await number('9812345679')
  expect(await reads()).toEqual({ teacher: ['9812345679'], attendance: [] })
  // The teacher has left by then.
  await store.change(() => {
    // Gives the roll to a user who isn't among the two asked, so the next change of number has to
    // find somebody else.
    for (const each of store.find(AttendanceDays, { createdDt: dateOf(today()) }))
      store.withoutRules.update(AttendanceDays, each._id, { set: { takenBy: 'user-former' } })
  })
  await number('9812345670')
  // The notice has moved from the teacher to the attendance office, and with it the new number.
  expect(await reads()).toEqual({ teacher: [], attendance: ['9812345670'] })
  await forget()
  await show(false)
  await take(false, { child: cared })
  // The teacher took this roll, but with the setting off it is the office that gets the number.
  expect(await reads()).toEqual({ teacher: [], attendance: ['9812345670'] })
  await forget()
})

test('parents hear that a child hasn’t come back at noon, and not of one that comes then', async () => {
  const last = () => sentTo('user-parent')[0]?.body
  await take(true, { lesson: 'First Half' })
  // The newest message is remembered, so that a second roll with the child present can be shown to
  // add nothing.
  const before = last()
  const lesson = 'Second Half'
  await take(true, { lesson })
  expect(last()).toBe(before)
  await take(false, { lesson })
  // The child was there in the first half, so the message speaks of the second half and not of the
  // whole day.
  expect(last()).toContain('was missing from the second half')
  await take(true, { lesson })
  expect(last()).toContain('has come to the second half of school today')
  await forget()
})

test('a child who has come to another class is missing for nobody, but one who was in a club is', async () => {
  const [first, second] = [classNamed('5'), classNamed('4')]
  // The child's own line is copied to the second class, so the child is on both rolls at once.
  const line = first.studentList!.find(each => each._id === ishaan)!
  const { studentList = [] } = second
  await store.change(() =>
    store.withoutRules.update(Classes, second._id, { set: { studentList: [...studentList, line] } }),
  )
  const takeIn = ({ _id: classId }: Classyear, checked: boolean) => take(checked, { classId, by: 'principal' })
  const before = sentTo('user-parent').length
  // Drops the oldest messages, as many as there were at the start. This needs at least one of
  // them, since slice(0, -0) would give an empty list; earlier tests have sent some.
  const news = () => sentTo('user-parent').slice(0, -before)
  await takeIn(first, true)
  await takeIn(second, false)
  await takeIn(second, true)
  // Present in the first class and then absent in the second is no news, because the child was
  // seen at school today.
  expect(news()).toEqual([])
  await forget()
  // In the other order the absence is told at once, and being seen in the first class afterwards
  // brings the second message. The newest stands first in the expected list.
  await takeIn(second, false)
  await takeIn(first, true)
  expect(news().map(each => each.body)).toEqual([
    expect.stringContaining('has come to school today'),
    expect.stringContaining('is not at school'),
  ])
  await forget()
  // As a group, the first class no longer vouches for the child: present there and then absent in
  // the second class does reach the family.
  await store.change(() => store.withoutRules.update(Classes, first._id, { set: { typeOfClass: 'Group' } }))
  await takeIn(first, true)
  await takeIn(second, false)
  // The two messages of the earlier part are still counted, so three means that one was added.
  expect(news()).toHaveLength(3)
})
