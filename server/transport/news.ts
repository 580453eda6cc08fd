import { isDeepStrictEqual } from 'node:util'
import {
  type Classyear,
  hasLeft,
  presentOn,
  type StObj,
  staysOf,
  wasThereOn,
} from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type Day, dayOf, formatDay, today } from '../../contract/days.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { groupBy } from '../../contract/sums.ts'
import { stopOn } from '../../contract/transport/busStops.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import { lastTold, noteAsTold, tellWhatHolds } from '../core/outgoing/holding.ts'
import { holdersOf, type Notice, notify, notifyFamilies, usersOfEmployee } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { whyUntold } from '../core/rights/features.ts'
import { titleOf } from './access.ts'

/**
 * Where and when a child's bus stops and who drives it hangs on the route, its stops, the bus, the roll and the year. So does whom a
 * driver awaits where. Each of the two has a function that says it from all of them, and whoever was told otherwise hears of it.
 */

/** The title of the route, and then what there is to know, in a few words each. */
type Ride = string[]
/** What holds now, and what from the days on for which something else is noted. */
type Rides = [from: Day, rides: Ride[]][]

const said = (what: string, is: string | undefined) => (is ? [`${what} ${is}`] : [])

/** People read on the map where that is. Here it only tells that a stop was moved. */
const placeOf = ({ loc }: NonNullable<Classyear['busStop']>[number]) => `\t${loc?.coordinates}`

const withoutPlace = (fact: string) => fact.split('\t')[0]

/** Last year's routes may still be listed when the next ones run. */
const ofNewestYear = <T extends { route: Classyear }>(all: T[]) =>
  all.filter(({ route }) => !all.some(other => other.route.year! > route.year!))

/** Routes that run, and the places of each child on their rolls. */
const withPlaces = (all: Classyear[]) => {
  const places = all.flatMap(route => route.studentList?.map(line => ({ route, line })) ?? [])
  return { all, places: groupBy(places, ({ line }) => line._id) }
}
type Routes = ReturnType<typeof withPlaces>

const placesOn = (day: Day, { places }: Routes, student: string) =>
  ofNewestYear(places.get(student)?.filter(({ route, line }) => !route.hideClass && wasThereOn(day, line)) ?? [])

function ridesOf(store: Records, routes: Routes, student: string): Rides {
  const rideOn = (day: Day, { route, line }: { route: Classyear; line: StObj }): Ride => {
    const stop = stopOn(day, route, line)
    return [
      titleOf(route),
      stop ? `stop ${stop.stopName || stop.code}${placeOf(stop)}` : 'no stop yet',
      ...said('pick-up', stop?.pickUp),
      ...said('drop', stop?.drop),
      ...said('bus', route.busNoReg),
      ...driversOf(route).map(id => `driver ${store.get(Employees, id)?.teacherName ?? id}`),
    ]
  }
  const stays = routes.places.get(student)?.flatMap(({ line }) => staysOf(line)) ?? []
  const noted = stays.flatMap(({ doj, dol }) => [doj, dol].flatMap(day => (day ? dayOf(day) : [])))
  return ['', ...new Set(noted.filter(day => day > today()).sort())]
    .map((from): Rides[number] => {
      const day = from || today()
      return [from, placesOn(day, routes, student).map(place => rideOn(day, place))]
    })
    .filter(([, rides], at, days) => !isDeepStrictEqual(rides, days[at - 1]?.[1]))
}

function drivenBy({ all }: Routes, driver: string): Rides {
  const runOf = ({ route }: { route: Classyear }): Ride => {
    const riders = groupBy(presentOn(route, today()), line => stopOn(today(), route, line))
    const at = (stop: ReturnType<typeof stopOn>) => riders.get(stop)?.map(studentCalled).join(', ')
    return [
      titleOf(route),
      ...said('bus', route.busNoReg),
      ...(route.busStop ?? []).map(stop => {
        const times = [stop.pickUp, stop.drop].filter(Boolean).join(' and ')
        return `${stop.stopName || stop.code}${times && `, ${times}`}: ${at(stop) ?? 'nobody'}${placeOf(stop)}`
      }),
      ...said('without a stop:', at(undefined)),
    ]
  }
  const driven = all.filter(route => driversOf(route).includes(driver)).map(route => ({ route }))
  return [['', ofNewestYear(driven).map(runOf)]]
}

/** What was told of a day that has come holds now. */
function fromToday(told: Rides): Rides {
  const now = told.findLastIndex(([from]) => from <= today())
  return told.slice(now).map(([from, rides], at) => [at ? from : '', rides])
}

/** What has changed on a route that was told before is marked, and comes first. */
function listed(rides: Ride[], told: Rides, between = ', ') {
  const words = ([title, ...facts]: Ride) => {
    const known = told.flatMap(([, all]) => all.filter(ride => ride[0] === title)).flat()
    const isNew = (fact: string) => known.length > 0 && !known.includes(fact)
    const marked = facts.filter(isNew).map(fact => `${withoutPlace(fact)} (changed)`)
    return [title, ...marked, ...facts.filter(fact => !isNew(fact)).map(withoutPlace)].join(between)
  }
  return rides.map(words).join('; ') || 'no school bus'
}

function inWords(is: Rides, told: Rides) {
  // Who has no bus yet needn't read that.
  const isToCome = is.length > 1 && ![is, told].some(([first]) => first![1].length)
  return is
    .slice(Number(isToCome))
    .map(([from, rides]) => `From ${from ? formatDay(from) : 'now'} on ${listed(rides, told)}.`)
    .join(' ')
}

/** The routes of a school that run, and those that did before something changed. */
interface Running {
  schoolId: string
  now: Routes
  before: Routes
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
  const ridesIn = (routes: Routes) => drivenBy(routes, driver)
  compare(store, running, { matter: `drives-${driver}` }, ridesIn, (about, [now], told) => {
    const text = `You drive ${listed(now![1], told, '\n')}`
    const route = running.now.all.find(each => driversOf(each).includes(driver))
    const opens = route && ({ page: 'bus', class: route._id } as const)
    notify(store, usersOfEmployee(store, driver), { schoolId: running.schoolId, text, about, opens })
  })
}

function tellOffice(store: Records, { schoolId, now, before }: Running) {
  const isLeft = ({ _id }: Classyear) => before.all.some(route => route._id === _id && driversOf(route).length)
  const office = holdersOf(store, schoolId, ['gpsadmin']).filter(id => id !== store.by?.asker.userId)
  for (const route of now.all.filter(each => !driversOf(each).length && isLeft(each)))
    notify(store, office, { schoolId, text: `Nobody drives ${titleOf(route)} any more.` })
}

/** `changed` says what each route was before. */
export function tellOfBuses(store: Records, changed: ReadonlyMap<string, Classyear | undefined>) {
  const before = [...changed.values()].flatMap(route => route ?? [])
  const after = [...changed.keys()].flatMap(id => store.get(Classes, id) ?? [])
  for (const [schoolId, concerned] of groupBy([...before, ...after], route => route.schoolID!)) {
    const currYear = store.get(Schools, schoolId)?.currYear ?? ''
    // The next year's are still being planned.
    const runs = ({ schoolID, status, year = '' }: Classyear) => schoolID === schoolId && status && year <= currYear
    const now = store.find(Classes, { schoolID: schoolId, typeOfClass: 'BusRoute' }).filter(runs)
    const then = [...before.filter(runs), ...now.filter(each => !changed.has(each._id))]
    const running = { schoolId, now: withPlaces(now), before: withPlaces(then) }
    const riders = concerned.flatMap(route => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellFamily(store, running, student)
    for (const driver of new Set(concerned.flatMap(driversOf))) tellDriver(store, running, driver)
    tellOffice(store, running)
  }
}

/** Also what follows from the day alone. */
export const daily = (store: Records) =>
  tellOfBuses(store, new Map(store.find(Classes, { typeOfClass: 'BusRoute' }).map(route => [route._id, route])))
