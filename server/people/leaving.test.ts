/*
 * Plays through how people leave the school and come back, mostly by the office's own calls, and
 * then looks at the rolls, the role records and the sheets. Two kinds of day must be kept apart:
 * the last day on a person is still spent at school, while `dol` on a line of a class is the first
 * day away, one later. Leavings due in the future are brought about by moving the clock and
 * running the daily work by hand.
 */
import { expect, test, vi } from 'vitest'
import { Accounts, RoleRecords } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentIn } from '../../contract/classes/stays.ts'
import { addDays, dateOf, momentOn, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { features } from '../features.ts'
import { sampleSchool } from '../testing.ts'
import { daily } from './leaving.ts'

/**
 * One school serves all tests here, so what a test changes is still there for those after it.
 */
const { store, as, classNamed, sentTo } = sampleSchool()
/**
 * Counts from today, with negative numbers for the past, so the tests hold on whatever day they
 * run.
 */
const days = (count: number) => dateOf(addDays(today(), count))

test.each([
  ['Student', 'studentList', 'exitStd'],
  ['Teacher', 'classTeacher', 'removeEmp'],
] as const)('the corrected last day of a %s reaches the rolls', async (kind, list, method) => {
  const office = await as('principal')
  const idSelected = `GRN-New${kind}`
  const person = { schoolID: 'GRN', status: true, doj: days(-90) }
  if (kind === 'Student') await office.call('insStudent', { ...person, studentID: 'NewStudent', admissionNo: 'N' })
  else await office.call('insTeacher', { ...person, teacherID: 'NewTeacher', empID: 'N', teacherName: 'New' })
  // One place still open and two that ended earlier, 20 and 60 days ago. Their index goes into the
  // class's id, and `leave` sorts by id, so its answers come in this same order.
  const ends = [undefined, days(-20), days(-60)]
  await store.change(() => {
    for (const [place, dol] of ends.entries()) {
      // The key becomes `studentID` or `teacherID`, as the kind has it.
      const line = { _id: idSelected, [`${kind.toLowerCase()}ID`]: `New${kind}`, doj: days(-90), ...(dol && { dol }) }
      store.put(Classes, { _id: `GRN-2040-${kind}${place}`, schoolID: 'GRN', class1: kind, [list]: [line] })
    }
  })
  async function leave(day: number) {
    await office.call(method, { idSelected, lastDate: days(day) })
    return store.find(Classes, { class1: kind }, { sort: { _id: 1 } }).map(aClass => aClass[list]![0]!.dol)
  }
  // Only the open place ends, on the day after the last day: -10 gives -9. Stays that were over
  // before keep their own end.
  expect(await leave(-10)).toEqual([days(-9), days(-20), days(-60)])
  // A later last day can lengthen the first place again, because it is put back as it was before
  // it is ended anew.
  expect(await leave(-5)).toEqual([days(-4), days(-20), days(-60)])
  // With -30 the first day away is -29. The second stay ran until -20 and is cut short; the third,
  // over at -60, is not touched.
  expect(await leave(-30)).toEqual([days(-29), days(-29), days(-60)])
})

test('who was to begin after the last day was never there, unless that day is corrected', async () => {
  const office = await as('principal')
  const [leaver, mover] = classNamed('5').studentList!.map(line => store.need(Students, line._id))
  const [begun, toCome, other] = ['GRN-2041-A', 'GRN-2041-B', 'GRN-2041-C']
  await store.change(() =>
    changeMembership(store, rolls => {
      for (const class1 of 'ABC') rolls.create({ schoolID: 'GRN', year: '2041', class1 })
      // The leaver has one place begun five days ago and one that begins in 30 days; the mover has
      // only the latter.
      rolls.join(begun, leaver!, { doj: days(-5) })
      for (const student of [leaver!, mover!]) rolls.join(toCome, student, { doj: days(30) })
    }),
  )
  const staysIn = (id: string) => store.need(Classes, id).studentList!.map(({ doj, dol }) => [doj, dol])
  // The last day, ten days ago, lies before both places begin, so the leaver's lines go altogether
  // instead of getting an end before their start.
  await office.call('exitStd', { idSelected: leaver!._id, lastDate: days(-10) })
  expect([staysIn(begun), staysIn(toCome)]).toEqual([[], [[days(30), undefined]]])
  // With yesterday as the last day, the place begun at -5 is put back from the record of the
  // leaving and ends today.
  await office.call('exitStd', { idSelected: leaver!._id, lastDate: days(-1) })
  expect(staysIn(begun)).toEqual([[days(-5), days(0)]])

  // Moved on before the first day, the mover leaves no line behind either.
  await office.call('stdMoveGroup', { schoolID: 'GRN', idSelected: toCome, toClass: other, allStd: true })
  expect(staysIn(toCome)).toEqual([])
})

test('who cancels before the first day was never in class, and nobody else leaves before it', async () => {
  const [office, first, last] = [await as('principal'), 5, 0]
  // This student has joined already, so a last day before the joining can only be a mistake and is
  // refused.
  const slip = office.call('exitStd', { idSelected: 'GRN-S1001', lastDate: dateOf('1900-01-01') })
  await expect(slip).rejects.toThrow('before the date of joining')
  const [studentID, groupsName] = ['Cancelled', classNamed('5')._id]
  const idSelected = `GRN-${studentID}`
  await office.call('insStudent', {
    schoolID: 'GRN',
    studentID,
    admissionNo: studentID,
    status: true,
    doj: days(first),
  })
  await office.call('stdAddGroup', { idSelected, groupsName, joinDate: days(first) })
  // Today lies before the joining in five days, yet it is accepted, since that joining is still to
  // come.
  await office.call('exitStd', { idSelected, lastDate: days(last) })
  // The daily work ends only what has its last day before today, so the clock goes to the next
  // day. Only `Date` is faked; real timers go on, and awaited calls with them.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(days(1), '00:01') })
  await store.change(() => daily(store))
  vi.useRealTimers()
  expect(store.need(Students, idSelected).status).toBe(false)
  expect(classNamed('5').studentList!.map(line => line._id)).not.toContain(idSelected)
})

test('who leaves at the end of the year was never in the next class', async () => {
  const office = await as('principal')
  const { _id: idSelected, year } = classNamed('6')
  // The last one on the list who is present in the class today.
  const { _id = '', studentID = '' } = presentIn(classNamed('6')).at(-1)!
  const next = { schoolID: 'GRN', class1: '7', section: 'A', year: String(Number(year) + 1), typeOfClass: 'Main' }
  await office.call('insClass', { ...next, validStDt: days(30) })
  const toClass = `GRN-${next.year}-7-A`
  // `studentName` carries student IDs here, not names.
  const up = { schoolID: 'GRN', idSelected, toClass, joinDate: days(30), studentName: [studentID] }
  await office.call('stdPromoGroup', up)
  // The last day is the eve of the new class's first day, so the place in it never begins.
  await office.call('exitStd', { idSelected: _id, lastDate: days(29) })
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(days(30), '00:01') })
  // Runs the daily work of all features in their order, each in a change of its own, not just that
  // of leaving.
  for (const feature of features) if (feature.daily) await store.change(() => feature.daily!(store))
  const { rlist } = await (await as('principal')).call('repTabularStudentLeftData', 'GRN')
  vi.useRealTimers()
  expect(store.need(Classes, toClass).studentList).toEqual([])
  // The report names the old class alone: the class of next year must not show up as one the
  // student was in.
  expect(rlist!.find(each => each.studentID === studentID)).toMatchObject({
    currClasses: '',
    oldClasses: `6-A(${year})`,
  })
})

test('a student whom somebody else has taken out of the class meanwhile is not said to be removed', async () => {
  const { _id, studentList } = classNamed('5')
  const { _id: id, studentID } = studentList!.at(-1)!
  const remove = async () => (await as('principal')).call('changeStd', id!, studentID, _id, 'GRN', 'remove', new Date())
  await remove()
  // The same call a second time finds nobody to remove, and must say so instead of reporting
  // success.
  await expect(remove()).rejects.toThrow('is not in')
})

/**
 * The active classes where somebody is present today. The query also matches lines of stays that
 * are over, so `presentIn` sifts once more.
 */
const rollsWith = (id: string) =>
  store
    .find(Classes, { status: true, 'studentList._id': id })
    .flatMap(aClass => (presentIn(aClass).some(line => line._id === id) ? aClass._id : []))

test.each([
  ['the emptied last day', { lastDate: undefined }],
  ['the tick for "Active"', undefined],
])('%s takes back the leaving of the wrong child: it is in class and on the bus again', async (_, emptied) => {
  const office = await as('principal')
  const passengers = presentIn(store.first(Classes, { typeOfClass: 'BusRoute', status: true }))
  // A passenger on more than one roll, so that the return is tried for the class and the bus at
  // once.
  const _id = passengers.find(line => rollsWith(line._id!).length > 1)!._id!
  const before = rollsWith(_id)
  await office.call('exitStd', { idSelected: _id, lastDate: days(-2), tc: 'TC-77' })
  expect(rollsWith(_id)).toEqual([])
  // An emptied last day is taken for a slip by `exitStd` itself; a plain update has to say 'slip',
  // or the old places would not come back.
  if (emptied) await office.call('exitStd', { idSelected: _id, ...emptied })
  else await office.update(Students, _id, { set: { status: true } }, undefined, 'slip')
  expect(rollsWith(_id)).toEqual(before)
  expect(store.need(Students, _id)).toMatchObject({ status: true, currClasses: expect.any(Array) })
  expect(store.need(Students, _id)).not.toHaveProperty('dol')
  expect(store.need(Students, _id)).not.toHaveProperty('tc')
})

test.each(['teacher', 'driver'])('the %s whom the office took for somebody else is at work again', async username => {
  const office = await as('principal')
  const { _id: userId } = store.first(Accounts, { username })!
  const held = () => store.first(RoleRecords, { userId })
  // `oDate` is left out of the comparison; all else in the role record must come back as it was.
  const account = () => ({ ...held(), oDate: undefined })
  const before = account()
  const _id = `GRN-${before.employeeId}`
  const lists = () => store.need(Employees, _id).clsList
  const classes = lists()
  await office.call('removeEmp', { idSelected: _id, lastDate: days(-1) })
  // With the last day past, the role record is gone at once, without waiting for the daily work.
  expect(held()).toBeUndefined()
  await office.call('removeEmp', { idSelected: _id })
  expect(account()).toEqual(before)
  expect(lists()).toEqual(classes)
})

test('who comes back to the school is entered with the new day of joining, and in no class of before', async () => {
  const office = await as('principal')
  const { _id } = store.first(Students, { status: true, 'currClasses.classId': classNamed('6')._id })!
  await office.call('exitStd', { idSelected: _id, lastDate: days(-300) })
  // No 'slip' is said here, so this is a true return: the old last day is cleared, but the old
  // places stay ended.
  await office.update(Students, _id, { set: { status: true, doj: days(-1) } })
  expect(store.need(Students, _id)).toMatchObject({ status: true, doj: days(-1) })
  expect([store.need(Students, _id).dol, rollsWith(_id)]).toEqual([undefined, []])
})

test('the last day is spent at school: in class, at work and at the wheel', async () => {
  const office = await as('principal')
  const route = store.first(Classes, { typeOfClass: 'BusRoute', status: true, busDriver: { $exists: true } })!
  const [passenger] = presentIn(route)
  const child = passenger!._id!
  const main = mainAmong(store.need(Students, child).currClasses)!.classId!
  // Taken before anybody leaves, because the ids are needed again at the end, when the records may
  // be gone.
  const employed = ['teacher', 'driver'].map(username => store.first(RoleRecords, { userId: `user-${username}` })!)
  const leaving = employed.map(role => `GRN-${role.employeeId}`)
  for (const idSelected of leaving) await office.call('removeEmp', { idSelected, lastDate: days(0) })
  await office.call('exitStd', { idSelected: child, lastDate: days(0) })
  // Must change nothing yet: a last day of today is not over.
  await store.change(() => daily(store))

  const staff = await (await as('attendance')).call('absCheckE', 'GRN', today())
  expect(staff.aList.map(line => line._id)).toEqual(expect.arrayContaining(leaving))
  // Signs in anew and counts from the clock of the moment, so once that has moved on a day,
  // `sheet(-1)` is the last day at school.
  const sheet = async (day: number) =>
    (await (await as('attendance')).call('absCheck', 'GRN', main, addDays(today(), day), 'None', 'None')).aList
  expect((await sheet(0)).map(line => line._id)).toContain(child)
  const driver = await as('driver')
  expect((await driver.call('gpsStd', route._id, today())).map(each => each.id)).toContain(child)

  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(days(1), '00:01') })
  await store.change(() => daily(store))
  expect(rollsWith(child)).toEqual([])
  expect((await sheet(-1)).map(line => line._id)).toContain(child)
  expect((await sheet(0)).map(line => line._id)).not.toContain(child)
  // Holds whether the role record is gone or merely no longer marks an employee.
  for (const role of employed) expect(store.get(RoleRecords, role._id)?.employee).toBeFalsy()
  vi.useRealTimers()
})

test('who is employed again opens nothing until the office gives the roles, and the office reads that', async () => {
  const office = await as('principal')
  const { _id: userId } = store.first(Accounts, { username: 'librarian' })!
  const _id = `GRN-${store.first(RoleRecords, { userId })!.employeeId}`
  await office.call('removeEmp', { idSelected: _id, lastDate: days(-30) })
  // Made active without 'slip', so the roles are not restored, and the office is told to give
  // them.
  await office.update(Employees, _id, { set: { status: true } })
  expect(store.first(RoleRecords, { userId })).toBeUndefined()
  const told = sentTo('user-principal').map(letter => letter.body)
  expect(told).toContainEqual(expect.stringContaining('Please give librarian its roles'))
})
