/*
 * Fills the sample school with transport records: vehicles and their devices, trips, passages, and
 * the people who may collect a child. Each step writes to the same store and later steps read from
 * it, so the fleet comes first and rides works on routes that already have their buses. Passages
 * are added as records of their own, while the latest times are also copied onto the roll lines of
 * the route. Offsets count in days from today, with 0 for today and negative numbers for the past.
 */
import { Accounts } from '../../contract/accounts/kinds.ts'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, weekdayOf } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { writePosition } from '../../contract/position.ts'
import { positionOf } from '../../contract/transport/busStops.ts'
import { GpsDevices, Passages, PhoneTracks, PickUpPersons, Vehicles } from '../../contract/transport/kinds.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import { isExcused } from '../attendance/students/leaveDays.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { created } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'
import { busOf } from './fleet.ts'
import { daily } from './news.ts'
import { type Pass, passageOf } from './passages.ts'
import { recordTrip } from './routes.ts'
import { askDevice, trackOn } from './standIn.ts'

/** The fleet, the last days on the buses and in class 5 A, and who collects the children. */
export default function transport(sample: Sample) {
  fleet(sample)
  // The routes are looked up only after fleet has run, because rides writes each one back whole
  // from the copy it gets here. A copy taken earlier would wipe out the bus fields.
  for (const route of sample.store.find(Classes, { typeOfClass: 'BusRoute', status: true })) rides(sample, route)
  register(sample)
  families(sample)
  // These buses have been running for months.
  daily(sample.store)
}

/** The third bus has no device: its driver's phone tells where it is. The fourth stands by. */
const buses = [
  { model: 'City 40', capacity: 40, tracked: true },
  { model: 'City 40', capacity: 40, tracked: true },
  { model: 'Mini 26', capacity: 26, tracked: false },
  { model: 'Van 14', capacity: 14, tracked: true },
]

/**
 * One number ties the records together: the first entry of buses becomes vehicle 1 with the code
 * BUS1, gets device 1 because it is tracked, and goes onto Route1 if there is one.
 */
function fleet({ add, store, day, at, year }: Sample) {
  const schoolID = 'GRN'
  for (const [index, { tracked, ...bus }] of buses.entries()) {
    const number = index + 1
    const device = tracked
      ? add(GpsDevices, {
          _id: `GRN-device-${number}`,
          schoolID,
          status: true,
          deviceCode: `GPS${number}`,
          deviceName: `Tracker ${number}`,
          imei: `00440000000010${number}`,
          sim: `555002000${number}`,
        })
      : undefined
    // Last and next service lie 120 days apart for every bus: the first has -20 and 100, the
    // fourth -80 and 40.
    const { _id: busNo } = add(Vehicles, {
      _id: `GRN-vehicle-${number}`,
      schoolID,
      status: true,
      vCode: `BUS${number}`,
      make: 'Deccan',
      ...bus,
      registrationNo: `MH 12 AB 100${number}`,
      gpsDevice: device?._id,
      gpsDeviceImei: device?.imei,
      insurance: day(90 + 40 * index),
      serviceDoneOn: day(-20 * number),
      serviceDueOn: day(120 - 20 * number),
    })
    // A bus whose number has no route stays unassigned, but its vehicle and device exist all the
    // same.
    const known = store.get(Classes, `GRN-${year}-Route${number}`)
    if (known) {
      const route = store.put(Classes, { ...known, ...busOf(store, { schoolID, busNo }), busGpsDevice: tracked })
      // Keyed by the first driver, as movePhones looks it up later, so the route must have a
      // driver. If the route has a road, the track holds twelve points at 15 seconds' distance,
      // from 14:52:15 to 14:55.
      add(PhoneTracks, { _id: driversOf(route)[0]!, coord: trackOn(store, route, at(-1, '14:55')) })
    }
    // Asked after the route is stored, since the report looks for an active route with this imei
    // and otherwise places the device at the school.
    if (device) askDevice(store, device, at(-1, '14:55'))
  }
  // With status false, it is left out when rides are made and when phones are moved.
  const closed = { class1: 'Camp', classDescription: 'Summer Camp Shuttle', typeOfClass: 'BusRoute', status: false }
  changeMembership(store, rolls => rolls.create({ schoolID, year, ...closed }))
}

/**
 * Four days in a row contain weekday 0 at most once, so at least three offsets remain. That is why
 * register can take the last one without a check.
 */
const lastSchoolDays = ({ today }: Sample) => [-4, -3, -2, -1].filter(offset => weekdayOf(addDays(today, offset)) !== 0)

/**
 * The id is made of student, action and time, so the same action needs another time to become
 * another record. The time is returned for the caller to keep on the roll line.
 */
function pass(sample: Sample, by: ReturnType<Sample['as']>, aClass: Classyear, what: Pass, at: Date) {
  sample.add(Passages, { _id: `${what.studentId}-${what.action}-${at.getTime()}`, ...passageOf(by, aClass, what, at) })
  return at
}

function rides(sample: Sample, route: Classyear) {
  const { store, at, pick, chance, today } = sample
  const driver = sample.as('driver')
  const stopOf = ({ bstop }: RollLine) => route.busStop?.find(each => each.code === bstop)
  const board = (rider: RollLine, offset: number) => {
    const check = { maskChk: 'No', tempF: pick(['97.9', '98.2', '98.4', '98.6']), healthChk: 'Yes' }
    const what: Pass = { action: 'pick', studentId: rider._id!, way: 'Other', ...check }
    return pass(sample, driver, route, what, at(offset, stopOf(rider)?.pickUp))
  }
  const alight = (rider: RollLine, offset: number) => {
    const what: Pass = { action: 'drop', studentId: rider._id!, way: pick(['Mother', 'Father', 'GrandMother']) }
    return pass(sample, driver, route, what, at(offset, stopOf(rider)?.drop))
  }
  const days = lastSchoolDays(sample)
  // Today's trip is started but not stopped, so it is still under way.
  for (const offset of [...days, 0]) recordTrip(store, route, 'start', at(offset, `06:5${Math.floor(chance() * 10)}`))
  for (const offset of days) recordTrip(store, route, 'stop', at(offset, `07:5${Math.floor(chance() * 10)}`))
  const studentList = route.studentList?.map((rider, index) => {
    // Passages are written for all the days, but the roll line keeps only the times of the last
    // one.
    const last = days.map(offset => ({ pick: board(rider, offset), drop: alight(rider, offset) })).at(-1)
    // Today's list is half done.
    const hasBoarded = index % 2 === 1 && !isExcused(store, rider._id!, today)
    // Today's pick replaces the earlier one while the drop of the last school day stays. For
    // riders who haven't boarded, board isn't called at all, so no passage is written.
    return { ...rider, ...last, ...(hasBoarded && { pick: board(rider, 0) }) }
  })
  store.put(Classes, { ...route, studentList })
}

const usualWays = [
  ['Walk', 'Walk'],
  ['Picked', 'Mother'],
  ['Cycle', 'Cycle'],
  ['Auto', 'Auto'],
  ['Picked', 'Father'],
] as const

function register(sample: Sample) {
  const { store, at, year, get, today } = sample
  const teacher = sample.as('teacher')
  const aClass = get(Classes, `GRN-${year}-5-A`)
  const yesterday = lastSchoolDays(sample).at(-1)!
  const studentList = aClass.studentList!.map((each, index) => {
    const studentId = each._id!
    // Bus riders are left as they are: their passages come from the driver, in rides.
    if (get(Students, studentId).modeTransport === 'School Bus') return each
    // The ways repeat after five places on the roll: index 7 gives entry 2, Cycle. Bus riders
    // count in the index too.
    const [pickDropType, way] = usualWays[index % usualWays.length]!
    pass(sample, teacher, aClass, { action: 'pick1', studentId, way }, at(yesterday, '07:55'))
    pass(sample, teacher, aClass, { action: 'drop1', studentId, way }, at(yesterday, '14:05'))
    // Whoever looks at the school before breakfast finds nobody there yet.
    const now = at(0, '07:55')
    if (index % 2 && now < new Date() && !isExcused(store, studentId, today))
      pass(sample, teacher, aClass, { action: 'pick1', studentId, way }, now)
    return { ...each, pickDropType }
  })
  store.put(Classes, { ...aClass, studentList })
}

const persons = [
  ['Lakshmi Krishnan', 'GrandParent', 'all', true, 'On Tuesdays and Fridays'],
  ['Mohan Iyer', 'Relative', 'schoolbus', true, 'Uncle, lives next door'],
  ['Savita More', 'Others', 'own', false, 'Our former nanny'],
] as const

function families(sample: Sample) {
  const { store, add, at } = sample
  const parent = sample.as('parent')
  for (const studentID of parent.asker.role!.alist!.addInfo!.stdlistKey!)
    for (const [index, [pickPersonName, pickPersonRel, pickUpType, status, pickUpInfo]] of persons.entries())
      add(PickUpPersons, {
        _id: `${studentID}-person-${index}`,
        schoolId: 'GRN',
        studentID,
        ...created(parent, at(-30 * (index + 1))),
        pickup: { pickPersonName, pickPersonRel, pickUpType, status, pickUpInfo, pickPersonPhno: `555003000${index}` },
      })

  // They live at Diya's stop, so that the bus comes by.
  const route = sample.get(Classes, `GRN-${sample.year}-Route1`)
  const { bstop } = route.studentList!.find(each => each.studentName === 'Diya Krishnan')!
  // The steps before rest on Diya Krishnan being on Route1 with a stop that the route lists;
  // without that this throws.
  const [north, east] = positionOf(route.busStop!.find(each => each.code === bstop)!.loc!.coordinates)!
  // 0.0008 degrees of latitude are roughly 90 metres north of the stop.
  store.update(Accounts, 'user-parent', { set: { 'profile.location': { loc: writePosition([north + 0.0008, east]) } } })
}
