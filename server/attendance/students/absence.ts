import type { AbsenceNote } from '../../../contract/attendance/absenceNotes.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { type Classyear, isOverBy, type RollLine, staysOf, wasThereOn } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { type AnyDay, type Day, dateOf, dayOf, isWithin } from '../../../contract/days.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { absentIn, chosen } from './rollCalls.ts'

/**
 * What a day of absence is, for reports, charts, diary and bus alike. The day's roll says who was away from school, called for
 * all of it or for each half; other roll calls say so only of a half for which it wasn't called. Where no roll of the day is called,
 * each lesson is its part of it. Nobody is absent from a class on a day on which he wasn't in it, also where that was put right
 * afterwards.
 */

const halves = ['First Half', 'Second Half'] as const
type Half = (typeof halves)[number]

export const isHalf = (lesson: string): lesson is Half => halves.some(half => half === lesson)
const partOf = (subject: string | undefined) => chosen(subject) || 'All Day'
/** Whether a roll is called for all of the day or half of it, and not for one lesson. */
export const isOfDay = (subject: string) => ['All Day', ...halves].includes(partOf(subject))

interface Marked {
  checked: boolean
  lesson: string
}

/** All marks of those who are absent from any of the day's roll calls. */
function marksOfAbsentees(rollCalls: ClassAbsenceDay[]): Map<string, Marked[]> {
  const absent = new Set(rollCalls.flatMap(absentIn).map(mark => mark._id))
  const marks = rollCalls.flatMap(({ subject, marks }) =>
    marks.flatMap(({ _id, checked }) => (absent.has(_id) ? { _id, checked, lesson: partOf(subject) } : [])),
  )
  return groupBy(marks, mark => mark._id)
}

const halvesMissed = (own: Marked[]) =>
  halves.filter(half => {
    const roll = [half, 'All Day'].find(name => own.some(({ lesson }) => lesson === name))
    // Whoever was seen in one class was at school, whatever another says.
    return !own.some(({ lesson, checked }) => checked && (!roll || lesson === roll))
  })

/** Of each absentee, the halves of the day on which it wasn't at school, by all roll calls of that day. */
export const missedOn = (rollCalls: ClassAbsenceDay[]): Map<string, Half[]> =>
  new Map([...measure(marksOfAbsentees(rollCalls), halvesMissed)].filter(([, missed]) => missed.length))

const shareMissed = (own: Marked[]) =>
  own.some(({ lesson }) => isOfDay(lesson))
    ? halvesMissed(own).length / halves.length
    : own.filter(({ checked }) => !checked).length / own.length

/** Whether what the class has called on this day is the student's, whose line this is. */
function isOwn(store: Records, line: RollLine | undefined, day: AnyDay, subject: string | undefined) {
  if (!line) return false
  if (wasThereOn(day, line)) return true
  // The child still came here when the move was entered: that mark holds until the next class has called the same.
  const stay = staysOf(line).find(
    each => isOverBy(each, day) && each.cameUntil && isWithin(day, undefined, each.cameUntil),
  )
  const next = store.get(Classes, stay?.movedTo)
  const isMarked = ({ subject: called, marks }: ClassAbsenceDay) =>
    partOf(called) === partOf(subject) && marks.some(mark => mark._id === line._id)
  return !!next && !rollCallsOn(store, next, day).some(isMarked)
}

export const countsIn = (store: Records, { classId, studentID, targetDate, abs }: AbsenceNote) =>
  isOwn(
    store,
    store.get(Classes, classId)?.studentList?.find(line => line._id === studentID),
    targetDate!,
    abs?.subject,
  )

/** The roll calls with the marks of those who were in the class on that day, as the roll has it now. */
export function counting(store: Records, rollCalls: ClassAbsenceDay[]): ClassAbsenceDay[] {
  const rolls = measure(
    groupBy(rollCalls, rollCall => rollCall.classId),
    ([rollCall]) => new Map(store.get(Classes, rollCall!.classId)?.studentList?.map(line => [line._id, line])),
  )
  return rollCalls.map(rollCall => {
    const lines = rolls.get(rollCall.classId)!
    const marks = rollCall.marks.filter(mark => isOwn(store, lines.get(mark._id), rollCall.createdDt, rollCall.subject))
    return marks.length < rollCall.marks.length ? { ...rollCall, marks } : rollCall
  })
}

/** By day, how much of it each absentee has missed; 1 is all. The roll calls have to be all of their classes' on these days. */
export const absences = (store: Records, rollCalls: ClassAbsenceDay[]): Map<Day, Map<string, number>> =>
  measure(
    groupBy(counting(store, rollCalls), rollCall => dayOf(rollCall.createdDt)),
    ofDay => measure(marksOfAbsentees(ofDay), shareMissed),
  )

export const rollCallsOn = (store: Records, { _id: classId }: Classyear, day: AnyDay) =>
  store.find(AttendanceDays, { classId, createdDt: dateOf(dayOf(day)) })

/** A student's days of absence. Who skips a club was at school. */
export function absencesOf(store: Records, student: string): Map<Day, number> {
  const classes = store.find(Classes, { typeOfClass: 'Main', 'studentList._id': student })
  const rollCalls = classes.flatMap(({ _id: classId }) => store.find(AttendanceDays, { classId }))
  const own = [...absences(store, rollCalls)].map(([day, missed]) => [day, missed.get(student) ?? 0] as const)
  return new Map(own.filter(([, missed]) => missed))
}
