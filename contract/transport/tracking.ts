import type { Classyear } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import { dayAt } from '../days.ts'
import { kind, shaped } from '../kind.ts'
import { type Position, readPosition } from '../position.ts'

/** What a tracking device has last reported. Providers send numbers as texts too. */
export interface DeviceState extends Doc {
  schoolID: string
  imei: string
  lat: number | string
  lng: number | string
  /** Clockwise from north. */
  deg: number | string
  /** In kilometres per hour. */
  speed: number
  /** The engine: 1 while it runs, "OFF" while it doesn't. */
  online: number | string
  /** The place in words. */
  loc?: string
  createdAt: Date
  /** The way it came, from where it is now backwards. */
  hist: { lat: number; lng: number }[]
}
export const DeviceStates = kind('DeviceStatus', {}, 'schoolID', shaped<DeviceState>())

/** Where a driver's phone has been, the newest last. It bears the id of the employee's record. */
export interface PhoneTrack extends Doc {
  coord: { lat: number; lon: number; tst: Date }[]
}
export const PhoneTracks = kind('GPSCoord', {}, '_id', shaped<PhoneTrack>())

type Tracked = Pick<Classyear, 'schoolID' | 'busGpsDevice' | 'busGpsDeviceImei' | 'busDriver'>

/** The device by which a route is tracked. Without one, its drivers' phones tell where it is. */
export const trackingImei = (route: Tracked) => (route.busGpsDevice && route.busGpsDeviceImei) || undefined

export const driversOf = ({ schoolID, busDriver = [] }: Tracked) => busDriver.map(id => `${schoolID}-${id}`)

export const isFresh = (at: Date, now: Date) => now.getTime() - at.getTime() < 30 * 60_000

export const engineOf = ({ online }: DeviceState) => (online === 1 ? 'On' : 'Off')

/** Whether the bus is under way: by its device where it has one, and else by its first driver's phone. */
export function isUnderWay(route: Tracked, device: DeviceState | undefined, phone: PhoneTrack | undefined, now: Date) {
  if (route.busGpsDevice) return !!device && (device.online !== 'OFF' || device.speed > 0)
  const last = phone?.coord.at(-1)
  return !!last && isFresh(last.tst, now)
}

export interface Sighting {
  at: Position
  /** Clockwise from north. */
  heading: number
  when: Date
  trail: Position[]
}

export function sightingBy({ lat, lng, deg, createdAt, hist }: DeviceState): Sighting | undefined {
  const at = readPosition(`${lat},${lng}`)
  const trail = hist.slice(1).map((point): Position => [point.lat, point.lng])
  return at && { at, heading: Number.parseInt(String(deg), 10) || 0, when: createdAt, trail }
}

/** Where the phone that reported last today has seen the bus. It takes two positions to know its heading. */
export function sightingAmong(phones: PhoneTrack[], now: Date): Sighting | undefined {
  const sightings = phones.flatMap(({ coord }) => {
    const [before, last] = coord.slice(-2)
    if (!before || !last || dayAt(last.tst) !== dayAt(now)) return []
    const at: Position = [last.lat, last.lon]
    return { at, heading: headingFrom([before.lat, before.lon], at), when: last.tst, trail: [] }
  })
  return sightings.sort((one, other) => other.when.getTime() - one.when.getTime())[0]
}

export function headingFrom([fromNorth, fromEast]: Position, [toNorth, toEast]: Position) {
  const across = (toEast - fromEast) * Math.cos((fromNorth * Math.PI) / 180)
  return Math.round((Math.atan2(across, toNorth - fromNorth) * 180) / Math.PI + 360) % 360
}
