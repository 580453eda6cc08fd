/*
 * Acts as named accounts of one sample school and checks the answers, the stored records and the
 * messages sent out. `as` signs an account in, and its `call`, `insert`, `update` and `remove` go
 * through the rules, while `store` is read directly to see what was kept. Most refusals are paired
 * with a similar act that succeeds, which shows that the person or the amount decided and not a
 * faulty request. Within a test the order matters, since later steps build on what earlier ones
 * stored.
 */
import { describe, expect, test, vi } from 'vitest'
import { Accounts } from '../../../contract/accounts/kinds.ts'
import { AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { addDays, dateOf, today } from '../../../contract/days.ts'
import { Appraisals, StudentDays } from '../../../contract/diary/kinds.ts'
import { ClassworkItems, HomeWorkAnswers } from '../../../contract/homework/kinds.ts'
import { Books } from '../../../contract/library/kinds.ts'
import { FeedbackAnswers, FeedbackRounds } from '../../../contract/meetings/kinds.ts'
import { actingLine } from '../../../contract/messages/audiences.ts'
import { PublishedMessages, WaitingMessages } from '../../../contract/messages/kinds.ts'
import type { Message } from '../../../contract/messages/message.ts'
import { Attempts } from '../../../contract/quizzes/kinds.ts'
import { MarkSheets } from '../../../contract/results/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { sampleSchool } from '../../testing.ts'

/** What people do who mean harm; beside each, the rightful use of the same thing. */

const { store, as, student, listsOf, classNamed, sentTo } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

/** A message as this person writes it in their first class. */
function written(username: string, msgRole: 'Student' | 'Teacher', more: Partial<Message> = {}) {
  const { classlist, classtlist } = listsOf(username)
  // The class also signs the message: its id is both audience and `appr`, and `actingLine` derives
  // the sender's line from it. `more` is spread last, so a test can replace a field such as
  // `message` or add `sms`.
  const of = (msgRole === 'Teacher' ? classtlist : classlist)!.find(each => each.type === 'Main')!
  const told = { msgRole, msgFor: 'Class', msgClass: [of.id], msgFrom: `from ${actingLine(msgRole, of)}`, appr: of.id }
  return { school: 'GRN', ...told, message: 'Hello', ...more }
}
/**
 * The cast to 'upload' concerns the types alone; the given name and arguments are passed on
 * unchanged at run time.
 */
const call = (who: Person, name: string, ...args: unknown[]) => who.call(name as 'upload', ...(args as [never, never]))

describe('who wrote is told from the school’s records', () => {
  const called = async (username: string, userName: string) => {
    const person = await as(username)
    // The person makes this change to the profile under the rules, so the borrowed name is stored
    // before anything gets signed.
    await person.update('Users', `user-${username}`, { set: { 'profile.userName': userName } })
    return person
  }

  test('a student who calls himself his mother asks for leave, writes and comments as himself', async () => {
    const { _id, contact } = student('Kabir Anand')
    const mother = contact![0]!.name
    const kabir = await called('student', mother!)
    const days = { leaveStartDate: dateOf(addDays(today(), 40)), leaveEndDate: dateOf(addDays(today(), 40)) }
    const cls = listsOf('student').classlist!.find(each => each.type === 'Main')!.id
    await kabir.call('leaveStudentApply', { studentID: _id, selectClass: [cls], leaveNote: 'Forged', ...days })
    await kabir.insert(WaitingMessages, { _id: 'forged', ...written('student', 'Student') })
    // A comment needs something to hang on: a published message to his main class that has no
    // parent itself and has `msgComment` set.
    const read = store.find(PublishedMessages, { parent: null, msgClass: cls, msgComment: true })[0]!
    await kabir.call('addComment', { parent: read._id, comment: 'Forged' })
    // For a student, ownerOf in writer.ts takes the name from the first entry of the role's
    // `stdlist`, so nameOf returns before it looks at `profile.userName`. Leave, message and
    // comment must all show that name.
    expect([
      store.first(StudentLeaves, { leaveNote: 'Forged' })!.creationBy,
      store.need(WaitingMessages, 'forged').creationBy,
      store.first(WaitingMessages, { comment: 'Forged' })!.creationBy,
    ]).toEqual(Array(3).fill('Kabir Anand'))
  })

  test('a parent who calls herself the principal signs as whom the school knows', async () => {
    const parent = await called('parent', 'The Principal')
    // This is the second child on her list. Her `classlist` can hold classes of several children,
    // so the search below has to match `studentId` as well as the type.
    const [, child] = listsOf('parent').stdlistKey!
    const leaveNote = 'As the principal'
    const days = { leaveStartDate: dateOf(addDays(today(), 42)), leaveEndDate: dateOf(addDays(today(), 42)) }
    const cls = listsOf('parent').classlist!.find(each => each.studentId === child && each.type === 'Main')!.id
    await parent.call('leaveStudentApply', { studentID: child, selectClass: [cls], leaveNote, ...days })
    // Without an employee's name in the role, ownerOf goes through the children's records and
    // takes the contact that matches the account's `contactIds`. The name in her profile has no
    // part in it.
    expect(store.first(StudentLeaves, { leaveNote })!.creationBy).toBe('Deepa Krishnan')
  })
})

test('who merely teaches in a class deletes nothing of a colleague’s, and rewrites no parent unheard', async () => {
  const [classId, child] = [classNamed('5')._id, 'GRN-S1001']
  // This change goes past the rules, and comes before anybody signs in as `locked`, the subject
  // teacher whose limits are tested here.
  await store.change(() => store.withoutRules.update(Accounts, 'user-locked', { unset: ['profile.resetpwd'] }))
  const [subjectTeacher, classTeacher, parent] = [await as('locked'), await as('teacher'), await as('parent')]
  const [day] = store.find(AttendanceDays, { classId })
  // The appraisal has to be the class teacher's own, so that the subject teacher is certainly not
  // its writer.
  const review = store.first(Appraisals, { classId, creationUId: 'user-teacher' })!
  // The same two ids are removed by the class teacher afterwards. That matters because
  // writeDirectly can also answer "not authorised" for an id that doesn't exist, so a refusal
  // alone wouldn't show that the records were there.
  await expect(subjectTeacher.remove(AttendanceDays, day!._id)).rejects.toThrow('not authorised')
  await expect(subjectTeacher.remove(Appraisals, review._id)).rejects.toThrow('not authorised')
  await classTeacher.remove(AttendanceDays, day!._id)
  await classTeacher.remove(Appraisals, review._id)

  // `studentID` is the number within the school, S1001, whereas the stored day is found by the id
  // of the child's record, GRN-S1001.
  const entry = { schoolId: 'GRN', classId, sdate: today(), studentID: 'S1001', dtype: 'dairyParentO' } as const
  await parent.call('dairyUpdate', { ...entry, parentRemark: 'Mr Bose has hit Ishaan' })
  const { parent: was } = store.first(StudentDays, { studentId: child, sdate: today() })!
  // The last argument is what the teacher's screen would have held. It is read after the parent's
  // remark was saved; an older value would count as overtaken and not as a rewrite.
  await subjectTeacher.call('dairyUpdate', { ...entry, parentRemark: 'All is well' }, was as never)
  const told = sentTo('user-parent')
  expect(told[0]!.body).toContain('“Mr Bose has hit Ishaan”')
  const { parent: is } = store.first(StudentDays, { studentId: child, sdate: today() })!
  // The second save repeats the remark that is already stored, with a fresh `was`. Nothing changes
  // for the parent, so the number of messages must stay the same.
  await subjectTeacher.call('dairyUpdate', { ...entry, parentRemark: 'All is well' }, is as never)
  expect(sentTo('user-parent')).toHaveLength(told.length)
})

describe('who merely teaches in a class', () => {
  // The class is wrapped in a function because a describe body runs while tests are being
  // collected; the lookup waits until a test needs it.
  const [classId, child] = [() => classNamed('5')._id, 'GRN-S1001']
  // Each row starts from work that hangs on something, such as a homework answer or a quiz
  // attempt, and removes what it belongs to. That way the thing removed is certain to have been
  // worked on.
  test.each<[string, (who: Person) => Promise<unknown>]>([
    ['homework', who => who.call('delclshomeworkid', store.first(HomeWorkAnswers, { classId: classId() })!.parentId)],
    ['quiz', who => who.call('delquizmainid', store.first(Attempts, { classId: classId() })!.parentId)],
    [
      'class work',
      who =>
        who.remove(
          ClassworkItems,
          store.first(ClassworkItems, { classID: classId(), parentId: { $exists: true, $ne: null } })!.parentId!,
        ),
    ],
    ['survey', who => who.remove(FeedbackRounds, store.first(FeedbackAnswers, { classId: classId() })!.feedbackRef)],
    ['marks', who => who.remove(MarkSheets, store.first(MarkSheets, { classId: classId(), status: 'Final' })!._id)],
  ])('deletes no %s that others have worked on', async (_, remove) => {
    // The refused try goes first: it leaves the records in place, so the same function finds them
    // again for the class teacher, whose try does remove them.
    await expect(remove(await as('locked'))).rejects.toThrow('Only its writer')
    await remove(await as('teacher'))
  })

  test('takes no child off the class or the school unheard', async () => {
    // As a function this reads the messages anew when called, here after the child was taken off.
    // The first entry has to be the newest, since the same place is expected to hold different
    // news further down.
    const told = () => ['principal', 'teacher', 'parent'].map(name => sentTo(`user-${name}`)[0]?.body)
    const subjectTeacher = await as('locked')
    await subjectTeacher.call('removeStd', child, 'S1001', classId(), 'remove', 'GRN')
    for (const news of told()) expect(news).toContain('Tarun Bose has taken Ishaan Krishnan off 5-A.')
    // The child goes back on the class first, so that the next call starts from a child who is on
    // it.
    await (await as('principal')).call('insertStudentToClass', {
      schoolID: 'GRN',
      class1: classId(),
      studentID: [child],
    })
    await (await as('teacher')).call('changeStd', child, 'S1001', classId(), 'GRN', 'change', new Date())
    // `teacher` is missing from this list because that account now does the noting itself.
    for (const name of ['principal', 'parent'])
      expect(sentTo(`user-${name}`)[0]!.body).toContain(
        'Asha Sundaram has noted that Ishaan Krishnan has left the school.',
      )
  })
})

test('a student writes what the form offers him, and no text message that the school pays for', async () => {
  const kabir = await as('student')
  // Both kinds of insert carry an `sms` text, so the text isn't what gets refused; `msgType`
  // decides.
  await kabir.insert(WaitingMessages, written('student', 'Student', { msgType: 'Notification', sms: 'Hello' }))
  for (const msgType of ['SMS', 'VoiceSMS', 'SMSVoice'])
    await expect(kabir.insert(WaitingMessages, written('student', 'Student', { msgType, sms: 'Pay' }))).rejects.toThrow(
      'not authorised',
    )
})

test('one person leaves only so much waiting, in a few words, and has room again once it is answered', async () => {
  const kabir = await as('student')
  // The message has no `_id`, so it can be inserted over and over: insert gives each copy a new
  // one.
  const message = written('student', 'Student')
  await expect(kabir.insert(WaitingMessages, { ...message, message: 'x'.repeat(2_000_000) })).rejects.toThrow(
    'too long',
  )
  const waiting = () => store.count(WaitingMessages, { creationId: 'user-student' })
  // The loop counts what waits already instead of inserting a fixed number, so it stops at 50
  // whatever earlier tests left. The insert after it would be the 51st.
  while (waiting() < 50) await kabir.insert(WaitingMessages, message)
  await expect(kabir.insert(WaitingMessages, message)).rejects.toThrow('50 messages and comments that wait')
  // `comment: null` picks a message, as comments wait in the same collection and count too. Once
  // the principal has let it through, 49 are waiting and one more fits.
  const { _id } = store.first(WaitingMessages, { creationId: 'user-student', comment: null })!
  await (await as('principal')).call('addMessages', _id, null)
  await kabir.insert(WaitingMessages, message)
  // A teacher's million characters pass, so the bound on length mustn't be drawn too tightly for
  // everybody.
  await (await as('teacher')).insert(WaitingMessages, written('teacher', 'Teacher', { message: 'x'.repeat(1_000_000) }))
})

test('a family uploads its films, and doesn’t fill the disk', async () => {
  // Just the description is passed, not the bytes of a film. At 50 MiB each, 19 films make 950 MiB
  // and pass; the twentieth would bring them to 1,000 MiB and is refused. The teacher's 30 come to
  // 1,500 MiB.
  const film = { name: 'play.mp4', type: 'video/mp4', size: 50 * 1024 * 1024 }
  const upload = async (username: string) => (await as(username)).call('upload', 'otherLoad', film)
  for (let count = 0; count < 19; count++) await upload('student')
  await expect(upload('student')).rejects.toThrow('in a day')
  for (let count = 0; count < 30; count++) await upload('teacher')
})

test('what a dismissed teacher wrote stays the school’s, though she still is a parent', async () => {
  const mother = await as('staffparent')
  const asTeacher = { _id: 'lesson', ...written('staffparent', 'Teacher') }
  await mother.insert(WaitingMessages, asTeacher)
  // While she is employed she may withdraw what she wrote as a teacher. This shows that the
  // refusals at the end come from the dismissal.
  await mother.insert(WaitingMessages, { ...asTeacher, _id: 'slip' })
  await mother.remove(WaitingMessages, 'slip')
  // `lesson` is published before she leaves and `later` still waits, so both states are covered.
  await (await as('principal')).call('addMessages', 'lesson', null)
  await mother.insert(WaitingMessages, { ...asTeacher, _id: 'later' })
  const employee = listsOf('staffparent').empIdf!
  // The last day is yesterday, so the employment is over when the attempts are made. `mother` was
  // signed in before that, which means that her rights must follow the school's present records
  // and not those of her sign-in.
  await (await as('principal')).call('removeEmp', { idSelected: employee, lastDate: dateOf(addDays(today(), -1)) })
  for (const attempt of [
    () => mother.call('msgdel1', { id: 'lesson', userl: null }),
    () => mother.remove(WaitingMessages, 'later'),
    () => mother.update(WaitingMessages, 'later', { set: { message: 'Bye' } }),
  ])
    await expect(attempt()).rejects.toThrow('not authorised')
})

test('a student reserves a few books, and the library frees and lends what somebody else needs', async () => {
  const [kabir, desk] = [await as('student'), await as('librarian')]
  const { _id: key, studentID } = student('Kabir Anand')
  const free = () => store.find(Books, { bookAvailable: 'Available' })
  const reserve = (id: string) => call(kabir, 'reservelibBook', 'GRN', id, '', '', today(), `S${key}`)
  // Six books are picked before the first is reserved, because the search takes available ones and
  // its result would shift with each reservation.
  const books = free().slice(0, 6)
  const outcomes = []
  // The reservations run one after another, as each counts towards the next. A refusal becomes
  // text, so the loop goes on to the sixth book.
  for (const { _id } of books) outcomes.push(await reserve(_id).then(() => 'reserved', String))
  // Fewer than five may succeed, since the student can have reserved books before the test.
  expect(outcomes.filter(each => each === 'reserved').length).toBeLessThanOrEqual(5)
  expect(outcomes.at(-1)).toContain('5 books already')
  const [{ _id: bookInternalId }] = books as unknown as [{ _id: string }]
  await desk.call('returnlibBook', 'GRN', bookInternalId, '', new Date())
  const returnDate = dateOf(addDays(today(), 7))
  await call(desk, 'libAssignUpd', { schoolID: 'GRN', bookInternalId, personType: 'Student', studentID, returnDate })
})

test('with students’ reviews off, the notes of meetings are for the parents and teachers', async () => {
  const notes = async (username: string, id: string) =>
    (await as(username)).call('oneMainStdsumm', { skl: 'GRN', id }).then(
      () => 'read',
      (error: Error) => error.message,
    )
  const { _id } = student('Kabir Anand')
  const switched = (optSklStudentReview: boolean) =>
    store.change(() => store.update(Schools, 'GRN', { set: { optSklStudentReview } }))
  // The same student asks for the same notes under both settings, so the refusal can only come
  // from the switch.
  await switched(true)
  expect(await notes('student', _id)).toBe('read')
  await switched(false)
  expect([await notes('student', _id), await notes('teacher', _id)]).toEqual(['You are not authorised', 'read'])
})

describe('guessing is bounded, and the owner of the password gets in', () => {
  test('though a colleague’s device has been guessing from the school’s own network', async () => {
    // Only setTimeout is faked: the wait is then skipped by advancing the clock, while dates and
    // other timers run as usual.
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    const visitor = await as()
    const [username, password] = ['late.riser', 'my own words']
    await visitor.call('signUp', { username, password })
    const device = `device=${'d'.repeat(43)}`
    // Signing in once with the right password makes this cookie's device a known one for the
    // account. The guesses below come without it.
    await (await as(undefined, { cookie: device })).call('signIn', username, password)
    const signIn = async (guess: string) => (await as()).call('signIn', username, guess)
    const guesses = await Promise.allSettled(Array.from({ length: 30 }, (_, place) => signIn(`guess ${place}`)))
    // Of 30 guesses sent at once, 9 are told to wait and 21 get another answer. A guess that
    // succeeded would have no `reason`, and so wouldn't be counted.
    expect(guesses.filter(each => String((each as PromiseRejectedResult).reason).includes('ten seconds'))).toHaveLength(
      9,
    )
    // On the device that she always uses at once, on another a moment later.
    await (await as(undefined, { cookie: device })).call('signIn', username, password)
    // Away from the known device even the right password has to wait, until 10,000 ms have passed
    // on the faked clock.
    await expect(signIn(password)).rejects.toThrow('ten seconds')
    vi.advanceTimersByTime(10_000)
    await signIn(password)
    vi.useRealTimers()
  })
})
