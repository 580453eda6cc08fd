import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isSameId } from '../../contract/ids.ts'
import type { Meant } from '../../contract/meant.ts'
import { kilometresBetween, type Position, readPosition } from '../../contract/position.ts'
import { pointAt, positionOf, type SchlBusStop } from '../../contract/transport/busStops.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { NearStop } from '../../contract/transport/routes.ts'
import { changeMembership } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { ratesIn } from '../fees/charges.ts'
import { fleetOffice, titleOf } from './access.ts'

/** What a route's own list says of a stop. */
export const copyOf = ({ _id, code, stopName, loc }: SchlBusStop) => ({ id: _id, code, stopName, loc })

/**
 * A route and its passengers follow a stop that is moved or renamed, and its rate unless the route has a charge of its own.
 * They name it by its code, so one that was deleted and is entered again is the same stop.
 */
function following(route: Classyear, stop: SchlBusStop, before: SchlBusStop | undefined): Classyear {
  const called = (before ?? stop).code
  const entry = route.busStop?.find(each => each.id === stop._id || (called && isSameId(each.code, called)))
  if (!entry) return route
  const { code, chrg } = entry
  const copy = { ...copyOf(stop), chrg: !chrg || !before || chrg === before.rates ? stop.rates : chrg }
  const renamed = (stay: RollLine) => (code && stay.bstop === code ? { ...stay, bstop: stop.code } : stay)
  return {
    ...route,
    busStop: route.busStop!.map(each => (each === entry ? { ...each, ...copy } : each)),
    studentList: route.studentList?.map(each => ({
      ...each,
      ...(code && each.bstop === code && { bstop: stop.code, stopName: stop.stopName }),
      ...(each.earlier && { earlier: each.earlier.map(renamed) }),
    })),
  }
}

/** Routes keep a stop that is deleted. */
function passOn({ everything: store }: Context, stop?: SchlBusStop, before?: SchlBusStop, meant?: Meant) {
  const { schoolID } = (stop ?? before)!
  const formerRates = new Map(ratesIn(store, schoolID))
  if (stop) formerRates.delete(stop.code)
  if (before) formerRates.set(before.code, before.rates)
  const routes = store.find(Classes, { schoolID, typeOfClass: 'BusRoute' })
  changeMembership(store, rolls => {
    for (const { _id } of stop ? routes : []) {
      const route = rolls.get(_id)!
      const next = following(route, stop!, before)
      if (next !== route) rolls.change(_id, next)
    }
    const classes = routes.map(route => ({ _id: route._id, before: route }))
    rolls.fees.push({ classes, rates: formerRates, meant })
  })
}

/** Families read the fare on the route's own list, so a stop without a charge shows the rate that is charged. */
export function withRates(store: Records, { schoolID, busStop }: Classyear) {
  const rates = ratesIn(store, schoolID)
  return busStop?.map(stop => (stop.chrg || !rates.get(stop.code) ? stop : { ...stop, chrg: rates.get(stop.code) }))
}

export const rules = [
  rule(BusStops, {
    read: transportOffice,
    write: transportOffice,
    // Passengers and sheets name their stop by it.
    unique: 'code',
    check(_, { stopName, location }, before) {
      if (!before && !stopName) throw wrong('Location is mandatory')
      if (location && !readPosition(location)) throw wrong(`${location} is no place on earth.`)
    },
    stamp: (_, { location }) => ({ loc: pointAt(location) }),
    follow: passOn,
  }),
]

/** In metres: as far as anybody would bring a child to a stop. */
const reach = 2000

function stopsAround(store: Records, place: Position): NearStop[] {
  const served = store
    .find(Classes, { typeOfClass: 'BusRoute', status: true })
    .flatMap(route => (route.busStop ?? []).map(stop => ({ stop, on: { rdesc: titleOf(route), rid: route._id } })))
  const ids = new Set(served.map(({ stop }) => stop.id))
  const others = store.find(BusStops).flatMap(stop => (ids.has(stop._id) ? [] : { stop, on: {} }))
  return [...served, ...others]
    .flatMap(({ stop: { stopName = '', loc }, on }) => {
      const at = positionOf(loc?.coordinates)
      return at ? { stopName, ...on, distance: Math.round(1000 * kilometresBetween(place, at)) } : []
    })
    .filter(({ distance }) => distance <= reach)
    .sort((one, other) => one.distance - other.distance)
}

export const methods: Handlers = {
  gpsSearch: fleetOffice(({ store }, { location }) => {
    const place = readPosition(location)
    if (!place) throw wrong('Please mark a place on the map first.')
    return stopsAround(store, place)
  }),
}
