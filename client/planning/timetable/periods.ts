/*
 * Supplies the timetable pages with the periods of the class in context and with the settings of
 * the form for a period. Both follow `state.class`, so they must be called while rendering, when
 * the class is the one on the page.
 */
import { servingIn } from '../../../contract/classes/stays.ts'
import { weekdayNames } from '../../../contract/planning/events.ts'
import { EventT, periodDays, periodProblem } from '../../../contract/planning/timetable.ts'
import { state } from '../../core/person/state.ts'
import { useClass } from '../../core/school/classInContext.ts'
import { Classyear, EventListT } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import type { FormLook } from '../../kit/form/shown.ts'
import { posting } from '../posting.ts'

/** The class in context with its periods, in the order of the day. */
export function useTimetable() {
  const classId = state.class
  const { asked: record, of, heading } = useClass()
  const asked = [useSubscription('timetable', classId), record]
  // Periods that begin at the same time stand together, ordered by their first day.
  const periods = EventListT.find({ eventFor: classId }, { sort: { eventStartTime: 1, eventStart: 1 } })
  return { asked, periods, of, heading }
}

/** What the forms of a period are made of. `days` says what its days mean there. */
export function periodForm(days: string) {
  const serving = servingIn(Classyear.findOne(state.class))
  // The map leaves one choice per teacher: if t1 serves twice, it appears once, under the name
  // that came last.
  const teachers = new Map(serving.map(each => [each.teacherID, each.teacherName]))
  const choices = ['Not Applicable', ...[...teachers].map(([value, label]) => ({ value, label: label ?? value }))]
  const looks: Record<string, FormLook> = { eventEnd: { hint: days } }
  for (const { subject, teacher } of periodDays) {
    looks[subject] = { label: 'Subject' }
    looks[teacher] = { input: 'select', choices }
  }
  // The dates and times form the first group; each weekday then has a group of its own with its
  // subject and teacher.
  const fields = {
    '': ['eventStart', 'eventEnd', 'eventStartTime', 'eventEndTime'] as const,
    ...Object.fromEntries(periodDays.map(({ day, subject, teacher }) => [weekdayNames[day]!, [subject, teacher]])),
  }
  return { ...posting, schema: EventT, fields, looks, refuse: periodProblem }
}
