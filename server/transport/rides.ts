import { isDeepStrictEqual } from 'node:util'
import { type Classyear, presentOn, type RollLine, staysOf, wasThereOn } from '../../contract/classes/classyear.ts'
import { type Day, dayOf, formatDay, today } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { groupBy } from '../../contract/sums.ts'
import { stopOn } from '../../contract/transport/busStops.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import type { Records } from '../core/records/records.ts'
import { titleOf } from './access.ts'

/** What families and drivers rely on, worked out from the routes with their stops, buses and rolls. */

/** What there is to know now, in a few words each, and what from the days on for which something else is noted. */
export type Rides = [from: Day, facts: string[]][]

const said = (what: string, is: string | undefined) => (is ? [`${what} ${is}`] : [])

/** People read on the map where that is. Here it only tells that a stop was moved. */
const placeOf = ({ loc }: NonNullable<Classyear['busStop']>[number]) => `\t${loc?.coordinates}\t`

const withoutPlace = (fact: string) => fact.replace(/\t.*?\t/g, '')

/** Last year's routes may still be listed when the next ones run. */
const ofNewestYear = <T extends { route: Classyear }>(all: T[]) =>
  all.filter(({ route }) => !all.some(other => other.route.year! > route.year!))

/** Routes that run, and the places of each child on their rolls. */
export const withPlaces = (all: Classyear[]) => {
  const places = all.flatMap(route => route.studentList?.map(line => ({ route, line })) ?? [])
  return { all, places: groupBy(places, ({ line }) => line._id) }
}
export type Routes = ReturnType<typeof withPlaces>

export const placesOn = (day: Day, { places }: Routes, student: string) =>
  ofNewestYear(places.get(student)?.filter(({ route, line }) => !route.hideClass && wasThereOn(day, line)) ?? [])

/** Where and when a child's bus stops, and who comes with it. */
export function ridesOf(store: Records, routes: Routes, student: string): Rides {
  const rideOn = (day: Day, { route, line }: { route: Classyear; line: RollLine }) => {
    const stop = stopOn(day, route, line)
    return [
      ...said('pick-up', stop?.pickUp),
      ...said('drop', stop?.drop),
      stop ? `stop ${stop.stopName || stop.code}${placeOf(stop)}` : 'no stop yet',
      titleOf(route),
      ...said('bus', route.busNoReg),
      ...driversOf(route).map(id => `driver ${store.get(Employees, id)?.teacherName ?? id}`),
    ]
  }
  const stays = routes.places.get(student)?.flatMap(({ line }) => staysOf(line)) ?? []
  const noted = stays.flatMap(({ doj, dol }) => [doj, dol].flatMap(day => (day ? dayOf(day) : [])))
  return ['', ...new Set(noted.filter(day => day > today()).sort())]
    .map((from): Rides[number] => {
      const day = from || today()
      const rides = placesOn(day, routes, student).map(place => rideOn(day, place))
      // Of two buses, each is told whole: a time alone wouldn't say whose it is.
      return [from, rides.length > 1 ? rides.map(facts => facts.join(' · ')) : rides.flat()]
    })
    .filter(([, facts], at, days) => !isDeepStrictEqual(facts, days[at - 1]?.[1]))
}

export const drivenBy = ({ all }: Routes, driver: string) =>
  ofNewestYear(all.map(route => ({ route })).filter(({ route }) => driversOf(route).includes(driver)))

/** Whom a driver awaits where today. */
export function runsOf(routes: Routes, driver: string): Rides {
  const runOn = (route: Classyear) => {
    const riders = groupBy(presentOn(route, today()), line => stopOn(today(), route, line))
    const at = (stop: ReturnType<typeof stopOn>) => riders.get(stop)?.map(studentCalled).join(', ')
    return [
      [titleOf(route), ...said('bus', route.busNoReg)].join(', '),
      ...(route.busStop ?? []).flatMap(stop => {
        const name = stop.stopName || stop.code
        const times = [stop.pickUp, stop.drop].filter(Boolean).join(' and ')
        return [[name, times].filter(Boolean).join(', ') + placeOf(stop), `${name}: ${at(stop) ?? 'nobody'}`]
      }),
      ...said('without a stop:', at(undefined)),
    ]
  }
  return [['', drivenBy(routes, driver).flatMap(({ route }) => runOn(route))]]
}

/** What was told of a day that has come holds now. */
export function fromToday(told: Rides): Rides {
  const now = told.findLastIndex(([from]) => from <= today())
  return told.slice(now).map(([from, facts], at) => [at ? from : '', facts])
}

/** What nobody has been told of begins, so that it can be read at a glance. */
function newAndKnown(facts: string[], told: Rides) {
  const known = told.flatMap(([, all]) => all)
  const names = known.map(withoutPlace)
  const inWords = (fact: string) => {
    const name = withoutPlace(fact)
    return names.includes(name) ? `${name} (moved)` : name
  }
  return [
    facts.filter(fact => !known.includes(fact)).map(inWords),
    facts.filter(fact => known.includes(fact)).map(withoutPlace),
  ] as const
}

export function forFamily(is: Rides, told: Rides) {
  // Who has no bus yet needn't read that.
  const isToCome = is.length > 1 && ![is, told].some(([first]) => first![1].length)
  return is
    .slice(Number(isToCome))
    .map(([from, facts]) => {
      const [news, known] = newAndKnown(facts, told)
      const parts = [news, known].flatMap(part => (part.length ? part.join(', ') : []))
      return `School bus from ${from ? formatDay(from) : 'now'} on: ${parts.join('. As before: ') || 'none'}.`
    })
    .join(' ')
}

/** The rest is on the list that he has before him. Where nothing is new, something has gone, and what is left says it. */
export function forDriver([now]: Rides, told: Rides) {
  const [news, known] = newAndKnown(now![1], told)
  return ['Your school bus from now on:', ...(news.length ? news : known.length ? known : ['none'])].join('\n')
}
