import { dateOf } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { Classes, type Classyear, classIdOf, hasLeft, isRoute } from '../../contract/setup/classyear.ts'
import { sheetLayouts } from '../../contract/setup/sheets.ts'
import { BusStops, GpsDevices, Vehicles } from '../../contract/transport/kinds.ts'
import { transportOffice as who } from '../../contract/transport/roles.ts'
import { activity } from '../../contract/words.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { remove } from '../core/rights/writes.ts'
import { member } from '../setup/classSheets.ts'
import type { Rolls } from '../setup/members/rolls.ts'
import {
  employeeNumbered,
  found,
  type Held,
  type Row,
  type Sheet,
  type Sheets,
  save,
  studentNumbered,
} from '../setup/sheets.ts'
import { routeOf } from './access.ts'
import { busOf } from './fleet.ts'
import { copyOf } from './stops.ts'

/** One of a route's three lists. Each has two sheets: one for a single route, and one for all that also takes lines off. */
interface List<R> {
  needs: keyof R & string
  put(context: Context, rolls: Rolls, route: Classyear, row: R): void
  /** Answers whether the line was there. */
  takeOff(context: Context, rolls: Rolls, route: Classyear, row: R): boolean
  rows(route: Classyear): Held<R>[]
}
type Cells<K extends 191 | 201 | 301> = Omit<Row<K>, 'action'>

function stay({ doj, dol }: Record<'doj' | 'dol', string>) {
  if (dol && dol < doj) throw wrong('DOL is before DOJ.')
  return { doj: doj ? dateOf(doj) : undefined, dol: dol ? dateOf(dol) : undefined }
}

const passengers: List<Cells<191>> = {
  needs: 'studentID',
  put(context, rolls, { _id, busStop, studentList }, row) {
    const student = studentNumbered(context, row.studentID)
    const stop = busStop?.find(each => each.code === row.stop)
    if (row.stop) found(stop, `stop ${row.stop} on this route`)
    if (row.feeId) found(context.store.first(FeeTemplates, { code: row.feeId }), `fee template ${row.feeId}`)
    rolls.join(_id, row.dol ? student : member(student, studentList), {
      ...stay(row),
      bstop: stop?.code,
      stopName: stop?.stopName,
      feeId: row.feeId,
    })
  },
  takeOff: (context, rolls, { _id }, row) => rolls.takeOff(_id, studentNumbered(context, row.studentID)._id),
  rows: ({ studentList = [] }) => studentList.map(each => ({ ...each, name: each.studentName, stop: each.bstop })),
}

const roles: readonly string[] = sheetLayouts[22].columns.role[1]

const staff: List<Cells<201>> = {
  needs: 'teacherID',
  put(context, rolls, { _id, classTeacher }, row) {
    const employee = employeeNumbered(context, row.teacherID)
    if (row.role && !roles.includes(row.role)) throw wrong(`Role: “${row.role}” is none of ${roles.join(', ')}.`)
    const headTeacher = row.role || (classTeacher?.find(each => each._id === employee._id)?.headTeacher ?? 'Assistant')
    rolls.employ(_id, row.dol ? employee : member(employee, classTeacher), { ...stay(row), headTeacher })
    if (row.dol) rolls.release(_id, employee._id, row.dol)
  },
  takeOff: (context, rolls, { _id }, row) => rolls.strikeEmployee(_id, employeeNumbered(context, row.teacherID)._id),
  rows: ({ classTeacher = [] }) =>
    classTeacher.map(each => ({ ...each, name: each.teacherName, role: each.headTeacher })),
}

const stops: List<Cells<301>> = {
  needs: 'stop',
  put({ store }, rolls, { _id, busStop = [] }, row) {
    const known = busStop.find(each => each.code === row.stop)
    const listed = store.first(BusStops, { code: row.stop })
    found(listed ?? known, `stop ${row.stop} in the school's list`)
    const stop = {
      ...known,
      ...(listed && { ...copyOf(listed), chrg: known?.chrg ?? listed.rates }),
      pickUp: row.pickUp || undefined,
      drop: row.drop || undefined,
      stopNum: row.number ? Number(row.number) : (known?.stopNum ?? busStop.length + 1),
    }
    const all = [...busStop.filter(each => each !== known), stop]
    rolls.change(_id, { busStop: all.sort((one, other) => (one.stopNum ?? 1e9) - (other.stopNum ?? 1e9)) })
  },
  takeOff(_, rolls, { _id, busStop = [], studentList }, { stop }) {
    const waiting = studentList?.find(each => each.bstop === stop && !hasLeft(each))
    if (waiting) throw wrong(`${waiting.studentName} still gets on at ${stop}.`)
    rolls.change(_id, { busStop: busStop.filter(each => each.code !== stop) })
    return busStop.some(each => each.code === stop)
  },
  rows: ({ busStop = [] }) =>
    busStop.map(each => ({ ...each, stop: each.code, name: each.stopName, number: each.stopNum })),
}

const forOne = <R>(list: List<R>): Sheet<R> => ({
  who,
  classOf: routeOf,
  needs: [list.needs],
  load: (context, row, { rolls, classId }) => list.put(context, rolls, rolls.get(classId)!, row),
  rows: (context, classId) => list.rows(routeOf(context, classId)),
})

type Named = Record<'action' | 'route' | 'year', string>

const naming = ({ school }: Context, { route, year }: Named) => ({
  schoolID: school()._id,
  year: year || school().currYear,
  class1: route,
})

const routeKey = (row: Named, context: Context) => classIdOf(naming(context, row))

function routeFor(context: Context, rolls: Rolls, row: Named) {
  const known = rolls.named(naming(context, row))
  if (known && !isRoute(known)) throw wrong(`${row.route} is a class or a group, not a route.`)
  return known
}

const allRoutes = ({ store }: Context) => store.find(Classes, { typeOfClass: 'BusRoute' })

const forAll = <R>(list: List<R>): Sheet<R & Named> => ({
  who,
  needs: ['route', list.needs],
  load(context, row, { rolls }) {
    const route = found(routeFor(context, rolls, row), `route ${row.route} ${row.year}`.trim())
    if (row.action !== 'D') list.put(context, rolls, route, row)
    else if (!list.takeOff(context, rolls, route, row)) throw wrong(`${row[list.needs]} is not on this route.`)
  },
  rows: context =>
    allRoutes(context).flatMap(of => list.rows(of).map(row => ({ ...row, route: of.class1, year: of.year }))),
})

const isActive = (cell: string) => {
  if (!/^(|active|true|inactive|false)$/i.test(cell)) throw wrong('Status is neither Active nor Inactive.')
  return cell ? /^(active|true)$/i.test(cell) : undefined
}

export const sheets: Sheets = {
  191: forOne(passengers),
  201: forOne(staff),
  301: { ...forOne(stops), key: row => row.stop },
  19: forAll(passengers),
  20: forAll(staff),
  30: { ...forAll(stops), key: (row, context) => `${routeKey(row, context)} ${row.stop}` },

  17: {
    who,
    needs: ['route'],
    key: routeKey,
    load(context, row, { rolls }) {
      const known = routeFor(context, rolls, row)
      if (row.action === 'D') return rolls.remove(found(known, `route ${row.route}`)._id)
      const named = naming(context, row)
      const drivers = row.driverID.split(',').flatMap(id => id.trim() || [])
      const bus = busOf(context.store, { ...named, busNo: row.busNo || undefined })
      const details = {
        ...bus,
        status: isActive(row.status) ?? known?.status ?? true,
        classDescription: row.desc || undefined,
        busDriver: drivers.map(id => employeeNumbered(context, id).teacherID),
        busGpsDevice: known ? known.busGpsDevice : !!bus.busGpsDeviceImei,
      }
      rolls.change((known ?? rolls.create({ ...named, typeOfClass: 'BusRoute' }))._id, details)
    },
    rows: context =>
      allRoutes(context).map(({ class1, year, classDescription, busNo, busDriver = [], status }) => ({
        ...{ route: class1, year, desc: classDescription, status: activity(status) },
        busNo: context.store.get(Vehicles, busNo)?.vCode ?? busNo,
        driverID: busDriver.join(', '),
        driverName: busDriver.map(teacherID => context.store.first('Teacher', { teacherID })?.teacherName).join(', '),
      })),
  },

  18: {
    who,
    needs: ['code'],
    key: row => row.code,
    load(context, { action, code, name, position, charge }) {
      const known = context.store.first(BusStops, { code })
      if (action === 'D') return remove(context, BusStops, found(known, `stop ${code}`)._id)
      if (!position) throw wrong('Map Coordinates is mandatory')
      save(context, BusStops, known, { code, stopName: name, location: position, rates: charge })
    },
    rows: ({ store }) =>
      store
        .find(BusStops)
        .map(stop => ({ code: stop.code, name: stop.stopName, position: stop.location, charge: stop.rates })),
  },

  31: {
    who,
    needs: ['code'],
    key: row => row.code,
    load(context, { action, code: vCode, registration: registrationNo, serviced: serviceDoneOn, ...cells }) {
      const known = context.store.first(Vehicles, { vCode })
      if (action !== 'I') found(known, `vehicle ${vCode}`)
      if (action === 'D') remove(context, Vehicles, known!._id)
      else save(context, Vehicles, known, { ...cells, vCode, registrationNo, serviceDoneOn })
    },
    rows: ({ store }) =>
      store
        .find(Vehicles)
        .map(each => ({ ...each, code: each.vCode, registration: each.registrationNo, serviced: each.serviceDoneOn })),
  },

  32: {
    who,
    needs: ['code'],
    key: row => row.code,
    load(context, { action, code: deviceCode, name: deviceName, ...cells }) {
      const known = context.store.first(GpsDevices, { deviceCode })
      if (action !== 'I') found(known, `device ${deviceCode}`)
      if (action === 'D') remove(context, GpsDevices, known!._id)
      else save(context, GpsDevices, known, { ...cells, deviceCode, deviceName })
    },
    rows: ({ store }) =>
      store.find(GpsDevices).map(each => ({ ...each, code: each.deviceCode, name: each.deviceName })),
  },
}
