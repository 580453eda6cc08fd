/*
 * Lets staff take attendance and keeps what depends on it in step. absCheck lists who is expected,
 * with ticks proposed from the earlier roll call, leave and what is known of the day, and stores
 * nothing; absRecord stores the ticks sent back. The version given out by the first is compared by
 * the second, so that a roll call taken in between is noticed. After a change followRollCall
 * brings the absence notes into line and has the changed children looked at again. Live lists of
 * roll calls are published at the end.
 */
import { isDeepStrictEqual } from 'node:util'
import type { AbsenceNote } from '../../../contract/attendance/absenceNotes.ts'
import type { Mark } from '../../../contract/attendance/calls.ts'
import { AbsenceNotes, AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { type Classyear, isRoute } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { joinedAfter, presentOn } from '../../../contract/classes/stays.ts'
import { type Day, dateOf, dayAt, dayOf } from '../../../contract/days.ts'
import { MedicalEvents } from '../../../contract/health/kinds.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import { classCard } from '../../classes/cards.ts'
import { leads } from '../../classes/classes.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, isOwn, only, signedIn, staff, wrong } from '../../core/rights/access.ts'
import { assertOn } from '../../core/rights/features.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { refuseFuture, refuseOutdated } from '../days.ts'
import { madeAt, stands } from './absence.ts'
import { commentsOn, isExcused, isToldOf, isVouchedFor, leavesOn } from './leaveDays.ts'
import { absentIn, chosen, classAtWork, expectedIn, lessonNames } from './rollCalls.ts'
import { lookAgain } from './telling.ts'
import { saidOf } from './ways.ts'
import { isNotified, whereabouts } from './whereabouts.ts'

/** A class has one roll call for a date and lesson. */
function rollCallOf(store: Records, aClass: Classyear, date: Day, subject: string) {
  // Both sides go through the same naming, so a stored 'None' is found by 'All Day':
  // chosen('None') is empty, and the name becomes 'All Day'.
  const nameOf = lessonNames(store)
  return store
    .find(AttendanceDays, { classId: aClass._id })
    .find(
      rollCall => dayOf(rollCall.createdDt) === date && nameOf(rollCall.subject, aClass) === nameOf(subject, aClass),
    )
}

/**
 * Recording sets a new takenAt and with it a new version. '0' says that nothing had been taken
 * when the list was opened.
 */
const versionOf = (rollCall: ClassAbsenceDay | undefined) => `${rollCall?.takenAt.getTime() ?? 0}`

/** What an absence leaves on the student's own records. */
export const absenceNote = (day: ClassAbsenceDay, student: string): AbsenceNote => ({
  _id: `${day._id}-${student}`,
  msgType: 'Absent',
  schoolId: day.schoolId,
  classId: day.classId,
  studentID: student,
  targetDate: day.createdDt,
  abs: { subject: day.subject, classType: day.classType },
  msgFrom: 'System',
  creationBy: 'System',
  creationID: 'System',
  creationDate: day.takenAt,
})

/** The absences of a roll call are on the students' own records for as long as they stand on it. */
function noteAbsences(store: Records, day: ClassAbsenceDay | undefined, before: ClassAbsenceDay | undefined) {
  // A note's id is made of roll call and student, so a correction overwrites the note of a child
  // still away. For a deleted roll call now is empty, and the earlier notes all go.
  const notes = (of: ClassAbsenceDay | undefined) => (of ? absentIn(of).map(mark => absenceNote(of, mark._id)) : [])
  const now = notes(day)
  for (const { _id } of notes(before)) if (!now.some(note => note._id === _id)) store.remove(AbsenceNotes, _id)
  for (const note of now) store.put(AbsenceNotes, note)
}

/**
 * A mark that no longer stands is treated as none: absCheck proposes afresh, and absRecord doesn't
 * carry its moment over.
 */
const markOf = (store: Records, rollCall: ClassAbsenceDay | undefined, student: string) =>
  rollCall?.marks.find(mark => mark._id === student && stands(store, mark))

/** Somebody else's, only who leads the class. */
export const mayTakeBack = (context: Context, { classId, takenBy }: ClassAbsenceDay) =>
  context.opensClass(classId, 'staff') && (isOwn(context, takenBy) || leads(context, context.classOf(classId)))

/**
 * One of the two must be given: without day the roll call is gone, without before it is new.
 */
export function followRollCall({ everything }: Context, day?: ClassAbsenceDay, before?: ClassAbsenceDay) {
  noteAbsences(everything, day, before)
  // The moment is compared too, taken from madeAt on both sides, so a tick that absRecord carried
  // over with its old moment counts as unchanged although takenAt is new.
  const marksOf = (of?: ClassAbsenceDay) => of?.marks.map(mark => ({ ...mark, at: madeAt(of, mark) })) ?? []
  const [now, then] = [day, before].map(of => new Map(marksOf(of).map(mark => [mark._id, mark])))
  const students = [...new Set([...now!.keys(), ...then!.keys()])]
  // Whoever corrects it for one child says nothing new of the others.
  const changed = students.filter(id => !isDeepStrictEqual(now!.get(id), then!.get(id)))
  lookAgain(everything, changed, (day ?? before)!.createdDt)
}

/** The office takes it for any class, from a desk of its own. */
function classToTake(context: Context, classId: string) {
  if (!context.is(studentOffice)) assertOn(context, 'takingAttendance')
  return classAtWork(context, classId)
}

/** That a child is with the nurse, and nothing of the illness: not for a bus, nor for whoever has put the child here. */
function visitsOn(context: Context, aClass: Classyear, studentID: string, day: Day) {
  if (isRoute(aClass) || !isToldOf(context, aClass, { studentID })) return []
  return context.store
    .find(MedicalEvents, { studentId: studentID })
    .flatMap(({ checkInTime, inTime = checkInTime, outTime }) => {
      // A visit belongs to the day it began; checkInTime stands in only where inTime is undefined.
      if (!inTime || dayAt(inTime) !== day) return []
      return outTime ? saidOf('Left the infirmary', outTime) : saidOf('In the infirmary', inTime)
    })
}

function whyEmpty(aClass: Classyear, date: Day) {
  // Asked when nobody is expected. If somebody was in the class that day, the subject is the
  // reason; otherwise it looks for who joined later.
  if (presentOn(aClass, date).length) return 'Nobody of the class takes this subject.'
  const later = joinedAfter(aClass, date)
  return later ? `Joined the class after this day: ${later}` : 'The class has no students.'
}

export const methods: Handlers = {
  absCheck: staff((context, _school, classId, date, subject) => {
    refuseFuture(date)
    const { store } = context
    const aClass = classToTake(context, classId)
    const before = rollCallOf(store, aClass, date, subject)
    const expected = expectedIn(store, aClass, date, subject)
    // A fresh roll call begins with what the day knows already, also from the class before a move.
    const whereIs = whereabouts(store, new Set(expected.map(line => line._id!)), date)
    const leaves = leavesOn(store, aClass, date)
    return {
      pCheck: !!before,
      record: before && (context.is(studentOffice) || mayTakeBack(context, before)) ? before._id : undefined,
      version: versionOf(before),
      ...(!expected.length && { empty: whyEmpty(aClass, date) }),
      aList: expected.map(({ _id = '', studentID = '', studentName = '', rollNo }) => {
        const mark = markOf(store, before, _id)
        const own = leaves.filter(leave => leave.studentID === _id)
        const [where, askedAt] = [whereIs(_id), own.at(-1)?.creationDate.getTime()]
        const isAway = where.isAtSchool === false
        // Leave outweighs what was known before it was asked for. Asked at 07:00, with a moment of
        // 09:40, the child is awaited again; with no moment the comparison is false and it begins
        // unticked.
        const isAwaited = !isAway && (!askedAt || where.moment! > askedAt)
        const way = where.ways.at(-1)
        return {
          _id,
          studentID,
          studentName,
          rollNo,
          checked: mark?.checked ?? isAwaited,
          checkedN: mark
            ? isNotified(store, mark, date)
            : own.some(leave => isVouchedFor(store, leave)) || (isAway && !!where.isNotified),
          notes: [
            ...(way ? [way.said] : []),
            ...visitsOn(context, aClass, _id, date),
            ...own.filter(leave => isToldOf(context, aClass, leave)).flatMap(commentsOn),
          ],
        }
      }),
    }
  }),

  absRecord: staff((context, _school, classId, date, marks, subject, classType, version) => {
    refuseFuture(date)
    const { store } = context
    const aClass = classToTake(context, classId)
    const before = rollCallOf(store, aClass, date, subject)
    refuseOutdated(version, versionOf(before))
    // The roll is worked out again, as it may have changed since absCheck. Two marks for one child
    // are refused as well: three marks with two ids give a size of 2, less than 3.
    const roll = new Set(expectedIn(store, aClass, date, subject).map(student => student._id))
    const marked = new Set(marks.map(mark => mark._id))
    if (!marks.length || marked.size < marks.length || marks.some(mark => !roll.has(mark._id)))
      throw wrong('The students of the class have changed. Record the attendance again.')
    // Earlier marks of children who aren't in what was sent are kept, such as those of one who has
    // since left the class.
    const kept = before?.marks.filter(mark => !marked.has(mark._id)) ?? []
    const whereIs = whereabouts(store, marked, date)
    store.put(AttendanceDays, {
      _id: before?._id,
      schoolId: aClass.schoolID!,
      classId: aClass._id,
      createdDt: dateOf(date),
      takenAt: new Date(),
      takenBy: context.asker.userId,
      subject,
      // A correction may leave it unchosen.
      classType: chosen(classType) || before?.classType || 'None',
      marks: [...marks, ...kept].map(mark => {
        // A kept mark is its own predecessor, so isSame holds and its moment stays. A sent one is
        // compared with the earlier mark only while that stands.
        const was = marked.has(mark._id) ? markOf(store, before, mark._id) : mark
        const isSame = was?.checked === mark.checked
        const isKnown = !mark.checked && mark.checkedN
        // An unchanged tick goes on resting on the way it rested on; a new or changed one takes
        // what is known now.
        const { goneBy, cameBy }: Partial<Mark> = isSame ? was : whereIs(mark._id)
        // Who ticks a child that was noted as away has seen it.
        const isProposed = mark.checked && (isSame || !was)
        // Leave and goneBy are added only to an absence ticked as known, cameBy only to a child
        // ticked as there.
        return {
          ...mark,
          ...(isSame && { at: madeAt(before!, was) }),
          ...(isKnown && isExcused(store, mark._id, date) && { onLeave: true }),
          ...(isKnown && goneBy && { goneBy }),
          ...(isProposed && cameBy && { cameBy }),
        }
      }),
    })
  }),
}

const office = only(studentOffice)

/**
 * The query takes the id of the class that classOf gave back, so asking for a class goes through
 * classOf first.
 */
export const publications: Publishers = {
  abscls: signedIn(({ classOf }, classId) => [records(AttendanceDays, { classId: classOf(classId)._id })]),
  attendList: office((_, createdDt) => [records(AttendanceDays, { createdDt })]),
  attendListCls: office(() => [
    records(Classes, {}, { fields: ['schoolID', ...classCard] }),
    records(Subjects, {}, { fields: ['type', 'schoolID', 'code', 'subject'] }),
  ]),
}
