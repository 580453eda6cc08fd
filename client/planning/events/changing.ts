import { management, servesClass } from '../../../contract/access.ts'
import type { CalendarEvent } from '../../../contract/planning/events.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { allowed, usrRole } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'

/** An event that reaches beyond one's own classes is the management's. */
export const mayChange = ({ eventFor }: CalendarEvent) =>
  allowed(management) || eventFor.every(id => servesClass(usrRole.value, id))

/** Where it is changed. The page finds an event of a class that is over only with that class in its address. */
export const pageOf = ({ _id, eventFor, eventSchool }: CalendarEvent) =>
  linkTo('/eventmgmtone', { record: _id, class: state.class ?? eventFor.find(id => id !== eventSchool) })
