import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { Classyear, RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { isOverBy, staysOf, wasThereOn } from '../../../contract/classes/stays.ts'
import { type AnyDay, type Day, dateOf, dayOf, isWithin } from '../../../contract/days.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { absentIn, chosen } from './rollCalls.ts'
import { hasComeBy, hasGoneBy, type Way, waysOf } from './ways.ts'

/**
 * What a day of absence is, for reports, charts, diary and bus alike. The day's roll says who was away from school, called for
 * all of it or for each half; other roll calls say so only of a half for which it wasn't called. Where no roll of the day is called,
 * each lesson is its part of it. Who has come after the roll was late, and not absent all day. Nobody is absent from a class on a day on
 * which he wasn't in it, also where that was put right afterwards.
 */

const halves = ['First Half', 'Second Half'] as const
type Half = (typeof halves)[number]

export const isHalf = (lesson: string): lesson is Half => halves.some(half => half === lesson)
const partOf = (subject: string | undefined) => chosen(subject) || 'All Day'
export const isAllDay = ({ subject }: ClassAbsenceDay) => partOf(subject) === 'All Day'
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

/** When a mark was made. Whoever corrects the roll for somebody else leaves that as it is. */
export const madeAt = ({ takenAt }: ClassAbsenceDay, { at = takenAt }: Mark) => at

/** Tells whether a child that was absent from one of these roll calls was seen at school after that. */
function latecomers(store: Records, rollCalls: ClassAbsenceDay[]) {
  const keyOf = ({ classId, createdDt }: ClassAbsenceDay) => `${classId} ${+createdDt}`
  const lessons = groupBy(
    rollCalls.filter(({ subject }) => !isOfDay(subject)),
    keyOf,
  )
  const ways = new Map<string, Way[]>()
  return (roll: ClassAbsenceDay, mark: Mark) => {
    const [student, since] = [mark._id, madeAt(roll, mark)]
    const isSeenIn = (lesson: ClassAbsenceDay) =>
      lesson.marks.some(
        each => each._id === student && each.checked && madeAt(lesson, each) >= since && stands(store, each),
      )
    if (lessons.get(keyOf(roll))?.some(isSeenIn)) return true
    if (!ways.has(student)) ways.set(student, waysOf(store, student))
    const day = dayOf(roll.createdDt)
    return ways.get(student)!.some(way => way.isAtSchool !== undefined && way.day === day && way.at >= since)
  }
}

/** Whether a child was there before a mark that has fallen, by the last word that stands, if there is one. */
function wasThere(store: Records, rollCalls: ClassAbsenceDay[], roll: ClassAbsenceDay, mark: Mark) {
  const ofDay = rollCalls.filter(each => each.classId === roll.classId && +each.createdDt === +roll.createdDt)
  const called = ofDay.flatMap(each =>
    each.marks
      .filter(({ _id }) => _id === mark._id)
      .flatMap(own => (stands(store, own) ? { at: madeAt(each, own), isAtSchool: own.checked } : [])),
  )
  const ways = waysOf(store, mark._id, dayOf(roll.createdDt)).filter(way => way.isAtSchool !== undefined)
  const before = [...called, ...ways].filter(({ at }) => at < madeAt(roll, mark))
  return before.sort((one, other) => +one.at - +other.at).at(-1)?.isAtSchool
}

/** A roll call as it counts. */
export interface Counted extends ClassAbsenceDay {
  /** `isLate`: was away when it was called. */
  marks: (Mark & { isLate?: boolean })[]
}

/**
 * The roll calls as they count: with the marks of those who were in the class on that day, as the roll has it now, with latecomers as
 * present, and with whoever was marked by mistake as before that, where anybody had said so. They have to be all of their classes' on
 * these days.
 */
export function counting(store: Records, rollCalls: ClassAbsenceDay[]): Counted[] {
  const rolls = measure(
    groupBy(rollCalls, rollCall => rollCall.classId),
    ([rollCall]) => new Map(store.get(Classes, rollCall!.classId)?.studentList?.map(line => [line._id, line])),
  )
  const cameLater = latecomers(store, rollCalls)
  return rollCalls.map(rollCall => {
    const lines = rolls.get(rollCall.classId)!
    const marks = rollCall.marks
      .filter(mark => isOwn(store, lines.get(mark._id), rollCall.createdDt, rollCall.subject))
      .flatMap(mark => {
        if (stands(store, mark)) return mark
        // It may be counted again, for days of absence.
        const { goneBy: _gone, cameBy: _came, ...own } = mark
        const checked = wasThere(store, rollCalls, rollCall, mark)
        return checked === undefined ? [] : { ...own, checked }
      })
    if (!isAllDay(rollCall)) return { ...rollCall, marks }
    const isLate = (mark: Mark) => !mark.checked && cameLater(rollCall, mark)
    return { ...rollCall, marks: marks.map(mark => (isLate(mark) ? { ...mark, checked: true, isLate: true } : mark)) }
  })
}

/**
 * A mark that was made only because the child had gone home, or come, falls with the record of that, which may have been another
 * child's.
 */
export const stands = (store: Records, { goneBy, cameBy }: Mark) =>
  (!goneBy || hasGoneBy(store, goneBy)) && (!cameBy || hasComeBy(store, cameBy))

/** By day, how much of it each absentee has missed; 1 is all. The roll calls have to be all of their classes' on these days. */
export const absences = (store: Records, rollCalls: ClassAbsenceDay[]): Map<Day, Map<string, number>> =>
  measure(
    groupBy(counting(store, rollCalls), rollCall => dayOf(rollCall.createdDt)),
    ofDay => measure(marksOfAbsentees(ofDay), shareMissed),
  )

export const rollCallsOn = (store: Records, { _id: classId }: Classyear, day: AnyDay) =>
  store.find(AttendanceDays, { classId, createdDt: dateOf(dayOf(day)) })

/** What was called of a student, as it counts. */
export function rollCallsOf(store: Records, student: string) {
  const classes = store.find(Classes, { 'studentList._id': student })
  const all = classes.flatMap(({ _id: classId }) => store.find(AttendanceDays, { classId }))
  const own = all.map(each => ({ ...each, marks: each.marks.filter(mark => mark._id === student) }))
  return counting(store, own).filter(({ marks }) => marks.length)
}
