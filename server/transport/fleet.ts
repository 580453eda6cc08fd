import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import type { Vehicle } from '../../contract/transport/fleet.ts'
import { DeviceStates, GpsDevices, Vehicles } from '../../contract/transport/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { insert } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { fleetOffice } from './access.ts'

/** A route names its vehicle, and that its device. Registration and IMEI follow from these, whichever of them changes. */

/** Whoever types a vehicle in place of choosing it means its code or its registration. */
const vehicleNamed = (store: Records, schoolID: string | undefined, name: string) =>
  store.first(Vehicles, {
    schoolID,
    $or: [{ _id: name }, { vCode: { $alike: name } }, { registrationNo: { $alike: name } }],
  })

/**
 * What a route says of its bus. One that the school doesn't list is known by what was typed. A device that is lost or switched
 * off shows no bus, and leaves that to the driver's phone.
 */
export function busOf(store: Records, { schoolID, busNo }: Pick<Classyear, 'schoolID' | 'busNo'>) {
  const vehicle = busNo ? vehicleNamed(store, schoolID, busNo) : undefined
  const imei = vehicle?.gpsDeviceImei
  return {
    busNo: vehicle?._id ?? busNo,
    busNoReg: vehicle?.registrationNo ?? busNo,
    busGpsDeviceImei: imei && store.first(GpsDevices, { schoolID, imei, status: { $ne: false } })?.imei,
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
      const { _id, schoolID, gpsDeviceImei } = vehicle
      // A device is in one vehicle: fitted to this one, it is out of the other.
      if (gpsDeviceImei && gpsDeviceImei !== before?.gpsDeviceImei)
        for (const other of everything.find(Vehicles, { schoolID, gpsDeviceImei, _id: { $ne: _id } }))
          everything.update(Vehicles, other._id, { unset: ['gpsDevice', 'gpsDeviceImei'] })
      for (const route of everything.find(Classes, { schoolID, busNo: _id }))
        everything.put(Classes, { ...route, ...busOf(everything, route) })
    },
  }),

  rule(GpsDevices, { unique: 'deviceCode' }),
  rule(GpsDevices, {
    read: transportOffice,
    write: transportOffice,
    unique: 'imei',
    // Its vehicle goes on naming it: who enters it again has it back there.
    follow({ everything }, device, before) {
      const { schoolID, imei } = (before ?? device)!
      if (device?.imei !== imei || device.status === false)
        for (const state of everything.find(DeviceStates, { schoolID, imei }))
          everything.remove(DeviceStates, state._id)
      const named = device && { gpsDevice: device._id, gpsDeviceImei: device.imei }
      for (const vehicle of everything.find(Vehicles, { schoolID, gpsDeviceImei: imei }))
        everything.put(Vehicles, { ...vehicle, ...named })
    },
  }),
]

export const methods: Handlers = {
  insertVehicle: fleetOffice(
    (context, { _id, ...vehicle }) => void insert(context, Vehicles, { status: true, ...vehicle }),
  ),
  insertGpsDevice: fleetOffice((context, { _id, ...device }) => void insert(context, GpsDevices, device)),
}

export const publications: Publishers = {
  gpsDevices: fleetOffice(() => [records(GpsDevices), records(Vehicles), records(DeviceStates)]),
  gpsDeviceList: fleetOffice(() => [records(GpsDevices)]),
}
