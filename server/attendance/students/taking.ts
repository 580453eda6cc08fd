import { staff as staffRoles } from '../../../contract/access.ts'
import type { AbsenceNote } from '../../../contract/attendance/absenceNotes.ts'
import { AbsenceNotes, AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { addDays, type CalendarDate, type Day, dateOf, dayOf, formatDay, today } from '../../../contract/days.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { Subjects } from '../../../contract/setup/kinds.ts'
import { isComing, type Passage } from '../../../contract/transport/pickUps.ts'
import { leads } from '../../classes/classes.ts'
import { familyOf, notify, waysTo } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { sendShort } from '../../core/outgoing/shortMessages.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, type Handlers, isOwn, only, signedIn, staff, wrong } from '../../core/rights/access.ts'
import { assertOn, tellFamily } from '../../core/rights/features.ts'
import { rule } from '../../core/rights/rules.ts'
import { type Publishers, records } from '../../core/wire/live.ts'
import { refuseFuture, refuseOutdated } from '../days.ts'
import { classCard } from '../rules.ts'
import { counting, isHalf, isOfDay, missedOn } from './absence.ts'
import { isMain, isVouchedFor, leavesOn } from './leave.ts'
import { absentIn, chosen, classAtWork, expectedIn, lessonNames } from './rollCalls.ts'
import { atClass, calledIn, isAtSchool, isMissed, passagesOf, saidOf, wordOf } from './whereabouts.ts'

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

const on = (day: Day) => `${day === today() ? 'today,' : 'on'} ${formatDay(day)}.`

/** From the whole day, half of it or one lesson. */
function missingFrom(lesson: string, day: Day) {
  const isToday = day === today()
  const half = `${isToday ? 'has not come' : 'did not come'} to the ${lesson.toLowerCase()} of school`
  const other = `${isToday ? 'is' : 'was'} ${lesson === 'All Day' ? 'not at school' : `missing from ${lesson}`}`
  return `${isHalf(lesson) ? half : other} ${on(day)}`
}

const hasCome = (to: string, day: Day) => `${day === today() ? 'has come' : 'did come'} to ${to} ${on(day)}`

const markOf = (rollCall: ClassAbsenceDay | undefined, student: string) =>
  rollCall?.marks.find(mark => mark._id === student)

/** What the roll calls of a day say of a child: which of its halves it has missed, and where it was last. */
function readingOf(store: Records, rollCalls: ClassAbsenceDay[]) {
  const counted = counting(store, rollCalls)
  const [missed, called] = [missedOn(counted), calledIn(counted)]
  return (student: string) => ({ halves: missed.get(student) ?? [], last: called.get(student) })
}

/** On a Monday, last Friday is still put right. Who is told of an older day has acted upon it or forgotten it. */
const isStillNews = (day: Day) => day >= addDays(today(), -3)

/**
 * Tells the parents at once whose child is missing, from school or from a lesson after it was there, unless they have said so
 * themselves; and tells them again when it has come, or was noted by mistake.
 */
function tellParents(store: Records, day: ClassAbsenceDay | undefined, before: ClassAbsenceDay | undefined) {
  const { _id, schoolId, classId, createdDt, subject } = (day ?? before)!
  const date = dayOf(createdDt)
  if (!isStillNews(date) || !isMain(store, classId)) return
  const marked = new Set([day, before].flatMap(each => each?.marks.map(mark => mark._id) ?? []))
  const rollCalls = mainRollCallsOf(store, schoolId, createdDt, marked)
  const now = readingOf(store, rollCalls)
  const then = readingOf(store, [...rollCalls.filter(each => each._id !== _id), ...(before ? [before] : [])])
  const lesson = lessonNames(store)(subject, store.get(Classes, classId))
  const unreached: string[] = []
  for (const student of marked) {
    const [{ halves, last }, known] = [now(student), then(student)]
    const passages = passagesOf(store, student, date)
    const [isHere, wasHere] = [last, known.last].map(word => isAtSchool(word, wordOf(atClass(passages))) ?? true)
    const isMore = halves.some(half => !known.halves.includes(half))
    if (isMore || (wasHere && !isHere && isMissed(last))) {
      const noted = [day, ...rollCalls].find(each => markOf(each, student)?.checked === false)!
      if (markOf(noted, student)!.checkedN) continue
      const from = isMore ? (halves.length > 1 ? 'All Day' : halves[0]!) : lesson
      const news = [missingFrom(from, date), ...passages.slice(0, 1).map(way => `${saidOf(way)}.`)].join(' ')
      if (!tellParentsOf(store, student, news, absenceNote(noted, student)))
        unreached.push(studentCalled(store.need(Students, student)))
    } else if (!wasHere && isHere && isMissed(known.last)) {
      const to = known.halves.length || isOfDay(subject) ? 'school' : lesson
      const isSeen = markOf(day, student)?.checked
      tellParentsOf(store, student, isSeen ? hasCome(to, date) : `is no longer noted as away from school ${on(date)}`)
    }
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
  const rollCalls = mainRollCallsOf(store, schoolId, dateOf(recordDt), new Set([studentId]))
  if (recordDt === today() && isMissed(readingOf(store, rollCalls)(studentId).last))
    tellParentsOf(store, studentId, `${hasCome('school', recordDt)} ${saidOf(passage)}.`)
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
    const latest = calledIn(ofDay)
    const leaves = leavesOn(store, aClass, date)
    const asked = new Map(leaves.map(leave => [leave.studentID, { isAtSchool: false, at: leave.creationDate! }]))
    const notified = new Set(leaves.filter(leave => isVouchedFor(store, leave)).map(leave => leave.studentID))
    return {
      pCheck: !!before,
      record: before && (context.is(studentOffice) || mayTakeBack(context, before)) ? before._id : undefined,
      version: versionOf(before),
      aList: expected.map(({ _id = '', studentID = '', studentName = '', rollNo }) => {
        const mark = markOf(before, _id)
        const passages = passagesOf(store, _id, date)
        const [[way], passage] = [passages, atClass(passages)]
        const isFetched = !!passage && !isComing(passage)
        return {
          _id,
          studentID,
          studentName,
          rollNo,
          checked: mark?.checked ?? isAtSchool(latest.get(_id), wordOf(passage), asked.get(_id)) ?? true,
          checkedN: mark?.checkedN ?? (latest.get(_id)?.isNotified || notified.has(_id) || isFetched),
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
      marks: [...marks, ...(before?.marks.filter(mark => !marked.has(mark._id)) ?? [])].map(mark => {
        const was = markOf(before, mark._id)
        return was?.checked === mark.checked ? { ...mark, at: was.at ?? before!.takenAt } : mark
      }),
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
