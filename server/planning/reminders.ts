/*
 * Keeps people informed about calendar events: daily and remindOf maintain one reminder per user
 * and event, and tellOfChange sends news when a stored event is moved, cancelled or given to
 * others. Both ways decide through isFor whom an event reaches, and both build on the notices
 * already in the store. For one change tellOfChange has to run before remindOf, because it finds
 * the people told by their notices, and remindOf removes the reminders of those who are no longer
 * meant.
 */
import { isShutOut } from '../../contract/access.ts'
import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import {
  type AnyDay,
  addDays,
  type Day,
  dateOf,
  dayOf,
  eachDay,
  formatDay,
  isWithin,
  momentOn,
  today,
  weekdayOf,
} from '../../contract/days.ts'
import { namingChildren } from '../../contract/messages/addressees.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import type { InAppNotice } from '../../contract/messages/notice.ts'
import { type CalendarEvent, weekdayNames, weekdaysIn } from '../../contract/planning/events.ts'
import { CalendarEvents } from '../../contract/planning/kinds.ts'
import { eachForItself } from '../classes/members/membership.ts'
import { notify } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { isFormer } from '../messages/past.ts'

/** The days before an event on which it is among the things to come. */
const ahead = 2

const isFor = (store: Records, role: UsrRole, { eventFor, eventSchool }: CalendarEvent) => {
  const { classlistKey = [], classtlistKey = [] } = role.alist?.addInfo ?? {}
  if (isShutOut(role)) return false
  // The school's own id in eventFor stands for everyone there whose role isn't a former one; a
  // class id has to be in one of the role's two lists, and a role without lists matches no class.
  return eventFor.some(id =>
    id === eventSchool ? !isFormer(store, role) : [...classlistKey, ...classtlistKey].includes(id),
  )
}

const readersOf = (store: Records, event: CalendarEvent) =>
  new Set(
    store
      .find(RoleRecords, { schoolId: event.eventSchool })
      .flatMap(role => (isFor(store, role, event) ? role.userId : [])),
  )

/** The day of an event, or the next one of a series. */
function nextDay({ eventStart, eventEnd = eventStart, eventReccur, eventDOW }: CalendarEvent): Day | undefined {
  if (!eventStart) return undefined
  if (!eventReccur) return dayOf(eventStart)
  // Sorting puts the later of the two days second, so the search begins neither in the past nor
  // before the series does.
  const [days, from] = [weekdaysIn(eventDOW), [today(), dayOf(eventStart)].sort()[1]!]
  // Seven days hold each weekday once, so a match is the next one; a series that ends before it,
  // or names no weekday, gives undefined.
  return eachDay(from, addDays(from, 6)).find(day => days.has(weekdayOf(day)) && isWithin(day, eventStart, eventEnd))
}

const endOn = (day: AnyDay, { eventAllDay, eventEndTime }: CalendarEvent) =>
  momentOn(day, eventAllDay ? '18:00' : eventEndTime)

const atTime = (days: string, { eventAllDay, eventStartTime }: CalendarEvent) =>
  [days, !eventAllDay && eventStartTime].filter(Boolean).join(', ')

/** All its days: "28-Dec-26 to 30-Dec-26", "Tuesdays until 30-Mar-27, 15:00", or "Tuesdays from 5-Jan-27 until …". */
function whenIs(event: CalendarEvent) {
  const { eventStart, eventEnd = eventStart, eventReccur, eventDOW } = event
  const weekdays = [...weekdaysIn(eventDOW)].sort().map(day => `${weekdayNames[day]}s`)
  const from = eventStart && dayOf(eventStart) > today() ? ` from ${formatDay(eventStart)}` : ''
  const days = eventReccur
    ? `${weekdays.join(', ')}${from} until ${formatDay(eventEnd)}`
    : [...new Set([formatDay(eventStart), formatDay(eventEnd)])].join(' to ')
  return atTime(days, event)
}

/** Whoever has been told of an event hears when it is at another time, for others only, or called off. */
export function tellOfChange(store: Records, event: CalendarEvent | undefined, before: CalendarEvent) {
  const { _id: id, eventSchool: schoolId, eventTitle, eventStart, eventEnd = eventStart } = before
  if (!eventEnd || endOn(eventEnd, before) < new Date()) return
  const had = readersOf(store, before)
  const told = store
    .find(Notices, { 'about.id': id })
    .filter(
      ({ userId, courier, data }) => had.has(userId) && (courier === 'inAppMsg' || data.post!.endt! >= new Date()),
    )
  // Earlier news of the event is removed so that only the latest stands; reminders, of courier
  // inAppMsgR, are left to remindOf.
  const tell = (notices: InAppNotice[], news: string, { eventFor }: CalendarEvent, about?: InAppNotice['about']) => {
    for (const { _id, courier } of notices) if (courier === 'inAppMsg') store.remove(Notices, _id)
    const notice = { schoolId, text: `“${eventTitle}” ${news}`, about, concerns: { classes: eventFor } }
    const to = notices.map(each => each.userId)
    notify(store, to, { ...notice, but: [store.by?.asker.userId] })
  }
  const was = whenIs(before)
  if (!event) return tell(told, `(${was}) doesn’t take place`, before)
  const meant = readersOf(store, event)
  const isMeant = ({ userId }: InAppNotice) => meant.has(userId)
  const now = whenIs(event)
  // Both texts are made at the same moment, so they differ only if the event does; a new title
  // alone sends nothing.
  if (now !== was)
    tell(told.filter(isMeant), `is now on ${now} (was ${was})`, event, { cache: CalendarEvents.cache, id })
  const others = told.filter(notice => !isMeant(notice))
  tell(others, `(${was}) is no longer for you`, before)
}

/**
 * Stringifying makes equal dates equal and turns missing values into null, so a notice without a
 * post differs from one with a title.
 */
const contentOf = ({ sub, msg, tdate, endt }: Partial<NonNullable<InAppNotice['data']['post']>> = {}) =>
  JSON.stringify([sub, msg, tdate, endt])

/**
 * Reminds everybody whom an event of the next days is for. Who has read a reminder is reminded again only when it says
 * something else now, also of an event that has begun; if the event was moved to later, the reminder goes until then.
 */
export function remindOf(store: Records, event: CalendarEvent) {
  const { _id: id, eventSchool: schoolId, eventTitle: sub, eventReccur, eventAllDay, eventStartTime } = event
  const day = nextDay(event)
  const tdate = day ? momentOn(day, eventAllDay ? '08:00' : eventStartTime) : undefined
  // With ahead at 2, a Monday finds events from Monday to Wednesday due, as long as they haven't
  // started.
  const isDue = event.eventType !== 'TimeTable' && !!day && day <= addDays(today(), ahead) && tdate! >= new Date()
  const lastDay = eventReccur ? day : (event.eventEnd ?? day)
  const endt = lastDay ? endOn(lastDay, event) : undefined
  const when = eventReccur ? atTime(formatDay(day), event) : whenIs(event)
  for (const role of store.find(RoleRecords, { schoolId })) {
    const _id = `${role.userId}-event-${id}`
    const known = store.get(Notices, _id)
    // Without a known reminder the left side is NaN, which equals nothing, so nobody is first
    // reminded of an event that has begun.
    const hasBegun = Number(known?.data.post?.tdate) === Number(tdate)
    if (!isFor(store, role, event) || !(isDue || hasBegun)) {
      if (known) store.remove(Notices, _id)
      continue
    }
    const post = { sub, msg: namingChildren(role, when, { classes: event.eventFor }), tdate, endt }
    // Leaving an unchanged reminder alone keeps its read flag; the put below would set it to
    // unread.
    if (contentOf(post) === contentOf(known?.data.post)) continue
    store.put(Notices, {
      _id,
      userId: role.userId,
      schoolId,
      about: { cache: CalendarEvents.cache, id },
      courier: 'inAppMsgR',
      read: false,
      timestamp: new Date(),
      data: { post: { ...post, from: event.creationBy, cdate: new Date(), stdt: tdate } },
    })
  }
}

export function daily(store: Records) {
  // An event that began on an earlier day isn't fetched again unless it is a series, so its
  // reminder stays as it is.
  const soon = { $gte: dateOf(today()), $lte: dateOf(addDays(today(), ahead)) }
  const series = { eventReccur: true, eventEnd: { $gte: dateOf(today()) } }
  const events = store.find(CalendarEvents, { $or: [{ eventStart: soon }, series] })
  eachForItself(store, events, event => remindOf(store, event))
}
