/*
 * Decides who may see where a bus is, and delivers it. The office may follow everything; others
 * are matched through their own routes, by the imei of a device or by the driver of a phone. The
 * methods have devices report into the store, and the publications send routes along with the
 * device states and phone tracks that belong to them.
 */
import { isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { DeviceStates, GpsDevices, PhoneTracks } from '../../contract/transport/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { driversOf, trackingImei } from '../../contract/transport/tracking.ts'
import { type Context, type Handlers, once, Refused, signedIn } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { fleetOffice, routeOf } from './access.ts'
import { askDevice } from './standIn.ts'

/** The routes that the asker rides or works on. */
const ownRoutes = once(({ store, asker }) => {
  const { classlistKey = [], classtlistKey = [] } = asker.role?.alist?.addInfo ?? {}
  // Ids whose class is gone are dropped, and so are classes that aren't routes. An asker without
  // these lists gets no routes and so follows no bus through them.
  return [...classlistKey, ...classtlistKey].flatMap(id => store.get(Classes, id) ?? []).filter(isRoute)
})

const followsDevice = (context: Context, imei: string) =>
  context.is(transportOffice) || ownRoutes(context).some(route => trackingImei(route) === imei)

/** Where the bus has a device, its drivers' phones are no business of the passengers. */
const followsPhone = (context: Context, driver: string) =>
  context.is(transportOffice) ||
  context.isEmployee(driver) ||
  ownRoutes(context).some(route => !trackingImei(route) && driversOf(route).includes(driver))

/**
 * A device state is matched by its imei, a phone track by its own id, which is the driver's
 * employee id.
 */
export const rules = [
  rule(DeviceStates, { read: [{ who: 'signedIn', if: (context, { imei }) => followsDevice(context, imei) }] }),
  rule(PhoneTracks, {
    read: [{ who: 'signedIn', if: (context, { _id }) => followsPhone(context, _id) }],
    remove: [{ who: ['driver'], if: ({ isEmployee }, { _id }) => isEmployee(_id) }],
  }),
]

export const methods: Handlers = {
  gpsUpdDeviceStatus: signedIn((context, _school, imei) => {
    if (!followsDevice(context, imei)) throw new Refused()
    // An imei without a device does nothing and raises no error.
    for (const device of context.store.find(GpsDevices, { imei })) askDevice(context.store, device)
  }),
  gpsUpdAllDeviceStatus: fleetOffice(({ store }) => {
    for (const device of store.find(GpsDevices)) askDevice(store, device)
  }),
}

export const publications: Publishers = {
  gpsAll: fleetOffice(({ store }) => {
    // One selector serves employees and phone tracks alike, because both are stored under the
    // driver's id.
    const drivers = { _id: { $in: store.find(Classes, { typeOfClass: 'BusRoute' }).flatMap(driversOf) } }
    return [
      records(Classes, { typeOfClass: 'BusRoute' }),
      records(Employees, drivers, { fields: ['schoolID', 'teacherID', 'teacherName'] }),
      records(PhoneTracks, drivers),
    ]
  }),

  gpsc: signedIn((context, routeId) => {
    // Who comes with a class in place of a route isn't an intruder: there is only no bus.
    const route = context.opensClass(routeId) ? context.classOf(routeId) : routeOf(context, routeId)
    return [
      records(Classes, { _id: route._id }),
      records(DeviceStates, { imei: trackingImei(route) ?? '' }),
      records(PhoneTracks, { _id: { $in: driversOf(route) } }),
    ]
  }),
}
