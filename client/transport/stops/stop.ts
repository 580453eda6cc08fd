/*
 * Holds what the pages for bus stops share: the query for them, their marks on a map, and the
 * form's schema, fields and position handling.
 */
import { readPosition } from '../../../contract/position.ts'
import { placed, pointAt, SchlBusStop } from '../../../contract/transport/busStops.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { SchoolOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import type { Stamp } from '../../kit/form/ready.ts'
import type { Mark } from '../../kit/map/marks.ts'
import { redDot } from '../colours.ts'

/** The school's stops, and the one that is chosen. */
export function useStops() {
  // The filter below repeats the type and school asked for here, so the two have to change
  // together.
  const asked = useSubscription('schoolsother', state.school, 'map')
  const stops = SchoolOther.find({ type: 'map', schoolID: state.school })
  return { asked, stops, chosen: stops.find(stop => stop._id === state.record) }
}

/**
 * Returns a list of one or none, so callers can flatMap over stops and the unplaced ones drop out.
 */
export function marksOf({ _id, location, stopName }: SchlBusStop, open = false): Mark[] {
  const at = readPosition(location)
  return at ? [{ id: _id, at, look: redDot, text: stopName, open }] : []
}

/**
 * Derives loc from the very location that is stored, which keeps the two in step. Without a
 * position it adds neither field.
 */
const position: Stamp = (entered, stored) => {
  const location = placed(entered, stored)
  return location ? { location, loc: pointAt(location) } : {}
}

/** What the forms for a new and for a stored stop have in common. */
export const stopForm = {
  schema: SchlBusStop,
  fields: { '': ['code', 'stopName', 'rates', 'locationOveride', 'locationS'], OR: ['location'] },
  stamp: position,
  reset: 'Reset',
} as const

export const backToStops = () => go('/maps')
