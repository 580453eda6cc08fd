/*
 * Lets signed-in people read planning records that concern them: events and periods through their
 * classes, slots and tasks through the employee they are.
 */
import { CalendarEvents, Tasks, TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import { rule } from '../core/rules.ts'

export const rules = [
  rule(CalendarEvents, {
    read: [
      {
        who: 'signedIn',
        // The school's own id among the addressees opens an event to whoever is signed in, without
        // a look at classes.
        if: ({ opensClass }, { eventFor, eventSchool }) => eventFor.some(id => id === eventSchool || opensClass(id)),
      },
    ],
  }),
  rule(TimetablePeriods, { read: [{ who: 'signedIn', if: ({ opensClass }, period) => opensClass(period.eventFor) }] }),
  rule(TeachingSlots, { read: [{ who: 'signedIn', if: ({ isEmployee }, slot) => isEmployee(slot.teacherId) }] }),
  rule(Tasks, {
    read: [
      {
        who: 'signedIn',
        if: ({ isEmployee }, { creationId, primaryId, teamIds = [], infoIds = [] }) =>
          [creationId, primaryId, ...teamIds, ...infoIds].some(isEmployee),
      },
    ],
  }),
]
