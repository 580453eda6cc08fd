/*
 * These tests drive the transport side of a sample school the way its users do: `as` opens a
 * session for one role, the session calls, updates or subscribes, and the outcome is read from the
 * store, from what a session holds, or from the messages in `sentTo`. One sample school is set up
 * for the whole module, so tests read records afresh and several put back what they have changed.
 * Many pairs of steps show the same act allowed to one role and refused to another, or told to one
 * family and not to the next. Where no role could bring about a state, a test writes to the store
 * itself inside `store.change`.
 */
import { expect, test, vi } from 'vitest'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import { EmployeeLeaves, StudentLeaves } from '../../contract/attendance/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { yearAfter } from '../../contract/classes/years.ts'
import { addDays, dateOf, dayAt, formatDay, momentOn, today } from '../../contract/days.ts'
import { LastTold, Notices } from '../../contract/messages/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { kilometresBetween } from '../../contract/position.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import * as kinds from '../../contract/transport/kinds.ts'
import { sightingAmong, sightingBy } from '../../contract/transport/tracking.ts'
import { leavesFromBus } from '../attendance/students/leaveDays.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { newId } from '../core/records/records.ts'
import { sampleSchool } from '../testing.ts'
import { daily as tellByNight } from './news.ts'
import { askDevice, movePhones } from './standIn.ts'

const { BusStops, DeviceStates, GpsDevices, Passages, PhoneTracks, PickUpPersons, Vehicles } = kinds
/**
 * `sentTo` lists the messages of a user newest first, which is why the tests look at `[0]` right
 * after an act.
 */
const { store, as, sentTo, student, employee, classNamed } = sampleSchool()

/**
 * Looks the route up at every call, so an assertion after a change sees the record as it is then.
 * A test that needs the former value has to take it out before it acts.
 */
const route = (class1: string) => store.first(Classes, { schoolID: 'GRN', class1 })!
const diya = () => student('Diya Krishnan')._id
/**
 * Matches only a refusal for want of rights. Refusals over the content of a request have texts of
 * their own, such as 'not among those' or 'not a passenger', so a test can tell which of the two
 * checks stopped a call.
 */
const refused = /not authorised/

test('a family follows its own bus only, and learns nothing of the other children', async () => {
  const parent = await as('parent')
  // Another child on the very same bus, so that the refusals below concern the child and not the
  // route.
  const other = route('Route1').studentList!.find(each => each._id !== diya())!._id!
  expect(parent.subscribe('gpsc', route('Route1')._id)).toBe(true)
  // Route1 has a device in its vehicle, so the family gets the state of that device and no phone
  // track. The test about a lost device expects the reverse pair.
  expect(parent.holds(DeviceStates)).toHaveLength(1)
  expect(parent.holds(PhoneTracks)).toEqual([])
  // Lines of other children may remain on the roll the parent holds, but a home, a pick-up time or
  // a stop may be found on the line of the parent's own child only.
  const told = parent.holds(Classes)[0]!.studentList!.filter(each => each.loc || each.pick || each.bstop)
  expect(told.map(each => each._id)).toEqual([diya()])

  expect(parent.subscribe('gpsc', route('Route2')._id)).toBe(false)
  expect(parent.subscribe('studentotherP', other)).toBe(false)
  expect(parent.subscribe('pickcsr', other)).toBe(false)
  // The calls are wrapped in functions so that each starts only when its turn comes and its
  // rejection is awaited at once. Started together, the later ones could reject before anything
  // listens.
  for (const asked of [
    () => parent.call('gpsStd', route('Route1')._id, today()),
    () => parent.call('pickAndDrop', 'GRN', today(), today(), route('Route1')._id),
    () => parent.call('gpsUpdDeviceStatus', 'GRN', route('Route2').busGpsDeviceImei!),
    () => parent.call('pickChg', 'Other', 'GRN', diya(), 'pick', new Date(), route('Route1')._id, {}),
    () => parent.update(Classes, route('Route1')._id, { set: { classDescription: 'Mine' } }),
  ])
    await expect(asked()).rejects.toThrow(refused)
})

test('the transport office keeps routes, and no classes', async () => {
  const office = await as('transport')
  await expect(office.remove(Classes, route('5')._id)).rejects.toThrow(refused)
  await expect(office.update(Classes, route('5')._id, { set: { status: false } })).rejects.toThrow(refused)
  const cls = route('5')._id
  // Reading a list of a class is refused too, not just changing it: the same call with a route's
  // id is answered in the test about sheets.
  await expect(office.call('returnDataBus', { schl: 'GRN', dtype: '191', cls })).rejects.toThrow(refused)
  // A sheet isn't rejected as a whole. The call resolves and gives back the refused rows with a
  // text for each, so the row is examined here instead of a thrown error.
  const { refused: rows } = await office.call('load', { schl: 'GRN', dtype: '17', data: [['D', 'Chess']] })
  expect(rows[0]!.text).toMatch('not a route')
})

test('registration and IMEI follow the vehicle and its device', async () => {
  const office = await as('transport')
  // The office gives the vehicle by its name, BUS4, and the route stores the vehicle's id with a
  // copy of the registration.
  await office.update(Classes, route('Route2')._id, { set: { busNo: 'BUS4' } })
  expect(route('Route2')).toMatchObject({ busNo: 'GRN-vehicle-4', busNoReg: 'MH 12 AB 1004' })
  // Device and vehicle are changed after the route got its bus. The next check therefore passes
  // only if a change to either is carried on to the copies which the route keeps.
  await office.update(GpsDevices, 'GRN-device-4', { set: { imei: '77' } })
  await office.update(Vehicles, 'GRN-vehicle-4', { set: { registrationNo: 'NEW 1' } })
  expect(route('Route2')).toMatchObject({ busNoReg: 'NEW 1', busGpsDeviceImei: '77' })
  // The number 77 belongs to device 4 since the step above, and no two devices may share one.
  await expect(office.update(GpsDevices, 'GRN-device-2', { set: { imei: '77' } })).rejects.toThrow('exists already')
  // A vehicle can't be removed while a route uses it, and the message names that route. Once
  // `busNo` is unset, the copied IMEI goes from the route as well, and the same removal succeeds.
  await expect(office.remove(Vehicles, 'GRN-vehicle-4')).rejects.toThrow('BUS4 is the bus of Route2')
  await office.update(Classes, route('Route2')._id, { unset: ['busNo'] })
  expect(route('Route2').busGpsDeviceImei).toBeUndefined()
  await office.remove(Vehicles, 'GRN-vehicle-4')
})

test('the stand-in drives a device and a phone along their routes', async () => {
  const at = async (seconds: number) => {
    const now = new Date(Date.now() + seconds * 1000)
    await store.change(() => {
      askDevice(store, store.need(GpsDevices, 'GRN-device-1'), now)
      movePhones(store, now)
    })
    const phone = store.need(PhoneTracks, `GRN-${route('Route3').busDriver![0]}`)
    return [sightingBy(store.need(DeviceStates, 'GRN-device-1'))!, sightingAmong([phone], now)!]
  }
  const [before, between, after] = [await at(0), await at(30), await at(60)]
  for (const bus of [0, 1]) {
    // It may have turned round in one of the two halves.
    const legs = [before, after].map(end => kilometresBetween(end[bus]!.at, between[bus]!.at))
    // With one digit, `toBeCloseTo` allows a difference of less than 0.05, so the longer leg must
    // measure between 0.15 and 0.25 km. In 30 seconds 0.2 km makes 24 km an hour. The longer leg
    // is taken because a turn shortens the straight line between its ends.
    expect(Math.max(...legs)).toBeCloseTo(0.2, 1)
  }
})

test('a moved stop moves on its route, and is found by its distance', async () => {
  const office = await as('transport')
  // The stop gets a new code and a new place in one update. Passengers refer to their stop by its
  // code, so their lines have to follow, and none may still say R11.
  await office.update(BusStops, 'GRN-map-R11', { set: { code: 'LAKE', location: '19,74' } })
  expect(route('Route1').studentList!.some(each => each.bstop === 'R11')).toBe(false)
  // Place searched and stop lie on the same meridian, 0.01 degrees of latitude apart. That is a
  // hundredth of about 111.2 km, hence 1112 metres.
  expect(await office.call('gpsSearch', { schoolID: 'GRN', location: '19.01,74' })).toEqual([
    { stopName: 'Lake Gate', rdesc: 'Route 1: Lake Road', rid: route('Route1')._id, distance: 1112 },
  ])
  // A latitude can't exceed 90 degrees, so 95 is turned down before it reaches the stop or its
  // routes.
  await expect(office.update(BusStops, 'GRN-map-R11', { set: { location: '95,74' } })).rejects.toThrow('no place')
})

test('a stop’s new rate reaches its route, unless that has a charge of its own', async () => {
  const office = await as('transport')
  const charges = () => route('Route2').busStop!.map(each => each.chrg)
  // Gives the second stop a charge that differs from the rate. It is written straight to the
  // store, under a path that reaches into the list by its index.
  await store.change(() => store.update(Classes, route('Route2')._id, { set: { 'busStop.1.chrg': '50' } }))
  // Both stops get the same new rate of 1500. The first takes it over as its charge, while the
  // second keeps its 50.
  for (const { id } of route('Route2').busStop!.slice(0, 2))
    await office.update(BusStops, id!, { set: { rates: '1500' } })
  expect(charges().slice(0, 2)).toEqual(['1500', '50'])
})

test('a rider who is added by name has a home on the route', async () => {
  // The rider looked for must have a home on record and not be on Route2 yet, or the last line of
  // the roll would prove nothing.
  const riding = new Set(route('Route2').studentList!.map(each => each._id))
  const { _id } = store
    .find(Students, { schoolID: 'GRN', status: true })
    .find(each => each.loc && !riding.has(each._id))!
  // Only the student's id is sent, and `class1` carries the id of the route here, not its name.
  // The home on the new line, which is added at the end of the roll, must therefore come from the
  // student's own record.
  await (await as('principal')).call('insertStudentToClass', {
    schoolID: 'GRN',
    class1: route('Route2')._id,
    studentID: [_id],
  })
  expect(route('Route2').studentList!.at(-1)).toMatchObject({ _id, loc: [expect.any(Number), expect.any(Number)] })
})

test("the transport office moves a passenger to another stop, and has no say in a class or in a route's fees", async () => {
  const office = await as('transport')
  // Roll and stops are taken out before the change. The former roll is needed again at the end, to
  // put the route back as it was.
  const { _id, studentList = [], busStop = [] } = route('Route1')
  const stop = busStop.find(({ code }) => code !== studentList[0]!.bstop)!
  // `with` makes a new array, so the former roll stays untouched. Only the code of the stop is
  // replaced and the line still carries the old stop name, which the update has to correct.
  const moved = studentList.with(0, { ...studentList[0], bstop: stop.code })
  await office.update(Classes, _id, { set: { studentList: moved } })
  expect(route('Route1').studentList![0]).toMatchObject({ bstop: stop.code, stopName: stop.stopName })
  // Rights depend on the field as well as on the record: the roll of a route may be changed, its
  // fee template may not, and on a class even the roll is refused.
  await expect(office.update(Classes, _id, { set: { feeTemplate: [] } })).rejects.toThrow(refused)
  await expect(office.update(Classes, classNamed('5')._id, { set: { studentList: [] } })).rejects.toThrow(refused)
  await office.update(Classes, _id, { set: { studentList } })
})

test('sheets make a route, give back what they took, and take lines off', async () => {
  const office = await as('transport')
  // Gives back just the texts of the refused rows, so an empty list means that every row was
  // taken.
  const load = async (dtype: string, ...data: string[][]) =>
    (await office.call('load', { schl: 'GRN', dtype, data })).refused.map(each => each.text)
  const { studentID, _id } = student('Zoya Sheikh')
  // The sheets have to be loaded in this order, as later rows name what earlier ones made: the
  // route R9 names the vehicle V9, the row with the times puts the stop S9 on R9, and the
  // student's row names that stop. The awaits within the array keep the order.
  expect([
    ...(await load('32', ['I', 'true', 'G9', 'Ninth', '909', '555'])),
    ...(await load('31', ['I', 'true', 'V9', 'KA 9', '', '', '30', '2030-01-01'])),
    ...(await load('18', ['I', 'S9', 'Ninth Stop', '18.53, 73.86', '900'])),
    ...(await load('17', ['I', 'R9', '', 'Ninth', 'V9'])),
    ...(await load('30', ['I', 'R9', '', 'S9', '', '07:10', '14:20', '1'])),
    ...(await load('19', ['I', 'R9', '', studentID, '', '', '', 'S9'])),
    ...(await load('20', ['I', 'R9', '', 'E101', '', '', '', 'Assistant'])),
  ]).toEqual([])
  expect(route('R9')).toMatchObject({ busNoReg: 'KA 9', studentList: [{ _id, stopName: 'Ninth Stop' }] })
  // Being on the roll is what gives the family the right to follow this bus. The end of the test
  // checks that the right goes when the child is taken off.
  expect((await as('parent2')).subscribe('gpsc', route('R9')._id)).toBe(true)

  // A deep copy, to compare with the route after a round trip. Each list that is given out is
  // loaded again unchanged, and must neither lose nor add a detail. R9 has one passenger, one
  // member of the crew and one stop, so each list counts one loaded line.
  const before = structuredClone(route('R9'))
  for (const dtype of ['191', '201', '301']) {
    const about = { schl: 'GRN', dtype, cls: before._id }
    const { alist: data } = await office.call('returnDataBus', about)
    expect(await office.call('loadBus', { ...about, data })).toMatchObject({ loaded: 1, refused: [] })
  }
  expect(route('R9')).toEqual(before)

  expect(await load('19', ['I', 'R9', '', studentID, '', '', '', 'R21'])).toEqual([
    'There is no stop R21 on this route.',
  ])
  // Striking a stop doesn't take its passengers off the route. They stay without one, and the
  // office gets their names in a note, since it has to find them another.
  const strike = { schl: 'GRN', dtype: '30', data: [['D', 'R9', '', 'S9']] }
  expect(await office.call('load', strike)).toMatchObject({
    loaded: 1,
    notes: ['Without a stop from now on: Zoya Sheikh (Ninth Stop). Their families are told.'],
  })
  // The message sets what has changed apart from what still holds, so the family sees at once that
  // only the stop is gone.
  expect(sentTo('user-parent2')[0]!.body).toBe('School bus from now on: no stop yet. As before: Ninth, bus KA 9.')
  expect(await load('19', ['D', 'R9', '', studentID])).toEqual([])
  expect(sentTo('user-parent2')[0]!.body).toBe('School bus from now on: none.')
  expect((await as('parent2')).subscribe('gpsc', route('R9')._id)).toBe(false)
})

test('a trip is recorded, and told to the families only where that was chosen', async () => {
  const office = await as('transport')
  const notice = { _id: route('Route1')._id, schoolID: 'GRN', date: new Date() }
  // Asks the office for the trips of today on this route. The ids known beforehand let the test
  // find its own trips among those that were there already.
  const trips = async () => (await office.call('startandEnd', 'GRN', today(), today(), notice._id)).startandEndres
  const [before, told] = [(await trips()).map(trip => trip._id), sentTo('user-parent').length]
  // With type '1' the trip is recorded and nobody in the family hears of it. With type '2' the
  // same call also sends the message.
  await office.call('gpsNotifications', { ...notice, status: 'stop', type: '1' })
  expect(sentTo('user-parent')).toHaveLength(told)
  await office.call('gpsNotifications', { ...notice, status: 'start', type: '2' })
  expect(sentTo('user-parent')[0]!.body).toMatch('The bus has started')
  // This child joins the route only in a week. Its family mustn't hear of a trip that takes place
  // today, although the child already stands on the roll.
  const nextWeek = { doj: dateOf(addDays(today(), 7)) }
  await store.change(() => changeMembership(store, rolls => rolls.join(notice._id, student('Zoya Sheikh'), nextWeek)))
  await office.call('gpsNotifications', { ...notice, date: new Date(), status: 'stop', type: '2' })
  expect(sentTo('user-parent2').filter(each => each.body.includes('The bus has'))).toEqual([])
  // Three calls make three trips, whether or not they were told to anybody.
  expect(await trips()).toHaveLength(before.length + 3)
  const parent = await as('parent')
  const news = () => parent.holds('Notifications').flatMap(({ data }) => data.post?.msg ?? [])
  expect(news()).toContainEqual(expect.stringContaining('The bus has ended its trip'))
  // The one start that wasn't there before. It is the trip the family was told of, so its removal
  // has to be told as well.
  const wrong = (await trips()).find(trip => trip.timeType === 'start' && !before.includes(trip._id))!._id
  await expect((await as('driver')).remove(kinds.Trips, wrong)).rejects.toThrow(refused)
  await office.remove(kinds.Trips, wrong)
  expect(await trips()).toHaveLength(before.length + 2)
  expect(sentTo('user-parent')[0]!.body).toMatch(/That was a mistake: “The bus has started at/)
  // The correction quotes the sentence it takes back. A count of one therefore shows that the
  // mistaken news no longer stands beside its correction.
  expect(news().filter(each => each.includes('The bus has started'))).toHaveLength(1)
  await expect((await as('driver')).call('gpsNotifications', { ...notice, status: 'start' })).rejects.toThrow(refused)
})

test('a child is handed only to who may have it, by the crew of its own bus', async () => {
  const [driver, parent] = [await as('driver'), await as('parent')]
  // By default this hands the test's usual child over from Route1, the driver's own bus. Each
  // refusal below changes one of these inputs.
  const drop = (to: string, child = diya(), on = 'Route1') =>
    driver.call('pickChg', to, 'GRN', child, 'drop', new Date(), route(on)._id, {})
  // A person the family has entered but whose permission is switched off, so the first attempt to
  // hand the child to her must fail.
  const nanny = store.first(PickUpPersons, { studentID: diya(), 'pickup.status': false })!
  await expect(drop('Savita More')).rejects.toThrow('not among those')
  // To hand a child over, 'Other' needs a name. For boarding the same word is accepted without
  // one, as the tests further down do.
  await expect(drop('Other')).rejects.toThrow('enter the name')
  await expect(drop('Mother', student('Kabir Anand')._id)).rejects.toThrow('not a passenger')
  // This child really is a passenger of Route2, so the refusal is about the driver, who doesn't
  // serve there.
  await expect(drop('Mother', route('Route2').studentList![0]!._id, 'Route2')).rejects.toThrow(refused)
  await expect(driver.call('pickChg', nanny._id, 'GRN', diya(), 'change', new Date(), {})).rejects.toThrow(refused)

  // 'change' turns the permission of a person over, from off to on here. The parent may do it,
  // while the driver was refused the same call just before.
  await parent.call('pickChg', nanny._id, 'GRN', diya(), 'change', new Date(), {})
  const classId = mainAmong(student('Diya Krishnan').currClasses)!.classId!
  const office = await as('principal')
  // 'drop1' is the hand-over at school and goes with the id of the child's main class, whereas
  // 'drop' goes with the id of a route. Each is checked against the people named for it.
  const sendHome = (to: string) => office.call('pickChg', to, 'GRN', diya(), 'drop1', new Date(), classId, '')
  // She is named for the school, the uncle for the bus.
  await expect(drop('Savita More')).rejects.toThrow('not among those')
  await expect(sendHome('Mohan Iyer')).rejects.toThrow('not among those')
  await sendHome('Savita More')
  await drop('Mohan Iyer')
  parent.subscribe('pickcsr', diya())
  // `toMatchObject` also compares the length of a list. Two entries for today thus prove that the
  // refused attempts have left nothing on record.
  expect(parent.holds(Passages).filter(each => each.recordDt === today())).toMatchObject([
    { type: 'OthDrop', info: 'Went home: Savita More' },
    { type: 'BusDrop', info: 'Left Route 1: Lake Road, picked up by Mohan Iyer' },
  ])
  const period = { schoolId: 'GRN', startDate: today(), endDate: addDays(today(), 1) }
  const { r2 } = await (await as('transport')).call('gpsReport1Excel', period)
  expect(r2.filter(row => row.type === 'BusDrop')).toMatchObject([{ studentName: 'Diya Krishnan' }])
  await expect(driver.call('gpsReport1Excel', period)).rejects.toThrow(refused)
})

test('a family is told at once that a number is none', async () => {
  const person = { pickPersonName: 'Savita More', pickPersonRel: 'Relative', pickUpType: 'all', pickPersonPhno: '98x' }
  const about = { schoolId: 'GRN', studentId: diya(), creationDate: new Date(), oDate: new Date() }
  // The number '98x' is refused in the call itself, so the family gets the reason as the answer to
  // its request.
  await expect((await as('parent')).call('pickR1', { ...about, ...person } as never)).rejects.toThrow('10 digits')
})

test('a driver’s account follows when the office gives the driver another route', async () => {
  const office = await as('transport')
  const role = () => store.first(RoleRecords, { userId: 'user-driver' })!
  const [first, second, driver] = [route('Route1'), route('Route2'), role().employeeId!]
  // The driver now serves two routes. His account stays with the first for as long as he has it,
  // and moves to the second only when the first is taken from him.
  await office.update(Classes, second._id, { set: { busDriver: [driver] } })
  expect(role().driverOf).toBe(first._id)
  await office.update(Classes, first._id, { set: { busDriver: [] } })
  expect(role().driverOf).toBe(second._id)
  // The passengers of the former route are no longer his, nor is he named to their families.
  expect(role().alist!.addInfo!.classtlistKey).toEqual([second._id])
  expect(['Route1', 'Route2'].map(name => servingIn(route(name)).map(each => each.teacherID))).toEqual([[], [driver]])
  // Going back runs through a moment without any route: the second is returned to its former
  // driver before the first is given back, and `driverOf` is empty in between.
  await office.update(Classes, second._id, { set: { busDriver: second.busDriver } })
  expect(role().driverOf).toBeUndefined()
  await office.update(Classes, first._id, { set: { busDriver: first.busDriver } })
  expect(role().driverOf).toBe(first._id)
  // A day of leaving that was entered for the wrong one.
  const line = servingIn(route('Route1')).find(each => each.teacherID === driver)!
  // A leaving day of today takes him off `busDriver` at once. Entering the same line without that
  // day brings him back, so a wrong entry can be undone.
  for (const dol of [dateOf(today()), undefined]) {
    await office.update(Classes, first._id, { set: { classTeacher: [{ ...line, dol }] } })
    expect(route('Route1').busDriver).toEqual(dol ? [] : first.busDriver)
  }
})

test('a hand-over that was pressed hours ago counts only if it is still meant, and then for the time of the press', async () => {
  const minutes = (count: number) => count * 60_000
  let presses = 0
  // Each press gets a number of its own, so none is taken for a repetition of another. `ago` is
  // its age in milliseconds.
  const pressedBefore = (ago: number, isStillMeant = false) =>
    as('driver', { press: { number: `a-late-press-of-the-driver-${++presses}`, ago, isStillMeant } })
  const handOver = async (...when: Parameters<typeof pressedBefore>) =>
    (await pressedBefore(...when)).call('pickChg', 'Mother', 'GRN', diya(), 'drop', new Date(), route('Route1')._id, {})
  const start = Date.now()
  const known = new Set(store.find(Passages, { studentId: diya() }).map(each => each._id))

  // Two cases of the same age, 15 hours, differ only in `isStillMeant`: without it the hand-over
  // is refused, with it recorded. One that is a minute old needs no such word.
  await expect(handOver(minutes(900))).rejects.toThrow('pressed minutes ago')
  await handOver(minutes(1))
  await handOver(minutes(900), true)
  const recorded = store.find(Passages, { studentId: diya() }).filter(each => !known.has(each._id))
  // The call itself passes the present time, but the record must bear the time of the press. As
  // `start` was taken before the calls, the differences come out slightly under 1 and 900 minutes,
  // and rounding evens that out.
  const ago = recorded.map(({ createdDt }) => Math.round((start - createdDt.getTime()) / minutes(1)))
  expect(ago.sort((one, other) => one - other)).toEqual([1, 900])
  // Fifteen hours back may fall on the day before, so the recorded day is compared with the day of
  // the press and not with today.
  expect(recorded.map(each => each.recordDt)).toEqual(recorded.map(each => dayAt(each.createdDt)))
  const onRoll = route('Route1').studentList!.find(each => each._id === diya())!
  // The older press was handled last, yet the roll must still show the newer hand-over. An older
  // time may not overwrite a later one.
  expect(start - onRoll.drop!.getTime()).toBeLessThan(minutes(2))

  // A question of a screen that waited as long is simply answered.
  expect(await (await pressedBefore(minutes(900))).call('userschool')).toMatchObject({ schl: 'GRN' })
})

test('what a driver without a line has recorded counts days later, once, whatever has changed since', async () => {
  const parent = await as('parent')
  const { _id } = route('Route3')
  const [rider] = route('Route3').studentList!
  const at = momentOn(addDays(today(), -3), '14:40')
  // The age is worked out from the moment of the hand-over three days ago, so the press points
  // back to that same moment.
  const kept = (number: string) => ({ number, ago: Date.now() - Number(at), isStillMeant: true })
  const tell = async (to: string, child: string, on: string, number = newId()) =>
    (await as('driver', { press: kept(number) })).call('pickChg', to, 'GRN', child, 'drop', at, on, {})
  const droppedThen = (studentId: string) => store.find(Passages, { studentId, createdDt: at }).map(each => each.info)

  const uncle = store.first(PickUpPersons, { studentID: diya(), 'pickup.pickPersonName': 'Mohan Iyer' })!
  // Switches the uncle's permission off before the report arrives, and on again when called a
  // second time. On the day of the hand-over itself nothing stood against him.
  const turnOver = () => parent.call('pickChg', uncle._id, 'GRN', diya(), 'change', new Date(), {})
  await turnOver()
  const number = newId()
  // The same press is sent twice, and the notes are cleared after each time. The second can't be
  // recognised by a note any more, so the single entry shows that the record itself prevents a
  // double.
  for (const _ of ['sent', 'sent again after it is forgotten']) {
    await tell('Mohan Iyer', diya(), route('Route1')._id, number)
    await store.forgetNotes(new Date())
  }
  expect(droppedThen(diya())).toEqual(['Left Route 1: Lake Road, picked up by Mohan Iyer'])
  // The entry is kept although the permission has changed since, but family and principal both
  // hear that the person isn't among those named.
  for (const user of ['user-parent', 'user-principal'])
    expect(sentTo(user)[0]!.body).toMatch(/^Mohan Iyer has collected Diya Krishnan \(.*2:40 PM\), and is not among/)
  await turnOver()

  // He stood in on another bus until yesterday.
  await expect(tell('Mother', rider!._id!, _id)).rejects.toThrow(refused)
  const { _id: driver, teacherID, teacherName } = employee('Ramesh Yadav')
  const line = { _id: driver, teacherID, teacherName, headTeacher: 'Driver' }
  const days = { doj: dateOf(addDays(today(), -3)), dol: dateOf(addDays(today(), -1)) }
  const classTeacher = [...route('Route3').classTeacher!, { ...line, ...days }]
  // The added line runs from three days ago until yesterday. The driver has no right to this bus
  // today, yet the hand-over lies within those days, so the call that was refused above now
  // counts.
  await store.change(() => store.update(Classes, _id, { set: { classTeacher } }))
  await tell('Mother', rider!._id!, _id)
  expect(droppedThen(rider!._id!)).toHaveLength(1)
})

test('what was recorded for the wrong child is taken back by whoever recorded it, or the office, with its time on the list', async () => {
  const [driver, parent, office] = [await as('driver'), await as('parent'), await as('transport')]
  // The pick-up time on the roll is kept apart from the passages. Removing a passage has to set it
  // back to what it was before, which the loop compares in each round.
  const onList = () => route('Route1').studentList!.find(each => each._id === diya())!.pick
  const rides = () => store.find(Passages, { studentId: diya(), type: 'BusPickup' }, { sort: { createdDt: -1 } })
  const before = onList()
  const board = () => driver.call('pickChg', 'Other', 'GRN', diya(), 'pick', new Date(), route('Route1')._id, {})
  // The driver records in both rounds. He takes the first back himself and the office takes back
  // the second, while parent and teacher are refused each time.
  for (const who of [driver, office]) {
    await board()
    const { _id, createdDt } = rides()[0]!
    expect(onList()).toEqual(createdDt)
    await expect(parent.remove(Passages, _id)).rejects.toThrow(refused)
    await expect((await as('teacher')).remove(Passages, _id)).rejects.toThrow(refused)
    await who.remove(Passages, _id)
    expect(onList()).toEqual(before)
  }
  expect(sentTo('user-parent').some(each => each.body.includes('taken back'))).toBe(false)
  // A passage of an earlier day, in contrast to those of today above, which went without a
  // message. Family and principal may have relied on it for longer, and both are told what it
  // said.
  const former = rides().find(each => each.recordDt < today())!
  await office.remove(Passages, former._id)
  for (const user of ['user-parent', 'user-principal'])
    expect(sentTo(user)[0]!.body).toContain(`has taken back what was recorded: “${former.info}”`)
  const told = sentTo('user-principal').length
  // The principal removes this one in person, and so gets no message about an act of the
  // principal's own.
  await (await as('principal')).remove(Passages, rides().find(each => each.recordDt < today())!._id)
  expect(sentTo('user-principal')).toHaveLength(told)
})

// The outer list holds steps that follow one another, and the inner lists hold calls that are sent
// together. The rows thus cover the taking back after, before and alongside the record, and both
// arriving twice.
test.each<[string, ('record' | 'take back')[][]]>([
  ['it has arrived', [['record'], ['take back']]],
  ['it is still on its way', [['take back'], ['record']]],
  ['it arrives just before', [['record', 'take back']]],
  ['it arrives just after', [['take back', 'record']]],
  ['it comes once more, as does the taking back', [['record'], ['take back'], ['record', 'take back']]],
])('what is taken back by its press isn’t on record: %s', async (_, steps) => {
  const number = newId()
  // This session carries the number as its press. The taking back comes from another session of
  // the driver, which knows the record by that number alone.
  const first = await as('driver', { press: { number, isStillMeant: true } })
  const [driver, teacher] = [await as('driver'), await as('teacher')]
  const act = {
    record: () => first.call('pickChg', 'Father', 'GRN', diya(), 'drop', new Date(), route('Route1')._id, {}),
    'take back': () => driver.call('pickBack', 'GRN', number),
  }
  const onRecord = () => store.find(Passages, { studentId: diya() }).map(each => each._id)
  const before = onRecord()
  for (const together of steps) {
    // `Promise.all` fails if one of the calls rejects. A record that arrives after it was taken
    // back must therefore be answered quietly, without being stored.
    await Promise.all(together.map(step => act[step]()))
    // The teacher is refused after every step, whether a record exists at that moment or not.
    await expect(teacher.call('pickBack', 'GRN', number)).rejects.toThrow(refused)
  }
  expect(onRecord()).toEqual(before)
})

test('a press that comes again after it is forgotten is done, and changes nothing of what it has recorded', async () => {
  // One press is shared by all the sessions below, whoever opens them and whatever they then send.
  const press = { number: newId(), isStillMeant: true }
  const tell = async (to: string, child: string, who = 'driver') =>
    (await as(who, { press })).call('pickChg', to, 'GRN', child, 'drop', new Date(), route('Route1')._id, {})
  await tell('Father', diya())
  const recorded = store.find(Passages)
  const other = route('Route1').studentList!.find(each => each._id !== diya())!._id!
  // The first repeats the same content, the second names another person and the third another
  // child. None may add a passage or alter the one on record, since the number has been used up.
  for (const [to, child] of [
    ['Father', diya()],
    ['Mother', diya()],
    ['Father', other],
  ] as const) {
    await store.forgetNotes(new Date())
    await tell(to, child)
    expect(store.find(Passages)).toEqual(recorded)
  }
  // A known number is no way round the rights: the teacher is refused, and isn't told that the
  // press is done.
  await expect(tell('Father', diya(), 'teacher')).rejects.toThrow(refused)
})

/** What the driver reads of Diya: whether she is at school, and why not. */
async function onBusList() {
  const states = await (await as('driver')).call('gpsStd', route('Route1')._id, today())
  const { present, notes } = states.find(each => each.id === diya())!
  // Puts the mark first and the notes after it, so that a single comparison covers both. In this
  // test '1' appears once she has come to class, and '2' before that and after she was fetched.
  return [present, ...notes]
}

test('class and bus know alike who has come late or was fetched, and parents read that a missing child has boarded', async () => {
  // Starts without any passage of today, since one that remained would appear among the notes and
  // decide the marks.
  await store.change(() => {
    for (const { _id } of store.find(Passages, { studentId: diya(), recordDt: today() })) store.remove(Passages, _id)
  })
  // Only `Date` is replaced. Timers keep running for real, so calls that wait for one still finish
  // while the clock stands at the time the test has set.
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(today(), '07:19') })
  const at = (clock: string) => vi.setSystemTime(momentOn(today(), clock))
  const [office, driver, classId] = [await as('principal'), await as('driver'), classNamed('2')._id]
  const pass = (action: 'pick1' | 'drop1') =>
    office.call('pickChg', 'Mother', 'GRN', diya(), action, new Date(), classId, {})
  const sheet = (lesson: string) => office.call('absCheck', 'GRN', classId, today(), lesson, 'None')
  const ofDiya = async (lesson: string) => (await sheet(lesson)).aList.find(each => each._id === diya())
  await driver.call('pickChg', '', 'GRN', diya(), 'pick', new Date(), route('Route1')._id, {})

  at('09:00')
  // The sheet comes with a version, which goes back with the marks when they are recorded.
  const { aList, version } = await sheet('First Half')
  // Everybody is marked present except the one child, who boarded the bus at 07:19 and is missing
  // in class at nine.
  const marks = aList.map(({ _id }) => ({
    ...{ _id, checked: _id !== diya(), checkedN: false, checkedN1: '', checkedN2: true },
  }))
  await office.call('absRecord', 'GRN', classId, today(), marks, 'First Half', 'None', version)
  const told = () => sentTo('user-parent').map(each => each.body)
  expect(told()).toContainEqual(
    expect.stringMatching(/is not at school today, .* Boarded Route 1: Lake Road \(7:19 am\)\./),
  )
  expect(await onBusList()).toEqual(['2'])
  at('10:00')
  await pass('pick1')
  expect(await onBusList()).toEqual(['1', 'Came to class: Mother (10:00 am)'])
  expect(told()).toContainEqual(expect.stringMatching(/has come to school today, .* Came to class: Mother/))
  // The sheet of the next lesson already counts her as present, because she was brought to class
  // at ten. After she is fetched at eleven the same sheet marks her absent, though nobody has
  // recorded a mark for it.
  expect(await ofDiya('Second Half')).toMatchObject({ checked: true })
  at('11:00')
  await pass('drop1')
  expect(await onBusList()).toEqual(['2', 'Went home: Mother (11:00 am)'])
  expect(await ofDiya('Second Half')).toMatchObject({ checked: false, checkedN: true })
  vi.useRealTimers()
})

test('who drives and who plans the routes hear of leave from the bus, and read why somebody stays away', async () => {
  const [parent, teacher] = [await as('parent'), await as('attendance')]
  const { _id } = route('Route1')
  const days = { leaveStartDate: dateOf(today()), leaveEndDate: dateOf(today()) }
  const told = () => ['user-driver', 'user-transport'].map(user => sentTo(user)[0]?.body)
  const leaveNote = 'Only this morning'
  // The leave is asked for from the route, whose id stands where a class could be given. That is
  // what brings the driver and the transport office into it.
  await parent.call('leaveStudentApply', { studentID: diya(), selectClass: [_id], leaveNote, ...days })
  for (const news of told()) expect(news).toMatch(/has asked for leave for Diya Krishnan/)
  expect(await onBusList()).toContain('On leave: Only this morning')
  const request = store.first(StudentLeaves, { studentID: diya(), cls: _id })!
  await teacher.call('approveStudLeave', request._id, 'Noted', '')
  for (const news of told()) expect(news).toMatch(/leave for Diya Krishnan .* has been approved/)
  await parent.call('addCommentL', request._id, 'She comes after all', '')
  for (const news of told()) expect(news).toMatch(/on the leave for Diya Krishnan .*: She comes after all$/)
  expect(await onBusList()).toContainEqual(expect.stringMatching(/: She comes after all$/))
  // On another bus that she takes on the same day she is awaited; on that of the next year she isn't.
  const year = yearAfter(store.need(Schools, 'GRN'))
  const kept = (of: Classyear) => leavesFromBus(store, of, diya(), today()).some(leave => leave._id === request._id)
  // The third is a copy of Route1 with another id in the following year. The leave still counts
  // for it, so it can't be matched by the id of the route alone, while Route2 stays unaffected.
  expect([route('Route1'), route('Route2'), { ...route('Route1'), _id: 'next', year }].map(kept)).toEqual([
    true,
    false,
    true,
  ])
  // With 'slip' the leave disappears from the driver's list. The same call without it brings the
  // leave back, with the note from the request and not with the later comments.
  await teacher.call('approveStudLeave', request._id, 'She comes', '', 'slip')
  expect(await onBusList()).not.toContainEqual(expect.stringContaining('On leave'))
  await teacher.call('approveStudLeave', request._id, 'She does not', '')
  expect(await onBusList()).toContain('On leave: Only this morning')
})

test('who decides on leave from the bus and plans the routes too hears of it once', async () => {
  const leave = { leaveStartDate: dateOf(addDays(today(), 20)), leaveNote: 'A wedding' }
  // Counts the messages, since a second copy of the same text couldn't be noticed by looking at
  // the latest one.
  const count = () => sentTo('user-principal').filter(each => each.body.includes('has asked for leave')).length
  const before = count()
  await (await as('parent')).call('leaveStudentApply', {
    studentID: diya(),
    selectClass: [route('Route1')._id],
    ...leave,
  })
  expect(count()).toBe(before + 1)
})

test('who waits for a driver hears of a new one, of none and of leave', async () => {
  const office = await as('transport')
  const { _id, busDriver = [], year = '' } = route('Route1')
  const { _id: teacherId, teacherName: teacher } = store.first(Employees, { teacherID: busDriver[0] })!
  const last = (user: string) => sentTo(user)[0]?.body
  const principal = await as('principal')
  await principal.update(Employees, teacherId, { set: { status: false } })
  expect(last('user-transport')).toBe('Nobody drives Route 1: Lake Road any more.')
  // Tells whether the latest message to the office is still among the news it holds. That nobody
  // drives the route is to stay there only until somebody does.
  const isTold = () => office.holds('Notifications').some(each => each.data.post?.msg === last('user-transport'))
  expect(isTold()).toBe(true)
  await principal.update(Employees, teacherId, { set: { status: true } }, undefined, 'slip')
  // The list is emptied and filled again, so the driver is new to the route whatever his return to
  // service has brought back.
  await office.update(Classes, _id, { set: { busDriver: [] } })
  await office.update(Classes, _id, { set: { busDriver } })
  expect(last('user-driver')).toMatch(/^Your school bus from now on:\nRoute 1: Lake Road, bus/)
  expect(isTold()).toBe(false)

  // The next year's route is only planned yet, and has the same name in the news of a leave.
  const told = sentTo('user-driver').length
  // A copy of the route for next year, under an id and a `class1` of its own. It is stored without
  // a driver, so that giving it one is a real change, and even that change sends him nothing.
  const ahead = { ...route('Route1'), _id: 'ahead', class1: 'Ahead', year: yearAfter(store.need(Schools, 'GRN')) }
  await store.change(() => store.put(Classes, { ...ahead, busDriver: [], studentList: [] }))
  await office.update(Classes, 'ahead', { set: { busDriver } })
  expect(sentTo('user-driver')).toHaveLength(told)

  await (await as('driver')).insert(EmployeeLeaves, {
    ...{ _id: 'ill', teacherId, leaveType: 'CL', leaveYear: year, effDays: 1 },
    leaveStartDate: today(),
  })
  for (const [step, word] of [
    ['approveLeave', 'approved'],
    ['cancelLeave', 'cancelled'],
  ] as const) {
    await (await as('leaves')).call(step, 'ill')
    // `toBe` compares the whole text. The route of next year bears the same description and also
    // has this driver, but the sentence may name it only once.
    expect(last('user-transport')).toBe(
      `The leave of ${teacher}, who drives Route 1: Lake Road, has been ${word}: on ${formatDay(today())}`,
    )
  }
})

test('a child who isn’t well on the bus is told of at home and in the infirmary, and so is the mistake', async () => {
  const driver = await as('driver')
  const ill = { healthChk: 'No', comm: 'Fainted' } as const
  await driver.call('pickChg', 'Other', 'GRN', diya(), 'pick', new Date(), route('Route1')._id, ill)
  for (const user of ['user-parent', 'user-nurse'])
    expect(sentTo(user)[0]!.body).toBe('Diya Krishnan, on Route 1: Lake Road, is not feeling well.')
  // The newest passage with this answer is the one just recorded. A plain boarding of today is
  // taken back without a word, but news of illness was sent, so both who got it must hear that it
  // was wrong.
  await driver.remove(
    Passages,
    store.first(Passages, { studentId: diya(), healthChk: 'No' }, { sort: { createdDt: -1 } })!._id,
  )
  for (const user of ['user-parent', 'user-nurse'])
    expect(sentTo(user)[0]!.body).toMatch(
      /has taken back what was recorded: Diya Krishnan, on .* is not feeling well\.$/,
    )
})

test('a list that puts passengers on a second bus says so', async () => {
  const office = await as('transport')
  // The last passenger of Route1 without a leaving day, so somebody who really is riding there
  // when Route2 is loaded.
  const { studentID = '' } = route('Route1').studentList!.findLast(line => !line.dol)!
  const ride = () =>
    office.call('loadBus', {
      schl: 'GRN',
      dtype: '191',
      cls: route('Route2')._id,
      data: [['U', studentID, '', '', '']],
    })
  const said = await ride()
  expect(said.refused).toEqual([])
  // Being on two buses is allowed: the line is loaded and nothing refused, and the office merely
  // learns of it from the note.
  expect(said).toMatchObject({ loaded: 1, notes: [expect.stringContaining('are on Route1')] })
})

test('a device is in one vehicle, and leaves the bus to the driver’s phone while it is lost or switched off', async () => {
  const office = await as('transport')
  const imeis = () => ['Route1', 'Route2', 'Route3'].map(name => route(name).busGpsDeviceImei)
  const [first, second] = imeis()
  // Giving the device to vehicle 3 takes it out of vehicle 1. The IMEI moves from Route1 to Route3
  // accordingly, Route2 keeps its own, and the next update reverses it all.
  await office.update(Vehicles, 'GRN-vehicle-3', { set: { gpsDevice: 'GRN-device-1' } })
  expect(imeis()).toEqual([undefined, second, first])
  expect(store.need(Vehicles, 'GRN-vehicle-1').gpsDevice).toBeUndefined()
  await office.update(Vehicles, 'GRN-vehicle-1', { set: { gpsDevice: 'GRN-device-1' } })
  expect(imeis()).toEqual([first, second, undefined])

  // The id is split off because a removed device is entered anew without it. Route1 must get the
  // IMEI back all the same.
  const { _id, ...device } = store.need(GpsDevices, 'GRN-device-1')
  // Each pair loses the device and finds it again, first by switching it off and on, then by
  // removing and entering it. The same checks must hold for both.
  for (const [lose, find] of [
    [
      () => office.update(GpsDevices, _id, { set: { status: false } }),
      () => office.update(GpsDevices, _id, { set: { status: true } }),
    ],
    [() => office.remove(GpsDevices, _id), () => office.call('insertGpsDevice', device)],
  ] as const) {
    await lose()
    expect(imeis()).toEqual([undefined, second, undefined])
    // Moves the phones so that there is a track to show. With the device gone, a family that
    // subscribes gets this track in place of a device state.
    await store.change(() => movePhones(store))
    const parent = await as('parent')
    parent.subscribe('gpsc', route('Route1')._id)
    expect([parent.holds(DeviceStates), parent.holds(PhoneTracks)]).toMatchObject([[], [{ coord: expect.any(Array) }]])
    await find()
    expect(imeis()).toEqual([first, second, undefined])
  }
})

test('a family hears of its bus only what is new to it: not what was so all along, is hidden, or goes on in the next year', async () => {
  const [zoya, { _id, busStop = [] }] = [student('Zoya Sheikh'), route('Route1')]
  // Runs a change and returns only the messages it has caused. The newest come first, so with 4
  // messages before and 5 after, the slice from 0 to 1 is the new one.
  const heard = async (change: () => unknown) => {
    const before = sentTo('user-parent2').length
    await change()
    const now = sentTo('user-parent2').map(each => each.body)
    return now.slice(0, now.length - before)
  }
  const put = (id: string, fields: Partial<Classyear>) => () =>
    store.change(() => store.update(Classes, id, { set: fields }))
  // Sets the same pick-up time at every stop, so it doesn't matter which stop the child uses.
  const comesAt = (pickUp: string) => ({ busStop: busStop.map(stop => ({ ...stop, pickUp })) })
  await store.change(() =>
    changeMembership(store, rolls => {
      // Taking off and joining happen in one change, which leaves the child on Route1 from today.
      rolls.takeOff(route('Route2')._id, zoya._id, 'slip')
      rolls.join(_id, zoya, { bstop: busStop[0]!.code, doj: dateOf(today()) })
    }),
  )

  // A school that was stored before anybody kept what was told.
  await store.change(() => {
    for (const each of store.find(LastTold)) store.remove(LastTold, each._id)
    // With nothing kept about what was told, the nightly run notes the present state. Without this
    // step the first change afterwards would have nothing to be compared with.
    tellByNight(store)
  })
  expect(await heard(put(_id, { classDescriptionLong: 'By the lake' }))).toEqual([])
  expect(await heard(put(_id, comesAt('06:30')))).toEqual([
    expect.stringContaining('School bus from now on: pick-up 06:30. As before: drop'),
  ])

  // While the route is hidden, neither hiding it nor the new time of 06:35 is told. On showing it
  // again, the state is compared with what the family last heard, 06:30, so the one message brings
  // the new time.
  expect(await heard(put(_id, { hideClass: true }))).toEqual([])
  expect(await heard(put(_id, comesAt('06:35')))).toEqual([])
  expect(await heard(put(_id, { hideClass: false }))).toEqual([expect.stringContaining('on: pick-up 06:35. As before')])

  const currYear = yearAfter(store.need(Schools, 'GRN'))
  // The same route, with its roll and times, is stored for the next year before the school turns
  // to it. To the family nothing differs, so the turn is silent.
  await store.change(() => store.put(Classes, { ...route('Route1'), _id: 'next', year: currYear }))
  const turn = () => store.change(() => store.update(Schools, 'GRN', { set: { currYear } }))
  expect(await heard(turn)).toEqual([])
  // After the turn the route of the old year may change unheard. The same change to its successor
  // is told once.
  expect(await heard(put(_id, comesAt('06:40')))).toEqual([])
  expect(await heard(put('next', comesAt('06:40')))).toHaveLength(1)

  // Who has left the school needn't hear that no bus comes, but nothing says any more that one does.
  const leave = () => store.change(() => store.update(Students, zoya._id, { set: { status: false } }))
  expect(await heard(leave)).toEqual([])
  // The messages already sent remain, but the notices kept about the bus must be gone, as they
  // would go on saying that one comes.
  expect(store.find(Notices, { userId: 'user-parent2', 'about.cache': LastTold.cache })).toEqual([])
})
