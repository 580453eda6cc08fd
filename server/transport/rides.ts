import { isDeepStrictEqual } from 'node:util'
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { presentOn, staysOf, wasThereOn } from '../../contract/classes/stays.ts'
import { type Day, dayOf, formatDay, today } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { groupBy } from '../../contract/sums.ts'
import { stopOn } from '../../contract/transport/busStops.ts'
import { driversOf } from '../../contract/transport/tracking.ts'
import type { Records } from '../core/records/records.ts'
import { titleOf } from './access.ts'

/** What families and drivers rely on, worked out from the routes with their stops, buses and rolls. */

/** Something to know, in a few words. Where a stop is, people see on the map: they read only that it was moved. */
interface Fact {
  text: string
  place?: string
}

/** What there is to know now, and what from the days on for which something else is noted. */
export type Rides = [from: Day, facts: Fact[]][]

const said = (what: string, is: string | undefined): Fact[] => (is ? [{ text: `${what} ${is}` }] : [])

type Stop = NonNullable<Classyear['busStop']>[number]
const placeOf = ({ loc }: Stop) => `${loc?.coordinates}`

/** A child's: the route, and its line on the roll there. */
interface Seat {
  route: Classyear
  line: RollLine
}

export const seatsOf = (routes: Classyear[], student: string) =>
  routes.flatMap(route => route.studentList?.flatMap(line => (line._id === student ? { route, line } : [])) ?? [])

/** Last year's routes may still be listed when the next ones run. */
const newestYear = (routes: Classyear[]) => routes.map(route => route.year!).sort()[routes.length - 1]

export function seatsOn(day: Day, seats: Seat[]) {
  const there = seats.filter(({ line }) => wasThereOn(day, line))
  const year = newestYear(there.map(({ route }) => route))
  return there.filter(({ route }) => route.year === year)
}

export function drivenBy(driver: string, routes: Classyear[]) {
  const driven = routes.filter(route => driversOf(route).includes(driver))
  const year = newestYear(driven)
  return driven.filter(route => route.year === year)
}

/** Where and when a child's bus stops, and who comes with it. */
export function ridesOf(store: Records, seats: Seat[]): Rides {
  const factsOn = (day: Day, { route, line }: Seat): Fact[] => {
    const stop = stopOn(day, route, line)
    return [
      ...said('pick-up', stop?.pickUp),
      ...said('drop', stop?.drop),
      stop ? { text: `stop ${stop.stopName || stop.code}`, place: placeOf(stop) } : { text: 'no stop yet' },
      { text: titleOf(route) },
      ...said('bus', route.busNoReg),
      ...driversOf(route).map(id => ({ text: `driver ${store.get(Employees, id)?.teacherName ?? id}` })),
    ]
  }
  const stays = seats.flatMap(({ line }) => staysOf(line))
  const noted = stays.flatMap(({ doj, dol }) => [doj, dol].flatMap(day => (day ? dayOf(day) : [])))
  return ['', ...new Set(noted.filter(day => day > today()).sort())]
    .map((from): Rides[number] => {
      const day = from || today()
      const rides = seatsOn(day, seats).map(seat => factsOn(day, seat))
      // Of two buses, each is told whole: a time alone wouldn't say whose it is.
      return [from, rides.length > 1 ? rides.map(inOne) : rides.flat()]
    })
    .filter(([, facts], at, days) => !isDeepStrictEqual(facts, days[at - 1]?.[1]))
}

const inOne = (facts: Fact[]): Fact => ({
  text: facts.map(each => each.text).join(' · '),
  place: facts.map(each => each.place).join(''),
})

/** Whom the driver of a route awaits where today. */
function runOf(route: Classyear): [name: Fact, ...Fact[]] {
  const riders = groupBy(presentOn(route, today()), line => stopOn(today(), route, line))
  const at = (stop?: Stop) => riders.get(stop)?.map(studentCalled).join(', ')
  return [
    { text: [titleOf(route), route.busNoReg && `bus ${route.busNoReg}`].filter(Boolean).join(', ') },
    ...(route.busStop ?? []).flatMap(stop => {
      const name = stop.stopName || stop.code
      const times = [stop.pickUp, stop.drop].filter(Boolean).join(' and ')
      return [
        { text: [name, times].filter(Boolean).join(', '), place: placeOf(stop) },
        { text: `${name}: ${at(stop) ?? 'nobody'}` },
      ]
    }),
    ...said('without a stop:', at()),
  ]
}

export const runsOf = (driven: Classyear[]): Rides => [['', driven.flatMap(runOf)]]

/** What was told of a day that has come holds now. */
export function fromToday(told: Rides): Rides {
  const now = told.findLastIndex(([from]) => from <= today())
  return told.slice(now).map(([from, facts], at) => [at ? from : '', facts])
}

/** What nobody has been told of begins, so that it can be read at a glance. */
function newAndKnown(facts: Fact[], told: Rides) {
  const known = told.flatMap(([, all]) => all)
  const isKnown = (fact: Fact) => known.some(each => isDeepStrictEqual(each, fact))
  const isMoved = ({ text }: Fact) => known.some(each => each.text === text)
  return [
    facts.filter(fact => !isKnown(fact)).map(fact => (isMoved(fact) ? `${fact.text} (moved)` : fact.text)),
    facts.filter(isKnown).map(fact => fact.text),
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

/**
 * All his routes by name, with what is new, and the one that it is about. The rest is on the list that he has before him. Where nothing
 * is new, something has gone, and what is left says it.
 */
export function forDriver(driven: Classyear[], told: Rides) {
  const runs = driven.map(route => {
    const facts = runOf(route)
    const [news, known] = newAndKnown(facts, told)
    return { route, name: facts[0].text, news, known }
  })
  const changed = runs.find(run => run.news.length)
  const lines = runs.flatMap(({ name, news, known }) => [...new Set([name, ...(changed ? news : known)])])
  const which = driven.length > 1 ? 'buses' : 'bus'
  return {
    text: [`Your school ${which} from now on:`, ...(lines.length ? lines : ['none'])].join('\n'),
    route: changed?.route ?? driven[0],
  }
}
