/*
 * Stores what receivers see as one record for each bearer and day, and turns these records into a
 * tag's movements and into attendance reports. Swipes are filed under the holder at the time, so a
 * tag that went to the wrong person needs its days moved: `takeSwipes` parks them under the tag's
 * id and `giveSwipes` hands them to the next holder. Reports and movements rely on each day's
 * swipes being in order of time and not empty.
 */
import dayjs from 'dayjs'
import {
  type CalendarDate,
  type Day,
  dayAt,
  dayOf,
  daysBetween,
  eachDay,
  isWithin,
  momentOn,
  today,
} from '../../../contract/days.ts'
import { Employees, IdTags, Students, SwipeDays } from '../../../contract/people/kinds.ts'
import { cacheOf, type PersonKind, wasHereOn } from '../../../contract/people/person.ts'
import type { IdTag, Movement, SwipeDay, Swiped, SwipeReport } from '../../../contract/people/tags.ts'
import { Locations } from '../../../contract/setup/kinds.ts'
import { countBy } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { type Handlers, managers, wrong } from '../../core/rights/access.ts'

const placeOf = (store: Records, schoolID: string, recvId: string) => store.first(Locations, { schoolID, recvId })?.desc

/**
 * `id` is a person's record id, except while swipes wait for a holder: then it is the tag's
 * `macId`.
 */
type Bearer = Pick<IdTag, 'schoolId' | 'rtype' | 'id'>

function addSwipes(store: Records, { schoolId, rtype, id }: Bearer, day: Day, added: SwipeDay['swipes']) {
  const _id = `${id}-${rtype}-${day}`
  // Swipes may arrive out of order, and readers take the first as the check-in, so the whole day
  // is sorted again at each addition.
  const swipes = [...(store.get(SwipeDays, _id)?.swipes ?? []), ...added].sort((a, b) => +a.at - +b.at)
  store.put(SwipeDays, { _id, schoolId, rtype, id, day, swipes })
}

/** A receiver has seen a tag. */
export function recordSwipe(store: Records, { macId, ...bearer }: IdTag, recvId: string, at: Date) {
  // The place's name is stored with the swipe, so a receiver that is moved or renamed later does
  // not change past days.
  addSwipes(store, bearer, dayAt(at), [{ at, macId, recvId, place: placeOf(store, bearer.schoolId, recvId) }])
}

/** The swipes of a tag on these days were somebody else’s. */
function passSwipes(store: Records, from: SwipeDay[], to: Bearer, isOfTag: (macId: string) => boolean) {
  for (const { _id, day, swipes } of from) {
    // A day may hold swipes of two tags, for instance when one was replaced, so only those of the
    // tag in question leave.
    const [passed, kept] = [swipes.filter(each => isOfTag(each.macId)), swipes.filter(each => !isOfTag(each.macId))]
    if (!passed.length) continue
    if (kept.length) store.update(SwipeDays, _id, { set: { swipes: kept } })
    else store.remove(SwipeDays, _id)
    // Adds to whatever the new bearer already has on that day instead of replacing it.
    addSwipes(store, to, day, passed)
  }
}

/** The swipes of a tag that was given to the wrong person stand under the tag's id until its holder is known. */
export function takeSwipes(store: Records, { schoolId, rtype, id, macId, sDt }: IdTag) {
  const held = store.find(SwipeDays, { rtype, id, day: { $gte: sDt } })
  passSwipes(store, held, { schoolId, rtype, id: macId }, each => each === macId)
}

export function giveSwipes(store: Records, { schoolId, rtype, id, macId, sDt }: IdTag) {
  // `rtype` is left out of the search, since the tag may have been taken from a student and now go
  // to staff; the swipes are filed under the new holder's kind.
  const waiting = store.find(SwipeDays, { schoolId, id: { $alike: macId }, day: { $gte: sDt } })
  passSwipes(store, waiting, { schoolId, rtype, id }, () => true)
}

export const swipesOn = (store: Records, schoolId: string, day: Day) =>
  store
    .find(SwipeDays, { schoolId, day })
    .flatMap(each => each.swipes)
    .sort((a, b) => +a.at - +b.at)

export const timeOf = (at: Date | undefined) => (at ? dayjs(at).format('h:mm a') : '')

/** The way of whoever holds the tag now. On an earlier day it may have been in other hands. */
export function movementsOf(store: Records, schoolId: string, macId: string, day: Day): Movement[] {
  // Only the present holder counts. On a day before they had the tag, the result is their own
  // record of that day, or empty if there is none.
  const holder = store.first(IdTags, { schoolId, macId, active: 'Y' })
  const swipes = (holder && store.first(SwipeDays, { rtype: holder.rtype, id: holder.id, day })?.swipes) ?? []
  // A stay lasts until the next swipe: 8:05 and 15:30 give one stay from 8:05 to 15:30 and another
  // from 15:30 with no end.
  return swipes.map(({ at, recvId, place }, line) => ({
    inTimestamp: timeOf(at),
    outTimestamp: timeOf(swipes[line + 1]?.at),
    topic: place ?? placeOf(store, schoolId, recvId) ?? recvId,
  }))
}

type Range = { dt: [CalendarDate | undefined, CalendarDate | undefined] }

function daysOf({ dt: [from, to] }: Range) {
  // A missing end takes the value of the other, so one date alone means one day; with neither it
  // is today.
  const [first, last] = [dayOf(from ?? to ?? today()), dayOf(to ?? from ?? today())]
  if (last < first) throw wrong('The range ends before it begins.')
  if (daysBetween(first, last) > 366) throw wrong('A report covers a year at most.')
  return eachDay(first, last)
}

/**
 * A lone swipe is a check-in only, which is why the first is cut off before the last is taken.
 */
const swiped = ({ day, swipes }: SwipeDay): Swiped => ({
  date: day,
  checkIn: swipes[0]!.at,
  checkOut: swipes.slice(1).at(-1)?.at,
  mcount: swipes.length,
})

/** `people` has them by the ids of their records. */
function reportOn<Person>(
  store: Records,
  rtype: PersonKind,
  range: Range,
  people: Map<string, Person>,
): SwipeReport<Person> {
  const days = daysOf(range)
  // Closed tags stay in, because past days are judged by who held a tag then.
  const tags = store.find(IdTags, { rtype }).filter(tag => people.has(tag.id))
  // Days on which nobody swiped drop out entirely, so nobody is missed on a holiday.
  const open = days
    .map(day => ({ day, seen: store.find(SwipeDays, { day, rtype }).filter(each => people.has(each.id)) }))
    .filter(({ seen }) => seen.length)
  // Who leaves the school may not have given the tag back.
  const isHeldOn = (day: Day, { id, sDt, eDt }: IdTag) =>
    isWithin(day, sDt, eDt) && wasHereOn(day, store.need(cacheOf[rtype], id))
  // A set, so that somebody with two tags valid on the same day is expected once.
  const holdersOn = (day: Day) => new Set(tags.filter(tag => isHeldOn(day, tag)).map(tag => tag.id))
  const all = open.flatMap(({ seen }) => seen)
  const came = new Set(all.map(each => each.id))
  // Expected on some open day; `mlist` then names those with no swipe in the whole range, not
  // those who missed a single day.
  const expected = new Set(open.flatMap(({ day }) => [...holdersOn(day)]))
  const now = today()
  // One swipe is a fault only once the day is over. Until then the person may still check out, and
  // stands under `good`.
  const isFaulty = ({ day, swipes }: SwipeDay) => swipes.length === 1 && day < now
  return {
    dtf: momentOn(days[0]!),
    dtt: momentOn(days.at(-1)!, '23:59'),
    data: days.length > 1 ? open.map(({ day, seen }) => ({ x: momentOn(day), y: seen.length })) : byQuarter(all),
    summ: open.map(({ day, seen }) => ({ dt: day, pcnt: seen.length, tcnt: holdersOn(day).size })),
    err: all.filter(isFaulty).map(each => ({ id: each.id, ...swiped(each) })),
    chk: all.length > 0,
    mlist: [...expected].filter(id => !came.has(id)).map(id => people.get(id)!),
    good: all.filter(each => !isFaulty(each)).map(each => ({ ...people.get(each.id)!, ...swiped(each) })),
  }
}

const quarter = 15 * 60_000

function byQuarter(seen: SwipeDay[]) {
  // Rounds the first swipe down to its quarter: 8:05 and 8:10 both count at 8:00.
  const counts = countBy(seen, ({ swipes }) => Math.floor(+swipes[0]!.at / quarter) * quarter)
  return [...counts].sort(([a], [b]) => a - b).map(([start, y]) => ({ x: new Date(start), y }))
}

export const methods: Handlers = {
  idreport1: managers(({ store }, range) => {
    // Not filtered by status, so that people who have left still appear for the days when they
    // were here; `wasHereOn` sets the limit.
    const students = store
      .find(Students)
      .map(
        ({ _id, studentID, admissionNo, studentName = '', currClasses = [] }) =>
          [_id, { studentID, admissionNo, studentName, cls: currClasses.map(each => each.cls).join(', ') }] as const,
      )
    return reportOn(store, 'Student', range, new Map(students))
  }),
  idreport2: managers(({ store }, range) => {
    const employees = store
      .find(Employees)
      .map(({ _id, teacherID, empID, teacherName }) => [_id, { teacherID, empID, teacherName }] as const)
    return reportOn(store, 'Staff', range, new Map(employees))
  }),
}
