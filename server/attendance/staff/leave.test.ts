/*
 * Follows staff leave from the request through approval, rejection and cancelling, and checks what
 * each step does to entitlements, notices, reports and the roll call. The tests share one sample
 * school, so they use different people, ids or dates, and some put back what they changed. People
 * act through as(), with the rights of their account, while the results are read from the store,
 * from subscriptions or from the notices sent. Where the rules would stand in the way of a
 * situation, or no method is being tested, the store is changed directly inside store.change.
 */
import { expect, test } from 'vitest'
import { RoleRecords } from '../../../contract/accounts/kinds.ts'
import { EmployeeDays, EmployeeLeaves, Entitlements, LeaveTypes } from '../../../contract/attendance/kinds.ts'
import { forDateOf } from '../../../contract/attendance/staff.ts'
import { newestLeaves, type TeacherLeaveRequest } from '../../../contract/attendance/staffLeave.ts'
import { type AnyDay, addDays, addMonths, dateOf, formatDay, today } from '../../../contract/days.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Employees } from '../../../contract/people/kinds.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { sampleYear } from '../../sample/year.ts'
import { figuresOf } from '../../setup/figures.ts'
import { sampleSchool } from '../../testing.ts'
import { recordDay } from './attendance.ts'

const { store, as, sentTo, listsOf } = sampleSchool()

const { year: leaveYear } = sampleYear()
const employee = (username: string) => listsOf(username).empIdf!
/**
 * Gives undefined if the employee has no line of that type, but throws if he has no entitlements
 * for the year at all.
 */
const lineOf = (username: string, code: string) =>
  store
    .first(Entitlements, { teacherId: employee(username), year: leaveYear })!
    .leaveDetails.find(line => line.code === code)

/**
 * Files a request as that user: one day of CL from today, without an end date. The fields in more
 * come last, so they can replace anything, even the employee or the status.
 */
async function apply(username: string, _id: string, more: Partial<TeacherLeaveRequest> = {}) {
  const request = {
    _id,
    teacherId: employee(username),
    leaveType: 'CL',
    leaveYear,
    effDays: 1,
    leaveStartDate: today(),
    ...more,
  }
  await (await as(username)).insert(EmployeeLeaves, request)
}

test('approval counts the days once, loading again keeps them and the adjustments, cancelling gives them back', async () => {
  const [office, principal, teacher] = [await as('leaves'), await as('principal'), await as('teacher')]
  // Two days of which the last is a half: 2 - 0.5 = 1.5.
  const days = { leaveStartDate: addDays(today(), 2), leaveEndDate: addDays(today(), 3), endHalf: true, effDays: 1.5 }
  await apply('teacher', 'soon', { status: 'approved', ...days })
  // The request was sent as approved, yet it is stored as applied: nobody can approve by filing.
  expect(store.need(EmployeeLeaves, 'soon')).toMatchObject({ status: 'applied', teacher: 'Asha Sundaram' })
  // A rejected request can still be approved, but an approved one not a second time.
  await office.call('rejectLeave', 'soon')
  await office.call('approveLeave', 'soon')
  await expect(office.call('approveLeave', 'soon')).rejects.toThrow('status is "approved"')
  await principal.call('leaveAdj', { teacherId: employee('teacher'), leaveType: 'CL', leaveYear, effDays: -0.5 })

  // Loading the year again must take the new 14 from the type and keep the rest: adj stays at
  // -0.5, and taken is counted afresh from the one approved request, 1.5.
  await office.update(LeaveTypes, 'GRN-leave-CL', { set: { numberOfLeave: 14 } })
  await office.call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  expect(lineOf('teacher', 'CL')).toMatchObject({ numberOfLeave: 14, adj: -0.5, taken: 1.5 })
  // Loading hands out only types with autoInclude, so there is no line for ML until somebody
  // grants it.
  expect(lineOf('teacher', 'ML')).toBeUndefined()
  const { rlist } = await office.call('getleaveApplicationsEnt', 'GRN', '')
  expect(rlist).toContainEqual(expect.objectContaining({ name: 'Asha Sundaram', ...lineOf('teacher', 'CL') }))

  await teacher.call('cancelLeave', 'soon')
  // Taken is summed from approved requests alone, so it falls from 1.5 to 0 once this one is
  // cancelled.
  expect(lineOf('teacher', 'CL')!.taken).toBe(0)
  await expect(office.call('approveLeave', 'soon')).rejects.toThrow('status is "cancelled"')
})

test('leave that has begun is given back only by an approver', async () => {
  const sick = `${employee('teacher')}-request-SL`
  await expect((await as('teacher')).call('cancelLeave', sick)).rejects.toThrow('has begun')
  await (await as('leaves')).call('cancelLeave', sick)
  expect(lineOf('teacher', 'SL')!.taken).toBe(0)
})

test.each([
  ['of today', []],
  ['without dates', ['leaveStartDate'] as const],
])('so is approved leave %s', async (name, unset) => {
  // The name of the case serves as the id too: "of today" becomes "of-today". One replacement is
  // enough, as each name has a single space.
  const [id, office] = [name.replace(' ', '-'), await as('leaves')]
  await apply('teacher', id)
  // The start is taken away in the store, after filing. For the case of today the list is empty
  // and the request stays as it was.
  await store.change(() => store.update(EmployeeLeaves, id, { unset: [...unset] }))
  await office.call('approveLeave', id)
  // Leave without a start can't be shown to lie ahead, so it is treated like leave that has begun.
  await expect((await as('teacher')).call('cancelLeave', id)).rejects.toThrow('has begun')
  // Cancelling also frees today for the next case, which files for the same day and would
  // otherwise be refused as an overlap.
  await office.call('cancelLeave', id)
})

test('employees see and file their own, and nobody decides on his own', async () => {
  const [nurse, office] = [await as('nurse'), await as('leaves')]
  await apply('leaves', 'own')
  // The role that lets him approve for others doesn't help him with his own request.
  await expect(office.call('approveLeave', 'own')).rejects.toThrow('Somebody else has to decide')
  for (const method of ['approveLeave', 'rejectLeave', 'cancelLeave', 'checkLeave'] as const)
    await expect(nurse.call(method, 'own')).rejects.toThrow('not authorised')
  await expect(apply('nurse', 'forged', { teacherId: employee('teacher') })).rejects.toThrow('not authorised')
  // The status changes only through the methods; writing it directly is refused even to an
  // approver.
  await expect(office.update(EmployeeLeaves, 'own', { set: { status: 'approved' } })).rejects.toThrow('not authorised')
  await expect(office.call('leaveAdj', { teacherId: employee('leaves'), leaveYear, effDays: 9 })).rejects.toThrow(
    'not authorised',
  )

  // She asks for the office's list as well as her own, and must still receive no one else's
  // requests.
  nurse.subscribe('leaveApplicationsEmp', 'GRN')
  nurse.subscribe('leaveApplications', 'GRN')
  expect(new Set(nurse.holds('TeacherOther').map(each => each.teacherId))).toEqual(new Set([employee('nurse')]))
})

test('the office notes the leave of who calls in ill, with or without an account, and the roll call has him away', async () => {
  const [office, roll] = [await as('leaves'), await as('attendance')]
  // An account is tied to its employee by the id in the role record, so a count of 0 means that he
  // can't file for himself.
  const hasAccount = (_id: string) => store.count(RoleRecords, { 'alist.addInfo.empIdf': _id }) > 0
  const { _id: teacherId } = store
    .find(Employees, { schoolID: 'GRN', status: true })
    .find(each => !hasAccount(each._id))!
  const isHere = async () =>
    (await roll.call('absCheckE', 'GRN', today())).aList.find(each => each._id === teacherId)!.checked
  expect(await isHere()).toBe(true)
  await office.insert(EmployeeLeaves, { _id: 'ill', teacherId, leaveYear, leaveStartDate: today(), effDays: 1 })
  const { teacherName } = store.need(Employees, teacherId)
  // The first notice is the newest. It names who noted the leave, since that wasn't the employee.
  expect(sentTo('user-principal')[0]?.body).toContain(`Harish Menon has noted leave for ${teacherName} on `)
  await office.call('approveLeave', 'ill')
  // The test records no attendance for him: approving the leave is enough for the sheet to show
  // him as away.
  expect(await isHere()).toBe(false)
})

// Each row spoils an otherwise valid request of one day from today. From 2 to 3 March there are
// two days, so 20 are too many, and 3 days can't be fitted in without an end date. The last row
// names a leave year that begins only after today.
test.each<[Partial<TeacherLeaveRequest>, string]>([
  [{ effDays: -3 }, 'more than 0'],
  [{ effDays: 20, leaveStartDate: '2026-03-02', leaveEndDate: '2026-03-03' }, 'more than 2 days'],
  [{ effDays: 3 }, 'needs a Leave End Date'],
  [{ leaveType: 'XX' }, 'no such type'],
  [{ leaveStartDate: '2026-02-31' }, 'Date is incorrect'],
  [{ leaveStartDate: '2026-03-02', leaveEndDate: '2026-03-01' }, 'end before it starts'],
  [{ leaveYear: addMonths(today(), 12).slice(0, 4) }, 'is before the leave year'],
])('a request with %j is refused', (wrong, text) => expect(apply('teacher', 'wrong', wrong)).rejects.toThrow(text))

test('no day of leave counts twice, and who asked hears what became of it', async () => {
  const [office, nurse] = [await as('leaves'), await as('nurse')]
  // Counted from 30 days ahead, clear of the requests that other tests file around today.
  const day = (offset: number) => addDays(today(), 30 + offset)
  const days = (from: number, to: number) => ({ leaveStartDate: day(from), leaveEndDate: day(to) })
  await apply('nurse', 'first', { ...days(0, 2), endHalf: true, effDays: 2.5 })
  expect(sentTo('user-leaves')[0]?.body).toContain('has asked for leave from')
  // The first request runs over the days 0 to 2, this one over 2 to 4, so day 2 would be asked for
  // twice.
  await expect(apply('nurse', 'again', days(2, 4))).rejects.toThrow('has been asked for already')
  await office.call('rejectLeave', 'first')
  // Day 1 lies within the first request, but a rejected one no longer blocks its days.
  await apply('nurse', 'instead', days(1, 1))
  // Whose notices about this request exist now. While it waits these are the approvers'; once it
  // is decided theirs are gone and only the nurse has one.
  const whoHasNews = () => store.find(Notices, { 'about.id': 'instead' }).map(each => each.userId)
  expect(whoHasNews()).toEqual(['user-principal', 'user-leaves'])
  await office.call('approveLeave', 'instead')
  expect(whoHasNews()).toEqual(['user-nurse'])
  // Approving the rejected request now would count day 1 twice, as "instead" holds it. It becomes
  // possible only after that one is cancelled.
  await expect(office.call('approveLeave', 'first')).rejects.toThrow('has been approved already')
  await nurse.call('cancelLeave', 'instead')
  expect(sentTo('user-leaves')[0]?.body).toContain('has cancelled the approved leave')
  // The last argument is the status that the approver saw. The request is in fact rejected, so
  // "applied" is out of date and refused, while "rejected" goes through.
  await expect(office.call('approveLeave', 'first', { status: 'applied' })).rejects.toThrow('Somebody else')
  await office.call('approveLeave', 'first', { status: 'rejected' })
  // The first request ends with a half day on day 2 and this one starts with a half on it, so they
  // share the day without overlapping. What is left is 2 - 0.5 = 1.5 days, hence the refusal of 2.
  const after = { ...days(2, 3), startHalf: true }
  await expect(apply('nurse', 'whole', { ...after, effDays: 2 })).rejects.toThrow('can’t be more than 1.5 days')
  await apply('nurse', 'after', { ...after, effDays: 1.5 })
  // Newest first: the first request approved in the end, before that "instead" approved, and at
  // the beginning the first one rejected.
  expect(sentTo('user-nurse').map(each => each.body.match(/has been \w+/)?.[0])).toEqual([
    'has been approved',
    'has been approved',
    'has been rejected',
  ])
})

test('the desk holds every approved leave that isn’t over, however many were granted since', async () => {
  const office = await as('leaves')
  const [leaveStartDate, leaveEndDate] = [addDays(today(), 200), addDays(today(), 201)]
  await apply('nurse', 'wedding', { leaveStartDate, leaveEndDate })
  await office.call('approveLeave', 'wedding')
  const past = { leaveStartDate: addDays(today(), -9), leaveEndDate: addDays(today(), -9), creationDate: new Date() }
  // The id is left out so that each put below adds a new record instead of writing over the
  // wedding.
  const { _id, ...wedding } = store.need(EmployeeLeaves, 'wedding')
  await store.change(() => {
    // As many newer requests as newestLeaves, all for the same day that is over. The rules would
    // refuse such overlaps, so they are bypassed. A list cut off at the newest ones alone would
    // lose the wedding.
    for (let count = 0; count < newestLeaves; count++) store.withoutRules.put(EmployeeLeaves, { ...wedding, ...past })
  })
  office.subscribe('leaveApplications', 'GRN')
  expect(office.holds(EmployeeLeaves).map(each => each._id)).toContain('wedding')
})

test('the report finds a leave by any of its days, and the dashboard counts those that wait', async () => {
  const { call } = await as('leaves')
  const waiting = () => figuresOf(store, store.need(Schools, 'GRN')).dash!.eleaveAppr!
  // Other tests have left requests waiting, so only the difference of one can be checked.
  const before = waiting()
  const far = addDays(today(), 300)
  await apply('teacher', 'far', { leaveStartDate: far, leaveEndDate: addDays(far, 2), effDays: 1.5 })
  expect(waiting()).toBe(before + 1)
  // The same day serves as beginning and end of the search. With aa3 the waiting request is found,
  // with aa4 alone it isn't.
  const on = async (day: string, aa3: boolean) =>
    (await call('getleaveApplicationsRep', 'GRN', { aa1: day, aa2: day, aa3, aa4: !aa3, aa5: false, aa6: false })).rlist
  // The day in the middle, neither start nor end of the leave, must find it too.
  expect(await on(addDays(far, 1), true)).toMatchObject([{ name: 'Asha Sundaram', effDays: 1.5, startHalf: false }])
  expect([await on(addDays(far, 1), false), await on(addDays(far, 3), true)]).toEqual([[], []])
})

test('a type that has moved on to the next year stays in this one as it was', async () => {
  const office = await as('leaves')
  const load = () => office.call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  // Compared as sets, since the order of the rows doesn't matter.
  const entitled = async () => new Set((await office.call('getleaveApplicationsEnt', 'GRN', leaveYear)).rlist)
  // Loaded once beforehand, so that changes left by earlier tests don't show up as a difference.
  await load()
  const before = await entitled()
  // The type now belongs to the next year with 3 days. Loading this year no longer finds its code
  // among the year's types, and therefore keeps the old line untouched.
  await office.update(LeaveTypes, 'GRN-leave-CL', { set: { leaveYear: String(+leaveYear + 1), numberOfLeave: 3 } })
  await load()
  expect(await entitled()).toEqual(before)
  await office.update(LeaveTypes, 'GRN-leave-CL', { set: { autoInclude: false } })
  await load()
  expect(await entitled()).toEqual(before)
})

test('who joins in January has leave of the school’s year, which goes on until summer', async () => {
  const _id = `${employee('nurse')}-leave-${leaveYear}`
  const { doj } = store.need(Employees, employee('nurse'))
  const joined = (day: AnyDay) => store.withoutRules.update(Employees, employee('nurse'), { set: { doj: dateOf(day) } })
  // The entitlements are removed along with the new date of joining, so that any found afterwards
  // must come from loading the year.
  await store.change(() => {
    joined(`${+leaveYear + 1}-01-11`)
    store.remove(Entitlements, _id)
  })
  await (await as('leaves')).call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  expect(store.get(Entitlements, _id)?.leaveDetails.length).toBeGreaterThan(0)
  // Puts the real date of joining back, as later tests rely on the nurse being employed.
  await store.change(() => void joined(doj!))
})

test('what employees have of a type follows it when it was entered wrongly, and goes with it', async () => {
  const office = await as('leaves')
  const type = { code: 'FEST', desc: 'Fetsivals', leaveYear, numberOfLeave: 99, autoInclude: true }
  await office.insert(LeaveTypes, { _id: 'fest', schoolID: 'GRN', ...type })
  await office.call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  const put = (set: object, meant: 'change' | 'slip') => office.update(LeaveTypes, 'fest', { set }, undefined, meant)
  // An ordinary change of a type leaves alone what was given: the line keeps 99 although the type
  // says 5.
  await put({ numberOfLeave: 5 }, 'change')
  expect(lineOf('nurse', 'FEST')).toMatchObject({ numberOfLeave: 99 })
  // Back to 99 first, because a slip corrects the number only where the line still equals what the
  // type said before. With the type at 5 the line's 99 would pass for a deliberate figure and
  // stay.
  await put({ numberOfLeave: 99 }, 'change')
  await put({ desc: 'Festivals', numberOfLeave: 4 }, 'slip')
  expect(lineOf('nurse', 'FEST')).toMatchObject({ desc: 'Festivals', numberOfLeave: 4 })
  // Deleting the type takes the line along, as nothing of it was taken or adjusted.
  await office.remove(LeaveTypes, 'fest')
  expect(lineOf('nurse', 'FEST')).toBeUndefined()

  await office.insert(LeaveTypes, { _id: 'fest', schoolID: 'GRN', ...type })
  await office.call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  const next = { leaveYear: `${Number(leaveYear) + 1}` }
  // Correcting the year means the type never was for this one, so the unused line goes as if the
  // type had been deleted.
  await put(next, 'slip')
  expect(lineOf('nurse', 'FEST')).toBeUndefined()
  await office.remove(LeaveTypes, 'fest')
})

test('leave that not everybody gets is granted once, and stays as it was granted', async () => {
  const principal = await as('principal')
  const teacherId = employee('teacher')
  const granted = () =>
    store.get(Entitlements, `${teacherId}-leave-${leaveYear}`)!.leaveDetails.find(line => line.code === 'ML')
  // A type without autoInclude gives no days by itself, so all 182 stand in adj and numberOfLeave
  // is 0.
  await principal.call('leaveAdj', { teacherId, leaveType: 'ML', leaveYear, effDays: 182 })
  expect(granted()).toMatchObject({ numberOfLeave: 0, adj: 182, taken: 0 })
  // Loading would drop an unused line of this type, but one with an adjustment stays.
  await principal.call('calcAllLeave', { schoolId: 'GRN', year: leaveYear, query: 'ALL' })
  expect(granted()).toMatchObject({ numberOfLeave: 0, adj: 182, taken: 0 })
})

test('whoever has left needs no answer any more, and waits for it again who stays after all', async () => {
  const [office, principal, _id] = [await as('leaves'), await as('principal'), employee('librarian')]
  const [leaveStartDate, waits] = [
    addDays(today(), 20),
    () => office.holds(EmployeeLeaves).some(each => each._id === 'late'),
  ]
  office.subscribe('leaveApplications', 'GRN')
  await apply('librarian', 'late', { leaveStartDate })
  const news = () => store.find(Notices, { 'about.id': 'late' }).length
  expect([waits(), news() > 0]).toEqual([true, true])
  // His last day is today and the leave starts in 20 days, so there is nothing left to decide: the
  // request leaves the desk and its notices go.
  await principal.call('removeEmp', { idSelected: _id, lastDate: dateOf(today()) })
  expect([waits(), news()]).toEqual([false, 0])
  await expect(office.call('approveLeave', 'late')).rejects.toThrow('has left by then')
  // Without a last date the leaving is taken back, and the same request waits again with its
  // notices.
  await principal.call('removeEmp', { idSelected: _id })
  expect([waits(), news() > 0]).toEqual([true, true])
})

test('who takes the attendance reads of the days that no leave has any more, and only of those', async () => {
  const [office, teacherId] = [await as('leaves'), employee('counsellor')]
  const days = [-6, -5, -4].map(offset => addDays(today(), offset))
  const asked = { leaveStartDate: days[0], leaveEndDate: days[2], effDays: 3 }
  await apply('counsellor', 'long', asked)
  await office.call('approveLeave', 'long')
  // Records him absent on the three days, as a roll call during the leave would have done. Only
  // such recorded absences need a second look once the leave is gone.
  await store.change(() => {
    for (const day of days) recordDay(store, 'GRN', day, { _id: teacherId, checked: false })
  })
  const desk = await as('attendance')
  const { teacherName } = store.need(Employees, teacherId)
  // Gives one list for each notice about this employee, with those of the three days that its text
  // mentions. No list at all means that the notice is gone.
  const named = () =>
    desk
      .holds(Notices)
      .flatMap(({ data }) =>
        data.post?.msg.startsWith(`The leave of ${teacherName} has been cancelled`) ? data.post.msg : [],
      )
      .map(text => days.filter(day => text.includes(formatDay(day))))
  await office.call('cancelLeave', 'long')
  expect(named()).toEqual([days])
  await apply('counsellor', 'short', { ...asked, leaveEndDate: days[1], effDays: 2 })
  await office.call('approveLeave', 'short')
  // The new leave covers the first two days again, so only the third is still an absence without
  // leave.
  expect(named()).toEqual([[days[2]]])
  const heard = sentTo('user-attendance').length
  await apply('counsellor', 'later', { leaveStartDate: addDays(today(), 40) })
  await office.call('approveLeave', 'later')
  // Approving leave for a later date doesn't touch these days, so the notice stays as it is and
  // isn't sent again.
  expect([named(), sentTo('user-attendance').length]).toEqual([[[days[2]]], heard])
  await office.call('cancelLeave', 'short')
  expect(named()).toEqual([days])
  // Without a record of the first day there is no absence to put right, and the notice drops that
  // day.
  await store.change(() =>
    store.remove(EmployeeDays, store.first(EmployeeDays, { teacherId, forDate: forDateOf(days[0]!) })!._id),
  )
  expect(named()).toEqual([days.slice(1)])
  // With the last two days recorded as present nothing remains to be corrected, and the notice
  // disappears.
  await store.change(() => recordDay(store, 'GRN', days[1]!, { _id: teacherId, checked: true }))
  await store.change(() => recordDay(store, 'GRN', days[2]!, { _id: teacherId, checked: true }))
  expect(named()).toEqual([])
})
