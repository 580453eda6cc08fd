import type { Doc } from '../collections.ts'
import type { CalendarDate } from '../days.ts'
import { colour, day, hidden, list, moment, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'

const written = {
  creationId: text('', hidden),
  creationDate: moment('', hidden),
  creationBy: text('', hidden),
}

export const EventL = record({
  eventType: required(
    text('Event Type', {
      input: 'select',
      choices: ['Holiday', 'Others', { value: 'VC', label: 'Online Video Conf' }, 'Meeting'],
    }),
  ),
  eventSchool: required(text('Event For School')),
  /** The school code, class ids, or both. */
  eventFor: required(list(text(), 'Event For(School/Class)')),
  eventTitle: required(text('Event Title')),
  eventReccur: required(yesNo('Recurring Event', { input: 'radio' })),
  eventDOW: text('Recurring Event Days(Separate days by comma 0 is Sunday)'),
  eventAllDay: required(yesNo('All Day Event', { input: 'radio' })),
  eventStartTime: text('Event Start Time'),
  eventEndTime: text('Event End Time'),
  eventStart: day('Event Start Date'),
  eventEnd: day('Event End Date'),
  eventColor: colour('Event Color'),
  eventURL: text('Event URL'),
  ...written,
  eventID: text('', hidden),
})

/** An event of the school's calendar or of classes. */
export const CalendarEvents = kind('EventList', {}, 'eventSchool', EventL)
export type CalendarEvent = RecordOfKind<typeof CalendarEvents>

export const EventT = record({
  eventSchool: required(text('School')),
  eventFor: required(text('Class')),
  eventStart: required(day('Valid from')),
  eventEnd: required(day('Valid to')),
  eventStartTime: required(text('Start Time')),
  eventEndTime: required(text('End Time')),
  eMonday: text('Monday'),
  mTeacher: text('Teacher'),
  eTuesday: text('Tuesday'),
  tTeacher: text('Teacher'),
  eWednesday: text('Wednesday'),
  wTeacher: text('Teacher'),
  eThursday: text('Thursday'),
  thTeacher: text('Teacher'),
  eFriday: text('Friday'),
  fTeacher: text('Teacher'),
  eSaturday: text('Saturday'),
  sTeacher: text('Teacher'),
  eSunday: text('Sunday'),
  sunTeacher: text('Teacher'),
  ...written,
})

/** One period of a class's week: the subject of each day and who teaches it. */
export const TimetablePeriods = kind('EventListT', {}, 'eventSchool', EventT)
export type TimetablePeriod = RecordOfKind<typeof TimetablePeriods>

/** One lesson of a teacher's week. */
export interface TeachingSlot extends Doc {
  type: 'timetable'
  schoolId: string
  /** The id of the employee's record. */
  teacherId: string
  classId: string
  subject: string
  /** 0 is Sunday. */
  day: number
  /** From when to when it holds, and its times: "08:20". */
  sDt: CalendarDate
  eDt: CalendarDate
  sTime: string
  eTime: string
}
export const TeachingSlots = kind('TeacherOther', { type: 'timetable' }, 'schoolId', shaped<TeachingSlot>())
