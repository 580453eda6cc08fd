/*
 * Creates bus routes, keeps the children's homes on their rolls, records trips, and shows the
 * state of each passenger. gpsNotifications is where a driver's trip or message comes in:
 * recordTrip stores the trip, and tellFamilies sends the news and words the answer to the sender.
 * When a trip is removed, the rule on Trips takes its news back and may send a correction the same
 * way.
 */
import dayjs from 'dayjs'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { presentOn } from '../../contract/classes/stays.ts'
import { type Day, dayAt, today } from '../../contract/days.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { familyReach } from '../../contract/people/reach.ts'
import type { Student } from '../../contract/people/student.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { homeOf } from '../../contract/transport/busStops.ts'
import { Trips } from '../../contract/transport/kinds.ts'
import { routeStaff, transportOffice } from '../../contract/transport/roles.ts'
import type { PassengerState } from '../../contract/transport/routes.ts'
import type { Trip } from '../../contract/transport/trips.ts'
import { counted, withId } from '../../contract/words.ts'
import { commentsOn, isMain, leavesFromBus } from '../attendance/students/leaveDays.ts'
import { whereabouts } from '../attendance/students/whereabouts.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { whyUntold } from '../core/outgoing/finding.ts'
import { familyOf, notifyFamilies, studentsIn } from '../core/outgoing/notify.ts'
import { inUse } from '../core/outgoing/presence.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, only, Refused, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { begunAt } from '../core/wire/press.ts'
import { fleetOffice, routeOf, titleOf } from './access.ts'
import { busOf } from './fleet.ts'

export const rules = [
  rule(Trips, {
    read: [{ who: transportOffice }, { who: 'signedIn', if: ({ opensClass }, { classId }) => opensClass(classId) }],
    remove: transportOffice,
    // A trip of the wrong route has never taken place.
    follow({ everything: store }, trip, before) {
      // The order matters. A trip that still exists ends it at once. For a removed one
      // takeBackNews runs whatever its day, and only then does the date decide, so the news of an
      // older trip is taken back without a correction.
      if (trip || !takeBackNews(store, before!._id) || before!.reportDate !== today()) return
      const route = store.get(Classes, before!.classId)
      if (route) tellFamilies(store, route, `That was a mistake: “${newsOf(before!)}”`)
    },
  }),
]

/** The driver's map shows where the passengers live now, and nobody's former home. */
export function showHome(store: Records, student: Student) {
  // One child, all bus routes: classes of other types are passed over, and the changes to several
  // rolls are made together.
  changeMembership(store, rolls => {
    for (const { classId, type } of student.currClasses ?? [])
      if (type === 'BusRoute') rolls.annotate(classId!, student._id, { loc: homeOf(student) })
  })
}

/**
 * The _id is made of route, kind and millisecond, as in r1-start-1700000000000. The same trip
 * recorded again gets the same _id and doesn't count as a second one.
 */
export function recordTrip(store: Records, route: Classyear, timeType: Trip['timeType'], at: Date) {
  return store.put(Trips, {
    _id: `${route._id}-${timeType}-${at.getTime()}`,
    schoolID: route.schoolID!,
    classId: route._id,
    route: titleOf(route),
    timeType,
    reportDate: dayAt(at),
    reportTime: at,
  })
}

/** A trip may lead to school or home, and nobody says which. */
const tripNews = { start: 'The bus has started', stop: 'The bus has ended its trip' }

/**
 * A start at 15:05 reads “The bus has started at 3:05 pm.”
 */
const newsOf = ({ timeType, reportTime }: Trip) => `${tripNews[timeType]} at ${dayjs(reportTime).format('h:mm a')}.`

/** Answers whom that reaches. Whoever sends a message learns whom to call, too. */
function tellFamilies(store: Records, route: Classyear, news: string, trip?: Trip) {
  // A reason not to tell anyone is returned as the answer, and nothing is sent.
  const untold = whyUntold(store, route)
  if (untold) return untold
  const riders = studentsIn(store, route._id)
  // Without bus tracking the message still goes out, but opens no page. `about` carries the trip's
  // id, the one by which the rule above takes news back.
  notifyFamilies(store, riders, {
    schoolId: route.schoolID!,
    text: `${titleOf(route)}: ${news}`,
    opens: whyUntold(store, route, 'busTracking') ? undefined : { page: 'bus', class: route._id },
    about: trip && { cache: Trips.cache, id: trip._id },
  })
  // A child who is told may sit in the bus already.
  const missed = riders.filter(id => !inUse(store, familyOf(store, id, 'parent')).length)
  // With 20 riders of whom 3 have no parent reached, this says 17 of 20 children.
  const told = `Notified: the parents of ${riders.length - missed.length} of ${counted(riders.length, 'child', 'children')}.`
  // Phone numbers are added for a message, not for a trip.
  if (trip || !missed.length) return told
  const numbers = missed.map(id => {
    const student = store.need(Students, id)
    return withId(studentCalled(student), familyReach(student).mobiles.join(', '))
  })
  return `${told} Please call the others: ${numbers.join('; ')}.`
}

function passengerStates(store: Records, route: Classyear, day: Day) {
  const passengers = presentOn(route, day).map(({ _id = '' }) => _id)
  // Asked once for all passengers, then answered child by child below.
  const whereIs = whereabouts(store, new Set(passengers), day)
  return passengers.map((id): PassengerState => {
    const { cls = '' } = mainAmong(store.get(Students, id)?.currClasses) ?? {}
    const { isAtSchool: isThere, ways } = whereIs(id)
    // The last way that settles the matter counts. One that leaves isAtSchool undefined is
    // skipped, even if it came later.
    const way = ways.findLast(each => each.isAtSchool !== undefined)
    // Who has come to school after all may still go home in another way. Those words are for whoever would wait at the bus.
    const leaves = leavesFromBus(store, route, id, day).filter(leave => !isThere || !isMain(store, leave.cls))
    // Why a child isn't at school, and what is said on that, is not for the bus.
    const notes = leaves.flatMap(leave =>
      isMain(store, leave.cls) ? 'On leave' : [`On leave: ${leave.leaveNote}`, ...commentsOn(leave)],
    )
    // Not knowing is a state of its own: '0' is unknown, '1' at school, '2' not there. The set
    // keeps a note such as “On leave” from appearing twice.
    return {
      id,
      class1: cls,
      present: isThere === undefined ? '0' : isThere ? '1' : '2',
      notes: [...new Set([...(way ? [way.said] : []), ...notes])],
    }
  })
}

export const methods: Handlers = {
  insBusRoute: fleetOffice(({ store }, { _id, ...route }) => {
    if (!store.get(Schools, route.schoolID)) throw new Refused()
    // Later parts win: what busOf gives replaces what was sent, and typeOfClass comes last so that
    // neither can make this anything but a bus route.
    changeMembership(store, rolls => rolls.create({ ...route, ...busOf(store, route), typeOfClass: 'BusRoute' }))
  }),

  refreshCoord: fleetOffice((context, routeId) => {
    const { store } = context
    const route = routeOf(context, routeId)
    // One route, all children on its roll, where showHome takes one child and all routes.
    changeMembership(store, rolls => {
      for (const { _id = '' } of route.studentList ?? [])
        rolls.annotate(route._id, _id, { loc: homeOf(store.get(Students, _id)) })
    })
  }),

  gpsNotifications: only(['gpsadmin'])((context, { _id, status, date, type, message }) => {
    const { store } = context
    const route = routeOf(context, _id)
    // A message returns from here, so it leaves no trip behind. One of blanks alone is refused.
    if (status === 'msg') {
      if (!message?.trim()) throw wrong('The message is empty.')
      return tellFamilies(store, route, message.trim())
    }
    // This one time goes into the record, the answer and the news, so the three agree.
    const at = begunAt(date, context.connection.pressedAt)
    const trip = recordTrip(store, route, status, at)
    const recorded = `Recorded ${dayjs(at).format('h:mm a')}.`
    // The trip is recorded either way. Families hear of it only with type '2', and then the answer
    // also says how many were reached.
    return type === '2' ? `${recorded} ${tellFamilies(store, route, newsOf(trip), trip)}` : recorded
  }),

  gpsStd: only(routeStaff)((context, id, day) => passengerStates(context.store, routeOf(context, id, 'staff'), day)),
}
