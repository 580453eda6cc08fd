import type { Classyear } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import { addDays, type Day, dateOf, dayOf, daysBetween, far } from '../days.ts'
import { day, hidden, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { isSameId } from '../ids.ts'
import { kind, type RecordOfKind, shaped } from '../kind.ts'
import { clockTime, written } from './events.ts'

export const EventT = record({
  eventSchool: required(text('School')),
  eventFor: required(text('Class')),
  eventStart: required(day('Valid from', far)),
  eventEnd: required(day('Valid to', far)),
  eventStartTime: required(clockTime('Start Time')),
  eventEndTime: required(clockTime('End Time')),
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
  /** Whether “NA” takes a lesson away. In older periods it only stands for a day of which they say nothing. */
  frees: yesNo('', hidden),
  /** Whether it takes the place also of what began on the same day, as the form says. What one list has is there side by side. */
  replaces: yesNo('', hidden),
  ...written,
})

/** One period of a class's week: the subject of each day and who teaches it. */
export const TimetablePeriods = kind('EventListT', {}, 'eventSchool', EventT)
export type TimetablePeriod = RecordOfKind<typeof TimetablePeriods>

/** The fields of a period's subject and teacher on each weekday, Monday first. `day` counts from 0 for Sunday. */
export const periodDays = [
  { day: 1, subject: 'eMonday', teacher: 'mTeacher' },
  { day: 2, subject: 'eTuesday', teacher: 'tTeacher' },
  { day: 3, subject: 'eWednesday', teacher: 'wTeacher' },
  { day: 4, subject: 'eThursday', teacher: 'thTeacher' },
  { day: 5, subject: 'eFriday', teacher: 'fTeacher' },
  { day: 6, subject: 'eSaturday', teacher: 'sTeacher' },
  { day: 0, subject: 'eSunday', teacher: 'sunTeacher' },
] as const

/** Whether a period's field names a subject or a teacher, and doesn't say that there is none. */
export const isGiven = (value: string | undefined): value is string =>
  !!value && value !== 'NA' && value !== 'Not Applicable'

export function periodProblem(period: RecordOf<typeof EventT>): Record<string, string> | undefined {
  if (daysBetween(period.eventStart, period.eventEnd) < 0) return { eventEnd: 'Valid to can’t be before Valid from' }
  if (period.eventEndTime <= period.eventStartTime) return { eventEndTime: 'End Time has to be after Start Time' }
}

/** A lesson of one weekday, and from when to when the class has it. */
export interface Lesson {
  of: TimetablePeriod
  day: number
  subject: string
  teacher: string | undefined
  from: Day
  to: Day
}

/**
 * What a class is taught. A period stays as it was entered: of those at one time, the ones that began last cover the others
 * for as long as they last. A day of which one says nothing shows what lies below, and "NA" says that there is no lesson.
 * Electives run side by side, so each covers only its own subject.
 */
export function lessonsOf(periods: readonly TimetablePeriod[], { subList = [] }: Pick<Classyear, 'subList'> = {}) {
  const electiveCalled = (name = '') =>
    subList.find(each => each.elective && [each.subject, each.subId].some(own => isSameId(own, name)))
  return periodDays.flatMap(({ day, subject, teacher }) => {
    const said = periods.filter(each => isGiven(each[subject]) || (each.frees && each[subject]))
    const covers = (one: TimetablePeriod, other: TimetablePeriod) => {
      const [own, covered] = [one, other].map(each => electiveCalled(each[subject]))
      const began = +one.eventStart - +other.eventStart
      const isLater = began > 0 || (!began && one.replaces && +one.creationDate! > +(other.creationDate ?? 0))
      return isLater && meet(one, other) && (!own || !covered || own === covered)
    }
    const daysOf = (of: TimetablePeriod) =>
      said.filter(other => covers(other, of)).reduce(without, [{ from: dayOf(of.eventStart), to: dayOf(of.eventEnd) }])
    return said.flatMap(of => {
      const name = of[subject]
      return isGiven(name)
        ? daysOf(of).map((days): Lesson => ({ ...days, of, day, subject: name, teacher: of[teacher] }))
        : []
    })
  })
}

export const meet = (one: TimetablePeriod, other: TimetablePeriod) =>
  one.eventStartTime < other.eventEndTime && other.eventStartTime < one.eventEndTime

const without = (days: Pick<Lesson, 'from' | 'to'>[], { eventStart, eventEnd }: TimetablePeriod) => {
  const [before, after] = [addDays(eventStart, -1), addDays(eventEnd, 1)]
  return days
    .flatMap(({ from, to }) => [
      { from, to: [before, to].sort()[0]! },
      { from: [after, from].sort()[1]!, to },
    ])
    .filter(({ from, to }) => from <= to)
}

/** A lesson as it stands in a teacher's week: when it is, and from when to when it holds. */
export const slotOf = ({ of, day, subject, from, to }: Lesson) => ({
  ...{ schoolId: of.eventSchool, classId: of.eventFor, subject, day },
  ...{ sDt: dateOf(from), eDt: dateOf(to), sTime: of.eventStartTime, eTime: of.eventEndTime },
})

/** One lesson of a teacher's week. The service makes them of the periods. */
export interface TeachingSlot extends Doc, ReturnType<typeof slotOf> {
  type: 'timetable'
  /** The id of the employee's record. */
  teacherId: string
}
export const TeachingSlots = kind('TeacherOther', { type: 'timetable' }, 'schoolId', shaped<TeachingSlot>())
