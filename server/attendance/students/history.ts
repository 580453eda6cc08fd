/*
 * Turns recorded roll calls into what a screen shows: the state of a class on one day, its history
 * with charts, and the absences of one student. The class methods start from the roll calls of a
 * class, newest first, and pass each through entry, which gives counts to whoever may call it but
 * names only after mayKnow has agreed. The student's history starts from the child's own roll
 * calls and keeps two views apart: the list shows what was missed in any class, the chart only
 * what counts as absence from school.
 */
import type { AttendanceEntry } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { dayOf, formatDay, weekdayOf } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { average, groupBy, measure, share, sum } from '../../../contract/sums.ts'
import { columnChart } from '../../core/outgoing/charts.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, signedIn } from '../../core/rights/access.ts'
import { studentFollowed } from '../access.ts'
import { absences, counting, isAllDay, rollCallsOf } from './absence.ts'
import { isMain, isToldOf, leavesOn } from './leaveDays.ts'
import { byMonth } from './reports.ts'
import { absentIn, chosen } from './rollCalls.ts'
import { absentOn } from './whereabouts.ts'

/** What a class and a family see of the attendance taken: today's, and what it comes to over time. */

const taken = (store: Records, classId: string) =>
  counting(store, store.find(AttendanceDays, { classId }, { sort: { createdDt: -1 } }))

/** Who is away, and why, is for the family and those who work with the class. */
const mayKnow = ({ isOwnStudent, opensClass }: Context, classId: string, student: string | undefined) =>
  isOwnStudent(student) || opensClass(classId, 'staff')

/**
 * Asks for each mark by itself, so one roll can give a parent one id and the staff of the class
 * all of them.
 */
const knownAbsent = (context: Context, day: ClassAbsenceDay) =>
  absentIn(day)
    .filter(mark => mayKnow(context, day.classId, mark._id))
    .map(mark => mark._id)

/**
 * The absence count covers everybody, the names only those the asker may know: with two absent, a
 * parent of one reads 2 and a single name. A student whose record is gone is named from the id,
 * and nobody to name gives an empty text.
 */
function entry(context: Context, day: ClassAbsenceDay): AttendanceEntry {
  return {
    month: formatDay(day.createdDt),
    subject: chosen(day.subject),
    classType: chosen(day.classType),
    total: day.marks.length,
    absence: absentIn(day).length,
    absentees: knownAbsent(context, day)
      .map(id => studentCalled(context.store.get(Students, id) ?? { studentID: id }))
      .join(', '),
  }
}

export const methods: Handlers = {
  absCheckToday: signedIn((context, _school, classId, date) => {
    const { store, classOf } = context
    const aClass = classOf(classId)
    const { _id } = aClass
    // Both sides are brought to a day before they are compared, so a time within the date makes no
    // difference.
    const days = taken(store, _id).filter(day => dayOf(day.createdDt) === dayOf(date))
    return {
      alist: days.map(day => entry(context, day)),
      hlist: leavesOn(store, aClass, date)
        .filter(leave => isToldOf(context, aClass, leave))
        .map(leave => ({
          sid: store.get(Students, leave.studentID)?.studentID ?? leave.studentID,
          sname: studentCalled(store.get(Students, leave.studentID) ?? {}),
          leaveNote: leave.leaveNote ?? '',
          leaveStartDate: leave.leaveStartDate,
          leaveEndDate: leave.leaveEndDate,
        })),
      aids: [...absentOn(store, aClass, date)].filter(id => mayKnow(context, _id, id)),
    }
  }),

  clsAbs: signedIn((context, classId) => {
    const days = taken(context.store, context.classOf(classId)._id)
    // A class without roll calls gets no charts and no stat, which also spares the shares below
    // from having nothing to divide by.
    if (!days.length) return { charts: [], alist: [] }
    // The roll calls come newest first and are turned round, so that the months are fed to the
    // chart from the oldest on. toReversed makes a copy and leaves the order of the list below
    // alone.
    const months = groupBy(days.toReversed(), day => formatDay(day.createdDt, 'MMM YY'))
    // Sorted by weekday before grouping, as the order by date would start the chart at whichever
    // weekday came first.
    const byWeekday = days.toSorted((a, b) => weekdayOf(a.createdDt) - weekdayOf(b.createdDt))
    const weekdays = groupBy(byWeekday, day => formatDay(day.createdDt, 'dddd'))
    return {
      stat: true,
      charts: [
        { title: 'attendanceByMonth', data: columnChart('bar', { 'Present %': measure(months, presentShare) }) },
        { title: 'absencesByWeekday', data: columnChart('bar', { 'Absent a day': measure(weekdays, absentADay) }) },
      ],
      alist: days.map(day => entry(context, day)),
    }
  }),

  stdAbs: signedIn((context, id) => {
    const { store } = context
    const { _id } = studentFollowed(context, id)
    // Newest day first, and within a day the roll taken last. The plus signs turn dates into
    // numbers, as two equal dates are different objects.
    const called = rollCallsOf(store, _id).sort((a, b) => +b.createdDt - +a.createdDt || +b.takenAt - +a.takenAt)
    // Keeps that order, so the first hundred are the newest and the last one is the oldest
    // absence, from which the months of the chart are reckoned.
    const missed = called.filter(isMissed)
    if (!missed.length) return []
    // Who skips a club was at school.
    const ofSchool = absences(
      store,
      called.filter(({ classId }) => isMain(store, classId)),
    )
    const days = [...ofSchool].flatMap(([day, own]) => (own.has(_id) ? [{ day, count: own.get(_id)! }] : []))
    // An all-day absence with a second-half roll on the same day that the child didn't miss is
    // listed as "First Half".
    const cameAtNoon = ({ createdDt }: ClassAbsenceDay) =>
      called.some(each => each.subject === 'Second Half' && +each.createdDt === +createdDt && !isMissed(each))
    return {
      charts: [columnChart('bar', { Absence: byMonth(days, missed.at(-1)!.createdDt) })],
      alist: missed.slice(0, 100).map(rollCall => ({
        cdate: formatDay(rollCall.createdDt),
        classId: rollCall.classId,
        subject: isAllDay(rollCall) && cameAtNoon(rollCall) ? 'First Half' : chosen(rollCall.subject),
        classType: chosen(rollCall.classType),
      })),
    }
  }),
}

/**
 * Holds for any absent mark, so stdAbs relies on the roll calls carrying the marks of the one
 * child it asks about.
 */
const isMissed = (rollCall: ClassAbsenceDay) => absentIn(rollCall).length > 0

/**
 * Adds up marks before dividing, so larger rolls weigh more: 18 of 20 and 5 of 10 make 23 of 30,
 * and not the middle of 90% and 50%.
 */
const present = (day: ClassAbsenceDay) => day.marks.filter(mark => mark.checked).length
const presentShare = (days: ClassAbsenceDay[]) =>
  share(
    sum(days, present),
    sum(days, day => day.marks.length),
    1,
  )
/**
 * Here each roll call weighs the same: 2 absent in one and 5 in another make 3.5.
 */
const absentADay = (days: ClassAbsenceDay[]) => average(days, day => day.marks.length - present(day), 1)
