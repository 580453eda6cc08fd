/*
 * Takes the roll of a class for a day and reports on it. absCheck builds the sheet from the roll,
 * an earlier record and the leaves; absRecord checks the marks against the same roll and stores
 * them as an Absence record. The reports read those records back through `taken`, newest first:
 * absCheckToday for one day, clsAbs for charts over the whole list. Days are stored as noon UTC
 * and compared as YYYY-MM-DD text, so noonOf and dayOf have to stay a pair.
 */
import dayjs from 'dayjs'
import type { AttendanceEntry, AttendanceMethods, AttendancePublications, Day } from '../contract/attendance.ts'
import type { ClassAbsenceDay } from '../contract/records/attendance.ts'
import type { Classyear } from '../contract/records/classyear.ts'
import { type Handlers, signedIn, staff, wrong } from './core/access.ts'
import type { Publishers } from './core/live.ts'
import type { Records } from './core/store.ts'

/** Noon: the same calendar date wherever a screen reads it. */
const noonOf = (date: Day) => new Date(`${date}T12:00:00Z`)
/**
 * Cuts the UTC date from the ISO text: 2026-01-05T12:00:00.000Z gives 2026-01-05. This undoes
 * noonOf, so a stored createdDt can be compared with the day it was recorded for.
 */
const dayOf = (date: Date): Day => date.toISOString().slice(0, 10)

/** The latest calendar date anywhere, so that no device is refused its own today. */
const latestToday = () => dayOf(new Date(Date.now() + 14 * 3_600_000))

/**
 * The pattern has to be tested first, because the comparison with latestToday is one of text and
 * holds only for this fixed form. A month 13 fits the pattern but makes an invalid date, which the
 * second test catches. At 10:30 UTC on 4 January the latest date is already 5 January, so the 5th
 * passes and the 6th is refused.
 */
function checkDay(date: Day) {
  if (!/^\d{4}-\d\d-\d\d$/.test(date) || Number.isNaN(noonOf(date).getTime())) throw wrong('Date is incorrect')
  if (date > latestToday()) throw wrong('Date is in future')
}

/** Students who belong to the class on that day, in the order of the roll. */
const onRoll = (of: Classyear, at: Date) =>
  (of.studentList ?? [])
    .filter(student => student._id && !(student.doj && student.doj > at) && !(student.dol && student.dol < at))
    .sort((a, b) => Number(a.rollNo ?? 999) - Number(b.rollNo ?? 999))

/**
 * Newest first. Without a subject the records of every subject come back. clsAbs turns the list
 * round for its months, so a change of this order would reverse that chart.
 */
const taken = (store: Records, classId: string, subject?: string) =>
  store.find(
    'ClassOther',
    { type: 'Absence', classId, ...(subject !== undefined && { subject }) },
    { sort: { createdDt: -1 } },
  ) as ClassAbsenceDay[]

/**
 * Compares whole days and counts both ends. A leave without an end lasts for its first day; one
 * without a start is left out. The flatMap does no more than narrow the type to student leaves.
 */
const leavesOn = (store: Records, classId: string, at: Date) =>
  store
    .find('WrkFlw', { type: 'studentLeave', cls: classId })
    .flatMap(leave => (leave.type === 'studentLeave' ? leave : []))
    .filter(
      ({ leaveStartDate: from, leaveEndDate: to }) =>
        from && dayOf(from) <= dayOf(at) && dayOf(to ?? from) >= dayOf(at),
    )

/**
 * One line of the report. An unchecked mark means absent; 'None' stands for no choice and becomes
 * an empty text. A student who can't be found is listed by id, so the names still add up to the
 * count.
 */
function entry(store: Records, day: ClassAbsenceDay): AttendanceEntry {
  const absent = day.marks.filter(mark => !mark.checked)
  return {
    month: dayjs(day.createdDt).format('DD-MMM-YY'),
    subject: day.subject === 'None' ? '' : day.subject,
    classType: day.classType === 'None' ? '' : day.classType,
    total: day.marks.length,
    absence: absent.length,
    absentees: absent.map(mark => store.get('Student', mark._id)?.studentName ?? mark._id).join(', '),
  }
}

export const methods: Handlers<AttendanceMethods> = {
  absCheckToday: signedIn(({ store, classOf }, _school, classId, today) => {
    const { _id } = classOf(classId)
    const days = taken(store, _id).filter(day => dayOf(day.createdDt) === dayOf(today))
    // A student absent in two subjects appears twice here. The Set in the answer reduces that to
    // one id.
    const absent = days.flatMap(day => day.marks.filter(mark => !mark.checked).map(mark => mark._id))
    return {
      alist: days.map(day => entry(store, day)),
      hlist: leavesOn(store, _id, today).map(leave => ({
        sid: store.get('Student', leave.studentID)?.studentID ?? leave.studentID,
        sname: store.get('Student', leave.studentID)?.studentName ?? '',
        leaveNote: leave.leaveNote ?? '',
        leaveStartDate: leave.leaveStartDate!,
        leaveEndDate: leave.leaveEndDate ?? leave.leaveStartDate!,
      })),
      aids: [...new Set(absent)],
    }
  }),

  absCheck: staff(({ store, classOf }, _school, classId, date, subject) => {
    checkDay(date)
    const of = classOf(classId)
    // The record of this day and subject, if the roll was taken before. It decides pCheck and
    // supplies the marks to start from.
    const before = taken(store, of._id, subject).find(day => dayOf(day.createdDt) === date)
    // Without an earlier record the Map is empty, and the sheet falls back on the leaves: a
    // student on leave starts with checked false and checkedN true, others the other way round. An
    // earlier mark wins over a leave.
    const marks = new Map(before?.marks.map(mark => [mark._id, mark]))
    const onLeave = new Set(leavesOn(store, of._id, noonOf(date)).map(leave => leave.studentID))
    return {
      pCheck: !!before,
      aList: onRoll(of, noonOf(date)).map(({ _id = '', studentID = '', studentName = '', rollNo }) => ({
        _id,
        studentID,
        studentName,
        rollNo,
        checked: marks.get(_id)?.checked ?? !onLeave.has(_id),
        checkedN: marks.get(_id)?.checkedN ?? onLeave.has(_id),
      })),
    }
  }),

  absRecord: staff(({ store, classOf }, _school, classId, date, marks, subject, classType) => {
    checkDay(date)
    const of = classOf(classId)
    // The roll is worked out again for the recorded day, since it may have changed after the sheet
    // was opened. An empty sheet or a mark for somebody off the roll refuses the whole record.
    const roll = new Set(onRoll(of, noonOf(date)).map(student => student._id))
    if (!marks.length || marks.some(mark => !roll.has(mark._id)))
      throw wrong('The students of the class have changed. Record the attendance again.')
    const before = taken(store, of._id, subject).find(day => dayOf(day.createdDt) === date)
    // With the earlier _id the record is replaced, so correcting a day doesn't add a second one.
    // Noon of the day as createdDt is what lets the next lookup find it; takenAt keeps the real
    // moment.
    store.put('ClassOther', {
      _id: before?._id,
      type: 'Absence',
      schoolId: of.schoolID!,
      classId: of._id,
      createdDt: noonOf(date),
      takenAt: new Date(),
      subject,
      classType,
      marks: marks.map(({ _id, checked, checkedN, checkedN1, checkedN2 }) => ({
        _id,
        checked: !!checked,
        checkedN: !!checkedN,
        checkedN1: String(checkedN1),
        checkedN2: !!checkedN2,
      })),
    })
  }),

  clsAbs: signedIn(({ store, classOf }, classId) => {
    const days = taken(store, classOf(classId)._id)
    if (!days.length) return { charts: [], alist: [] }
    // Turned round so that the oldest month comes first. The chart shows the groups in the order
    // in which they are met.
    const months = grouped(days.toReversed(), day => dayjs(day.createdDt).format('MMM YY'))
    // Sorted by weekday before grouping, Sunday first, for the same reason.
    const byWeekday = days.toSorted((a, b) => a.createdDt.getUTCDay() - b.createdDt.getUTCDay())
    const weekdays = grouped(byWeekday, day => dayjs(day.createdDt).format('dddd'))
    return {
      stat: true,
      charts: [
        { title: 'attendanceByMonth', data: bars('Present %', months, presentShare) },
        { title: 'absencesByWeekday', data: bars('Absent a day', weekdays, absentADay) },
      ],
      alist: days.map(day => entry(store, day)),
    }
  }),
}

/**
 * A Map keeps its keys in the order of first insertion, so the caller's sorting decides the order
 * of the groups and, within each, of the items.
 */
function grouped<T>(list: T[], key: (each: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const each of list) groups.set(key(each), [...(groups.get(key(each)) ?? []), each])
  return groups
}

/**
 * One decimal: 20 present of 30 marks are 66.66…, which becomes 667 and then 66.7.
 */
const rounded = (value: number) => Math.round(value * 10) / 10
/**
 * Adds up over the days before anything is divided. For presentShare, 10 of 20 and 10 of 10 make
 * 20 of 30, or 66.7 percent, and not the mean of 50 and 100.
 */
const sum = (days: ClassAbsenceDay[], count: (day: ClassAbsenceDay) => number) =>
  days.reduce((total, day) => total + count(day), 0)
const present = (day: ClassAbsenceDay) => day.marks.filter(mark => mark.checked).length
const presentShare = (days: ClassAbsenceDay[]) =>
  rounded((100 * sum(days, present)) / sum(days, day => day.marks.length))
/**
 * Divides by the number of days. Two absent on one day and three on another give 2.5.
 */
const absentADay = (days: ClassAbsenceDay[]) => rounded(sum(days, day => day.marks.length - present(day)) / days.length)

/**
 * The first column holds the categories and the second the values under their name, as in ['x',
 * 'Jan 26', 'Feb 26'] and ['Present %', 90, 92.5]. Both are read from the same Map, which keeps
 * them in step.
 */
const bars = <T>(name: string, groups: Map<string, T[]>, value: (group: T[]) => number) => ({
  data: {
    x: 'x',
    type: 'bar',
    columns: [
      ['x', ...groups.keys()],
      [name, ...[...groups.values()].map(value)],
    ],
  },
  axis: { x: { type: 'category' } },
})

export const publications: Publishers<AttendancePublications> = {
  abscls: signedIn(({ classOf }, classId) => [
    {
      cache: 'ClassOther',
      selector: { type: 'Absence', classId: classOf(classId)._id },
      // Who was marked how is for the reports that may tell it.
      fields: ['type', 'schoolId', 'classId', 'createdDt', 'subject', 'classType', 'takenAt'],
    },
  ]),
}
