import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import { kind, shaped } from '../kind.ts'

export interface TripTime extends Doc {
  /** The route's description. */
  route: string
  timeType: 'start' | 'stop'
  reportDate: Day
  reportTime: Date
}

/** A bus has set out, or has reached the school. */
export interface Trip extends TripTime {
  schoolID: string
  classId: string
}
export const Trips = kind('BusrouteEntry', {}, 'schoolID', shaped<Trip>())
