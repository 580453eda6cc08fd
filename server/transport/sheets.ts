/*
 * Reads the sheets of the transport office into the records and writes the records out as sheets.
 * Passengers, crew and stops are each described once, as a list of one route, and then offered
 * both for a single route and for all routes, where every row names its own. Changes to routes go
 * through the rolls of the batch, while stops, vehicles and devices are saved or removed directly.
 * In each sheet, load takes one row and rows turns stored fields back into columns.
 */
import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import { meanings } from '../../contract/meant.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { strandedOn } from '../../contract/transport/busStops.ts'
import { BusStops, GpsDevices, Vehicles } from '../../contract/transport/kinds.ts'
import { transportOffice as who } from '../../contract/transport/roles.ts'
import { activity } from '../../contract/words.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { remove } from '../core/rights/writes.ts'
import { assertNotLeft, type List, ofOne, students } from '../sheets/classLists.ts'
import {
  after,
  type Batch,
  type Cells,
  called,
  calledIn,
  changesIn,
  employeeNumbered,
  found,
  type Row,
  read,
  type Sheet,
  type Sheets,
  save,
  studentNumbered,
  unemptied,
} from '../sheets/sheets.ts'
import { routeOf } from './access.ts'
import { busOf } from './fleet.ts'
import { copyOf } from './stops.ts'

/**
 * A list of a route: passengers, staff or stops. Each has two sheets, one for a single route and one for all, which also
 * takes lines off.
 */
interface RouteList<R> extends List<R> {
  /** Answers whether the line was there. */
  takeOff(context: Context, route: Classyear, row: R, batch: Batch<R>): boolean
}

const passengers: RouteList<Cells<'passengers'>> = {
  ...students,
  takeOff(context, { _id }, row, { rolls, note }) {
    note(
      'Who is taken off leaves today, and the fees until now stay. Who was never there is removed on his or her own page.',
    )
    // The answer goes up to ofAll, which refuses the row if nobody was taken off.
    return rolls.takeOff(_id, studentNumbered(context, row.studentID, row.name)._id)
  },
}

const staff: RouteList<Cells<'crew'>> = {
  put(context, { _id, classTeacher }, { teacherID, name, doj, role, ...row }, { rolls, was }) {
    // Only an undefined cell falls back to the date in was. A null stands as it is and isn't
    // replaced by the old date.
    const dol = row.dol === undefined ? was?.dol : row.dol
    const employee = employeeNumbered(context, teacherID, name)
    const known = classTeacher?.find(each => each._id === employee._id)
    // The cell comes first, then the role the employee already has on this route; somebody new
    // without a role becomes Assistant.
    const headTeacher = unemptied(role, 'Role') ?? known?.headTeacher ?? 'Assistant'
    // A row with a leaving date skips this check, so a past stay can still be entered for somebody
    // who has left.
    if (dol === undefined) assertNotLeft(employee, classTeacher, doj)
    const stay = { doj: read(doj, dateOf), dol: read(dol, dateOf), headTeacher }
    // Employ has to come before release: the row may name somebody who isn't on the route yet, and
    // only a stay that exists can be ended.
    rolls.employ(_id, employee, stay)
    if (dol) rolls.release(_id, employee._id, dol)
  },
  takeOff: (context, { _id }, row, { rolls }) => rolls.release(_id, employeeNumbered(context, row.teacherID)._id),
  rows: ({ classTeacher = [] }) =>
    classTeacher.map(each => ({ ...each, name: each.teacherName, role: each.headTeacher })),
}

const stops: RouteList<Cells<'routeStops'>> = {
  put({ store }, { _id, busStop = [] }, row, { rolls }) {
    const known = calledIn(busStop, 'code', row.stop)
    // Being in either list is enough. A stop that was deleted from the school's list but is still
    // on the route can thus get new times.
    const listed = called(store, BusStops, 'code', row.stop)
    if (!listed && !known)
      throw wrong(
        `There is no stop ${row.stop} in the school's list. Add it first, under “Manage Stops” of the routes' menu.`,
      )
    // Later parts win: the school's list renews name and place, but a charge the route already has
    // is kept. With 300 on the route and 350 in the list it stays 300, while a stop new to the
    // route gets 350. Without a number, a new stop on a route of four becomes the fifth.
    const stop = {
      ...known,
      ...(listed && { ...copyOf(listed), chrg: known?.chrg ?? listed.rates }),
      pickUp: after(row.pickUp, known?.pickUp),
      drop: after(row.drop, known?.drop),
      stopNum: after(read(row.number, Number), known ? known.stopNum : busStop.length + 1),
    }
    // The old entry is left out by identity, so known must be the very object from busStop; a copy
    // would leave the stop there twice.
    const all = [...busStop.filter(each => each !== known), stop]
    // Stops without a number sort last. The sort is stable and the changed stop was appended, so a
    // new stop 2 among 1, 2, 3 lands behind the old 2.
    rolls.change(_id, { busStop: all.sort((one, other) => (one.stopNum ?? 1e9) - (other.stopNum ?? 1e9)) })
  },
  takeOff(_, { _id, busStop = [], studentList }, { stop }, { rolls, note }) {
    const others = busStop.filter(each => !isSameId(each.code, stop))
    // Only the passengers of this stop are passed on, so the note doesn't mention others who were
    // without a stop before.
    const stranded = strandedOn({
      busStop: others,
      studentList: studentList?.filter(each => isSameId(each.bstop, stop)),
    })
    // Stranded passengers cause a note, not a refusal: the stop goes all the same.
    if (stranded) note(stranded)
    rolls.change(_id, { busStop: others })
    // The list is shorter only if the stop was on it.
    return others.length < busStop.length
  },
  rows: ({ busStop = [] }) =>
    busStop.map(each => ({ ...each, stop: each.code, name: each.stopName, number: each.stopNum })),
}

type Named = Pick<Row<'routes'>, 'action' | 'route' | 'year'>

/**
 * Gives undefined for an unknown route and leaves it to the caller whether that is an error, as in
 * ofAll, or a route to create, as in the routes sheet. A class or group of the same name is
 * refused, so it can't be changed as a route.
 */
function routeFor(context: Context, rolls: Rolls, row: Named) {
  const known = rolls.named(naming(context, row))
  if (known && !isRoute(known)) throw wrong(`${row.route} is a class or a group, not a route.`)
  return known
}

/**
 * A row without a year means the school's current year. The same three fields find a route and
 * start a new one.
 */
const naming = ({ school }: Context, { route, year }: Named) => ({
  schoolID: school()._id,
  year: year ?? school().currYear,
  class1: route,
})

/**
 * Status and year aren't asked for, so closed routes and those of other years are in the sheets
 * too.
 */
const allRoutes = ({ store }: Context) => store.find(Classes, { typeOfClass: 'BusRoute' })

const ofAll = <R>(list: RouteList<R>): Sheet<R & Named> => ({
  who,
  load(context, row, batch) {
    const route = found(routeFor(context, batch.rolls, row), `route ${row.route} ${row.year ?? ''}`.trim())
    // Every action but D puts the line, whether it is there already or not.
    if (row.action !== 'D') list.put(context, route, row, batch)
    else if (!list.takeOff(context, route, row, batch)) throw wrong('This is not on the route.')
  },
  rows: context =>
    allRoutes(context).flatMap(of => list.rows(of).map(row => ({ ...row, route: of.class1, year: of.year }))),
})

export const sheets: Sheets = {
  passengers: ofOne(passengers, who, routeOf),
  crew: ofOne(staff, who, routeOf),
  routeStops: ofOne(stops, who, routeOf),
  allPassengers: ofAll(passengers),
  allCrews: ofAll(staff),
  allRouteStops: ofAll(stops),

  routes: {
    who,
    load(context, row, { rolls, said }) {
      const known = routeFor(context, rolls, row)
      if (row.action === 'D') return rolls.remove(found(known, `route ${row.route}`)._id)
      const named = naming(context, row)
      // A new route is created first, because the change below needs its id.
      const route = known ?? rolls.create({ ...named, typeOfClass: 'BusRoute' })
      // Blank parts vanish: "E1, , E2" gives E1 and E2.
      const parts = (cell: string) => cell.split(',').flatMap(part => part.trim() || [])
      // Names are paired with the ids by position, and only if there are equally many. Two ids
      // with one name are looked up by number alone, since nobody could tell whose name it is.
      const names = parts(said.driverName ?? '')
      const driversIn = (ids: string[]) =>
        ids.map((id, at) => employeeNumbered(context, id, names.length === ids.length ? names[at] : undefined))
      // An undefined cell leaves the bus of the route alone; a null one asks busOf for the fields
      // of a route without a bus.
      const bus = row.busNo === undefined ? {} : busOf(context.store, { ...named, busNo: row.busNo ?? undefined })
      // Whether the route is tracked by device follows from the bus only when the route is new. A
      // known route keeps its setting, even with another bus.
      rolls.change(route._id, {
        ...bus,
        ...(!known && { busGpsDevice: 'busGpsDeviceImei' in bus && !!bus.busGpsDeviceImei }),
        ...changesIn({
          status: read(unemptied(row.status, 'Status'), cell => cell === 'Active'),
          classDescription: row.desc,
          busDriver: read(row.driverID, cell => driversIn(parts(cell)).map(each => each.teacherID)),
        }),
      })
    },
    rows: context =>
      allRoutes(context).map(({ class1, year, classDescription, busNo, busDriver = [], status }) => ({
        route: class1,
        year,
        desc: classDescription,
        status: activity(status),
        busNo: context.store.get(Vehicles, busNo)?.vCode ?? busNo,
        driverID: busDriver.join(', '),
        driverName: busDriver.map(teacherID => context.store.first(Employees, { teacherID })?.teacherName).join(', '),
      })),
  },

  busStops: {
    who,
    load(context, { action, code, name, position, charge }, { meant }) {
      const known = called(context.store, BusStops, 'code', code)
      if (action === 'D') return remove(context, BusStops, found(known, `stop ${code}`)._id)
      // A reason is asked for only when the row gives a charge for a stop that exists already.
      const why = known && charge !== undefined ? meant(meanings.charge) : undefined
      // The position may come from the row or from the stop as stored, so only a stop with neither
      // is refused.
      if (!after(position, known?.location)) throw wrong('Map Coordinates is mandatory')
      const cells = { code: known?.code ?? code, stopName: name, location: position, rates: charge }
      save(context, BusStops, known, cells, why)
    },
    rows: ({ store }) =>
      store
        .find(BusStops)
        .map(stop => ({ code: stop.code, name: stop.stopName, position: stop.location, charge: stop.rates })),
  },

  vehicles: {
    who,
    load(context, { action, code: vCode, registration: registrationNo, serviced: serviceDoneOn, ...cells }) {
      const known = called(context.store, Vehicles, 'vCode', vCode)
      if (action !== 'I') found(known, `vehicle ${vCode}`)
      if (action === 'D') remove(context, Vehicles, known!._id)
      else save(context, Vehicles, known, { ...cells, vCode: known?.vCode ?? vCode, registrationNo, serviceDoneOn })
    },
    rows: ({ store }) =>
      store
        .find(Vehicles)
        .map(each => ({ ...each, code: each.vCode, registration: each.registrationNo, serviced: each.serviceDoneOn })),
  },

  gpsDevices: {
    unique: 'imei',
    who,
    load(context, { action, code: deviceCode, name: deviceName, ...cells }) {
      const known = called(context.store, GpsDevices, 'deviceCode', deviceCode)
      // As with vehicles, the removal below depends on this check.
      if (action !== 'I') found(known, `device ${deviceCode}`)
      if (action === 'D') remove(context, GpsDevices, known!._id)
      else save(context, GpsDevices, known, { ...cells, deviceCode: known?.deviceCode ?? deviceCode, deviceName })
    },
    rows: ({ store }) =>
      store.find(GpsDevices).map(each => ({ ...each, code: each.deviceCode, name: each.deviceName })),
  },
}
