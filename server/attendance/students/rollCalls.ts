import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { takersOf } from '../../../contract/classes/electives.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { subjectNames } from '../../../contract/classes/names.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { type AnyDay, isWithin, momentOn, weekdayOf } from '../../../contract/days.ts'
import { isSameId } from '../../../contract/ids.ts'
import { subjectCalled } from '../../../contract/people/names.ts'
import { TimetablePeriods } from '../../../contract/planning/kinds.ts'
import { lessonsOf } from '../../../contract/planning/timetable.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import type { Records } from '../../core/records/records.ts'
import type { Context } from '../../core/rights/access.ts'

/** What taking attendance, its history and the reports all go by. A roll call is one attendance taken. */

/** The class, for who works with it and for the office. Refuses others. */
export const classAtWork = ({ is, store, classOf }: Context, classId: string) =>
  (is(studentOffice) && store.get(Classes, classId)) || classOf(classId, 'staff')

export const absentIn = (rollCall: ClassAbsenceDay): Mark[] => rollCall.marks.filter(mark => !mark.checked)

/** The school's absences are those from its main classes: who skips a club was at school. */
export function mainRollCalls(store: Records, schoolID: string) {
  const classes = store.find(Classes, { schoolID, typeOfClass: 'Main' })
  return classes.flatMap(aClass => store.find(AttendanceDays, { classId: aClass._id }))
}

/** "None" is what a roll call says where nothing was chosen. */
export const chosen = (choice = 'None') => (choice === 'None' ? '' : choice)

/**
 * Gives a lesson one name, however it was chosen: the office puts the code before a subject and the class doesn't, and
 * choosing nothing means the whole day.
 */
export function lessonNames(store: Records) {
  const subjects = new Map(store.find(Subjects).map(each => [`${each.code} ${subjectCalled(each)}`, each]))
  return (choice: string, aClass: Classyear | undefined) => {
    const subject = subjects.get(choice)
    if (!subject) return chosen(choice) || 'All Day'
    return subjectNames(aClass?.subList).get(subject.code) ?? subjectCalled(subject)
  }
}

function subjectOf({ subList }: Classyear, lesson: string) {
  const names = subjectNames(subList)
  return subList?.find(each => names.get(each.subId) === lesson)
}

/**
 * Tells of what moment a mark is, by when it was made: afterwards it is still about the lesson, and where a subject comes twice, about
 * the last that had begun. What the timetable doesn't have is of when it was said.
 */
export function lessonTimes(store: Records, { classId, createdDt: day }: ClassAbsenceDay, lesson: string) {
  const aClass = store.get(Classes, classId)
  const own = aClass && subjectOf(aClass, lesson)
  const lessons = lessonsOf(own ? store.find(TimetablePeriods, { eventFor: classId }) : [], aClass)
    .filter(({ day: weekday, from, to }) => weekday === weekdayOf(day) && isWithin(day, from, to))
    .filter(({ subject }) => [own?.subject, own?.subId].some(name => isSameId(name, subject)))
    .map(({ of }) => [+momentOn(day, of.eventStartTime), +momentOn(day, of.eventEndTime)] as const)
  return (made: Date) => {
    const ends = lessons.flatMap(([start, end]) => (start <= +made ? end : []))
    return ends.length ? Math.min(+made, Math.max(...ends)) : +made
  }
}

/** Who is to come to the lesson on that day, in the order of the roll. */
export function expectedIn(store: Records, aClass: Classyear, day: AnyDay, choice: string) {
  const takes = takersOf(aClass, subjectOf(aClass, lessonNames(store)(choice, aClass))?.subId)
  const expected = presentOn(aClass, day).filter(line => takes(line, day))
  return expected.sort((a, b) => Number(a.rollNo ?? 999) - Number(b.rollNo ?? 999))
}
