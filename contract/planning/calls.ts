import {
  answers,
  classId,
  day,
  either,
  employeeId,
  form,
  id,
  listOf,
  method,
  moment,
  oneOf,
  optional,
  publication,
  school,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import type { EventCard } from './cards.ts'
import { EventL } from './events.ts'
import { type PlanRow, progresses } from './plans.ts'

/** An empty one sets no bound. */
const bound = either(day, oneOf(''))
/** The class, and from when to when the weeks and the months of its plans begin. */
const planWindow = [classId, moment, moment, moment, moment] as const

export const methods = {
  loadeventsAutoform: method([form(EventL)]),
  /** Nothing where the asker has no such card to read. */
  getevent: method([id], answers<EventCard | undefined>()),

  /** These two are told how the plan stood on the screen, and make it the opposite of that. */
  planStatusChg: method([id, school, optional(oneOf('notStarted', 'final'))]),
  planShareChg: method([id, school, optional(yesNo)]),
  planProgressChg: method([id, school, oneOf(...progresses.map(each => each.value)), was]),
  planDelete: method([id, school]),
  /** Plans whose week or month has a day in the period. */
  repTabularClassPlanData: method([school, optional(classId), bound, bound], answers<{ rlist: PlanRow[] }>()),
  repTabularSklClassPlanData: method([school, bound, bound], answers<{ rlist: PlanRow[] }>()),
}

export const publications = {
  /**
   * What the calendars show: events of the asker's school and of these classes, the periods of the classes, messages with
   * a day or a term, and the asker's own lessons.
   */
  eventsAll: publication([either(classId, listOf(classId))]),
  /** The online meetings of a class that are not over. */
  eventsAllMeet: publication([classId]),
  /** Events that are not over, for those who keep them: of one class, or all. */
  eventsub: publication([optional(classId)]),
  timetable: publication([classId]),

  /** One card with its gallery. */
  schoolsotherevent: publication([school, id]),
  /** The tiles of the events, of the families' handbook and of the staff's. */
  schoolothereventlist: publication([]),
  schoolotheronboardinglist: publication([]),
  schoolempotheronboardinglist: publication([]),

  planTeacher: publication([employeeId]),
  /** The plans that are shared with a class, and all of its plans. */
  planStudent: publication(planWindow),
  planClass: publication(planWindow),

  /** Tasks in which the asker has a part: all, those that are not over, and one. */
  todolist: publication([school, optional(unheeded)]),
  todolistdash: publication([school, unheeded, unheeded]),
  todoone: publication([id]),
}
