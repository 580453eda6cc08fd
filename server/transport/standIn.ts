import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { kilometresBetween, type Position, readPosition } from '../../contract/position.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { positionOf } from '../../contract/transport/busStops.ts'
import type { GpsDevice } from '../../contract/transport/fleet.ts'
import { DeviceStates, PhoneTracks } from '../../contract/transport/kinds.ts'
import { driversOf, headingFrom, type PhoneTrack, trackingImei } from '../../contract/transport/tracking.ts'
import type { Records } from '../core/records/records.ts'
import type { Store } from '../core/records/store.ts'
import { settings } from '../settings.ts'

/**
 * Stands in for the tracking devices and the drivers' phones. The bus of every active route drives by its stops to the
 * school and back again, day and night. Where it is follows from the time alone.
 */

/** In kilometres per hour. */
const speed = 24
const seconds = 1000

interface Place {
  at: Position
  name: string
}

function placeOfSchool(store: Records, schoolID: string | undefined): Place[] {
  const school = store.get(Schools, schoolID)
  const at = readPosition(school?.location)
  return at ? [{ at, name: school?.schoolName ?? 'the school' }] : []
}

/** The legs of the round trip. */
function roadOf(store: Records, { schoolID, busStop = [] }: Classyear) {
  const stops = busStop.flatMap(({ loc, stopName: name = '' }) => {
    const at = positionOf(loc?.coordinates)
    return at ? { at, name } : []
  })
  const there = [...stops, ...placeOfSchool(store, schoolID)]
  const places = [...there, ...there.toReversed()]
  return places
    .slice(1)
    .map((to, leg) => ({ from: places[leg]!, to, length: kilometresBetween(places[leg]!.at, to.at) }))
    .filter(leg => leg.length > 0)
}
type Road = ReturnType<typeof roadOf>

function whereOn(road: Road, time: number) {
  let driven = ((time / (3600 * seconds)) * speed) % road.reduce((sum, leg) => sum + leg.length, 0)
  let leg = 0
  while (leg < road.length - 1 && driven > road[leg]!.length) driven -= road[leg++]!.length
  const { from, to, length } = road[leg]!
  const along = (axis: 0 | 1) => Number((from.at[axis] + ((to.at[axis] - from.at[axis]) * driven) / length).toFixed(6))
  const near = driven < length / 2 ? from : to
  return { lat: along(0), lng: along(1), deg: headingFrom(from.at, to.at), loc: `Near ${near.name}` }
}

/** The last quarter-minutes, from now backwards. */
const lately = (now: Date) => Array.from({ length: 12 }, (_, step) => now.getTime() - step * 15 * seconds)

/** A device in no bus on the road lies at the school. */
function reportOf(store: Records, { schoolID, imei }: GpsDevice, now: Date) {
  const route = store.first(Classes, { schoolID, busGpsDeviceImei: imei, status: true })
  const road = route ? roadOf(store, route) : []
  if (road.length) {
    const hist = lately(now)
      .map(time => whereOn(road, time))
      .map(({ lat, lng }) => ({ lat, lng }))
    return { ...whereOn(road, now.getTime()), speed, online: 1, hist }
  }
  const [yard] = placeOfSchool(store, schoolID)
  return yard && { lat: yard.at[0], lng: yard.at[1], deg: 0, loc: yard.name, speed: 0, online: 'OFF', hist: [] }
}

/** Keeps what a device says now. However many families ask, it answers only every other second. */
export function askDevice(store: Records, device: GpsDevice, now = new Date()) {
  const { _id, schoolID = '', imei, status } = device
  const last = store.get(DeviceStates, _id)
  if (status === false || (last && Math.abs(now.getTime() - last.createdAt.getTime()) < 2 * seconds)) return
  const report = reportOf(store, device, now)
  if (report) store.put(DeviceStates, { _id, schoolID, imei, createdAt: now, ...report })
}

/** The positions of a phone that rides on this route. */
export function trackOn(store: Records, route: Classyear, now: Date): PhoneTrack['coord'] {
  const road = roadOf(store, route)
  return (road.length ? lately(now) : []).toReversed().map(time => {
    const { lat, lng } = whereOn(road, time)
    return { lat, lon: lng, tst: new Date(time) }
  })
}

/** Phones aren't asked: those that have reported before go on by themselves, on the routes that have no device. */
export function movePhones(store: Records, now = new Date()) {
  for (const route of store.find(Classes, { typeOfClass: 'BusRoute', status: true })) {
    const phone = !trackingImei(route) && store.get(PhoneTracks, driversOf(route)[0])
    if (phone) store.put(PhoneTracks, { _id: phone._id, coord: trackOn(store, route, now) })
  }
}

export function start(store: Store) {
  if (!settings.phoneSeconds) return
  const move = () => store.change(() => movePhones(store)).catch(console.error)
  void move()
  setInterval(move, settings.phoneSeconds * seconds).unref()
}
