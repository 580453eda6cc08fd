import { type Classyear, className } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import type { Vehicle } from '../../contract/transport/fleet.ts'
import { DeviceStates, GpsDevices, Vehicles } from '../../contract/transport/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { insert } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { office } from './access.ts'

/** A route names its vehicle, and that its device. Registration and IMEI follow from these, whichever of them changes. */

/** Whoever types a vehicle in place of choosing it means its code or its registration. */
const vehicleNamed = (store: Records, schoolID: string | undefined, name: string) =>
  store.first(Vehicles, {
    schoolID,
    $or: [{ _id: name }, { vCode: { $alike: name } }, { registrationNo: { $alike: name } }],
  })

/** What a route says of its bus. One that the school doesn't list is known by what was typed. */
export function busOf(store: Records, { schoolID, busNo }: Pick<Classyear, 'schoolID' | 'busNo'>) {
  const vehicle = busNo ? vehicleNamed(store, schoolID, busNo) : undefined
  return {
    busNo: vehicle?._id ?? busNo,
    busNoReg: vehicle?.registrationNo ?? busNo,
    busGpsDeviceImei: vehicle?.gpsDeviceImei,
  }
}

function deviceOf(store: Records, { schoolID, gpsDevice: name }: Vehicle) {
  const device =
    name && store.first(GpsDevices, { schoolID, $or: [{ _id: name }, { deviceCode: name }, { imei: name }] })
  return device ? { gpsDevice: device._id, gpsDeviceImei: device.imei } : { gpsDeviceImei: undefined }
}

/** Families would lose sight of their bus. */
function assertIdle(store: Records, { _id: busNo, schoolID, vCode }: Vehicle) {
  const routes = store.find(Classes, { schoolID, busNo, status: true }).map(className).join(', ')
  if (routes) throw wrong(`${vCode} is the bus of ${routes}. Please choose another one there first.`)
}

export const rules = [
  rule(Classes, {
    stamp: ({ everything }, route, before) => (route.busNo === before?.busNo ? {} : busOf(everything, route)),
  }),

  rule(Vehicles, {
    read: transportOffice,
    write: transportOffice,
    unique: 'vCode',
    fixed: ['vCode'],
    stamp: ({ everything }, vehicle, before) =>
      before && vehicle.gpsDevice === before.gpsDevice
        ? { gpsDeviceImei: before.gpsDeviceImei }
        : deviceOf(everything, vehicle),
    follow({ everything }, vehicle, before) {
      if (!vehicle) return assertIdle(everything, before!)
      for (const route of everything.find(Classes, { schoolID: vehicle.schoolID, busNo: vehicle._id }))
        everything.put(Classes, { ...route, ...busOf(everything, route) })
    },
  }),

  rule(GpsDevices, { unique: 'deviceCode' }),
  rule(GpsDevices, {
    read: transportOffice,
    write: transportOffice,
    unique: 'imei',
    follow({ everything }, device, before) {
      if (!before || device?.imei === before.imei) return
      const { _id, schoolID, imei } = before
      for (const state of everything.find(DeviceStates, { schoolID, imei })) everything.remove(DeviceStates, state._id)
      if (!device) return
      for (const vehicle of everything.find(Vehicles, { schoolID, gpsDevice: _id }))
        everything.update(Vehicles, vehicle._id, { set: { gpsDeviceImei: device.imei } })
    },
  }),
]

export const methods: Handlers = {
  insertVehicle: office((context, { _id, ...vehicle }) => void insert(context, Vehicles, { status: true, ...vehicle })),
  insertGpsDevice: office((context, { _id, ...device }) => void insert(context, GpsDevices, device)),
}

export const publications: Publishers = {
  gpsDevices: office(() => [records(GpsDevices), records(Vehicles), records(DeviceStates)]),
  gpsDeviceList: office(() => [records(GpsDevices)]),
}
