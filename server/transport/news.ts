import { type Classyear, hasLeft, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import { lastTold, noteAsTold, tellWhatHolds } from '../core/outgoing/holding.ts'
import {
  holdersOf,
  type Notice,
  notify,
  notifyFamilies,
  takeBackNews,
  usersOfEmployee,
} from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import type { Context } from '../core/rights/access.ts'
import { whyUntold } from '../core/rights/features.ts'
import { titleOf } from './access.ts'
import { drivenBy, forDriver, forFamily, fromToday, type Rides, ridesOf, runsOf, seatsOf, seatsOn } from './rides.ts'

/** Whoever was told otherwise of a bus hears what holds: after each change of a route, and at night. */

interface Buses {
  schoolId: string
  /** Those that run. */
  routes: Classyear[]
  /** Somebody has changed them: who was told nothing yet had none before. Else he knows what holds. */
  haveChanged: boolean
}

function compare(
  store: Records,
  { schoolId, haveChanged }: Buses,
  whose: string,
  holds: Rides,
  tell: (about: Notice['about'], told: Rides) => void,
) {
  const of = { schoolId, whose, matter: 'rides' }
  const told = fromToday(lastTold<Rides>(store, of) ?? noteAsTold(store, of, haveChanged ? [['', []]] : holds))
  tellWhatHolds(store, of, { holds, told }, about => tell(about, told))
}

function tellFamily(store: Records, buses: Buses, studentId: string) {
  const student = store.get(Students, studentId)
  const seats = seatsOf(buses.routes, studentId)
  // What is hidden from families is told once it no longer is.
  if (!student || seats.some(({ route, line }) => route.hideClass && !hasLeft(line))) return
  const rides = ridesOf(store, seats)
  compare(store, buses, studentId, rides, (about, told) => {
    // Who has left the school knows that.
    if (!student.status) return
    const shown = seatsOn(today(), seats).find(({ route }) => !whyUntold(store, route, 'busTracking'))
    notifyFamilies(store, [studentId], {
      schoolId: buses.schoolId,
      text: forFamily(rides, told),
      opens: shown && { page: 'bus', class: shown.route._id },
      about,
    })
  })
}

function tellDriver(store: Records, buses: Buses, driver: string) {
  const driven = drivenBy(driver, buses.routes)
  const runs = runsOf(driven)
  compare(store, buses, driver, runs, (about, told) =>
    notify(store, usersOfEmployee(store, driver), {
      schoolId: buses.schoolId,
      text: forDriver(runs, told),
      opens: driven[0] && { page: 'bus', class: driven[0]._id },
      about,
    }),
  )
}

/** A route as it is, or was before somebody has changed it. */
interface Version {
  route: Classyear
  by?: string | undefined
}

function tellOffice(store: Records, { schoolId, routes }: Buses, versions: Version[]) {
  const by = versions.map(each => each.by)
  const office = holdersOf(store, schoolId, ['gpsadmin']).filter(id => !by.includes(id))
  for (const route of routes) {
    const { _id: id } = route
    const isDriven = driversOf(route).length > 0
    if (!versions.some(was => was.route._id === id && driversOf(was.route).length > 0 !== isDriven)) continue
    takeBackNews(store, id)
    const text = `Nobody drives ${titleOf(route)} any more.`
    if (!isDriven) notify(store, office, { schoolId, text, about: { cache: Classes.cache, id } })
  }
}

function tellOfBuses(store: Records, versions: Version[], haveChanged = true) {
  for (const [schoolId, own] of groupBy(versions, ({ route }) => route.schoolID!)) {
    const currYear = store.get(Schools, schoolId)?.currYear ?? ''
    const routes = store
      .find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute', status: true })
      // The next year's are still being planned.
      .filter(({ year = '' }) => year <= currYear)
    const buses = { schoolId, routes, haveChanged }
    const riders = own.flatMap(({ route }) => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellFamily(store, buses, student)
    for (const driver of new Set(own.flatMap(({ route }) => driversOf(route)))) tellDriver(store, buses, driver)
    tellOffice(store, buses, own)
  }
}

export function followBus({ everything, asker }: Context, ...versions: (Classyear | undefined)[]) {
  const routes = versions.flatMap(route => (route && isRoute(route) ? route : []))
  everything.atEnd(tellOfBuses, ...routes.map(route => ({ route, by: asker.userId })))
}

/** Also what follows from the day or the year alone. */
export function daily(store: Records) {
  const routes = store.find(Classes, { typeOfClass: 'BusRoute' }).map(route => ({ route }))
  tellOfBuses(store, routes, false)
}
