import { type Classyear, type RollLine, StopPoint } from '../classes/classyear.ts'
import { presentIn, staysOf } from '../classes/stays.ts'
import { belongsOn, type Day } from '../days.ts'
import { group, hidden, place, record, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'
import { studentCalled } from '../people/names.ts'
import { type Position, readPosition } from '../position.ts'
import { withId } from '../words.ts'

export const SchlBusStop = record({
  schoolID: text('', hidden),
  code: text('Bus Stop Code'),
  stopName: text('Stop Name'),
  rates: text('Bus Fee/Charges per month', { hint: 'Only a plain amount, such as 1200, is charged to passengers.' }),
  loc: group(StopPoint, 'JSON Location', hidden),
  locationOveride: yesNo('Override Location with manual Entry', { input: 'radio' }),
  locationS: text('Type your Location Coordinates'),
  location: place('Select your Location'),
})
export const BusStops = kind('SchoolOther', { type: 'map' }, 'schoolID', SchlBusStop)
export type SchlBusStop = RecordOfKind<typeof BusStops>

/** Where a passenger of the route gets on that day. Nowhere, once the stop is off its list. */
export function stopOn(day: Day, { busStop }: Pick<Classyear, 'busStop'>, line: RollLine) {
  const code = staysOf(line).find(stay => belongsOn(day, stay))?.bstop
  return code ? busStop?.find(stop => stop.code === code) : undefined
}

/** Said before stops are taken off a route: who gets on at one that is not on its list. */
export function strandedOn(route: Pick<Classyear, 'busStop' | 'studentList'>) {
  const stranded = presentIn(route).filter(line => line.bstop && !route.busStop?.some(stop => stop.code === line.bstop))
  const names = stranded.map(line => withId(studentCalled(line), line.stopName ?? line.bstop))
  return names.length ? `Without a stop from now on: ${names.join(', ')}. Their families are told.` : undefined
}

/** Points have the longitude first. */
export const positionOf = ([longitude, latitude]: readonly number[] = []): Position | undefined =>
  latitude === undefined ? undefined : [latitude, longitude!]

/** The point at a position text; nothing where that is no place on earth. */
export function pointAt(location: string | undefined): StopPoint | undefined {
  const at = readPosition(location)
  return at && { type: 'Point', coordinates: [at[1], at[0]] }
}

/** Where a passenger lives, as a route's list keeps it. */
export const homeOf = (student: { loc?: string } | undefined) => pointAt(student?.loc)?.coordinates

type Placing = Pick<SchlBusStop, 'location' | 'locationS' | 'locationOveride'>

/** Where somebody puts a stop. Typed coordinates and the pin each count alone; the override decides between the two. */
export function placed({ location, locationS, locationOveride }: Placing, stored: Placing = {}) {
  const overrides = locationOveride ?? stored.locationOveride
  return locationS && (overrides || !location) ? locationS : location
}
