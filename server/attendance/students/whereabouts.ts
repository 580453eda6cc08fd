import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { type AnyDay, type Day, dateOf, dayOf, today } from '../../../contract/days.ts'
import type { Records } from '../../core/records/records.ts'
import { type Counted, counting, isOfDay, madeAt, missedOn, rollCallsOn, stands } from './absence.ts'
import { isExcused, isMain } from './leaveDays.ts'
import { absentIn, lessonNames, lessonTimes } from './rollCalls.ts'
import { type Way, waysOf } from './ways.ts'

/**
 * Where a child is on a day: roll calls say it, and whoever has seen it come or go, in class, at a bus or at the gate. The latest word
 * holds.
 */

interface Word {
  isAtSchool: boolean
  saidAt: number
  /** Of what moment it was said. */
  moment: number
  /** All of the day, half of it or a lesson, where a roll call says it. */
  lesson?: string
  /** The family has said so, or was there. */
  isNotified: boolean
  takenBy?: string
  /** The record by which it had gone home, or come. */
  goneBy?: string
  cameBy?: string | undefined
  /** It was away when this was called. */
  isLate?: boolean | undefined
}

/**
 * The last word on a child, where anybody has said one. Of a missing child, `lesson` is that from which it has been since; one that went
 * home is missing from none.
 */
export interface Whereabouts extends Partial<Word> {
  /** It wasn't at school at all. Who is late was, as soon as a lesson's teacher has seen the child. */
  isAbsent?: boolean
  /** Those of that day, the latest last. */
  ways: Way[]
}

/** A tick that only repeated the request for leave falls with it. */
export const isNotified = (store: Records, { _id, checkedN, onLeave }: Mark, day: AnyDay) =>
  checkedN && (!onLeave || isExcused(store, _id, day))

/** What the roll calls of a day say of each child. */
function wordsIn(store: Records, rollCalls: Counted[]) {
  const nameOf = lessonNames(store)
  const words = new Map<string, Map<string, Word>>()
  for (const rollCall of rollCalls) {
    const { classId, subject, createdDt, takenBy } = rollCall
    const lesson = nameOf(subject, store.get(Classes, classId))
    const timeOf = lessonTimes(store, rollCall, lesson)
    for (const mark of rollCall.marks) {
      const own = words.get(mark._id) ?? new Map<string, Word>()
      words.set(mark._id, own)
      // Whoever was seen in one class was there, whatever another says.
      if (own.get(lesson)?.isAtSchool) continue
      const [{ checked: isAtSchool, cameBy, isLate }, at] = [mark, madeAt(rollCall, mark)]
      const said = { isAtSchool, isNotified: isNotified(store, mark, createdDt), lesson, takenBy, cameBy, isLate }
      own.set(lesson, { ...said, saidAt: +at, moment: timeOf(at) })
    }
  }
  // What is noted of the morning, when the second half has been called, tells nobody where the child is now.
  for (const own of words.values())
    if (own.has('Second Half')) for (const earlier of ['All Day', 'First Half']) own.delete(earlier)
  return words
}

function wordOf({ at, isAtSchool, record }: Way): Word[] {
  if (isAtSchool === undefined) return []
  const by = isAtSchool ? { cameBy: record } : { goneBy: record }
  return [{ isAtSchool, saidAt: +at, moment: +at, isNotified: !isAtSchool, ...by }]
}

const byMoment = (one: Word, other: Word) => one.moment - other.moment

/**
 * Lessons, comings and goings in the order in which they were, whenever somebody has entered or corrected them. The day's roll is of
 * no moment of its own: it stands behind the lessons that were called before it.
 */
function inOrder(called: Word[], ways: Word[]) {
  const lessons = called.filter(word => !isOfDay(word.lesson!)).sort(byMoment)
  const ofDay = called.filter(word => isOfDay(word.lesson!))
  const placed = ofDay.map(word => {
    const next = lessons[lessons.findLastIndex(({ saidAt }) => saidAt < word.saidAt) + 1]
    return { ...word, moment: Math.min(word.saidAt, next?.moment ?? word.saidAt) }
  })
  return [...placed, ...lessons, ...ways].sort(byMoment)
}

/** The record by which a child has come that was away before. Who was there anyway hasn't come by it. */
function cameByOf(all: Word[], cameBy: string | undefined) {
  const [own, others] = [all.filter(word => word.cameBy === cameBy), all.filter(word => word.cameBy !== cameBy)]
  const before = others.at(-1)
  return own.some(word => word.lesson) || (before && (!before.isAtSchool || before.isLate)) ? cameBy : undefined
}

/** What these roll calls, and whoever saw them come or go, say of the children of a day. */
function whereaboutsBy(store: Records, day: Day, called: ClassAbsenceDay[]) {
  const standing = called.map(each => ({ ...each, marks: each.marks.filter(mark => stands(store, mark)) }))
  const rollCalls = counting(store, standing)
  const [missed, words] = [missedOn(rollCalls), wordsIn(store, rollCalls)]
  // Whoever is missing has to be found, also where it was never in the class that has noted it.
  const missing = standing.map(each => ({ ...each, marks: absentIn(each) }))
  const unfound = day === today() ? wordsIn(store, missing) : undefined
  return (studentId: string): Whereabouts => {
    const ways = waysOf(store, studentId, day)
    const own = [...((words.get(studentId) ?? unfound?.get(studentId))?.values() ?? [])]
    const all = inOrder(own, ways.flatMap(wordOf))
    // Whoever was handed over was there until then.
    const seen = all.findLastIndex(word => word.isAtSchool || !word.lesson)
    const [last, since] = [all[seen], all.slice(seen + 1)]
    const isKnown = since.every(word => word.isNotified)
    if (!since.length || (last && !last.isAtSchool && isKnown))
      return { ...last, cameBy: cameByOf(all, last?.cameBy), ways }
    const isUnseen = since.some(word => word.lesson === 'All Day') || !own.some(word => word.isAtSchool)
    const isAbsent = missed.get(studentId)?.length === 2 && isUnseen
    return {
      ...since.at(-1),
      ways,
      isAbsent,
      lesson: isAbsent && !last ? 'All Day' : since[0]!.lesson,
      isNotified: isKnown,
    }
  }
}

/** By the roll calls of main classes. Who skips a club was at school. */
export function whereabouts(store: Records, students: ReadonlySet<string>, day: Day) {
  const called = store
    .find(AttendanceDays, { createdDt: dateOf(day) })
    .filter(({ classId, marks }) => isMain(store, classId) && marks.some(mark => students.has(mark._id)))
  return whereaboutsBy(store, day, called)
}

export function awayAmong(store: Records, students: string[], day: AnyDay): Set<string> {
  const whereIs = whereabouts(store, new Set(students), dayOf(day))
  return new Set(students.filter(id => whereIs(id).isAbsent))
}

/** The same by one class alone. */
export function absentOn(store: Records, aClass: Classyear, day: AnyDay): Set<string> {
  const rollCalls = rollCallsOn(store, aClass, day)
  const whereIs = whereaboutsBy(store, dayOf(day), rollCalls)
  return new Set(rollCalls.flatMap(({ marks }) => marks.flatMap(({ _id }) => (whereIs(_id).isAbsent ? _id : []))))
}
