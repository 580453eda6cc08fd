/*
 * Checks on one sample school what follows when people leave, move, fall ill or lose a role, both
 * at the moment of the change and when the noted day arrives. The tests mostly make a change
 * through a signed-in user's call or directly in the store, move the clock with a helper that also
 * runs the nightly work, and then read the store again. School, clock and office session are
 * shared, so what one test leaves behind is there for the next. Days are therefore counted from
 * the current fake date, and the order of the tests matters.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { RoleRecords } from '../contract/accounts/kinds.ts'
import { EmployeeLeaves } from '../contract/attendance/kinds.ts'
import { Classes } from '../contract/classes/kinds.ts'
import { presentIn } from '../contract/classes/stays.ts'
import { addDays, dateOf, momentOn, today } from '../contract/days.ts'
import { MedicalEvents } from '../contract/health/kinds.ts'
import { StudentMeetings } from '../contract/meetings/kinds.ts'
import { Notices, WaitingMessages } from '../contract/messages/kinds.ts'
import { Employees, IdTags, Students } from '../contract/people/kinds.ts'
import { mainAmong } from '../contract/people/mainClass.ts'
import { HelpRequests } from '../contract/wellbeing/kinds.ts'
import { assignRoles } from './accounts/roleLists.ts'
import { serviceOf } from './core/wire/service.ts'
import { features } from './features.ts'
import { sampleSchool } from './testing.ts'

const { store, as, listsOf, classNamed } = sampleSchool()
let office: Awaited<ReturnType<typeof as>>
beforeAll(async () => {
  // Only Date is faked, so real timers and promises go on working while the date stands still
  // until a test moves it.
  vi.useFakeTimers({ toFake: ['Date'] })
  office = await as('principal')
})
afterAll(() => void vi.useRealTimers())

/**
 * Sets the clock to one minute past midnight and runs the features' daily work in their listed
 * order, one change per feature. Days that are jumped over get no run of their own: going from day
 * 0 to day 3 runs the work once, with day 3 as today.
 */
async function passTo(day: string) {
  vi.setSystemTime(momentOn(day, '00:01'))
  for (const { daily } of features) if (daily) await store.change(() => daily(store))
}

test('what follows for a kind is said in one place', () => {
  // Hands in the existing follow rule for classes a second time, as an extra feature, so that
  // building the service meets two for one kind and throws.
  const again = { rules: serviceOf(features).rules.rules.filter(each => each.kind === Classes && each.terms.follow) }
  expect(() => serviceOf([...features, again])).toThrow('said in two places')
})

test('a driver whose last day was noted in advance loses the route and its children when it is over', async () => {
  const [{ classtlistKey, empIdf }, lastDay] = [listsOf('driver'), addDays(today(), 1)]
  const route = store.need(Classes, classtlistKey![0])
  const { teacherID } = store.need(Employees, empIdf)
  const drives = () => store.need(Classes, route._id).busDriver!.includes(teacherID)
  const role = () => store.first(RoleRecords, { userId: 'user-driver' })
  await office.call('removeEmp', { idSelected: empIdf!, lastDate: dateOf(lastDay) })
  expect([drives(), role()?.driverOf]).toEqual([true, route._id])
  await passTo(lastDay)
  // The last day still counts as employed. With a last day of D+1, the run on D+1 changes nothing
  // and the one on D+2 takes away both the route and the account's link to it.
  expect([drives(), role()?.driverOf]).toEqual([true, route._id])
  await passTo(addDays(lastDay, 1))
  expect([drives(), role()?.driverOf]).toEqual([false, undefined])
  expect((await as('driver')).subscribe('classesone', route._id)).toBe(false)
})

test('the last administrator leaves on the noted day and keeps the account, and holds up nobody else', async () => {
  const lastDay = addDays(today(), 1)
  const [head, other] = [listsOf('principal').empIdf!, listsOf('librarian').empIdf!]
  await store.change(() => {
    // Both leave in the same night with the head written first, so trouble over the last
    // administrator would show in the other's status, too.
    for (const id of [head, other]) store.withoutRules.update(Employees, id, { set: { dol: dateOf(lastDay) } })
  })
  await passTo(addDays(lastDay, 1))
  expect([head, other].map(id => store.need(Employees, id).status)).toEqual([false, false])
  expect(store.first(RoleRecords, { userId: 'user-principal' })?.admin).toBe(true)
  // Signs in anew after the principal's employment has ended, because the tests below go on using
  // this session.
  office = await as('principal')
})

test('a driver who is to leave only the route keeps it until that day', async () => {
  // Looks for a route that still has a driver, since an earlier test takes one off.
  const route = store.find(Classes, { typeOfClass: 'BusRoute', status: true }).find(aClass => aClass.busDriver?.length)!
  const [teacherID] = route.busDriver!
  const lastDay = addDays(today(), 1)
  const classTeacher = route.classTeacher!.map(line =>
    line.teacherID === teacherID ? { ...line, dol: dateOf(lastDay) } : line,
  )
  await office.update(Classes, route._id, { set: { classTeacher } })
  const drivers = () => store.need(Classes, route._id).busDriver
  expect(drivers()).toContain(teacherID)
  // Here the noted day is already the first without the route, unlike the last day of an
  // employment, on which the driver still drives.
  await passTo(lastDay)
  expect(drivers()).not.toContain(teacherID)
})

test('a student who is to move is in the former class until that day', async () => {
  const [from, to] = [classNamed('5', 'B'), classNamed('5', 'A')]
  const { _id } = store.need(Students, from.studentList![0]!._id)
  const now = () => mainAmong(store.need(Students, _id).currClasses)!.classId
  const joinDate = addDays(today(), 2)
  const move = { schoolID: 'GRN', idSelected: from._id, toClass: to._id, joinDate: dateOf(joinDate) }
  await office.call('stdMoveGroup', { ...move, studentName: [store.need(Students, _id).studentID] })
  expect(now()).toBe(from._id)
  await passTo(joinDate)
  expect(now()).toBe(to._id)
})

test('a second class that has begun while the server was off takes its place all the same', async () => {
  const [own, earlier] = [classNamed('5', 'B'), classNamed('4', 'A')]
  // Asks for somebody present instead of taking the first on the list, because the test above
  // moves a student out of this same class.
  const { _id } = store.need(Students, presentIn(own)[0]!._id)
  const classes = () =>
    store.need(Students, _id).currClasses!.flatMap(each => (each.type === 'Main' ? each.classId : []))
  const joinDate = dateOf(addDays(today(), 1))
  await office.call('stdAddGroup', { idSelected: _id, groupsName: earlier._id, joinDate })
  expect(classes()).toEqual([own._id, earlier._id])
  // The class begins on D+1, but the next run is on D+3. The nightly work must therefore also take
  // up beginnings that are already past, not just those of the day itself.
  await passTo(addDays(today(), 3))
  expect(classes()).toEqual([earlier._id, own._id])
})

test('a tag is in use until its last day has passed, and the next one from its first', async () => {
  const held = store.first(IdTags, { rtype: 'Student', active: 'Y' })!
  const { studentID } = store.need(Students, held.id)
  const tags = () => store.find(IdTags, { id: held.id, active: 'Y' }).map(tag => [tag.macId, tag.eDt])
  const worn = () => store.need(Students, held.id).tagId
  const load = (...cells: string[]) =>
    office.call('load', { schl: 'GRN', dtype: '63', data: [['U', studentID, '', ...cells]] })
  const [last, next] = [addDays(today(), 1), addDays(today(), 2)]
  // Loading a tag that starts on D+2 gives the present one D+1 as its last day. Both are then
  // active, yet the student's record keeps the old tag until the run on D+2.
  await load('NEXT', 'Y', next)
  expect([tags(), worn()]).toEqual([
    [
      [held.macId, last],
      ['NEXT', undefined],
    ],
    held.macId,
  ])
  await passTo(last)
  expect(worn()).toBe(held.macId)
  await passTo(next)
  expect([tags(), worn()]).toEqual([[['NEXT', undefined]], 'NEXT'])
})

/**
 * Records today's roll call for the whole staff: those named are unchecked, everybody else is
 * checked. The version read with the list goes back with the marks.
 */
async function callIn(...sick: string[]) {
  const desk = await as('attendance')
  const { aList, version } = await desk.call('absCheckE', 'GRN', today())
  const marks = aList.map(({ _id, attendType }) => ({ _id, attendType, checked: !sick.includes(_id) }))
  await desk.call('absRecordE', 'GRN', today(), marks, 'Called in', '', version)
}

// The rows share one school, so a row that ends somebody's employment or role comes after that
// person's other rows. The first column serves both as sign-in name and, in the last row, as the
// role's key.
test.each([
  ['nurse', 'is on leave'],
  ['leaves', 'is on leave'],
  ['leaves', 'has left'],
  ['counsellor', 'has left'],
  ['teacher', 'is on leave'],
  ['teacher', 'has called in sick'],
  ['nurse', 'has called in sick'],
  ['nurse', 'does something else'],
] as const)('what waits with the %s is told to the administrators when that one %s', async (who, how) => {
  const { empIdf: teacherId = '' } = listsOf(who)
  const leave = { schoolId: 'GRN', teacherId, leaveYear: today().slice(0, 4), effDays: 1, creationDate: new Date() }
  const tomorrow = addDays(today(), 1)
  await as(who)
  const { _id: studentId, currClasses } = store.need(Students, listsOf('parent').stdlistKey![0])
  const record = await store.change(() => {
    // The sample's principal decides on leave, too.
    assignRoles(store, { ...store.first(RoleRecords, { userId: 'user-principal' })!, leaveMgmt: false })
    if (who === 'leaves')
      return store.withoutRules.put(EmployeeLeaves, {
        ...leave,
        teacherId: listsOf('tailor').empIdf!,
        status: 'applied',
      })
    if (who === 'nurse') {
      const whose = { schoolID: 'GRN', studentId, classId: mainAmong(currClasses)!.classId! }
      return store.put(MedicalEvents, { ...whose, relByTeach: true, needToSeeDr: true })
    }
    if (who === 'teacher')
      return store.withoutRules.put(WaitingMessages, { school: 'GRN', appr: classNamed('5')._id, msgSubject: 'Ill' })
    // Reached for the counsellor alone, as the other three have returned above.
    const wish = store.find(HelpRequests, { recType: 'Student' }).find(each => each.status !== 'Closed')!
    return store.update(HelpRequests, wish._id, { set: { status: 'InProgress' } })
  })
  const told = () => store.find(Notices, { userId: 'user-principal', 'about.id': record._id }).length
  expect(told()).toBe(0)
  if (how === 'has left') await office.call('removeEmp', { idSelected: teacherId, lastDate: dateOf(today()) })
  else if (how === 'has called in sick') await callIn(teacherId)
  else
    await store.change(() =>
      how === 'is on leave'
        ? store.withoutRules.put(EmployeeLeaves, { ...leave, leaveStartDate: tomorrow, status: 'approved' })
        : assignRoles(store, { ...store.first(RoleRecords, { userId: `user-${who}` })!, [who]: false }),
    )
  // Running the same day twice shows that the notice isn't repeated. The leave starts on that day,
  // and an employment that ended the day before is over by then.
  for (const day of [tomorrow, tomorrow]) await passTo(day)
  expect(told()).toBe(1)
})

test.each(['leave', 'sick'])(
  'a family hears once, on that day, that the teacher whom it is to meet is absent: %s',
  async how => {
    const day = addDays(today(), 1)
    const [{ empIdf: staffIdKey = '' }, [studentIdKey = '']] = [listsOf('doctor'), listsOf('parent').stdlistKey!]
    const { _id } = await store.change(() => {
      const about = { classId: classNamed('5')._id, studentIdKey, studentName: 'Ishaan Krishnan', staffIdKey }
      const leave = {
        schoolId: 'GRN',
        teacherId: staffIdKey,
        leaveYear: day.slice(0, 4),
        effDays: 1,
        creationDate: new Date(),
      }
      if (how === 'leave') store.withoutRules.put(EmployeeLeaves, { ...leave, leaveStartDate: day, status: 'approved' })
      return store.withoutRules.put(StudentMeetings, {
        ...about,
        schoolId: 'GRN',
        status: 'Scheduled',
        startDtTime: momentOn(day, '15:00'),
      })
    })
    const told = () => store.find(Notices, { userId: 'user-parent', 'about.id': _id }).map(each => each.data.post?.msg)
    expect(told()).toEqual([])
    await passTo(day)
    // With a leave, the first run has already told the family. With a sick call, this step does,
    // as no leave is recorded. The second run must add nothing in either case, so exactly one
    // message is expected.
    if (how === 'sick') await callIn(staffIdKey)
    await passTo(day)
    expect(told()).toEqual([expect.stringMatching(/meeting of Ishaan Krishnan .* is absent/)])
  },
)
