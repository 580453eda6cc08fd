import dayjs from 'dayjs'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { type AnyDay, type Day, dayOf, isWithin, weekdayOf } from '../../../contract/days.ts'
import { isSameId } from '../../../contract/ids.ts'
import { periodDays, TimetablePeriods } from '../../../contract/planning/timetable.ts'
import { compare } from '../../../contract/query.ts'
import { type Classyear, wasThereOn } from '../../../contract/setup/classyear.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/store.ts'
import { lessonNames } from './sheets.ts'

/**
 * What a day of absence is, for reports, charts, diary and bus alike. Nobody is absent from a class on a day on which he
 * wasn't in it, also where that was put right afterwards.
 */

const halves = ['First Half', 'Second Half']

/** Who came to one lesson was there on that day. Who came for a half of it missed the other. */
function missedOf(sheets: ClassAbsenceDay[], student: string) {
  const own = sheets.filter(sheet => sheet.marks.some(mark => mark._id === student))
  const came = own.some(sheet => sheet.marks.some(mark => mark._id === student && mark.checked))
  if (!came) return 1
  return own.some(sheet => halves.includes(sheet.subject)) ? 0.5 : 0
}

export const wasIn = (store: Records, classId: string | undefined, student: string, day: AnyDay) =>
  !!store.get('Classyear', classId)?.studentList?.some(line => line._id === student && wasThereOn(day, line))

/** How much of a day each absentee of a class missed, by all of its sheets of that day. */
function missedOn(of: Classyear | undefined, day: AnyDay, sheets: ClassAbsenceDay[]) {
  const unticked = new Set(sheets.flatMap(sheet => sheet.marks.flatMap(mark => (mark.checked ? [] : mark._id))))
  const absent = of?.studentList?.filter(line => unticked.has(line._id!) && wasThereOn(day, line)) ?? []
  return absent.map(({ _id = '' }) => [_id, missedOf(sheets, _id)] as const).filter(([, missed]) => missed)
}

/** By day, for each absentee: 1, or 0.5 for half of the day. The sheets have to be all of their classes' on these days. */
export const absences = (store: Records, sheets: ClassAbsenceDay[]): Map<Day, Map<string, number>> =>
  measure(
    groupBy(sheets, sheet => dayOf(sheet.createdDt)),
    ofDay => {
      const classes = groupBy(ofDay, sheet => sheet.classId)
      return new Map([...classes].flatMap(([id, own]) => missedOn(store.get('Classyear', id), own[0]!.createdDt, own)))
    },
  )

const sheetsOn = (store: Records, { _id: classId }: Classyear, day: AnyDay) =>
  store.find(AttendanceDays, { classId }).filter(sheet => dayOf(sheet.createdDt) === dayOf(day))

/** Those of a class who weren't there at all on that day. */
export function absentOn(store: Records, of: Classyear, day: AnyDay): Set<string> {
  const missed = absences(store, sheetsOn(store, of, day)).get(dayOf(day)) ?? []
  return new Set([...missed].flatMap(([student, share]) => (share === 1 ? student : [])))
}

/** Whether a student wasn't at school at all on that day. */
export const wasAway = (store: Records, student: string, day: AnyDay) =>
  store
    .find('Classyear', { typeOfClass: 'Main', 'studentList._id': student })
    .some(of => absentOn(store, of, day).has(student))

/** A student's days of absence. Who skips a club was at school. */
export function absencesOf(store: Records, student: string): Map<Day, number> {
  const classes = store.find('Classyear', { typeOfClass: 'Main', 'studentList._id': student })
  const sheets = classes.flatMap(({ _id: classId }) => store.find(AttendanceDays, { classId }))
  const own = [...absences(store, sheets)].map(([day, missed]) => [day, missed.get(student) ?? 0] as const)
  return new Map(own.filter(([, missed]) => missed))
}

/** Whether each student of a class came to the latest lesson of that day, whenever its attendance was recorded. */
export function presentLast(store: Records, of: Classyear, day: AnyDay): Map<string, boolean> {
  const hourOf = hoursOn(store, of, day)
  const sheets = sheetsOn(store, of, day).map(sheet => ({ sheet, hour: hourOf(sheet) }))
  sheets.sort((one, other) => compare(one.hour, other.hour))
  return new Map(sheets.flatMap(({ sheet }) => sheet.marks.map(mark => [mark._id, mark.checked])))
}

/** When a lesson begins: by the timetable, or else when its attendance was taken at first. */
function hoursOn(store: Records, of: Classyear, day: AnyDay) {
  const { subject } = periodDays.find(each => each.day === weekdayOf(day))!
  const periods = store
    .find(TimetablePeriods, { eventFor: of._id }, { sort: { eventStartTime: 1 } })
    .filter(period => isWithin(day, period.eventStart, period.eventEnd))
  const nameOf = lessonNames(store)
  return ({ subject: lesson, firstTakenAt, takenAt }: ClassAbsenceDay) => {
    if (lesson === 'Second Half') return '12:00'
    const name = nameOf(lesson, of)
    if (['All Day', 'First Half'].includes(name)) return '00:00'
    const period = periods.find(each => isSameId(each[subject], name))
    return period?.eventStartTime ?? dayjs(firstTakenAt ?? takenAt).format('HH:mm')
  }
}
