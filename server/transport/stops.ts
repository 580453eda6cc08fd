import { kilometresBetween, type Position, readPosition } from '../../contract/position.ts'
import { Classes, type StObj } from '../../contract/setup/classyear.ts'
import { pointAt, positionOf, type SchlBusStop } from '../../contract/transport/busStops.ts'
import { BusStops } from '../../contract/transport/kinds.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import type { NearStop } from '../../contract/transport/routes.ts'
import { type Handlers, wrong } from '../core/access.ts'
import { rule } from '../core/rules.ts'
import type { Records } from '../core/store.ts'
import { office, titleOf } from './access.ts'

/** What a route's own list says of a stop. */
export const copyOf = ({ _id, code, stopName, loc }: SchlBusStop) => ({ id: _id, code, stopName, loc })

/**
 * Routes and their passengers follow a stop that is moved or renamed, and its rate unless the route has a charge of its
 * own. They keep one that is deleted.
 */
function passOn(store: Records, stop: SchlBusStop, before: SchlBusStop) {
  for (const route of store.find(Classes, { schoolID: stop.schoolID, 'busStop.id': stop._id })) {
    const { code, chrg } = route.busStop!.find(each => each.id === stop._id)!
    const copy = { ...copyOf(stop), chrg: chrg === before.rates ? stop.rates : chrg }
    const renamed = (stay: StObj) => (code && stay.bstop === code ? { ...stay, bstop: stop.code } : stay)
    store.put(Classes, {
      ...route,
      busStop: route.busStop!.map(each => (each.id === stop._id ? { ...each, ...copy } : each)),
      studentList: route.studentList?.map(each => ({
        ...each,
        ...(code && each.bstop === code && { bstop: stop.code, stopName: stop.stopName }),
        ...(each.earlier && { earlier: each.earlier.map(renamed) }),
      })),
    })
  }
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
    follow: ({ everything }, stop, before) => stop && before && passOn(everything, stop, before),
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
  gpsSearch: office(({ store }, { location }) => {
    const place = readPosition(location)
    if (!place) throw wrong('Please mark a place on the map first.')
    return stopsAround(store, place)
  }),
}
