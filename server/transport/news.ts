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
import {
  drivenBy,
  forDriver,
  forFamily,
  fromToday,
  placesOn,
  type Rides,
  type Routes,
  ridesOf,
  runsOf,
  withPlaces,
} from './rides.ts'

/** Whoever was told otherwise of a bus hears what holds: after each change of a route, and at night. */

interface Running {
  schoolId: string
  routes: Routes
  isNight: boolean
}

/** By night, who was told nothing yet knows what holds; else he has no bus so far. */
function compare(
  store: Records,
  { schoolId, isNight }: Running,
  whose: string,
  holds: Rides,
  tell: (about: Notice['about'], told: Rides) => void,
) {
  const of = { schoolId, whose, matter: 'bus' }
  const told = fromToday(lastTold<Rides>(store, of) ?? noteAsTold(store, of, isNight ? holds : [['', []]]))
  tellWhatHolds(store, of, { holds, told }, about => tell(about, told))
}

function tellFamily(store: Records, running: Running, studentId: string) {
  const { schoolId, routes } = running
  const student = store.get(Students, studentId)
  const isHidden = routes.places.get(studentId)?.some(({ route, line }) => route.hideClass && !hasLeft(line))
  // What is hidden from families is told once it no longer is.
  if (!student || isHidden) return
  const rides = ridesOf(store, routes, studentId)
  compare(store, running, studentId, rides, (about, told) => {
    const shown = placesOn(today(), routes, studentId).find(({ route }) => !whyUntold(store, route, 'busTracking'))
    const opens = shown && ({ page: 'bus', class: shown.route._id } as const)
    // Who has left the school knows that.
    if (student.status) notifyFamilies(store, [studentId], { schoolId, text: forFamily(rides, told), about, opens })
  })
}

function tellDriver(store: Records, running: Running, driver: string) {
  const { schoolId, routes } = running
  const runs = runsOf(routes, driver)
  compare(store, running, driver, runs, (about, told) => {
    const [run] = drivenBy(routes, driver)
    const opens = run && ({ page: 'bus', class: run.route._id } as const)
    notify(store, usersOfEmployee(store, driver), { schoolId, text: forDriver(runs, told), about, opens })
  })
}

/** A route as it is, or was before somebody has changed it. */
interface Version {
  route: Classyear
  by?: string | undefined
}

function tellOffice(store: Records, { schoolId, routes }: Running, versions: Version[]) {
  const by = versions.map(each => each.by)
  const office = holdersOf(store, schoolId, ['gpsadmin']).filter(id => !by.includes(id))
  for (const route of routes.all) {
    const { _id: id } = route
    const isDriven = driversOf(route).length > 0
    if (!versions.some(was => was.route._id === id && driversOf(was.route).length > 0 !== isDriven)) continue
    takeBackNews(store, id)
    const text = `Nobody drives ${titleOf(route)} any more.`
    if (!isDriven) notify(store, office, { schoolId, text, about: { cache: Classes.cache, id } })
  }
}

function tellOfBuses(store: Records, changed: Version[], isNight = false) {
  for (const [schoolId, versions] of groupBy(changed, ({ route }) => route.schoolID!)) {
    const currYear = store.get(Schools, schoolId)?.currYear ?? ''
    // The next year's are still being planned.
    const routes = store
      .find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute', status: true })
      .filter(({ year = '' }) => year <= currYear)
    const running = { schoolId, routes: withPlaces(routes), isNight }
    const riders = versions.flatMap(({ route }) => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellFamily(store, running, student)
    for (const driver of new Set(versions.flatMap(({ route }) => driversOf(route)))) tellDriver(store, running, driver)
    tellOffice(store, running, versions)
  }
}

export function followBus({ everything, asker }: Context, ...versions: (Classyear | undefined)[]) {
  const routes = versions.flatMap(route => (route && isRoute(route) ? route : []))
  everything.atEnd(tellOfBuses, ...routes.map(route => ({ route, by: asker.userId })))
}

/** Also what follows from the day or the year alone. */
export function daily(store: Records) {
  const routes = store.find(Classes, { typeOfClass: 'BusRoute' }).map(route => ({ route }))
  tellOfBuses(store, routes, true)
}
