/*
 * Holds the forms that add and edit a calendar event. Both take their schema, fields, class
 * choices and checks from useForm and differ in the classes offered, the start values and the way
 * of saving. Entered values go through eventProblem, and ask wants a confirmation when a newly set
 * day has passed.
 */
import { Pencil, Plus } from 'lucide-preact'
import { management } from '../../../contract/access.ts'
import type { Classyear as Class } from '../../../contract/classes/classyear.ts'
import { className } from '../../../contract/classes/names.ts'
import { dayOf, formatDay, today } from '../../../contract/days.ts'
import { type CalendarEvent, EventL, eventProblem } from '../../../contract/planning/events.ts'
import type { Selector } from '../../../contract/query.ts'
import { allowed, school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear, EventList } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import type { Values } from '../../kit/form/draft.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { posting } from '../posting.ts'

/**
 * eventSchool is not among the fields; AddEvent sets it through its start values.
 */
const fields = [
  'eventType',
  'eventTitle',
  'eventFor',
  'eventReccur',
  'eventAllDay',
  'eventDOW',
  'eventStartTime',
  'eventEndTime',
  'eventStart',
  'eventEnd',
  'eventColor',
  'eventURL',
] as const

const needed = { required: true }

/** What both forms are made of. An event can be for these classes, and perhaps for the whole school. */
function useForm(classes: Selector<Class>, wholeSchool: boolean) {
  // This subscription brings the classes searched below, which makes useForm a hook: call it at
  // the top of a component, on every render.
  useSubscription('classes1')
  const code = state.school!
  const choices = [
    ...(wholeSchool ? [{ value: code, label: school()?.schoolName ?? code }] : []),
    ...Classyear.find({ schoolID: code, ...classes }).map(aClass => ({
      value: aClass._id,
      label: `${className(aClass)} ${aClass.classDescription ?? ''}(${aClass._id})`,
    })),
  ]
  // The shared posting settings come first, so the keys named here win over them.
  return {
    ...posting,
    schema: EventL,
    fields,
    looks: {
      eventFor: { choices },
      eventDOW: needed,
      eventStartTime: needed,
      eventEndTime: needed,
      eventStart: needed,
      eventEnd: needed,
    },
    precheck: (entered: Values) => eventProblem(entered as CalendarEvent),
    ask,
  }
}

/** With last year's number a day is soon entered, and everybody told. */
function ask(event: Pick<CalendarEvent, 'eventStart' | 'eventEnd'>, before: CalendarEvent | undefined) {
  const passed = (['eventStart', 'eventEnd'] as const).flatMap(field => {
    const day = event[field]
    // A day counts only if it was changed and lies before today; today itself does not. Correcting
    // the title of an old event therefore asks nothing, as +day compares the dates by their time
    // value and not as objects.
    return day && +day !== +(before?.[field] ?? 0) && dayOf(day) < today() ? formatDay(day, 'D MMMM YYYY') : []
  })
  // The Set merges equal days: if today is 3 June 2026, an event entered for 5 June 2025 as both
  // start and end names that day once, while two different days are joined by 'to'.
  return passed.length > 0 && asking.sure(`In the past: ${[...new Set(passed)].join(' to ')}.`, 'Yes, it was then')
}

/** For the school and any of its classes, or for one class. */
export function AddEvent({ classId }: { classId?: string }) {
  // For one class the choices shrink to that class, without the school. Otherwise they are the
  // school and its classes whose status is true.
  const form = useForm({ status: true, ...(classId && { _id: classId }) }, !classId)
  return (
    <FormButton
      {...form}
      label={classId ? 'Add' : 'Add Event'}
      icon={Plus}
      title="Create Event"
      submit="Add Event"
      start={{
        eventSchool: state.school,
        eventFor: classId ? [classId] : undefined,
        eventReccur: false,
        eventAllDay: false,
        eventColor: '#ccccc9',
      }}
      save={event => call('loadeventsAutoform', event)}
    />
  )
}

export function EditEvent({ of }: { of: CalendarEvent }) {
  // No condition on status here, so a class that AddEvent would no longer offer still has its
  // label in an older event. The whole school is a choice only for management.
  const form = useForm({}, allowed(management))
  return (
    <FormButton
      {...form}
      label="Edit"
      icon={Pencil}
      look="soft"
      title="Update Event"
      submit="Update Event"
      record={of}
      save={change => EventList.update(of._id, change)}
    />
  )
}
