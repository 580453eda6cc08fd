/*
 * Answers reports on buses over a span of days: which children rode, and when trips started and
 * stopped. Route staff ask for one route, which routeOf looks up with their rights, while the
 * fleet office asks for no route in particular. Both go through tripTimes and rides, where the
 * filter `of` makes the difference.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import type { Day } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { Passages, Trips } from '../../contract/transport/kinds.ts'
import { isComing, type Passage, type SchoolRow } from '../../contract/transport/pickUps.ts'
import { routeStaff } from '../../contract/transport/roles.ts'
import type { TripTime } from '../../contract/transport/trips.ts'
import type { Records } from '../core/records/records.ts'
import { assertPeriod, type Handlers, only } from '../core/rights/access.ts'
import { fleetOffice, routeOf, titleOf } from './access.ts'

/**
 * Both days count. The period is checked before the store is asked, so one that is refused throws
 * and reads nothing.
 */
function between(from: Day, to: Day) {
  assertPeriod(from, to)
  return { $gte: from, $lte: to }
}

type OfRoute = { classId?: string }

/**
 * Earliest first. An empty `of` adds no condition, so trips of all routes in the given store come
 * back.
 */
const tripTimes = (store: Records, from: Day, to: Day, of: OfRoute = {}): TripTime[] =>
  store
    .find(Trips, { ...of, reportDate: between(from, to) }, { sort: { reportTime: 1 } })
    .map(({ _id, route, timeType, reportDate, reportTime }) => ({ _id, route, timeType, reportDate, reportTime }))

/**
 * Passages of other types are dropped after the search.
 */
const rides = (store: Records, from: Day, to: Day, of: OfRoute = {}) =>
  store
    .find(Passages, { ...of, recordDt: between(from, to) }, { sort: { createdDt: 1 } })
    .filter(({ type }) => type === 'BusPickup' || type === 'BusDrop')

/**
 * A ride keeps its row even when the student or route is no longer found: the ids on the ride then
 * stand in for the name and title.
 */
function schoolRow(store: Records, ride: Passage, route: Classyear | undefined): SchoolRow {
  const student = store.get(Students, ride.studentId) ?? { studentID: ride.studentId }
  const { type, recordDt, createdDt, maskChk, tempF, healthChk, comm } = ride
  return {
    route: route ? titleOf(route) : ride.classId,
    studentId: student.studentID,
    studentName: studentCalled(student),
    type,
    recordDt,
    createdDt,
    maskChk,
    tempF,
    healthChk,
    comm,
  }
}

/**
 * The school sent along is not used, as the route alone narrows the search.
 */
export const methods: Handlers = {
  pickAndDrop: only(routeStaff)((context, _school, from, to, routeId) => ({
    pickres: rides(context.store, from, to, { classId: routeOf(context, routeId, 'staff')._id }).map(ride => ({
      date: ride.recordDt,
      studentName: studentCalled(context.store.get(Students, ride.studentId) ?? { studentID: ride.studentId }),
      info: ride.info,
      time: ride.createdDt,
      pickup: isComing(ride),
    })),
  })),

  startandEnd: only(routeStaff)((context, _school, from, to, routeId) => ({
    startandEndres: tripTimes(context.store, from, to, { classId: routeOf(context, routeId, 'staff')._id }),
  })),

  gpsReport1Excel: fleetOffice(({ store }, { startDate, endDate }) => ({
    r1: tripTimes(store, startDate, endDate),
    r2: rides(store, startDate, endDate).map(ride => schoolRow(store, ride, store.get(Classes, ride.classId))),
  })),
}
