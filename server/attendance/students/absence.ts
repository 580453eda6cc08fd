import dayjs from 'dayjs'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { type Classyear, isOverBy, type StObj, wasThereOn } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { type AnyDay, type Day, dayOf, isWithin, weekdayOf } from '../../../contract/days.ts'
import { isSameId } from '../../../contract/ids.ts'
import { TimetablePeriods } from '../../../contract/planning/kinds.ts'
import { periodDays } from '../../../contract/planning/timetable.ts'
import { compare } from '../../../contract/query.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { absentIn, chosen, lessonNames } from './sheets.ts'

/**
 * What a day of absence is, for reports, charts, diary and bus alike. Nobody is absent from a class on a day on which he
 * wasn't in it, also where that was put right afterwards.
 */

const halves = ['First Half', 'Second Half']

/** Who came to one lesson was there on that day. Who came for a half of it, and wasn't there when the roll was called for the rest, missed the other. */
function missedOf(sheets: ClassAbsenceDay[], student: string) {
  const own = sheets.flatMap(({ subject, marks }) => {
    const mark = marks.find(each => each._id === student)
    return mark ? { lesson: chosen(subject) || 'All Day', came: mark.checked } : []
  })
  if (!own.some(({ came }) => came)) return 1
  const rolls = own.filter(({ lesson }) => lesson === 'All Day' || halves.includes(lesson))
  return rolls.some(({ lesson }) => halves.includes(lesson)) && rolls.some(({ came }) => !came) ? 0.5 : 0
}

/** Whether the class's marks of this day are the student's, whose line this is. */
function isOwn(store: Records, line: StObj | undefined, day: AnyDay) {
  if (!line) return false
  if (wasThereOn(day, line)) return true
  // The move was entered only after the roll was called there: that mark holds until the next class has called its own.
  const next = line.movedTo && isOverBy(line, day) ? store.get(Classes, line.movedTo) : undefined
  const there = next?.studentList?.find(each => each._id === line._id)
  const isMarked = (sheet: ClassAbsenceDay) => sheet.marks.some(mark => mark._id === line._id)
  return !!there?.enteredOn && isWithin(day, undefined, there.enteredOn) && !sheetsOn(store, next!, day).some(isMarked)
}

export const countsIn = (store: Records, classId: string | undefined, student: string, day: AnyDay) =>
  isOwn(
    store,
    store.get(Classes, classId)?.studentList?.find(line => line._id === student),
    day,
  )

/** The sheets with the marks of those who were in the class on that day, as the roll has it now. */
export function counting(store: Records, sheets: ClassAbsenceDay[]): ClassAbsenceDay[] {
  const rolls = measure(
    groupBy(sheets, sheet => sheet.classId),
    ([sheet]) => new Map(store.get(Classes, sheet!.classId)?.studentList?.map(line => [line._id, line])),
  )
  return sheets.map(sheet => {
    const lines = rolls.get(sheet.classId)!
    const marks = sheet.marks.filter(mark => isOwn(store, lines.get(mark._id), sheet.createdDt))
    return marks.length < sheet.marks.length ? { ...sheet, marks } : sheet
  })
}

/** How much of a day each absentee of a class missed, by all of its sheets of that day. */
function missedOn(sheets: ClassAbsenceDay[]) {
  const absent = new Set(sheets.flatMap(absentIn).map(mark => mark._id))
  return [...absent].map(id => [id, missedOf(sheets, id)] as const).filter(([, missed]) => missed)
}

/** By day, for each absentee: 1, or 0.5 for half of the day. The sheets have to be all of their classes' on these days. */
export const absences = (store: Records, sheets: ClassAbsenceDay[]): Map<Day, Map<string, number>> =>
  measure(
    groupBy(counting(store, sheets), sheet => dayOf(sheet.createdDt)),
    ofDay => new Map([...groupBy(ofDay, sheet => sheet.classId).values()].flatMap(missedOn)),
  )

export const sheetsOn = (store: Records, { _id: classId }: Classyear, day: AnyDay) =>
  store.find(AttendanceDays, { classId }).filter(sheet => dayOf(sheet.createdDt) === dayOf(day))

/** Those who weren't there at all. */
export function absentOn(store: Records, aClass: Classyear, day: AnyDay): Set<string> {
  const [missed = []] = absences(store, sheetsOn(store, aClass, day)).values()
  return new Set([...missed].flatMap(([student, share]) => (share === 1 ? student : [])))
}

/** Who is missing by all sheets of a class and day, and how much of it: who comes at noon isn't, who doesn't come back then is. */
export function missingBy(store: Records, sheets: ClassAbsenceDay[]): Map<string, number> {
  const [missed = []] = absences(store, sheets).values()
  const gone = new Set(
    sheets.filter(sheet => sheet.subject === 'Second Half').flatMap(sheet => absentIn(sheet).map(mark => mark._id)),
  )
  return new Map([...missed].filter(([student, share]) => share === 1 || gone.has(student)))
}

/** Whether a student wasn't at school at all on that day. */
export const wasAway = (store: Records, student: string, day: AnyDay) =>
  store
    .find(Classes, { typeOfClass: 'Main', 'studentList._id': student })
    .some(aClass => absentOn(store, aClass, day).has(student))

/** A student's days of absence. Who skips a club was at school. */
export function absencesOf(store: Records, student: string): Map<Day, number> {
  const classes = store.find(Classes, { typeOfClass: 'Main', 'studentList._id': student })
  const sheets = classes.flatMap(({ _id: classId }) => store.find(AttendanceDays, { classId }))
  const own = [...absences(store, sheets)].map(([day, missed]) => [day, missed.get(student) ?? 0] as const)
  return new Map(own.filter(([, missed]) => missed))
}

/** Whether each student of a class came to the latest lesson of that day, whenever its attendance was recorded. */
export function presentLast(store: Records, aClass: Classyear, day: AnyDay): Map<string, boolean> {
  const hourOf = hoursOn(store, aClass, day)
  const sheets = sheetsOn(store, aClass, day).map(sheet => ({ sheet, hour: hourOf(sheet) }))
  sheets.sort((one, other) => compare(one.hour, other.hour))
  return new Map(sheets.flatMap(({ sheet }) => sheet.marks.map(mark => [mark._id, mark.checked])))
}

/** When a lesson begins: by the timetable, or else when its attendance was taken at first. */
function hoursOn(store: Records, aClass: Classyear, day: AnyDay) {
  const { subject } = periodDays.find(each => each.day === weekdayOf(day))!
  const periods = store
    .find(TimetablePeriods, { eventFor: aClass._id }, { sort: { eventStartTime: 1 } })
    .filter(period => isWithin(day, period.eventStart, period.eventEnd))
  const nameOf = lessonNames(store)
  return ({ subject: lesson, firstTakenAt, takenAt }: ClassAbsenceDay) => {
    if (lesson === 'Second Half') return '12:00'
    const name = nameOf(lesson, aClass)
    if (['All Day', 'First Half'].includes(name)) return '00:00'
    const period = periods.find(each => isSameId(each[subject], name))
    return period?.eventStartTime ?? dayjs(firstTakenAt ?? takenAt).format('HH:mm')
  }
}
