/*
 * Keeps the timetable periods of classes and derives from them the lessons that each teacher sees.
 * Saving or removing a period rebuilds the TeachingSlots of its class at once; at the end of the
 * change, the saved periods are compared with the teachers' lessons in other classes, and whoever
 * saved them hears of overlaps. A second path starts from changed classes and reports teachers who
 * are still named after losing their place or subject there. TeachingSlots are purely derived, so
 * a change made to them directly is lost at the next derivation.
 */
import { isDeepStrictEqual } from 'node:util'
import { staff } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { addDays, dateOf, dayOf, formatDay, isWithin, today, weekdayOf } from '../../contract/days.ts'
import { isSameId } from '../../contract/ids.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { TeachingSlots, TimetablePeriods } from '../../contract/planning/kinds.ts'
import {
  isGiven,
  lessonsOf,
  periodDays,
  periodProblem,
  slotOf,
  type TeachingSlot,
  type TimetablePeriod,
} from '../../contract/planning/timetable.ts'
import { groupBy } from '../../contract/sums.ts'
import { holdersOf, notify, staffOf } from '../core/outgoing/notify.ts'
import type { Records } from '../core/records/records.ts'
import { refuseFor, signedIn, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { created } from '../core/rights/writer.ts'
import { type Publishers, records } from '../core/wire/live.ts'

export const rules = [
  rule(TimetablePeriods, {
    read: [
      { who: staff, if: ({ opensClass }, period) => opensClass(period.eventFor, 'staff') },
      {
        who: 'signedIn',
        if: (context, { eventFor }) => context.opensClass(eventFor) && finds(context, 'timetable', eventFor),
      },
    ],
    write: [{ who: staff, if: ({ opensClass }, period) => opensClass(period.eventFor, 'staff') }],
    fixed: ['eventFor', 'frees', 'creationId', 'creationBy', 'creationDate'],
    // Refuses a period that is faulty in itself, starts after its class has ended, or newly names
    // a teacher who doesn't serve in the class.
    check({ classOf }, period, before) {
      refuseFor(periodProblem(period))
      const aClass = classOf(period.eventFor)
      const { validEnDt, year } = aClass
      // Dates are compared as numbers, since two Date objects for one day are not identical. An
      // unchanged start isn't checked again, so an old period stays editable after its class was
      // given an earlier end.
      if (+period.eventStart !== +(before?.eventStart ?? 0) && !isWithin(period.eventStart, undefined, validEnDt))
        throw wrong(
          `${className(aClass)} of ${year} ends on ${formatDay(validEnDt)}. Lessons from ${formatDay(period.eventStart)} are for the class of the next year.`,
        )
      for (const { teacher } of periodDays) {
        const id = period[teacher]
        // Only a newly named teacher is checked. Somebody who has left the class since may stay in
        // the period, and its other fields can still be saved.
        if (isGiven(id) && id !== before?.[teacher] && !servingIn(aClass).some(each => each.teacherID === id))
          throw wrong(`No teacher of ${className(aClass)} has the Employee Id “${id}”.`)
      }
    },
    // Days without a teacher are stored as “NA”, so each day has a value. `frees` is set on
    // creation only and is fixed afterwards.
    stamp: (context, period, before) => ({
      ...(!before && { ...created(context), frees: true }),
      ...Object.fromEntries(periodDays.map(({ teacher }) => [teacher, period[teacher] ?? 'NA'])),
    }),
    follow({ asker, store }, period, before) {
      // A removal passes no period, hence the fallback to the one before. The slots must be
      // derived first, because the search for clashes reads them. Waiting for the end lets a sheet
      // of many periods result in one notice.
      deriveLessons(store, (period ?? before)!.eventFor)
      if (period) store.atEnd(tellOfClashes, { period, by: asker.userId })
    },
  }),

  rule(TeachingSlots, { read: [{ who: 'signedIn', if: ({ isEmployee }, slot) => isEmployee(slot.teacherId) }] }),
]

export const publications: Publishers = {
  timetable: signedIn(({ classOf }, classId) => [records(TimetablePeriods, { eventFor: classOf(classId)._id })]),
}

/** Brings the teachers' lessons in line with what a class is taught. */
export function deriveLessons(store: Records, classId: string) {
  // Starts with the slots now stored. Those still wanted are struck off in the loop, and what is
  // left over is removed at the end.
  const known = new Map(store.find(TeachingSlots, { classId }).map(slot => [slot._id, slot]))
  const lessons = lessonsOf(store.find(TimetablePeriods, { eventFor: classId }), store.get(Classes, classId))
  for (const lesson of lessons) {
    const { of, day, teacher, from } = lesson
    // Teachers who are out of the class for now have them too: lessons show only to those who are in it.
    const teacherId = store.get(Employees, `${of.eventSchool}-${teacher}`)?._id
    // No employee answers to this id, as with “NA”. A slot that existed for the lesson stays in
    // `known` and is therefore removed below.
    if (!teacherId) continue
    // The id is the same at each derivation, so an unchanged lesson finds its slot and isn't
    // written again. `clashesOf` relies on its beginning with the period's id.
    const _id = `${of._id}-${day}-${from}`
    const slot = { _id, type: 'timetable' as const, teacherId, ...slotOf(lesson) }
    if (!isDeepStrictEqual(known.get(_id), slot)) store.put(TeachingSlots, slot)
    known.delete(_id)
  }
  for (const _id of known.keys()) store.remove(TeachingSlots, _id)
}

/** Two classes may be taught together. Whoever hasn't meant that learns of it. */
function tellOfClashes(store: Records, saved: { period: TimetablePeriod; by: string | undefined }[]) {
  // The same sentence can come from several periods saved together; the set keeps it once. The
  // notice takes its receiver, school and class from the first of them.
  const clashes = new Set(saved.flatMap(({ period }) => clashesOf(store, period)))
  const { period, by } = saved[0]!
  if (clashes.size)
    notify(store, [by], {
      schoolId: period.eventSchool,
      text: `In two classes at once: ${[...clashes].join('; ')}.`,
      opens: { page: 'timetable', class: period.eventFor },
    })
}

/** Where a teacher has another class in a lesson of this period, with the first day of it. */
function clashesOf(store: Records, { _id, eventFor: classId }: TimetablePeriod) {
  const nameOf = (id: string) => className(store.need(Classes, id))
  const own = store.find(TeachingSlots, { classId }).filter(each => each._id.startsWith(`${_id}-`))
  // Lessons that only touch don't clash: with 08:20 to 09:00 and 09:00 to 09:40, “09:00” is not
  // less than “09:00”. Comparing text works because the hours have two digits.
  return own.flatMap(({ teacherId, day, sDt, eDt, sTime, eTime }) =>
    store
      .find(TeachingSlots, { teacherId, day, classId: { $ne: classId }, sTime: { $lt: eTime }, eTime: { $gt: sTime } })
      .flatMap(other => {
        // Takes the latest of today and both starts, then moves on to the lesson's weekday. From a
        // Wednesday to a Monday that is (7 + 1 - 3) % 7 = 5 days; on the right weekday it is 0. If
        // either lesson has ended by then, they don't meet.
        const from = [today(), dayOf(sDt), dayOf(other.sDt)].sort().at(-1)!
        const first = addDays(from, (7 + day - weekdayOf(from)) % 7)
        if (!isWithin(first, undefined, eDt) || !isWithin(first, undefined, other.eDt)) return []
        const { teacherName } = store.need(Employees, teacherId)
        const when = `${formatDay(first, 'dddd, D MMMM')} at ${sTime}`
        return `${teacherName} (${nameOf(classId)} and ${nameOf(other.classId)}, ${when})`
      }),
  )
}

/** Whether somebody is on the staff of a class, and has this subject there. */
const tiesTo = ({ schoolID, classTeacher = [], subList = [] }: Classyear, { teacherId, subject }: TeachingSlot) => [
  classTeacher.some(each => each._id === teacherId && !each.dol),
  subList.some(
    each =>
      `${schoolID}-${each.teacherId}` === teacherId && [each.subject, each.subId].some(own => isSameId(own, subject)),
  ),
]

/**
 * A lesson stays with the teacher whom its period names, until somebody names another there. For the end of a change: by then the
 * accounts know who is on the staff.
 */
export function tellOfLessons(store: Records, changed: { aClass: Classyear; before: Classyear }[]) {
  for (const { aClass, before } of changed) {
    const { _id: classId, schoolID: schoolId = '', status } = aClass
    // An inactive class has no lessons to come, and those that ended before today no longer
    // matter.
    const toCome = status ? store.find(TeachingSlots, { classId, eDt: { $gte: dateOf(today()) } }) : []
    const givenUp = toCome.filter(lesson => {
      const now = tiesTo(aClass, lesson)
      // Only a tie that existed before and is gone now counts. From [true, true] to [true, false],
      // the subject was given up; a tie that was already missing isn't reported at each save.
      return tiesTo(before, lesson).some((tie, index) => tie && !now[index])
    })
    // One notice for each teacher, with each subject named once however many lessons it has.
    for (const [teacherId, lessons] of groupBy(givenUp, each => each.teacherId)) {
      const subjects = [...new Set(lessons.map(each => each.subject))].join(', ')
      notify(store, [...holdersOf(store, schoolId, ['admin']), ...staffOf(store, classId)], {
        schoolId,
        text: `The timetable of ${className(aClass)} still names ${store.need(Employees, teacherId).teacherName} for ${subjects}.`,
        opens: { page: 'timetable', class: classId },
      })
    }
  }
}

export function daily(store: Records) {
  // Derivation also depends on the class and on employees, which can change without a period being
  // saved. Where nothing differs, this pass writes nothing.
  for (const { _id } of store.find(Classes, { status: true })) deriveLessons(store, _id)
}
