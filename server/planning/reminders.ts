import type { UsrRole } from '../../contract/accounts/user.ts'
import { addDays, dateOf, dayOf, formatDay, momentOn, today } from '../../contract/days.ts'
import { type CalendarEvent, CalendarEvents } from '../../contract/planning/events.ts'
import type { Records } from '../core/records/store.ts'
import { eachForItself } from '../setup/members/membership.ts'

/** The days before an event on which it is among the things to come. */
const ahead = 2

const isFor = ({ schoolId, alist }: UsrRole, { eventFor, eventSchool }: CalendarEvent) => {
  const { classlistKey = [], classtlistKey = [] } = alist?.addInfo ?? {}
  return eventFor.some(id => (id === eventSchool ? schoolId === id : [...classlistKey, ...classtlistKey].includes(id)))
}

/**
 * Reminds everybody whom an event of the next days is for. Who has read a reminder is reminded again only when the event was
 * moved.
 */
export function remindOf(store: Records, event: CalendarEvent) {
  const { _id: id, eventSchool: schoolId, eventTitle: sub, eventStart, eventEnd = eventStart, eventAllDay } = event
  if (!eventStart || event.eventType === 'TimeTable' || dayOf(eventStart) > addDays(today(), ahead)) return
  const tdate = momentOn(eventStart, eventAllDay ? '08:00' : event.eventStartTime)
  if (tdate < new Date()) return
  const endt = momentOn(eventEnd!, eventAllDay ? '18:00' : event.eventEndTime)
  const msg = [formatDay(eventStart), event.eventStartTime].filter(Boolean).join(', ')
  for (const role of store.find('UsrRole', { schoolId }).filter(each => isFor(each, event))) {
    const _id = `${role.userId}-event-${id}`
    const known = store.get('Notifications', _id)?.data.post
    if (known?.sub === sub && Number(known.tdate) === Number(tdate)) continue
    store.put('Notifications', {
      _id,
      userId: role.userId,
      schoolId,
      about: { cache: CalendarEvents.cache, id },
      courier: 'inAppMsgR',
      read: false,
      timestamp: new Date(),
      data: {
        post: { sub, msg, from: event.creationBy, cdate: new Date(), tdate, stdt: tdate, endt },
      },
    })
  }
}

export function daily(store: Records) {
  const soon = { $gte: dateOf(today()), $lte: dateOf(addDays(today(), ahead)) }
  eachForItself(store, store.find(CalendarEvents, { eventStart: soon }), event => remindOf(store, event))
}
