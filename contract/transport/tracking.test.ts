/*
 * Checks whether a bus counts as under way, where it is seen, and where a stop is placed. The
 * helpers build device states and phone tracks against one fixed moment, so that ages in seconds
 * give the same result whenever the tests run.
 */
import { expect, test } from 'vitest'
import { placed } from './busStops.ts'
import { type DeviceState, isUnderWay, type PhoneTrack, sightingAmong } from './tracking.ts'

/**
 * Months count from zero, so this is 3 June, 14:05 local time: late enough that fixes some seconds
 * old are still of today.
 */
const now = new Date(2026, 5, 3, 14, 5)
const ago = (seconds: number) => new Date(now.getTime() - seconds * 1000)
const device = (online: DeviceState['online'], speed: number) => ({ online, speed }) as DeviceState
/**
 * Fixes are given oldest first, as [latitude, longitude, seconds ago].
 */
const phone = (...fixes: [lat: number, lon: number, secondsAgo: number][]): PhoneTrack => ({
  _id: 'GRN-E1',
  coord: fixes.map(([lat, lon, seconds]) => ({ lat, lon, tst: ago(seconds) })),
})

// Where the route has a device, that alone decides: on, or moving, is enough, and its silence
// means no. Otherwise a phone's fix counts while it is younger than 1800 seconds.
test.each([
  ['a device that is off and stands', true, device('OFF', 0), undefined, false],
  ['a device that is off and moves', true, device('OFF', 5), undefined, true],
  ['a device that is on and stands', true, device(1, 0), undefined, true],
  ['a silent device, whatever the phone says', true, undefined, phone([1, 1, 60]), false],
  ['a phone of 29:59 ago', false, undefined, phone([1, 1, 1799]), true],
  ['a phone of 30:00 ago', false, undefined, phone([1, 1, 1800]), false],
  ['a phone without positions', false, undefined, phone(), false],
])('under way by %s', (_, busGpsDevice, state, track, expected) => {
  expect(isUnderWay({ busGpsDevice }, state, track, now)).toBe(expected)
})

test('the bus is where the newest phone of today has seen it, heading as it went', () => {
  // East's last fix is 10 seconds old, south's 80, so east wins. Growing longitude gives heading
  // 90, falling latitude 180.
  const [east, south] = [phone([1, 1, 20], [1, 2, 10]), phone([5, 5, 90], [4, 5, 80])]
  expect(sightingAmong([south, east], now)).toMatchObject({ at: [1, 2], heading: 90 })
  // The phone with a single fix is newer, yet the one with two is expected.
  expect(sightingAmong([south, phone([9, 9, 0])], now)).toMatchObject({ at: [4, 5], heading: 180 })
  // 86,400 seconds is a full day, so both fixes are yesterday's.
  expect(sightingAmong([phone([1, 1, 86_420], [1, 2, 86_400])], now)).toBeUndefined()
})

// Of the stored stop only the override matters, and only where coordinates are typed now: a pin
// moved alone wins over it.
test.each([
  ['typed alone', { locationS: '1,1' }, {}, '1,1'],
  ['both, with the override', { locationS: '1,1', location: '2,2', locationOveride: true }, {}, '1,1'],
  ['both, without it', { locationS: '1,1', location: '2,2' }, {}, '2,2'],
  ['typed over a stored pin', { locationS: '1,1' }, { location: '2,2' }, '1,1'],
  ['a pin moved under a stored override', { location: '3,3' }, { locationS: '1,1', locationOveride: true }, '3,3'],
])('a stop is placed: %s', (_, entered, stored, expected) => {
  expect(placed(entered, stored)).toBe(expected)
})
