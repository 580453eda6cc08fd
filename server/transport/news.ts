import { isDeepStrictEqual } from 'node:util'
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
  fromToday,
  inWords,
  listed,
  placesOn,
  type Rides,
  type Routes,
  ridesOf,
  runsOf,
  withPlaces,
} from './rides.ts'

/** Whoever was told otherwise of a bus hears what holds: after each change of a route, and at night. */

/** The routes of a school that run, and those that did before something changed. */
interface Running {
  schoolId: string
  now: Routes
  before: Routes
  /** Who has changed them. */
  by: (string | undefined)[]
}

/** `ridesIn` says what holds by such routes. Who was told nothing yet knows what held before. */
function compare(
  store: Records,
  { schoolId, now, before }: Running,
  whose: { studentId?: string; matter: string },
  ridesIn: (routes: Routes) => Rides,
  tell: (about: Notice['about'], is: Rides, told: Rides) => void,
) {
  const [of, is] = [{ schoolId, ...whose }, ridesIn(now)]
  const known = lastTold(store, of) ?? noteAsTold(store, of, JSON.stringify(ridesIn(before))).holds
  const told = fromToday(JSON.parse(known))
  if (!isDeepStrictEqual(told, is))
    tellWhatHolds(store, of, { holds: JSON.stringify(is) }, about => tell(about, is, told))
}

function tellFamily(store: Records, running: Running, studentId: string) {
  const student = store.get(Students, studentId)
  const isHidden = running.now.places.get(studentId)?.some(({ route, line }) => route.hideClass && !hasLeft(line))
  // What is hidden from families is told once it no longer is.
  if (!student || isHidden) return
  const ridesIn = (routes: Routes) => ridesOf(store, routes, studentId)
  compare(store, running, { studentId, matter: 'bus' }, ridesIn, (about, is, told) => {
    const shown = placesOn(today(), running.now, studentId).find(({ route }) => !whyUntold(store, route, 'busTracking'))
    const opens = shown && ({ page: 'bus', class: shown.route._id } as const)
    const notice = { schoolId: running.schoolId, text: inWords(is, told), about, opens }
    // Who has left the school knows that.
    if (student.status) notifyFamilies(store, [studentId], notice)
  })
}

function tellDriver(store: Records, running: Running, driver: string) {
  const ridesIn = (routes: Routes) => runsOf(routes, driver)
  compare(store, running, { matter: `drives-${driver}` }, ridesIn, (about, [now], told) => {
    const text = `You drive ${listed(now![1], told, '\n')}`
    const [run] = drivenBy(running.now, driver)
    const opens = run && ({ page: 'bus', class: run.route._id } as const)
    notify(store, usersOfEmployee(store, driver), { schoolId: running.schoolId, text, about, opens })
  })
}

function tellOffice(store: Records, { schoolId, now, before, by }: Running) {
  const had = new Map(before.all.map(route => [route._id, driversOf(route).length]))
  const office = holdersOf(store, schoolId, ['gpsadmin']).filter(id => !by.includes(id))
  for (const route of now.all) {
    const [has, about] = [driversOf(route).length, { cache: Classes.cache, id: route._id }]
    if (has && had.get(route._id) === 0) takeBackNews(store, route._id)
    if (!has && had.get(route._id))
      notify(store, office, { schoolId, text: `Nobody drives ${titleOf(route)} any more.`, about })
  }
}

/** A route that has changed, as it was, and who has changed it. */
interface Changed {
  id: string
  before: Classyear | undefined
  by?: string | undefined
}

function tellOfBuses(store: Records, changes: Changed[]) {
  // Of several changes of one, the first knows what it was.
  const changed = new Map(changes.toReversed().map(({ id, before }) => [id, before]))
  const before = [...changed.values()].flatMap(route => route ?? [])
  const after = [...changed.keys()].flatMap(id => store.get(Classes, id) ?? [])
  for (const [schoolId, concerned] of groupBy([...before, ...after], route => route.schoolID!)) {
    const currYear = store.get(Schools, schoolId)?.currYear ?? ''
    // The next year's are still being planned.
    const runs = (route: Classyear) =>
      isRoute(route) && route.schoolID === schoolId && route.status && (route.year ?? '') <= currYear
    const now = store.find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute' }).filter(runs)
    const then = [...before.filter(runs), ...now.filter(each => !changed.has(each._id))]
    const running = { schoolId, now: withPlaces(now), before: withPlaces(then), by: changes.map(each => each.by) }
    const riders = concerned.flatMap(route => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellFamily(store, running, student)
    for (const driver of new Set(concerned.flatMap(driversOf))) tellDriver(store, running, driver)
    tellOffice(store, running)
  }
}

export function followBus({ everything, asker }: Context, route?: Classyear, before?: Classyear) {
  const { _id: id } = (route ?? before)!
  if ([route, before].some(each => each && isRoute(each)))
    everything.atEnd(tellOfBuses, { id, before, by: asker.userId })
}

/** Also what follows from the day or the year alone. */
export function daily(store: Records) {
  const routes = store.find(Classes, { typeOfClass: 'BusRoute' }).map(before => ({ id: before._id, before }))
  tellOfBuses(store, routes)
}
