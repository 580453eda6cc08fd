import { isDeepStrictEqual } from 'node:util'
import { type Classyear, presentOn, staysOf, wasThereOn } from '../../contract/classes/classyear.ts'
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

/** Last year's routes may still be listed when the next ones run. */
const ofNewestYear = (routes: Classyear[]) => routes.filter(({ year }) => !routes.some(other => other.year! > year!))

const lineOn = (day: Day, { studentList }: Classyear, student: string) =>
  studentList?.find(line => line._id === student && wasThereOn(day, line))

function ridesOf(store: Records, all: Classyear[], student: string): Rides {
  const routes = all.filter(each => !each.hideClass)
  const rideOn = (day: Day) => (route: Classyear) => {
    const stop = stopOn(day, route, lineOn(day, route, student)!)
    return [
      titleOf(route),
      stop ? `stop ${stop.stopName || stop.code}${placeOf(stop)}` : 'no stop yet',
      ...said('pick-up', stop?.pickUp),
      ...said('drop', stop?.drop),
      ...said('bus', route.busNoReg),
      ...driversOf(route).map(id => `driver ${store.get(Employees, id)?.teacherName ?? id}`),
    ]
  }
  const lines = routes.flatMap(route => route.studentList?.filter(line => line._id === student) ?? [])
  const noted = lines.flatMap(staysOf).flatMap(({ doj, dol }) => [doj, dol].flatMap(day => (day ? dayOf(day) : [])))
  return ['', ...new Set(noted.filter(day => day > today()).sort())]
    .map((from): Rides[number] => {
      const day = from || today()
      return [from, ofNewestYear(routes.filter(route => lineOn(day, route, student))).map(rideOn(day))]
    })
    .filter(([, rides], at, days) => !isDeepStrictEqual(rides, days[at - 1]?.[1]))
}

function drivenBy(routes: Classyear[], driver: string): Rides {
  const runOf = (route: Classyear): Ride => {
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
  return [['', ofNewestYear(routes.filter(route => driversOf(route).includes(driver))).map(runOf)]]
}

/** What was told of a day that has come holds now. */
function fromToday(told: Rides): Rides {
  const now = told.findLastIndex(([from]) => from <= today())
  return told.slice(now).map(([from, rides], at) => [at ? from : '', rides])
}

/** What has changed on a route that was told before is marked. */
function listed(rides: Ride[], told: Rides, between = ', ') {
  const words = (ride: Ride) => {
    const known = told.flatMap(([, all]) => all.filter(([title]) => title === ride[0])).flat()
    const mark = (fact: string) => (known.length && !known.includes(fact) ? ' (changed)' : '')
    return ride.map(fact => fact.split('\t')[0] + mark(fact)).join(between)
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
  now: Classyear[]
  before: Classyear[]
}

/** `ridesIn` says what holds by such routes. Who was told nothing yet knows what held before. */
function compare(
  store: Records,
  { schoolId, now, before }: Running,
  whose: { studentId?: string; matter: string },
  ridesIn: (routes: Classyear[]) => Rides,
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
  const own = running.now.filter(route => lineOn(today(), route, studentId))
  // What is hidden from families is told once it no longer is.
  if (!student || own.some(route => route.hideClass)) return
  const ridesIn = (routes: Classyear[]) => ridesOf(store, routes, studentId)
  compare(store, running, { studentId, matter: 'bus' }, ridesIn, (about, is, told) => {
    const bus = own.find(route => !whyUntold(store, route, 'busTracking'))
    const opens = bus && ({ page: 'bus', class: bus._id } as const)
    const notice = { schoolId: running.schoolId, text: inWords(is, told), about, opens }
    // Who has left the school knows that.
    if (student.status) notifyFamilies(store, [studentId], notice)
  })
}

function tellDriver(store: Records, running: Running, driver: string) {
  const ridesIn = (routes: Classyear[]) => drivenBy(routes, driver)
  compare(store, running, { matter: `drives-${driver}` }, ridesIn, (about, [now], told) => {
    const text = `You drive ${listed(now![1], told, '\n')}`
    notify(store, usersOfEmployee(store, driver), { schoolId: running.schoolId, text, about })
  })
}

function tellOffice(store: Records, { schoolId, now, before }: Running) {
  const isLeft = ({ _id }: Classyear) => before.some(route => route._id === _id && driversOf(route).length)
  const office = holdersOf(store, schoolId, ['gpsadmin']).filter(id => id !== store.by?.asker.userId)
  for (const route of now.filter(each => !driversOf(each).length && isLeft(each)))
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
    const running = { schoolId, now, before: [...before.filter(runs), ...now.filter(each => !changed.has(each._id))] }
    const riders = concerned.flatMap(route => route.studentList?.flatMap(line => line._id ?? []) ?? [])
    for (const student of new Set(riders)) tellFamily(store, running, student)
    for (const driver of new Set(concerned.flatMap(driversOf))) tellDriver(store, running, driver)
    tellOffice(store, running)
  }
}

/** Also what follows from the day alone. */
export const daily = (store: Records) =>
  tellOfBuses(store, new Map(store.find(Classes, { typeOfClass: 'BusRoute' }).map(route => [route._id, route])))
