/*
 * Checks that one change to a student reaches everything else that mentions the student: homework,
 * marks, loans, fees, check-ins and news. The tests share one school and tell a continuous story.
 * Ishaan moves from 5 A to 5 B, his sister Diya joins 5 A, names and dates are corrected, and
 * finally the children leave. The order therefore matters, and the exits that can't be undone
 * stand at the end.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { addDays, dateOf, dayOf, today } from '../../contract/days.ts'
import { sumsOf } from '../../contract/fees/account.ts'
import { StudentFees } from '../../contract/fees/kinds.ts'
import { ClassworkItems, HomeWorks } from '../../contract/homework/kinds.ts'
import { Books, Lendings } from '../../contract/library/kinds.ts'
import { PtmAttendances } from '../../contract/meetings/kinds.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { MarkSheets } from '../../contract/results/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { CheckIns, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { announce } from '../messages/messages.ts'
import { sampleSchool } from '../testing.ts'

/** What the other features make of a student who changes the class, the name or the school. */

const { store, as, sentTo, student, classNamed, listsOf } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>
let principal: Person
let teacher: Person
let parent: Person

/**
 * The id of the record is school and number joined. Some calls take this id, others the bare
 * number S1001.
 */
const ishaan = 'GRN-S1001'
/**
 * Looked up on each use, so that a test sees the record as the previous steps have left it.
 */
const diya = () => student('Diya Krishnan')
const five = (section: string) => classNamed('5', section)._id
/**
 * Lends whichever book is free at the moment. The sample library must still have one, or the
 * lookup fails before the call.
 */
const lend = (studentID: string) =>
  principal.call('libAssignUpd', {
    schoolID: 'GRN',
    personType: 'Student',
    studentID,
    returnDate: dateOf(today()),
    bookInternalId: store.first(Books, { bookAvailable: 'Available', bookStatus: 'Active' })!._id,
  })

beforeAll(async () => {
  principal = await as('principal')
  teacher = await as('teacher')
  parent = await as('parent')
})

describe('a student who has moved to another class', () => {
  beforeAll(async () => {
    // Lent before the move, so that the loan dates from the time in 5 A. The test about the
    // library depends on this order.
    await lend('S1001')
    const move = { schoolID: 'GRN', idSelected: five('A'), toClass: five('B'), studentName: ['S1001'] }
    await principal.call('stdMoveGroup', move)
    const task = { shortDesc: 'Rivers', subId: 'SOC', docType: 'Essay', gradeId: 'Grade5', longDesc: 'Name three.' }
    // Set for 5 A after Ishaan has left it, so he must never owe it.
    await teacher.insert(HomeWorks, { _id: 'later', classId: five('A'), ...task, evaluated: false, reuse: false })
    await teacher.call('chgdtclshomeworkid', 'later', today(), addDays(today(), 1))
    await teacher.call('showclshomeworkid', 'later')
  })

  test('is neither reminded of the old class’s homework nor reported as owing it', async () => {
    await teacher.call('notifyclshomeworkid', { _id: 'later', type: '2' })
    const reminded = (user: string) => sentTo(user).some(letter => letter.body.includes('Rivers'))
    // Letters may go out after the call has returned. Waiting for the classmate's reminder shows
    // that they have been sent, and only then does the missing one below mean anything.
    await expect.poll(() => reminded('user-student')).toBe(true)
    expect(reminded('user-parent')).toBe(false)
    const own = (await teacher.call('reportstdansclshomework', true, five('A'), '', undefined)).filter(
      line => line.studentId === 'S1001',
    )
    expect(own.map(line => line._id)).not.toContain('later')
    // What he answered while he was in 5 A remains in the report. Just the homework set afterwards
    // is missing.
    expect(own.map(line => line.stdAns)).toContain('Yes')
  })

  test('can’t answer it by way of a sister who is in that class', async () => {
    // Diya has to be in the class first. She also stays there for the test of the report cards,
    // which gives her a mark.
    await store.change(() => changeMembership(store, rolls => rolls.join(five('A'), diya())))
    const answer = (studentId: string) => parent.call('insStdHomeWork', { parentId: 'later', studentId, ansDesc: 'A' })
    await answer(diya()._id)
    // The same parent may answer the same homework for one child and not for the other, so it is
    // the child's class that decides.
    await expect(answer(ishaan)).rejects.toThrow('not authorised')
  })

  test('gets no report card of the old class: the marks have gone along', async () => {
    const classId = five('A')
    // A mark sheet for the annual term that lists Diya alone, so that the old class has marks from
    // which cards can be prepared.
    await principal.call('internalR2', {
      classId,
      termId: 'ANNUAL',
      subId: 'ENG',
      description: 'Last',
      descriptionLong: 'Last',
      maxMarks: 10,
      observationDate: today(),
      status: 'Draft',
      typeOfMark: 'Mark',
      stdMarks: [{ stdId: diya().studentID, stdName: 'Diya', mark: 5, mark100: 50 }],
    })
    // The call doesn't hand back an id here, so the sheet is found by its description, which must
    // be unique.
    const id = store.first(MarkSheets, { description: 'Last' })!._id
    await principal.call('finalStdMarks', { classId, id }, 'GRN')
    // Prepares the cards of a term and looks for Ishaan among the marks loaded. The result is
    // stored as a sheet with the term as its description.
    async function hasCard(termOrder: string) {
      const job = { c1desc: termOrder, c1section: [{ termOrder }], cclass: classId }
      await principal.call('intResJob2', { ...job, ctype: 'PrepLoad' })
      const { loadMarks } = store.first(MarkSheets, { classId, status: 'PrepLoad', description: termOrder })!
      return loadMarks!.some(each => each.studentID === 'S1001')
    }
    expect([await hasCard('HALF'), await hasCard('ANNUAL')]).toEqual([false, false])
  })

  test('is found in the new class by the library', async () => {
    const loans = await principal.call('getlibBookListAgeRep', 'GRN', new Date())
    // The loan was made in 5 A, yet the list shows 5 B, where the librarian can find him now.
    expect(loans.find(loan => loan.loanerInternalId === ishaan)!.classId).toEqual([five('B')])
  })
})

test('a corrected name reaches fee account, loans and class work', async () => {
  // A check-in is entered under the old name first, so that the correction has something to reach.
  await parent.call('gdfUpdate', {
    schoolID: 'GRN',
    creationDate: new Date(),
    regDate: today(),
    happy1: 'Sad',
    happyChk1Help: 'Yes1',
    sparm: { student1: true, studentId1: ishaan, gdfDt: today(), gdfFlgType: 'Pre' },
  })
  // 'Ishaan' becomes 'Ishan' on the student's record alone. The lines below read the copies of the
  // name, each kept under a differently named field.
  await principal.update(Students, ishaan, { set: { studentName: 'Ishan Krishnan' } })
  expect(store.first(PtmAttendances, { stdID: ishaan })!.studentName).toBe('Ishan Krishnan')
  expect(store.first(CheckIns, { feedbackForId: ishaan })!.feedbackForName).toBe('Ishan Krishnan')
  expect(store.first(HelpRequests, { recId: ishaan })!.name).toBe('Ishan Krishnan')
  expect(store.first(StudentFees, { studentKey: ishaan })!.studentName).toBe('Ishan Krishnan')
  expect(store.first(Lendings, { loanerInternalId: ishaan })!.loanerName).toBe('Ishan Krishnan')
  expect(store.first(ClassworkItems, { studentID: ishaan })!.studentName).toBe('Ishan Krishnan')
})

test('a corrected admission number stands on the mark sheets too', async () => {
  const rows = () =>
    store
      .find(MarkSheets, { 'stdMarks.stdId': 'S1001' })
      .map(({ stdMarks }) => stdMarks!.find(each => each.stdId === 'S1001')!)
  // Some rows may carry no admission number. Those that do are counted first, and exactly as many
  // must show the new one.
  const numbered = rows().filter(each => each.stdANo).length
  await principal.update(Students, ishaan, { set: { admissionNo: '2020/777' } })
  expect(rows().filter(each => each.stdANo === '2020/777')).toHaveLength(numbered)
  // Without this the test would also pass if no row had a number, as zero equals zero.
  expect(numbered).toBeGreaterThan(0)
})

// Each row gives the case and two offsets from today in days: the mistyped date and the right one.
// In the first, joining in 40 days becomes joining tomorrow.
test.each([
  ['has yet to come', 40, 1],
  ['has come', 0, 7],
  ['has come and was entered later', -20, -15],
])(
  'a place that began with a mistyped date of joining begins with the right one, also once that %s',
  async (_, ...days) => {
    const [mistyped, right] = days.map(offset => dateOf(addDays(today(), offset)))
    // The offset makes the number differ from row to row, as in S90040, since all rows share one
    // school.
    const studentID = `S900${days[0]}`
    const id = `GRN-${studentID}`
    await principal.call('insStudent', {
      schoolID: 'GRN',
      studentID,
      admissionNo: studentID,
      status: true,
      doj: mistyped!,
    })
    // The place in the class begins on the mistyped date too, so both records share the mistake.
    await principal.call('stdAddGroup', { idSelected: id, groupsName: five('A'), joinDate: mistyped! })
    const firstDay = () => classNamed('5').studentList!.find(each => each._id === id)!.doj
    expect(firstDay()).toEqual(mistyped)
    // Only the student's record is corrected. The first day in the class has to follow by itself.
    await principal.update(Students, id, { set: { doj: right! } })
    expect(firstDay()).toEqual(right)
  },
)

test('a family that has given notice isn’t asked for what begins after the last day, unless the child stays', async () => {
  const rohan = student('Rohan Krishnan')._id
  const account = () => store.first(StudentFees, { studentKey: rohan, year: store.need(Schools, 'GRN').currYear })!
  const before = account().feePay!
  // The day on which the last quarter begins, taken from the account itself, so the test doesn't
  // depend on the calendar.
  const [last] = before.flatMap(item => (item.title.includes('Quarter 4') ? dayOf(item.paySt) : []))
  // The last day is the one before. If the quarter began on day 100, the child would leave on day
  // 99, and items beginning on day 100 or later would go.
  await principal.call('exitStd', { idSelected: rohan, lastDate: dateOf(addDays(last!, -1)) })
  expect(account().feePay).toEqual(before.filter(item => dayOf(item.paySt) < last!))
  // Without a date the notice is withdrawn, and the instalments come back with their old titles
  // and amounts.
  await principal.call('exitStd', { idSelected: rohan })
  expect(account().feePay!.map(item => [item.title, item.payIn])).toEqual(before.map(item => [item.title, item.payIn]))
})

describe('a student who has left the school', () => {
  const account = () => store.first(StudentFees, { studentKey: diya()._id, year: store.need(Schools, 'GRN').currYear })!

  let before: ReturnType<typeof sumsOf>

  beforeAll(async () => {
    // Taken before she leaves, as the account is changed by the leaving itself.
    before = sumsOf(account())
    // Before the year's last instalment begins, whenever the test runs.
    const starts = account().feePay!.flatMap(item => (item.title.includes('Quarter 4') ? item.paySt : []))
    // Place and status change together, so that nothing sees a student who has left and is still
    // active.
    await store.change(() => {
      changeMembership(store, rolls => rolls.leaveAll(diya(), starts[0]))
      store.update(Students, diya()._id, { set: { status: false } })
    })
  })

  test('is let off the instalments to come at once, and keeps what was paid', () => {
    expect(sumsOf(account()).outstanding).toBeLessThan(before.outstanding)
    // What was paid must stay the same to the last unit, though part of what was asked falls away.
    expect(sumsOf(account()).paid).toBe(before.paid)
  })

  test('has a family that is told the school’s news only as long as another child is there', async () => {
    // Announces a copy of a message to all families and looks for the parent's notice, whose id is
    // made of user and message. Each call needs a new id, or it would find the notice of the one
    // before.
    async function isTold(_id: string) {
      const news = {
        ...store.need(PublishedMessages, 'GRN-message-1'),
        _id,
        msgSchool: 'GRN',
        stdTeachMsg: ['Students'],
      }
      await store.change(() => announce(store, news))
      return !!store.get(Notices, `user-parent-${_id}`)
    }
    // Diya has already left, but two other children are still at the school, so the family is
    // told.
    expect(await isTold('before')).toBe(true)
    // Yesterday is the last day, so both have left by now and the exit isn't merely announced.
    for (const idSelected of [ishaan, student('Rohan Krishnan')._id])
      await principal.call('exitStd', { idSelected, lastDate: dateOf(addDays(today(), -1)) })
    expect(await isTold('after')).toBe(false)
    // The children stay on the parent's list, marked as having left, while the news ends.
    expect(listsOf('parent').stdlist!.map(each => each.left)).toEqual([true, true, true])
  })

  test('is lent no book', () => expect(lend(diya().studentID)).rejects.toThrow('has left the school'))
})
