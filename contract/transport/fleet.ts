/*
 * Describes the vehicles of a school and the GPS devices they may carry. Each record serves as the
 * form for a new entry and, passed to `kind`, gives the stored kind and its type, so a change to a
 * field reaches all three.
 */
import { far, past } from '../days.ts'
import { day, hidden, number, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/**
 * The values are the texts 'true' and 'false', not booleans. The forms of a route use these
 * choices too.
 */
export const activeOrNot = {
  input: 'radio',
  choices: [
    { value: 'true', label: 'Active' },
    { value: 'false', label: 'Inactive' },
  ],
} as const

/**
 * The next service may fall on the day of the last one but not before it: done on 10 May, due on 9
 * May is a slip. Without a date for the last service there is nothing to compare.
 */
export const VehicleSchema = record({
  schoolID: text('', hidden),
  status: yesNo('Status', hidden),
  vCode: required(text('Enter Vehicle Code')),
  registrationNo: required(text('Enter Registration Number')),
  make: text('Enter Vehicle Make'),
  model: text('Enter Vehicle Model'),
  capacity: number('Enter Vehicle Capacity', { min: 0, whole: true }),
  /** The id of a device, or what was typed instead. */
  gpsDevice: text('Select GPS Device Number', { input: 'search', free: true, placeholder: 'Select One' }),
  /** The server's to say. */
  gpsDeviceImei: text('', hidden),
  insurance: day('Enter Vehicle Insurance Valid Date', far),
  serviceDoneOn: day('Enter Vehicle Service Done Date', { ...past, ...far }),
  serviceDueOn: day('Enter Vehicle next Service Due Date', { notBefore: 'serviceDoneOn' }),
})
export const Vehicles = kind('Vehicle', {}, 'schoolID', VehicleSchema)
export type Vehicle = RecordOfKind<typeof Vehicles>

export const GpsDeviceSchema = record({
  schoolID: text('', hidden),
  deviceCode: required(text('Enter Device Code')),
  status: yesNo('Status', activeOrNot),
  deviceName: required(text('Enter Device Name')),
  imei: required(text('Enter IMEI Number', { max: 50 })),
  sim: required(text('Enter SIM Number')),
})
export const GpsDevices = kind('GpsDevice', {}, 'schoolID', GpsDeviceSchema)
export type GpsDevice = RecordOfKind<typeof GpsDevices>
