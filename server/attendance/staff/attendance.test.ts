/*
 * Runs staff attendance through the calls of a sample school: registering, taking the sheet,
 * correcting it, leaves by the half day, departures and the removal of a sheet. The tests share
 * one store and build on each other, so their order matters. The registration approved in the
 * first shows up in the second, and later ones find today already recorded. Totals are read from
 * what the desk receives by subscription, which tests the live figures along with the stored ones.
 */
import { beforeAll, expect, test } from 'vitest'
import { EmployeeDays, EmployeeLeaves, Registrations, StaffDays } from '../../../contract/attendance/kinds.ts'
import { forDateOf } from '../../../contract/attendance/staff.ts'
import { addDays, dateOf, dayOf, formatDay, momentOn, today, weekdayOf } from '../../../contract/days.ts'
import { Employees } from '../../../contract/people/kinds.ts'
import { sampleSchool } from '../../testing.ts'
import { register } from './attendance.ts'

const { store, as, listsOf, sentTo } = sampleSchool()

const employee = (username: string) => listsOf(username).empIdf!
/**
 * Selects today's record of one employee, both among the registrations and among the days.
 */
const ofToday = (teacherId: string) => ({ teacherId, forDate: forDateOf(today()) })
let desk: Awaited<ReturnType<typeof as>>
/**
 * Reads the copy held by the subscribed desk and not the store, so the counts derived for readers
 * are tested as well.
 */
const summary = (day = today()) => desk.holds(StaffDays).find(each => dayOf(each.createdDt) === day)

// Who has swiped today in the sample is drawn by lot.
beforeAll(async () => {
  // Cleared before the desk subscribes, so that the first test can expect exact figures.
  await store.change(() => {
    for (const kind of [Registrations, EmployeeDays])
      for (const { _id } of store.find(kind, { forDate: forDateOf(today()) })) store.remove(kind, _id)
  })
  desk = await as('attendance')
  desk.subscribe('empattend')
})

test('a registration is one’s own and for now; approved, it counts as present and stays', async () => {
  const [teacher, office] = [await as('teacher'), await as('attendance')]
  // The call is made by the teacher whoever `who` names, which lets the next line try to register
  // somebody else. Within this test it hides the imported `register`.
  const register = (who: string, at = new Date(), north = 18.5304) =>
    teacher.call('staffAttendReg', employee(who), at, [north, 73.8567], 'Training')
  await expect(register('nurse')).rejects.toThrow('not authorised')
  await expect(register('teacher', new Date(), 91)).rejects.toThrow('no place on earth')
  // The time sent is years old, yet the registration is found under today on the next line: the
  // day doesn't come from the caller.
  await register('teacher', new Date('2020-01-01'))
  const { _id, distFrom } = store.first(Registrations, ofToday(employee('teacher')))!
  expect(distFrom).toBe(1.11)

  // Before approval neither the teacher can approve nor the nurse delete it. After approval even
  // its owner can't delete it any more.
  await expect(teacher.call('apprAttend', _id)).rejects.toThrow('not authorised')
  await expect((await as('nurse')).call('staffAttendRegDel', _id)).rejects.toThrow('not authorised')
  await office.call('apprAttend', _id)
  expect(store.first(EmployeeDays, ofToday(employee('teacher')))).toMatchObject({
    absence: false,
    attendType: 'Training',
  })
  await expect(teacher.call('staffAttendRegDel', _id)).rejects.toThrow("can't be deleted")
  await office.call('attendReCalc', 'NA', dateOf(today()), '')
  // The total is compared with the number of stored days, so the test doesn't depend on the size
  // of the sample school.
  expect(summary()).toMatchObject({ total: store.count(EmployeeDays, { forDate: forDateOf(today()) }), absence: 0 })
  expect(teacher.subscribe('attendReg', 'GRN', employee('nurse'))).toBe(false)
})

test('the sheet holds who is in service, knows who is on leave, and is replaced only for a reason', async () => {
  const { call } = await as('attendance')
  // The last day was yesterday, so the tailor must be missing from today's sheet.
  await store.change(() => store.update(Employees, employee('tailor'), { set: { dol: dateOf(addDays(today(), -1)) } }))
  // `version` belongs to the sheet before anything was recorded. It is kept to be sent later, when
  // it is out of date.
  const { pCheck, aList, version } = await call('absCheckE', 'GRN', today())
  expect(pCheck).toBe(false)
  expect(aList.map(line => line._id)).toContain(employee('teacher'))
  expect(aList.map(line => line._id)).not.toContain(employee('tailor'))
  const hasRegistered = (who: string) => aList.find(line => line._id === employee(who))?.registered
  expect([hasRegistered('teacher'), hasRegistered('nurse')]).toEqual([true, false])
  const onLeave = store.first('TeacherOther', { type: 'leave', leaveNote: 'Visiting my parents' })!.teacherId
  // The one employee on leave is the one line not ticked in advance.
  expect(aList.filter(line => !line.checked).map(line => line._id)).toEqual([onLeave])

  // Sends no version, so the check for a sheet that was overtaken doesn't come into play. The day
  // and the reason can be varied.
  const submit = (marks: typeof aList, reason = '', day = today()) => call('absRecordE', 'GRN', day, marks, reason, '')
  // The first line sent twice has to refuse the sheet as a whole.
  await expect(submit([...aList, aList[0]!])).rejects.toThrow('employees have changed')
  // Three days ahead is the future in any time zone, so the hour at which the test runs makes no
  // difference.
  await expect(submit(aList, '', addDays(today(), 3))).rejects.toThrow('Date is in future')
  await submit(aList)
  // A good reason doesn't help here: the sheet was recorded after this version was read.
  await expect(call('absRecordE', 'GRN', today(), aList, 'At once', '', version)).rejects.toThrow('Somebody else')
  // Ticks everybody except the teacher, including the employee on leave. That is why exactly one
  // absence is expected below.
  const corrected = aList.map(line => ({ ...line, checked: line._id !== employee('teacher') }))
  // The first record needed no reason, a replacement does, and a blank is none.
  await expect(submit(corrected, ' ')).rejects.toThrow('Need to Enter the reason')
  await submit(corrected, 'Mixed up')
  // Both submissions stay listed with their reasons, while the figures are those of the second.
  expect(summary()).toMatchObject({
    total: aList.length,
    absence: 1,
    submitted: [{ reason: '' }, { reason: 'Mixed up' }],
  })
  expect(await call('empAbs', 'GRN', today(), today(), true, false)).toMatchObject({
    absDetail2: [{ teacherName: 'Asha Sundaram', count: 1 }],
    absDetail: [{ total: aList.length, absence: 1, teacherList: [{ teacherName: 'Asha Sundaram' }], tleft: [] }],
  })
})

test.each([
  ['begins', [{ startHalf: true }], [true, false]],
  ['ends', [{ endHalf: true }], [false, true]],
  ['ends, and goes on,', [{ endHalf: true }, { leaveStartDate: today(), startHalf: true }], [false, false]],
])('who %s a leave with half a day is at work for the other half, if any', async (_, leaves, present) => {
  // Yesterday and today, in the order of the expected pair. A leave that begins with a half day
  // gives [true, false]: at work for part of yesterday, away today. In the third case one leave
  // takes a half of today and the next takes the other, so nothing is left to work.
  const days = [addDays(today(), -1), today()]
  const [leaveStartDate, leaveEndDate] = days
  const teacherId = employee('librarian')
  await store.change(() => {
    // Recorded days would take precedence over the leaves on the sheet, so they go first.
    for (const { _id } of store.find(EmployeeDays, { teacherId })) store.remove(EmployeeDays, _id)
    // The fields of the case are spread last and override the dates and halves above them. The
    // fixed ids let each case replace the leaves of the one before.
    for (const [at, half] of leaves.entries())
      store.withoutRules.put(EmployeeLeaves, {
        ...store.first(EmployeeLeaves, { status: 'approved' })!,
        _id: `half-${at}`,
        teacherId,
        leaveStartDate,
        leaveEndDate,
        startHalf: false,
        endHalf: false,
        ...half,
      })
  })
  const { call } = await as('attendance')
  const sheets = await Promise.all(days.map(day => call('absCheckE', 'GRN', day)))
  expect(sheets.map(({ aList }) => aList.find(line => line._id === teacherId)!.checked)).toEqual(present)
})

test('who was recorded and then leaves stays on that day’s sheet', async () => {
  const { call } = await as('attendance')
  const sheet = async () => (await call('absCheckE', 'GRN', today())).aList
  const before = await sheet()
  // Today was recorded by an earlier test, so a reason has to be given.
  await call('absRecordE', 'GRN', today(), before, 'Again', '')
  const nurse = employee('nurse')
  await store.change(() => store.update(Employees, nurse, { set: { status: false, dol: dateOf(today()) } }))
  // If the nurse were missing from the sheet after leaving, no line would be marked absent and the
  // absence of 1 below would fail.
  const marks = (await sheet()).map(line => ({ ...line, checked: line._id !== nurse }))
  await call('absRecordE', 'GRN', today(), marks, 'She did not come', '')
  expect(summary()).toMatchObject({ total: before.length, absence: 1 })
})

test('nobody is absent after the last day, whenever that is entered, and who cancels a leave has its days checked', async () => {
  const [office, principal, leaves] = [await as('attendance'), await as('principal'), await as('leaves')]
  // Three and two days ago. The first becomes the last day of work, the second the day that must
  // stop counting.
  const [librarian, days] = [employee('librarian'), [-3, -2].map(offset => addDays(today(), offset))]
  const sheet = async (day: string) => (await office.call('absCheckE', 'GRN', day)).aList
  // The librarian is absent on both days and everybody else present, so the figures below belong
  // to one person.
  for (const day of days) {
    const marks = (await sheet(day)).map(line => ({ ...line, checked: line._id !== librarian }))
    await office.call('absRecordE', 'GRN', day, marks, 'Anew', '')
  }
  // Two views of the report: days absent per person and absences per day. [[2], [1, 1]] is one
  // person absent twice, once on each day.
  const counted = async () => {
    const { absDetail, absDetail2 } = await office.call('empAbs', 'GRN', days[0]!, days[1]!, true, false)
    return [absDetail2.map(each => each.count), absDetail.map(each => each.absence)]
  }
  const totals = () => days.map(day => summary(day)!.absence)
  expect([await counted(), totals()]).toEqual([
    [[2], [1, 1]],
    [1, 1],
  ])

  // Laid over the first day without the rules, because a leave in the past is wanted here.
  // Cancelling it leaves an absence without a leave, and the attendance office is told of that
  // day.
  await store.change(() => {
    const leave = store.first(EmployeeLeaves, { status: 'approved' })!
    const dates = { leaveStartDate: days[0], leaveEndDate: days[0], startHalf: false, endHalf: false }
    store.withoutRules.put(EmployeeLeaves, { ...leave, _id: 'came', teacherId: librarian, ...dates })
  })
  await leaves.call('cancelLeave', 'came')
  expect(sentTo('user-attendance')[0]?.body).toContain(`absent on ${formatDay(days[0])}`)

  const asOnBoth = [await counted(), totals()]
  // With the first day as the last one at work, the second no longer counts: [[2], [1, 1]] becomes
  // [[1], [1, 0]], and the desk's totals follow.
  await principal.call('removeEmp', { idSelected: librarian, lastDate: dateOf(days[0]!) })
  const untilTheFirst = [await counted(), totals()]
  expect(untilTheFirst).toEqual([
    [[1], [1, 0]],
    [1, 0],
  ])

  const left = store.need(Employees, librarian)
  // Taking the librarian back doesn't bring the second absence back, nor does a new joining date
  // of today. The old sheet still lists who was recorded on it.
  await principal.update(Employees, librarian, { set: { status: true } })
  expect([await counted(), totals()]).toEqual(untilTheFirst)
  await principal.update(Employees, librarian, { set: { doj: dateOf(today()) } })
  expect([await counted(), totals()]).toEqual(untilTheFirst)
  expect((await sheet(days[0]!)).map(line => line._id)).toContain(librarian)

  // Puts back the state after leaving, so that the last call tests a removal without a last date.
  // Both absences count again then.
  await store.change(() => store.withoutRules.put(Employees, left))
  await principal.call('removeEmp', { idSelected: librarian })
  expect([await counted(), totals()]).toEqual(asOnBoth)
})

test('a Sunday that was recorded by mistake is none, for all but who had it approved', async () => {
  const { call, remove } = await as('attendance')
  // Goes back to the Sunday of this week and then one week more: on a Wednesday that is 3 + 7 = 10
  // days. On a Sunday it is 7, so the day is in the past whenever the test runs.
  const sunday = addDays(today(), -7 - weekdayOf(today()))
  const swiped = employee('teacher')
  const ofDay = { forDate: forDateOf(sunday) }
  await store.change(() => {
    // Calls the imported function directly, since the method used in the first test registers for
    // now and can't reach a past Sunday.
    const { _id } = register(store, swiped, momentOn(sunday, '09:00'), [80, 13], 'WFH')
    store.update(Registrations, _id, { set: { approved: true } })
  })
  const { aList } = await call('absCheckE', 'GRN', sunday)
  await call('absRecordE', 'GRN', sunday, aList, '', '')
  // The sheet is read again because the id of the record exists only after it was submitted.
  await remove(StaffDays, (await call('absCheckE', 'GRN', sunday)).record!)
  // Of the whole sheet one day is left, the one that rests on an approved registration. The others
  // are gone with the sheet, and it counts as not taken.
  expect(store.find(EmployeeDays, ofDay)).toMatchObject([{ teacherId: swiped, absence: false, attendType: 'WFH' }])
  expect((await call('absCheckE', 'GRN', sunday)).pCheck).toBe(false)
})
