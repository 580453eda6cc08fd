import { type Classyear, isRoute } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { hasLeft } from '../../contract/classes/stays.ts'
import { today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import { whyUntold } from '../core/outgoing/finding.ts'
import { type Notice, notify, notifyFamilies, usersOfEmployee } from '../core/outgoing/notify.ts'
import { lastTold, noteAsTold, tellWhatHolds } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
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

function tellRider(store: Records, buses: Buses, studentId: string) {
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
  compare(store, buses, driver, runsOf(driven), (about, told) => {
    const { text, route } = forDriver(driven, told)
    const opens = route && ({ page: 'bus', class: route._id } as const)
    notify(store, usersOfEmployee(store, driver), { schoolId: buses.schoolId, text, opens, about })
  })
}

/** All who are on these routes hear of it, and who was: a route may be given once more, as it was before its change. */
function tellOfBuses(store: Records, versions: Classyear[], haveChanged = true) {
  for (const [schoolId, own] of groupBy(versions, route => route.schoolID!)) {
    const currYear = store.get(Schools, schoolId)?.currYear ?? ''
    const routes = store
      .find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute', status: true })
      // The next year's are still being planned.
      .filter(({ year = '' }) => year <= currYear)
    const buses = { schoolId, routes, haveChanged }
    const riders = own.flatMap(route => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellRider(store, buses, student)
    for (const driver of new Set(own.flatMap(driversOf))) tellDriver(store, buses, driver)
  }
}

export const followBus = (store: Records, ...versions: (Classyear | undefined)[]) =>
  store.atEnd(tellOfBuses, ...versions.flatMap(route => (route && isRoute(route) ? route : [])))

/** Also what follows from the day or the year alone. */
export const daily = (store: Records) => tellOfBuses(store, store.find(Classes, { typeOfClass: 'BusRoute' }), false)
