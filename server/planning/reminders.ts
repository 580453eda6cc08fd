import { RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import {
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
import { type CalendarEvent, weekdaysIn } from '../../contract/planning/events.ts'
import { CalendarEvents } from '../../contract/planning/kinds.ts'
import { eachForItself } from '../classes/members/membership.ts'
import type { Records } from '../core/records/records.ts'

/** The days before an event on which it is among the things to come. */
const ahead = 2

const isFor = ({ schoolId, alist }: UsrRole, { eventFor, eventSchool }: CalendarEvent) => {
  const { classlistKey = [], classtlistKey = [] } = alist?.addInfo ?? {}
  return eventFor.some(id => (id === eventSchool ? schoolId === id : [...classlistKey, ...classtlistKey].includes(id)))
}

/** The day of an event, or the next one of a series. */
function nextDay({ eventStart, eventEnd = eventStart, eventReccur, eventDOW }: CalendarEvent): Day | undefined {
  if (!eventStart) return undefined
  if (!eventReccur) return dayOf(eventStart)
  const [days, from] = [weekdaysIn(eventDOW), [today(), dayOf(eventStart)].sort()[1]!]
  return eachDay(from, addDays(from, 6)).find(day => days.has(weekdayOf(day)) && isWithin(day, eventStart, eventEnd))
}

/**
 * Reminds everybody whom an event of the next days is for. Who has read a reminder is reminded again only when the event was
 * moved; if that is for later, the reminder goes until then.
 */
export function remindOf(store: Records, event: CalendarEvent) {
  const { _id: id, eventSchool: schoolId, eventTitle: sub, eventReccur, eventAllDay, eventStartTime } = event
  const day = nextDay(event)
  const tdate = day ? momentOn(day, eventAllDay ? '08:00' : eventStartTime) : undefined
  const isDue = event.eventType !== 'TimeTable' && !!day && day <= addDays(today(), ahead) && tdate! >= new Date()
  for (const role of store.find(RoleRecords, { schoolId })) {
    const _id = `${role.userId}-event-${id}`
    const known = store.get(Notices, _id)
    const isSame = Number(known?.data.post?.tdate) === Number(tdate)
    if (!isDue || !isFor(role, event)) {
      if (known && !isSame) store.remove(Notices, _id)
      continue
    }
    if (isSame && known?.data.post?.sub === sub) continue
    const lastDay = eventReccur ? day : (event.eventEnd ?? day)
    const when = [formatDay(day), eventStartTime].filter(Boolean).join(', ')
    store.put(Notices, {
      _id,
      userId: role.userId,
      schoolId,
      about: { cache: CalendarEvents.cache, id },
      courier: 'inAppMsgR',
      read: false,
      timestamp: new Date(),
      data: {
        post: {
          sub,
          msg: namingChildren(role, when, { classes: event.eventFor }),
          from: event.creationBy,
          cdate: new Date(),
          tdate,
          stdt: tdate,
          endt: momentOn(lastDay, eventAllDay ? '18:00' : event.eventEndTime),
        },
      },
    })
  }
}

export function daily(store: Records) {
  const soon = { $gte: dateOf(today()), $lte: dateOf(addDays(today(), ahead)) }
  const series = { eventReccur: true, eventEnd: { $gte: dateOf(today()) } }
  const events = store.find(CalendarEvents, { $or: [{ eventStart: soon }, series] })
  eachForItself(store, events, event => remindOf(store, event))
}
