/*
 * Decides who may read and write the events of the calendar, and gathers what a person's calendar
 * shows. A save passes the rules in turn: rights, checks, the stamp of its creator, then the
 * messages and reminders that follow from it. The creator matters later, because the link of a
 * meeting is withheld from families once that employee has left. The publications pick by class
 * and date, and the rules decide on each event.
 */
import { canAccessClass, management, may, staff as staffRoles } from '../../contract/access.ts'
import { Accounts } from '../../contract/accounts/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { dateOf, momentOn, todayAnywhere } from '../../contract/days.ts'
import { concerning } from '../../contract/messages/addressees.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { type CalendarEvent, eventProblem, meetingTypes } from '../../contract/planning/events.ts'
import { CalendarEvents, TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { holdersOf, notify, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, refuseFor, signedIn, staff, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { insert } from '../core/rights/writes.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { isFormerFamily } from '../messages/past.ts'
import { remindOf, tellOfChange } from './reminders.ts'

/**
 * Worked out anew at each call, as the day moves on while the server runs. It takes the earliest
 * date that is today anywhere, so an event isn't dropped while its last day still lasts somewhere.
 */
const notOver = () => ({ eventEnd: { $gte: dateOf(todayAnywhere().earliest) } })

/**
 * The employee who has left the school, where a meeting leads into that one's online room. Only the staff finds the way there then;
 * who saves it takes it over.
 */
function forsakenBy(store: Records, { eventType, eventURL, eventSchool, creationId }: CalendarEvent) {
  // An event that is no meeting, or has no link, has no room to lose and gives undefined.
  const worked = eventURL && meetingTypes.includes(eventType) ? store.get(Accounts, creationId)?.worked : undefined
  // An employee's record is found by school and number, as in "GRN-E7". A creator who works at
  // another school isn't looked at.
  const employee = worked?.schoolId === eventSchool ? `${eventSchool}-${worked.employeeId}` : undefined
  // An employee whose record was deleted counts as gone too, since there is no status to find.
  return store.get(Employees, employee)?.status ? undefined : employee
}

/** Tells those who can give such events another link. */
export function tellOfRooms(store: Records, { _id: employee, schoolID: schoolId = '', teacherName }: Teacher) {
  // The employee's status must be off before this runs, or no event counts as forsaken. Comparing
  // with this one employee keeps rooms of those who left earlier from being told again.
  const toCome = store.find(CalendarEvents, { eventSchool: schoolId, ...notOver() })
  for (const { _id: id, eventTitle, eventFor } of toCome.filter(event => forsakenBy(store, event) === employee))
    notify(store, [...holdersOf(store, schoolId, ['admin']), ...eventFor.flatMap(cls => staffOf(store, cls))], {
      schoolId,
      text: `${teacherName} has left the school. Families no longer see the link of “${eventTitle}”, which is hers or his, until somebody else saves it.`,
      opens: { page: 'event', record: id },
      about: { cache: CalendarEvents.cache, id },
    })
}

/**
 * Staff may read an event if one of its classes is theirs, but write it only if all are. A teacher
 * of 5-A alone reads an event for 5-A and 6-B and can't change it.
 */
export const rules = [
  rule(CalendarEvents, {
    read: [
      { who: management },
      { who: staffRoles, if: ({ opensClass }, { eventFor }) => eventFor.some(id => opensClass(id, 'staff')) },
      {
        who: 'signedIn',
        // The school's own id among the addressees means everybody there, except families whose
        // children have all left. Any other id is a class that the reader must have access to.
        if: (context, event) =>
          event.eventFor.some(id => (id === event.eventSchool ? !isFormerFamily(context) : context.opensClass(id))),
      },
    ],
    derived: {
      // The link stays stored and is left out only for the reader, so it shows again once the
      // event has a new creator.
      eventURL: (context, event) =>
        context.is(staffRoles) || !forsakenBy(context.everything, event) ? event.eventURL : undefined,
    },
    write: [
      { who: management },
      { who: staffRoles, if: ({ opensClass }, { eventFor }) => eventFor.every(id => opensClass(id, 'staff')) },
    ],
    unique: 'eventID',
    fixed: ['creationId', 'creationBy', 'creationDate'],
    // Classes that the event already had pass without a lookup, so it can still be saved after one
    // was deleted. Only an added id must exist.
    check({ store }, event, before) {
      if (!event.eventFor.length) throw wrong('Event For(School/Class) is missing')
      const known = [event.eventSchool, ...(before?.eventFor ?? [])]
      const unknown = event.eventFor.find(id => !known.includes(id) && !store.get(Classes, id))
      if (unknown) throw wrong(`There is no class ${unknown}.`)
      refuseFor(eventProblem(event))
    },
    // An event keeps its creator through later saves, unless that one has left: then whoever saves
    // it becomes the creator. It is judged by the state before, so saving it unchanged is enough.
    stamp: (context, _, before) => (before && !forsakenBy(context.everything, before) ? {} : created(context)),
    // A new event has no state before and only sets reminders; a removed one has no state after
    // and is only told of.
    follow({ everything }, event, before) {
      if (before) tellOfChange(everything, event, before)
      if (event) remindOf(everything, event)
    },
  }),
]

/**
 * Goes through the same rules as a direct insert, so a teacher can't reach the whole school this
 * way either.
 */
export const methods: Handlers = {
  loadeventsAutoform: staff((context, event) => void insert(context, CalendarEvents, event)),
}

export const publications: Publishers = {
  eventsAll: signedIn(({ asker }, targets) => {
    const { role, roles } = asker
    if (!role) return []
    // One id or a list may come. Classes that the asker has no access to are dropped, and the rest
    // are still served.
    const classes = [targets].flat().filter(id => may(roles, management) || canAccessClass(role, id))
    const { earliest } = todayAnywhere()
    const isAhead = { $or: [{ targetDate: { $gte: dateOf(earliest) } }, { validTo: { $gte: momentOn(earliest) } }] }
    // Whoever isn't an employee has no class list here, and an empty list matches no lessons.
    const { empIdf = '', classtlistKey = [] } = role.alist?.addInfo ?? {}
    return [
      records(CalendarEvents, { eventFor: { $in: [role.schoolId, ...classes] } }),
      records(TimetablePeriods, { eventFor: { $in: classes } }),
      // Which of their lessons run side by side.
      records(Classes, { _id: { $in: classes } }),
      records(PublishedMessages, { $and: [concerning(role), { parent: null }, isAhead] }),
      // Who has left a class no longer has its lessons, though its timetable may still name them.
      records(TeachingSlots, { teacherId: empIdf, classId: { $in: classtlistKey } }),
    ]
  }),

  eventsAllMeet: signedIn(({ classOf }, classId) => [
    records(CalendarEvents, { eventFor: classOf(classId)._id, eventType: { $in: meetingTypes }, ...notOver() }),
  ]),

  eventsub: staff(({ classOf, school }, classId) => [
    records(CalendarEvents, {
      ...(classId ? { eventFor: classOf(classId, 'staff')._id } : { eventSchool: school()._id }),
      ...notOver(),
    }),
  ]),
}
