/*
 * Drives the attendance and leave of one sample school through the calls that its accounts make,
 * and checks what roll calls, reports, desks and notices say afterwards. The tests share a single
 * store and run in order, so roll calls, moves and requests from one are still there for the next.
 * That is why they pick children through withoutLeave, empty a day with forget, or put back what
 * they changed. Roll calls are mostly recorded through record, which reads the list by rollCallOf
 * and sends it back with some children marked absent.
 */
import { expect, test, vi } from 'vitest'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import type { StudentAbsences } from '../../../contract/attendance/calls.ts'
import { AbsenceNotes, AttendanceDays, StudentLeaves } from '../../../contract/attendance/kinds.ts'
import { marked } from '../../../contract/attendance/records.ts'
import type { Classyear, RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { atWorkIn, leadsClass, presentIn } from '../../../contract/classes/stays.ts'
import {
  addDays,
  type CalendarDate,
  type Day,
  dateOf,
  dayOf,
  formatDay,
  momentOn,
  today,
} from '../../../contract/days.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import { features } from '../../features.ts'
import { figuresOf } from '../../setup/figures.ts'
import { sampleSchool } from '../../testing.ts'
import { awayAmong } from './whereabouts.ts'

const { store, as, classNamed, student, sentTo } = sampleSchool()

const yesterday = addDays(today(), -1)

/**
 * The search names a day but no class, so the roll calls of the whole school go. A test that
 * counts absences or missed classes starts from here, and then only what it records itself stands
 * for that day.
 */
const forget = (day: Day) =>
  store.change(() => {
    for (const { _id } of store.find(AttendanceDays, { createdDt: dateOf(day) })) store.remove(AttendanceDays, _id)
  })

/** Leave is asked for once, and the sample school has some on every day. */
const withoutLeave = (aClass: Classyear) =>
  presentIn(aClass).filter(({ _id }) => !store.count(StudentLeaves, { studentID: _id }))

/**
 * Asks as the attendance office, whichever account the test is about. record passes the same two
 * 'None' on, so that what is read here and what is written there belong to the same roll call.
 */
const rollCallOf = async (classId: string, day: Day) =>
  (await (await as('attendance')).call('absCheck', 'GRN', classId, day, 'None', 'None')).aList

/** Records these as absent, and leaves the others as the roll call has them. */
async function record(classId: string, day: Day, absent: string[]) {
  // A child stays present only if the roll call had it so and it is not named: checked true and
  // named gives false, checked false and not named stays false. An empty list therefore clears
  // nobody who is already down as absent, and checkedN goes back as it came.
  const marks = (await rollCallOf(classId, day)).map(({ _id, checked, checkedN }) =>
    marked(_id, checked && !absent.includes(_id), checkedN),
  )
  // No version goes along, unlike in the test of two who submit at once, and the tests use this to
  // correct a roll call that has been recorded before.
  await (await as('attendance')).call('absRecord', 'GRN', classId, day, marks, 'None', 'None')
}

/**
 * Changes the rolls directly, without the stdMoveGroup call and without a date. Joining and moving
 * on share one changeMembership, so both steps belong to a single change of the store.
 */
const move = (id: string, from: string, to: string) =>
  store.change(() =>
    changeMembership(store, rolls => {
      rolls.join(to, store.need(Students, id))
      rolls.moveOn(from, store.need(Students, id), to)
    }),
  )

// The mark has to outlive a correction that cannot mention the child: after the move the old class
// no longer lists the mover, so the second record sends nothing about it.
test('who was marked and then moves stays marked, whoever is corrected on that roll call, until the next class has taken its own', async () => {
  const [from, to] = [classNamed('4')._id, classNamed('6')._id]
  await forget(today())
  // Both have to be present by default. A child who is unchecked already would count as absent
  // without being named, and the numbers below would prove nothing.
  const [mover, other] = (await rollCallOf(from, today())).filter(line => line.checked)
  await record(from, today(), [mover!._id])
  await move(mover!._id, from, to)
  expect((await rollCallOf(from, today())).map(line => line._id)).not.toContain(mover!._id)
  await record(from, today(), [other!._id])
  // Gives one number for each entry of the report: how often the mover’s name stands among the
  // absentees of its first detail.
  const absentees = async () => {
    const report = await (await as('attendance')).call('schlAbs4', 'GRN', today(), today(), true, false, false)
    return report.absDetail2!.map(of => of.details[0]!.slist!.filter(name => name === mover!.studentName).length)
  }
  expect(await absentees()).toEqual([1])
  expect((await rollCallOf(to, today())).find(line => line._id === mover!._id)).toMatchObject({ checked: false })
  // Nobody is named, yet the mover stays absent, because the new roll call proposed checked: false
  // and record keeps that. The count goes from [1] to [0, 1]: the old class is still in the report
  // for the other child, and the mover is now counted under the new one.
  await record(to, today(), [])
  expect(await absentees()).toEqual([0, 1])
})

// The two children have the same marks and differ only in how their move is entered. 'change'
// means that the child was in the old class until now, so the marks from there hold; 'slip' means
// that it was in the new class all along, so they do not.
test('the marks of the days before a move was entered hold until the next class has its own, unless the child was there already', async () => {
  const [principal, from, to] = [await as('principal'), classNamed('3')._id, classNamed('5')._id]
  const days = [-2, -1].map(offset => addDays(today(), offset))
  // The last but one of the class is moved by 'slip' and the last by 'change'. The empty defaults
  // only satisfy the types, as the fields of a roll line are optional.
  const [there, { _id = '', studentID = '' }] = presentIn(classNamed('3')).slice(-2) as [RollLine, RollLine]
  for (const day of days) {
    await forget(day)
    await record(from, day, [there._id!, _id])
    // The next class takes its roll calls before either child is on its roll, so it has attendance
    // for both days that says nothing about them.
    await record(to, day, [])
  }
  // The move is entered today but dated to the first of the two days, so both days fall into the
  // stay in the new class.
  const move = { schoolID: 'GRN', idSelected: from, toClass: to, joinDate: dateOf(days[0]!) }
  await principal.call('stdMoveGroup', { ...move, studentName: [studentID] }, 'change')
  await principal.call('stdMoveGroup', { ...move, studentName: [there.studentID!] }, 'slip')
  const absent = (id = _id) => days.map(day => awayAmong(store, [id], day).has(id))
  expect(absent(there._id)).toEqual([false, false])
  expect(absent()).toEqual([true, true])
  // This is not yet a mark of its own that says present: record takes over the absence that the
  // roll call proposes, so the answer stays [true, true].
  await record(to, days[1]!, [])
  expect(absent()).toEqual([true, true])
  // Sent without record, which could not turn an absence into a presence. Only the second day is
  // corrected, hence [true, false].
  const marks = [marked(_id, true)]
  await principal.call('absRecord', 'GRN', to, days[1]!, marks, 'None', 'None')
  expect(absent()).toEqual([true, false])
})

test('a child who was put into the class by mistake has no absences there', async () => {
  const { call } = await as('principal')
  const [classId, stray] = [classNamed('1')._id, presentIn(classNamed('2'))[0]!._id!]
  // The child only joins here and does not leave its own class, so it is on two rolls until
  // stdRemoveGroup takes it off this one.
  await store.change(() => changeMembership(store, rolls => rolls.join(classId, store.need(Students, stray))))
  await record(classId, today(), [stray])
  const { studentID } = store.need(Students, stray)
  // Looks at the same absence from the report of the class and from the child’s own list. Once the
  // child is out of the report the count is undefined and not 0, since there is no line left to
  // read it from.
  const absences = async () => [
    (await call('schlAbs5', 'GRN', today(), today(), classId)).absDetail2!.find(each => each.studentID === studentID)
      ?.count,
    ((await call('stdAbs', stray)) as StudentAbsences).alist?.[0]?.classId === classId,
  ]
  expect(await absences()).toEqual([1, true])
  await call('stdRemoveGroup', { idSelected: stray, groupsName: classId })
  expect((await rollCallOf(classId, today())).map(line => line._id)).not.toContain(stray)
  expect(await absences()).toEqual([undefined, false])
})

test('attendance under a wrong lesson or date is taken back by who works with the class, and its absences go too', async () => {
  const [teacher, driver, office] = [await as('teacher'), await as('driver'), await as('attendance')]
  const classId = classNamed('5')._id
  const absent = presentIn(classNamed('5'))[0]!._id!
  const day = addDays(today(), -100)
  const absences = () => store.count(AbsenceNotes, { studentID: absent, targetDate: dateOf(day) })
  await record(classId, day, [absent])
  // The roll call is read back for the id of its record, which the removals below need.
  const { record: id = '' } = await teacher.call('absCheck', 'GRN', classId, day, 'None', 'None')
  expect(absences()).toBe(1)
  // The refusal comes first, while the roll call still exists; after the teacher has removed it
  // there would be nothing to refuse.
  await expect(driver.remove(AttendanceDays, id)).rejects.toThrow('not authorised')
  await teacher.remove(AttendanceDays, id)
  // The note of the absence goes with the roll call, though nobody removes it by itself, and the
  // report no longer takes the day for one with attendance.
  expect([absences(), (await office.call('schlAbs2', 'GRN', day, day)).rDet[0]!.presence]).toEqual([0, false])
})

test('of two who submit a roll call at once, the second is refused', async () => {
  const { call } = await as('attendance')
  const lesson = ['GRN', classNamed('8')._id, today()] as const
  const { aList, version } = await call('absCheck', ...lesson, 'First Half', 'None')
  const marks = aList.map(({ _id }) => marked(_id, true))
  // Both submissions carry the version that was read before either of them. They run one after the
  // other, which is enough: by the second, the roll call is no longer the one that its version
  // speaks of.
  const submit = () => call('absRecord', ...lesson, marks, 'First Half', 'None', version)
  await submit()
  await expect(submit()).rejects.toThrow('Somebody else has just recorded')
})

test('a correction that chooses no class type keeps the one recorded', async () => {
  const { _id: classId } = classNamed('7')
  // Sorted by day, latest first, so this is the most recent roll call of the class. The correction
  // below goes to that same day.
  const [rollCall] = store.find(AttendanceDays, { classId }, { sort: { createdDt: -1 } })
  await store.change(() => store.update(AttendanceDays, rollCall!._id, { set: { classType: 'Online' } }))
  await record(classId, dayOf(rollCall!.createdDt), [rollCall!.marks[0]!._id])
  const corrected = store.need(AttendanceDays, rollCall!._id)
  // Shows that the correction was really written to this record. Without it, a call that changed
  // nothing would also leave 'Online' in place.
  expect(corrected.takenAt).not.toEqual(rollCall!.takenAt)
  expect(corrected.classType).toBe('Online')
})

test('a request for a child that has left waits for nobody, and waits again if the child never left', async () => {
  const [office, desk] = [await as('principal'), await as('attendance')]
  const { _id = '' } = withoutLeave(classNamed('3'))[0]!
  const days = { leaveStartDate: dateOf(addDays(today(), 3)), leaveEndDate: dateOf(addDays(today(), 4)) }
  const [selectClass, leaveNote] = [[classNamed('3')._id], 'A journey']
  await office.call('leaveStudentApply', { studentID: _id, selectClass, leaveNote, ...days })
  // Subscribed once and read again after each step, so the desk itself has to follow when the
  // child leaves and comes back.
  desk.subscribe('studLvRqsts', 'GRN', 'ALL')
  const waits = () => desk.holds(StudentLeaves).some(each => each.leaveNote === leaveNote)
  expect(waits()).toBe(true)
  // The last day lies before the leave, which begins in three days, so by then there is no child
  // left to be on leave.
  await office.call('exitStd', { idSelected: _id, lastDate: dateOf(yesterday) })
  expect(waits()).toBe(false)
  await office.update(Students, _id, { set: { status: true } }, undefined, 'slip')
  expect(waits()).toBe(true)
})

test('parents hear of the leave that their child asks for, and the family of what becomes of it', async () => {
  const [kabir, teacher, principal] = [await as('student'), await as('teacher'), await as('principal')]
  const { alist, ...parent } = store.first(RoleRecords, { userId: 'user-parent' })!
  // The child is added to those whom the account already has, because later tests still ask for
  // leave for GRN-S1001 as this parent. The alist of the role is left out of what is sent back.
  await principal.call('users.roleUpdate', { ...parent, parentOf: [...parent.parentOf!, 'S1004'], oDate: new Date() })
  const heard = (userId: string) => store.find(Notices, { userId }).flatMap(each => each.data.post?.msg ?? [])
  const days = { leaveStartDate: dateOf(today()), leaveEndDate: dateOf(addDays(today(), 1)) }
  await kabir.call('leaveStudentApply', {
    studentID: 'GRN-S1004',
    selectClass: [classNamed('5')._id],
    leaveNote: 'A wedding',
    ...days,
  })
  const { _id } = store.first(StudentLeaves, { leaveNote: 'A wedding' })!
  await teacher.call('addCommentL', _id, 'Whose?', '')
  await teacher.call('approveStudLeave', _id, 'Enjoy it', '')
  const decided = [
    expect.stringContaining('Whose?'),
    expect.stringMatching(/leave for Kabir Anand \(5-A\) from .* has been approved: Enjoy it/),
  ]
  // Other tests leave notices with these accounts too, so the expected ones need only be among
  // them. The parent must also have heard of the request itself; for the student only what
  // followed it is checked.
  expect(heard('user-parent')).toEqual(
    expect.arrayContaining([expect.stringContaining('Kabir Anand has asked for'), ...decided]),
  )
  expect(heard('user-student')).toEqual(expect.arrayContaining(decided))
})

test('a class teacher who has asked for leave for a child hears what its parents say to that, as often as they do', async () => {
  const days = { leaveStartDate: dateOf(addDays(today(), 40)), leaveNote: 'A match' }
  const asked = { studentID: 'GRN-S1001', selectClass: [classNamed('5')._id], ...days }
  await (await as('teacher')).call('leaveStudentApply', asked)
  const { _id } = store.first(StudentLeaves, { leaveNote: 'A match' })!
  const parent = await as('parent')
  // The same words twice, on purpose: if a repeated comment were taken for one already sent, the
  // teacher would have one message and not two.
  for (const _ of [1, 2]) await parent.call('addCommentL', _id, 'May he come after all?', '')
  expect(sentTo('user-teacher').filter(each => each.body.endsWith('May he come after all?'))).toHaveLength(2)
})

test('the office hears too of leave that is asked of a class teacher who never comes', async () => {
  const { services } = store.need(Accounts, 'user-teacher')
  // With services emptied, the teacher counts as one who never comes. The old value was read
  // before and goes back at the end, since later tests expect this teacher to be told of requests.
  await store.change(() => store.withoutRules.update(Accounts, 'user-teacher', { set: { services: {} } }))
  const days = { leaveStartDate: dateOf(addDays(today(), 19)) }
  const asked = { studentID: 'GRN-S1001', selectClass: [classNamed('5')._id], leaveNote: 'A fair', ...days }
  await (await as('parent')).call('leaveStudentApply', asked)
  expect(sentTo('user-attendance')[0]?.body).toContain('has asked for leave for Ishaan Krishnan')
  await store.change(() => store.withoutRules.update(Accounts, 'user-teacher', { set: { services } }))
})

test('leave from class and bus is one request: told once, taken back whole, and asked of whoever doesn’t know of it yet', async () => {
  const [parent, { _id: studentID }] = [await as('parent'), student('Diya Krishnan')]
  const [classId, { _id: route }] = [classNamed('2')._id, store.first(Classes, { class1: 'Route1', status: true })!]
  const day = dateOf(addDays(today(), 50))
  const ask = (...selectClass: string[]) =>
    parent.call('leaveStudentApply', { studentID, selectClass, leaveStartDate: day, leaveNote: 'Fever' })
  const asked = () => store.find(StudentLeaves, { studentID, leaveStartDate: day })
  // Only notices that name this day count, so requests from other tests don’t disturb the lists.
  // Each is given with the page that it opens.
  const news = (userId: string) =>
    store
      .find(Notices, { userId })
      .flatMap(({ data: { post } }) => (post?.msg.includes(formatDay(day)) ? [[post.msg, post.opens?.page]] : []))
  // Two classes make two leaves in the store but one notice, which names both. Taking back the
  // first of the leaves takes the other along, and the notice too.
  await ask(classId, route)
  expect(news('user-attendance')).toEqual([[expect.stringMatching(/Diya Krishnan \(2-A, Route1\)/), 'studentLeaves']])
  await parent.call('stdLeaveDel', asked()[0]!._id, true, '')
  expect(asked()).toEqual([])
  expect(news('user-attendance')).toEqual([])
  await ask(route)
  // The bus knows of the day already, so only the class is added and the order is [route,
  // classId]. With both known, the third try is refused.
  await ask(classId, route)
  expect(asked().map(each => each.cls)).toEqual([route, classId])
  await expect(ask(classId, route)).rejects.toThrow('needs no second request')
  // Class and bus were asked separately this time, so taking back the one leaves the other,
  // whereas above they were one request and went together.
  await parent.call('stdLeaveDel', asked()[1]!._id, true, '')
  expect(asked().map(each => each.cls)).toEqual([route])
  // Older ones don’t know who asked.
  await parent.call('stdLeaveDel', `${studentID}-leave-after`, true, '')
  expect(store.get(StudentLeaves, `${studentID}-leave-after`)).toBeUndefined()
})

test('a request for days to come waits on the desk of the child’s new class', async () => {
  const [principal, teacher] = [await as('principal'), await as('teacher')]
  const [from, to] = [classNamed('6')._id, classNamed('5')._id]
  const { _id = '' } = withoutLeave(store.need(Classes, from))[0]!
  // Two requests that differ only in name and last day: one ended three days ago, the other ends
  // in three days.
  for (const [leaveNote, day] of Object.entries({ Over: addDays(today(), -3), Coming: addDays(today(), 3) }))
    await principal.call('leaveStudentApply', {
      studentID: _id,
      selectClass: [from],
      leaveNote,
      leaveEndDate: dateOf(day),
    })
  await principal.call('stdRemoveGroup', { idSelected: _id, groupsName: from })
  await principal.call('insertStudentToClass', { schoolID: 'GRN', class1: to, studentID: [_id], doj: dateOf(today()) })
  teacher.subscribe('studLvRqsts', 'GRN', to)
  const waiting = teacher.holds(StudentLeaves).filter(each => each.studentID === _id)
  // The lengths must agree as well, so this also says that 'Over' has stayed behind.
  expect(waiting).toMatchObject([{ leaveNote: 'Coming' }])
  expect(store.find(Notices, { 'about.id': waiting[0]!._id, userId: 'user-teacher' })).toHaveLength(1)
  // Nothing is expected afterwards, but the call would throw if the teacher had no say over a
  // request that began in another class.
  await teacher.call('approveStudLeave', waiting[0]!._id, 'Granted', '')
})

test('a request for days to come is back with the class from which a child was moved by mistake', async () => {
  const principal = await as('principal')
  const [from, to] = [classNamed('6')._id, classNamed('5')._id]
  const { _id = '', studentID = '' } = withoutLeave(store.need(Classes, from))[0]!
  const leave = { selectClass: [from], leaveNote: 'A wedding', leaveEndDate: dateOf(addDays(today(), 3)) }
  await principal.call('leaveStudentApply', { studentID: _id, ...leave })
  const move = { schoolID: 'GRN', studentName: [studentID] }
  // Several tests use the note 'A wedding', so the search begins with the child. cls is the class
  // on whose desk the request lies.
  const desk = () => store.find(StudentLeaves, { studentID: _id }).find(each => each.leaveNote === 'A wedding')!.cls
  await principal.call('stdMoveGroup', { ...move, idSelected: from, toClass: to, joinDate: dateOf(today()) }, 'change')
  expect(desk()).toBe(to)
  await principal.call('stdMoveGroup', { ...move, idSelected: to, toClass: from }, 'slip')
  expect(desk()).toBe(from)
})

test('a request for next week stays with the running class, though the child is on the next year’s roll already', async () => {
  const principal = await as('principal')
  const { _id: running, year } = classNamed('6')
  const { _id = '' } = withoutLeave(store.need(Classes, running))[1]!
  const begins = dateOf(addDays(today(), 60))
  // The year is kept as text, so it is made a number before adding: '2030' gives '2031', where
  // adding 1 to the text would give '20301'.
  const next = { schoolID: 'GRN', typeOfClass: 'Main', year: `${Number(year) + 1}`, class1: '7', section: 'A' }
  const ahead = await store.change(() =>
    changeMembership(store, rolls => rolls.create({ ...next, validStDt: begins })._id),
  )
  const enter = (class1: string, doj: CalendarDate) =>
    principal.call('insertStudentToClass', { schoolID: 'GRN', class1, studentID: [_id], doj })
  await enter(ahead, begins)
  const leave = { selectClass: [running], leaveNote: 'A wedding', leaveStartDate: dateOf(addDays(today(), 7)) }
  await principal.call('leaveStudentApply', { studentID: _id, ...leave })
  // Taking the child out and entering it again makes the request look for a class anew, with two
  // on offer. The new one begins in 60 days and the leave in 7, so only the running class fits.
  await principal.call('stdRemoveGroup', { idSelected: _id, groupsName: running })
  await enter(running, dateOf(today()))
  expect(store.find(StudentLeaves, { studentID: _id }).map(each => each.cls)).toEqual([running])
  await store.change(() => store.withoutRules.remove(Classes, ahead))
})

// Approved leave has to go back to 'applied' before it can be deleted. The parent can do neither
// while the approval stands; the office undoes it with 'slip', and then the parent’s deletion goes
// through.
test('an approval of the wrong days can be taken back by the class, and the request deleted', async () => {
  const [parent, teacher, office] = [await as('parent'), await as('teacher'), await as('attendance')]
  const { _id: studentID } = student('Ishaan Krishnan')
  const leave = {
    studentID,
    selectClass: [classNamed('5')._id],
    leaveNote: 'A wedding',
    leaveEndDate: dateOf(addDays(today(), 30)),
  }
  await parent.call('leaveStudentApply', { ...leave, leaveStartDate: dateOf(today()) })
  const { _id } = store.first(StudentLeaves, { studentID, leaveNote: 'A wedding' })!
  await teacher.call('approveStudLeave', _id, 'Noted', '')
  await expect(parent.call('stdLeaveDel', _id, true, '')).rejects.toThrow('Cannot delete approved leave')
  await expect(parent.call('approveStudLeave', _id, 'Wrong', '', 'slip')).rejects.toThrow('not authorised')
  await office.call('approveStudLeave', _id, 'Only one day was meant', '', 'slip')
  expect(store.need(StudentLeaves, _id)).toMatchObject({
    leaveStatus: 'applied',
    comment: [{ comment: 'Only one day was meant' }],
  })
  // Nobody goes by it any more, so the family can ask for that day.
  const { aList } = await teacher.call('absCheck', 'GRN', classNamed('5')._id, today(), 'Hindi', 'None')
  // The child is expected in class again. Leave of 30 days that still counted would show here as
  // checked: false.
  expect(aList.find(each => each._id === studentID)).toMatchObject({ checked: true, checkedN: false })
  await parent.call('leaveStudentApply', { ...leave, leaveNote: 'One day', leaveEndDate: dateOf(today()) })
  await parent.call('stdLeaveDel', _id, true, '')
  // Both requests are gone at the end, so the child is not on leave in the tests that follow.
  await parent.call('stdLeaveDel', store.first(StudentLeaves, { studentID, leaveNote: 'One day' })!._id, true, '')
})

test('leave that was asked for goes along to the next class', async () => {
  const [from, to] = [classNamed('3')._id, classNamed('2')._id]
  const { _id = '', studentID } = withoutLeave(store.need(Classes, from)).at(-1)!
  const { call } = await as('principal')
  // The leave is for today alone, and so is the listing, which shows at once which of the two
  // classes has it after the move.
  const days = { leaveStartDate: dateOf(today()), leaveEndDate: dateOf(today()) }
  await call('leaveStudentApply', { studentID: _id, selectClass: [from], leaveNote: 'A wedding', ...days })
  await move(_id, from, to)
  const listed = async (classId: string) =>
    (await call('absCheckToday', 'GRN', classId, dateOf(today()))).hlist.some(each => each.sid === studentID)
  expect([await listed(from), await listed(to)]).toEqual([false, true])
})

test('charts and reports count the same absences, and every gender', async () => {
  await forget(yesterday)
  const main = classNamed('5')._id
  const club = store.first(Classes, { schoolID: 'GRN', status: true, class1: 'Choir' })!._id
  const absent = (await rollCallOf(main, yesterday)).find(line => line.checked)!._id
  await store.change(() => store.update(Students, absent, { set: { gender: 'Other' } }))
  await record(main, yesterday, [absent])
  // Nobody in the club is present, so a chart that counted clubs and a report that did not would
  // come to different numbers.
  await record(
    club,
    yesterday,
    (await rollCallOf(club, yesterday)).map(line => line._id),
  )

  const { call } = await as('principal')
  const { dataTotal, datasub } = (await call('schlAbs5', 'GRN', yesterday, yesterday, false)).absDetail5![0]!.data[0]!
  // The report gives the number, and both charts must show that same number under that day.
  const point = { day: formatDay(yesterday, 'DD-MMM'), count: dataTotal.nclsa }
  expect((await call('schlAbs')).day1).toContainEqual(point)
  expect(figuresOf(store, store.need(Schools, 'GRN')).dash!.abslist).toContainEqual(point)

  // Looks at the class whose roll call was taken. The one child of gender 'Other' was recorded
  // absent, hence one in all, none present and one absent.
  expect(datasub.find(({ data }) => data.take)!.data).toMatchObject({ other: 1, pother: 0, aother: 1, err: 0 })
  expect(dataTotal).toMatchObject({ nother: 1, notherp: 0, nothera: 1 })
  expect(dataTotal.nfemale + dataTotal.nmale + dataTotal.nother + dataTotal.nerr).toBe(dataTotal.ntot)
  const { gender, graph1 } = await call('getGenderRatio', main)
  expect(gender.male + gender.female + gender.other).toBe(gender.total)
  expect(graph1.data.columns).toContainEqual(['other', 1])
})

test('a class that is closed has still missed the days before, and misses none after', async () => {
  const { call } = await as('principal')
  const closing = classNamed('5', 'B')._id
  await forget(yesterday)
  // Another class takes its roll call, so there is attendance on that day for the closing class to
  // have missed.
  await record(classNamed('5')._id, yesterday, [])
  const reports = async () => [
    await call('schlAbs2', 'GRN', yesterday, yesterday),
    await call('schlAbs5', 'GRN', yesterday, yesterday, false),
    await call('getGenderRatio', closing),
  ]
  // Taken while the class is still open. Closing it must leave these three answers about yesterday
  // exactly as they were.
  const before = await reports()
  await store.change(() => changeMembership(store, rolls => rolls.change(closing, { status: false })))
  expect(await reports()).toEqual(before)
  expect((await call('schlAbs2', 'GRN', today(), today())).rDet[0]!.missed).not.toContain('5-B')
})

test('a class without attendance misses none', async () => {
  const { call } = await as('principal')
  await forget(today())
  await record(classNamed('5')._id, today(), [])
  const missed = async () => (await call('schlAbs2', 'GRN', today(), today())).rDet[0]!.missed
  // Makes sure that the class counts as missing first; otherwise its absence from the list below
  // would say nothing about the option.
  expect(await missed()).toContain('6-A')
  await store.change(() => store.update(Classes, classNamed('6')._id, { set: { optStdAttendence: false } }))
  expect(await missed()).not.toContain('6-A')
})

test('next year’s classes miss nothing and count nobody before their year takes attendance', async () => {
  const { call } = await as('principal')
  const { _id: running, year } = classNamed('5')
  await record(running, today(), [])
  const reports = async () =>
    [await call('schlAbs2', 'GRN', today(), today()), await call('schlAbs5', 'GRN', today(), today(), false)] as const
  const before = await reports()
  const next = String(Number(year) + 1)
  await store.change(() =>
    changeMembership(store, rolls => {
      // Valid from today and with a child on its roll, so neither an empty class nor a later start
      // keeps it out of the reports. What keeps it out is that its year has taken no attendance
      // yet.
      const main = { schoolID: 'GRN', typeOfClass: 'Main', validStDt: dateOf(today()) }
      const { _id } = rolls.create({ ...main, year: next, class1: '5', section: 'A' })
      rolls.join(_id, student('Ishaan Krishnan'))
    }),
  )
  expect(await reports()).toEqual(before)
  await record(`GRN-${next}-5-A`, today(), [])
  // Both classes are called 5-A, so each name is given with its year.
  expect((await reports())[0].rDet[0]!.given).toEqual(expect.arrayContaining([`5-A (${year})`, `5-A (${next})`]))
  // Once that year meets, nobody has to close the classes of the one before.
  await forget(today())
  // Now only the next year has attendance on this day, so the classes of the year before are no
  // longer missing.
  await record(`GRN-${next}-5-A`, today(), [])
  expect((await reports())[0].rDet[0]!.missed).not.toContain(`1-A (${year})`)
})

test('a teacher who puts a child into her class reads neither its leave nor its diary before the office has confirmed that', async () => {
  const [teacher, office] = [await as('teacher'), await as('principal')]
  const [own, other] = [classNamed('5')._id, classNamed('8')]
  const { _id = '', studentID = '' } = withoutLeave(other)[0]!
  const leave = { leaveNote: 'An operation', leaveStartDate: dateOf(today()), leaveEndDate: dateOf(today()) }
  await office.call('leaveStudentApply', { studentID: _id, selectClass: [other._id], ...leave })
  await office.call('stdRemoveGroup', { idSelected: _id, groupsName: other._id })
  // The teacher’s own entry is what isToldOf holds back: a roll line with enteredBy does not yet
  // open the child’s leave to the staff of the class.
  await teacher.call('insertStudentToClass', { schoolID: 'GRN', class1: own, studentID: [_id] })
  // Asks anew on each call, the subscription included, whose answer says whether the diary may be
  // read.
  const reads = async () => [
    (await teacher.call('absCheckToday', 'GRN', own, dateOf(today()))).hlist.some(each => each.sid === studentID),
    (await teacher.call('clsDash1', own)).lv.some(each => each.studentId === studentID),
    teacher.subscribe('stddiary', today(), _id, 'GRN', ''),
  ]
  expect(await reads()).toEqual([false, false, false])
  // The same call from the office confirms the entry of the teacher, though the child is on the
  // roll already.
  await office.call('insertStudentToClass', { schoolID: 'GRN', class1: own, studentID: [_id] })
  expect(await reads()).toEqual([true, true, true])
})

test('who decides on leave hears of it, and only what parents ask for, or the class approves, notifies an absence', async () => {
  const [kabir, parent, teacher, principal] = await Promise.all(
    ['student', 'parent', 'teacher', 'principal'].map(who => as(who)),
  )
  const [{ _id: classId }, day] = [classNamed('5'), addDays(today(), -40)]
  const ask = (person: typeof kabir, studentID: string) =>
    person!.call('leaveStudentApply', {
      studentID,
      selectClass: [classId],
      leaveStartDate: dateOf(day),
      leaveEndDate: dateOf(day),
      leaveNote: 'Dentist',
    })
  // Without recorded marks, the roll call shows what it proposes from the leaves alone.
  await forget(day)
  await ask(kabir, 'GRN-S1004')
  expect(sentTo('user-teacher')[0]?.body).toContain('has asked for leave for Kabir Anand')
  await ask(parent, 'GRN-S1001')
  // The child, class and day are those of the parent’s request, which stands by now. The order
  // matters: asked first, the principal’s would be the one that stands.
  await expect(ask(principal, 'GRN-S1001')).rejects.toThrow('has been asked for already')
  const lines = async () => {
    const { aList } = await teacher!.call('absCheck', 'GRN', classId, day, 'None', 'None')
    return ['GRN-S1004', 'GRN-S1001'].map(id => aList.find(each => each._id === id)!)
  }
  // Both children are expected to be away, but only the parent’s request counts as a notice.
  // isVouchedFor draws the same line: an unapproved request needs an employee or a known parent
  // behind it, and approval makes up for that.
  expect(await lines()).toMatchObject([
    { checked: false, checkedN: false },
    { checked: false, checkedN: true },
  ])
  const { _id } = store.first(StudentLeaves, { studentID: 'GRN-S1004', leaveNote: 'Dentist' })!
  await teacher!.call('approveStudLeave', _id, 'Get well', '')
  expect((await lines())[0]).toMatchObject({ checkedN: true })
})

test('who takes over a class hears on that day what leave waits there', async () => {
  const [aClass, tomorrow] = [classNamed('7'), addDays(today(), 1)]
  const before = atWorkIn(aClass).find(each => leadsClass(aClass, each._id))!
  const successor = store.need(Employees, store.first(RoleRecords, { userId: 'user-teacher' })!.alist!.addInfo!.empIdf)
  const { _id: studentID = '' } = withoutLeave(aClass)[0]!
  const leave = { leaveNote: 'A wedding', leaveStartDate: dateOf(addDays(today(), 8)), selectClass: [aClass._id] }
  await (await as('principal')).call('leaveStudentApply', { studentID, ...leave })
  await store.change(() =>
    changeMembership(store, rolls => {
      // The old class teacher goes and the new one comes on the same day, tomorrow, so today
      // nothing has changed yet and nobody new has been told.
      rolls.release(aClass._id, before._id!, tomorrow)
      rolls.employ(aClass._id, successor, { headTeacher: 'Class-Teacher', doj: dateOf(tomorrow) })
    }),
  )
  const { _id } = store.first(StudentLeaves, { studentID, leaveNote: 'A wedding' })!
  const told = () => store.find(Notices, { 'about.id': _id, userId: 'user-teacher' }).length
  expect(told()).toBe(0)
  // Only Date is replaced, so real timers go on while the changes are awaited. One minute past
  // midnight is already the successor’s first day.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(tomorrow, '00:01') })
  // Runs the daily work of the features twice on that date. The second round must not tell the
  // successor again, so the count stays at 1.
  for (const _night of [1, 2]) for (const { daily } of features) await store.change(() => daily?.(store))
  vi.useRealTimers()
  expect(told()).toBe(1)
})
