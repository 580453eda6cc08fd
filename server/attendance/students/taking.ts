import { staff as staffRoles } from '../../../contract/access.ts'
import type { AbsenceNote } from '../../../contract/attendance/absenceNotes.ts'
import { AbsenceNotes, AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { type CalendarDate, type Day, dateOf, dayOf, formatDay, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import { isComing, type Passage } from '../../../contract/transport/pickUps.ts'
import { leads } from '../../classes/classes.ts'
import { familyOf, isStillNews, notify, waysTo } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { sendShort } from '../../core/outgoing/shortMessages.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, isOwn, only, signedIn, staff, wrong } from '../../core/rights/access.ts'
import { assertOn, tellFamily } from '../../core/rights/features.ts'
import { rule } from '../../core/rights/rules.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { refuseFuture, refuseOutdated } from '../days.ts'
import { classCard } from '../rules.ts'
import { counting, type Half, missedOn } from './absence.ts'
import { isMain, isVouchedFor, leavesOn } from './leave.ts'
import { absentIn, chosen, classAtWork, expectedIn, lessonNames } from './rollCalls.ts'
import { atClass, isAtSchool, passagesOf, saidOf, wordOf } from './whereabouts.ts'

/** A class has one roll call for a date and lesson. */
function rollCallOf(store: Records, aClass: Classyear, date: Day, subject: string) {
  const nameOf = lessonNames(store)
  return store
    .find(AttendanceDays, { classId: aClass._id })
    .find(
      rollCall => dayOf(rollCall.createdDt) === date && nameOf(rollCall.subject, aClass) === nameOf(subject, aClass),
    )
}

/** The day's roll calls of all main classes, as far as these students are on them. */
const mainRollCallsOf = (store: Records, schoolId: string, createdDt: CalendarDate, students: Set<string>) =>
  store
    .find(AttendanceDays, { schoolId, createdDt })
    .filter(rollCall => isMain(store, rollCall.classId) && rollCall.marks.some(mark => students.has(mark._id)))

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
  const notes = (of: ClassAbsenceDay | undefined) => (of ? absentIn(of).map(mark => absenceNote(of, mark._id)) : [])
  const now = notes(day)
  for (const { _id } of notes(before)) if (!now.some(note => note._id === _id)) store.remove(AbsenceNotes, _id)
  for (const note of now) store.put(AbsenceNotes, note)
}

function newsOf(missed: readonly Half[], isSeen: boolean, day: Day) {
  const isToday = day === today()
  const when = `${isToday ? 'today,' : 'on'} ${formatDay(day)}.`
  if (missed.length > 1) return `${isToday ? 'is' : 'was'} not at school ${when}`
  if (missed[0])
    return `${isToday ? 'has not come' : 'did not come'} to the ${missed[0].toLowerCase()} of school ${when}`
  return isSeen
    ? `${isToday ? 'has come' : 'did come'} to school ${when}`
    : `is no longer noted as away from school ${when}`
}

const markOf = (rollCall: ClassAbsenceDay | undefined, student: string) =>
  rollCall?.marks.find(mark => mark._id === student)

/**
 * Tells the parents at once whose child is missing by the day's roll, unless they have said so themselves, and tells them again
 * where it no longer says so.
 */
function tellParents(store: Records, day: ClassAbsenceDay | undefined, before: ClassAbsenceDay | undefined) {
  const { _id, schoolId, classId, createdDt } = (day ?? before)!
  const date = dayOf(createdDt)
  if (!isStillNews(date) || !isMain(store, classId)) return
  const marked = new Set([day, before].flatMap(rollCall => rollCall?.marks.map(mark => mark._id) ?? []))
  const now = mainRollCallsOf(store, schoolId, createdDt, marked)
  const then = [...now.filter(rollCall => rollCall._id !== _id), ...(before ? [before] : [])]
  const [missed, missedThen] = [now, then].map(rollCalls => missedOn(counting(store, rollCalls)))
  const unreached: string[] = []
  for (const student of marked) {
    const [halves, known] = [missed!.get(student) ?? [], missedThen!.get(student) ?? []]
    const isMore = halves.some(half => !known.includes(half))
    if (!isMore && halves.length === known.length) continue
    const absences = (isMore ? now : then).filter(rollCall => markOf(rollCall, student)?.checked === false)
    if (absences.some(rollCall => markOf(rollCall, student)!.checkedN)) continue
    const about = isMore
      ? absenceNote(absences.find(rollCall => rollCall._id === _id) ?? absences[0]!, student)
      : undefined
    const [way] = isMore ? passagesOf(store, student, date) : []
    const news = [newsOf(isMore ? halves : [], !!markOf(day, student)?.checked, date), way && `${saidOf(way)}.`]
      .filter(Boolean)
      .join(' ')
    if (!tellParentsOf(store, student, news, about) && isMore)
      unreached.push(studentCalled(store.need(Students, student)))
  }
  if (unreached.length)
    notify(store, [day?.takenBy], {
      schoolId,
      text: `Nobody at home could be told who was missing on ${formatDay(date)}: ${unreached.join(', ')}. Please call.`,
    })
}

/** Parents who were told that their child is missing hear that it has come, though nobody corrects the roll. */
export function tellOfArrival(store: Records, passage: Passage) {
  const { schoolId, studentId, recordDt } = passage
  const rollCalls = counting(store, mainRollCallsOf(store, schoolId, dateOf(recordDt), new Set([studentId])))
  const isNews = missedOn(rollCalls).has(studentId) && !rollCalls.some(each => markOf(each, studentId)?.checkedN)
  if (recordDt === today() && isNews)
    tellParentsOf(store, studentId, `${newsOf([], true, recordDt)} ${saidOf(passage)}.`)
}

/** The notice goes with the note that it is about. Answers whether anybody can be reached. */
function tellParentsOf(store: Records, studentID: string, news: string, about?: AbsenceNote) {
  const student = store.need(Students, studentID)
  const { schoolID: schoolId } = student
  const text = `${studentCalled(student)} ${news}`
  const parents = familyOf(store, studentID, 'parent')
  const notice = {
    schoolId,
    text,
    opens: { page: 'attendance', student: studentID },
    ...(about && { about: { cache: AbsenceNotes.cache, id: about._id } }),
  } as const
  tellFamily(store, 'attendance', studentID, notice, id => parents.includes(id))
  const { users, mails, mobiles } = waysTo(store, student)
  send(store, { by: 'mail', to: mails, subject: text, body: text })
  sendShort(store, schoolId, { by: 'sms', to: mobiles, body: text, template: 'absence' })
  return users.length + mails.length + mobiles.length > 0
}

/** Somebody else's, only who leads the class. */
const mayTakeBack = (context: Context, { classId, takenBy }: ClassAbsenceDay) =>
  context.opensClass(classId, 'staff') && (isOwn(context, takenBy) || leads(context, context.classOf(classId)))

export const rules = [
  rule(AttendanceDays, {
    remove: [{ who: studentOffice }, { who: staffRoles, if: mayTakeBack }],
    follow({ everything }, day, before) {
      noteAbsences(everything, day, before)
      tellParents(everything, day, before)
    },
  }),
]

/** The office takes it for any class, from a desk of its own. */
function classToTake(context: Context, classId: string) {
  if (!context.is(studentOffice)) assertOn(context, 'takingAttendance')
  return classAtWork(context, classId)
}

export const methods: Handlers = {
  absCheck: staff((context, _school, classId, date, subject) => {
    refuseFuture(date)
    const { store } = context
    const aClass = classToTake(context, classId)
    const before = rollCallOf(store, aClass, date, subject)
    const expected = expectedIn(store, aClass, date, subject)
    // A fresh roll call begins with what the day knows already, also from the class before a move.
    const ofDay = mainRollCallsOf(store, aClass.schoolID!, dateOf(date), new Set(expected.map(line => line._id!)))
    const marksOf = (rollCalls: ClassAbsenceDay[]) =>
      new Map(
        rollCalls.flatMap(({ marks, takenAt: at }) =>
          marks.map(mark => [mark._id, { ...mark, isAtSchool: mark.checked, at }] as const),
        ),
      )
    const latest = marksOf(ofDay.sort((one, other) => one.takenAt.getTime() - other.takenAt.getTime()))
    const marks = marksOf(before ? [before] : [])
    const leaves = leavesOn(store, aClass, date)
    const asked = new Map(leaves.map(leave => [leave.studentID, { isAtSchool: false, at: leave.creationDate! }]))
    const notified = new Set(leaves.filter(leave => isVouchedFor(store, leave)).map(leave => leave.studentID))
    return {
      pCheck: !!before,
      record: before && (context.is(studentOffice) || mayTakeBack(context, before)) ? before._id : undefined,
      version: versionOf(before),
      aList: expected.map(({ _id = '', studentID = '', studentName = '', rollNo }) => {
        const passages = passagesOf(store, _id, date)
        const [[way], passage] = [passages, atClass(passages)]
        const isFetched = !!passage && !isComing(passage)
        return {
          _id,
          studentID,
          studentName,
          rollNo,
          checked: marks.get(_id)?.checked ?? isAtSchool(latest.get(_id), wordOf(passage), asked.get(_id)) ?? true,
          checkedN: marks.get(_id)?.checkedN ?? (latest.get(_id)?.checkedN || notified.has(_id) || isFetched),
          ...(way && { way: saidOf(way) }),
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
    const roll = new Set(expectedIn(store, aClass, date, subject).map(student => student._id))
    const marked = new Set(marks.map(mark => mark._id))
    if (!marks.length || marked.size < marks.length || marks.some(mark => !roll.has(mark._id)))
      throw wrong('The students of the class have changed. Record the attendance again.')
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
      marks: [...marks, ...(before?.marks.filter(mark => !marked.has(mark._id)) ?? [])],
    })
  }),
}

const office = only(studentOffice)

export const publications: Publishers = {
  abscls: signedIn(({ classOf }, classId) => [records(AttendanceDays, { classId: classOf(classId)._id })]),
  attendList: office((_, createdDt) => [records(AttendanceDays, { createdDt })]),
  attendListCls: office(() => [
    records(Classes, {}, { fields: ['schoolID', ...classCard] }),
    records(Subjects, {}, { fields: ['type', 'schoolID', 'code', 'subject'] }),
  ]),
}
