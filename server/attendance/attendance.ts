/*
 * Keeps the attendance of classes and the leave requests of students. absRecord stores a day for
 * the class and passes it to noteAbsences, which writes one note for each absent student; stdAbs
 * reads those notes, while the class reports read the days. Leave requests are stored per class,
 * and leavesOn feeds them into the sheet as the first suggestion of who is away. Names of absent
 * students pass through mayKnow, so two people may get different answers about the same day.
 */
import { isOwnStudent, servesClass } from '../../contract/access.ts'
import type { AttendanceEntry } from '../../contract/attendance/calls.ts'
import { AttendanceDays, StudentLeaves } from '../../contract/attendance/kinds.ts'
import type { StudentLeaveRequest } from '../../contract/attendance/leave.ts'
import type { AbsenceNote, ClassAbsenceDay } from '../../contract/attendance/records.ts'
import {
  type AnyDay,
  belongsOn,
  type Day,
  dateOf,
  dayOf,
  eachMonth,
  formatDay,
  isWithin,
  today,
  todayAnywhere,
  weekdayOf,
} from '../../contract/days.ts'
import type { Classyear } from '../../contract/setup/classyear.ts'
import { average, countBy, groupBy, measure, share, sum } from '../../contract/sums.ts'
import { type Context, type Handlers, signedIn, staff, wrong } from '../core/access.ts'
import { columnChart } from '../core/charts.ts'
import { type Publishers, records } from '../core/live.ts'
import { newId, type Records } from '../core/store.ts'
import { writerOf } from '../core/writer.ts'

/**
 * Compares with the latest date that is today anywhere, so a device ahead of the server's clock
 * can still record its own day.
 */
function refuseFuture(date: Day) {
  if (date > todayAnywhere().latest) throw wrong('Date is in future')
}

/** Students who belong to the class on that day, in the order of the roll. */
const onRoll = (of: Classyear, day: AnyDay) =>
  (of.studentList ?? [])
    .filter(student => student._id && belongsOn(day, student))
    .sort((a, b) => Number(a.rollNo ?? 999) - Number(b.rollNo ?? 999))

/**
 * Newest first, in one subject or, without one, in every subject. clsAbs relies on this order when
 * it turns the list round.
 */
const taken = (store: Records, classId: string, subject?: string) =>
  store.find(
    'ClassOther',
    { type: 'Absence', classId, ...(subject !== undefined && { subject }) },
    { sort: { createdDt: -1 } },
  )

/** Who is on leave on a day, as far as the class was told. One date alone means that day. */
const leavesOn = (store: Records, classId: string, day: AnyDay) =>
  store.find('WrkFlw', { type: 'studentLeave', cls: classId }).flatMap(leave => {
    // Fills the missing date from the other one: a leave that gives 8 January as its end alone
    // runs from the 8th to the 8th. A leave without either date is dropped, so callers can count
    // on both. The status is not looked at, and a leave merely applied for counts too.
    const from = leave.leaveStartDate ?? leave.leaveEndDate
    const to = leave.leaveEndDate ?? from
    return from && to && isWithin(day, from, to) ? { ...leave, leaveStartDate: from, leaveEndDate: to } : []
  })

/**
 * No choice and 'None' both become an empty text.
 */
const chosen = (choice = 'None') => (choice === 'None' ? '' : choice)

/** Who is away, and why, is for the family and those who work with the class. */
const mayKnow = ({ asker, opensClass }: Context, classId: string, student: string | undefined) =>
  isOwnStudent(asker.role, student) || opensClass(classId, 'staff')

/**
 * Ids of the absent students whom the asker may know about. Staff of the class get the whole list,
 * a family its own child, others nothing.
 */
const knownAbsent = (context: Context, day: ClassAbsenceDay) =>
  day.marks.filter(mark => !mark.checked && mayKnow(context, day.classId, mark._id)).map(mark => mark._id)

/**
 * The counts cover the whole class, while the names are limited to what the asker may know. With
 * three absent, a parent of one of them sees an absence of 3 and a single name.
 */
function entry(context: Context, day: ClassAbsenceDay): AttendanceEntry {
  const absent = day.marks.filter(mark => !mark.checked)
  return {
    month: formatDay(day.createdDt),
    subject: chosen(day.subject),
    classType: chosen(day.classType),
    total: day.marks.length,
    absence: absent.length,
    absentees: knownAbsent(context, day)
      .map(id => context.store.get('Student', id)?.studentName ?? id)
      .join(', '),
  }
}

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

/**
 * Brings the students' own records in line with the day. The id of a note is made of the day and
 * the student, so recording again overwrites the note in place. When a student is corrected to
 * present, the earlier note is taken away.
 */
function noteAbsences(store: Records, day: ClassAbsenceDay) {
  for (const { _id, checked } of day.marks) {
    // Built for those present as well, since its _id is what finds a note left by an earlier
    // record.
    const note = absenceNote(day, _id)
    if (!checked) store.put('StudentOther', note)
    else if (store.get('StudentOther', note._id)) store.remove('StudentOther', note._id)
  }
}

const attendance = {
  absCheckToday: signedIn((context, _school, classId, date) => {
    const { store, classOf } = context
    const { _id } = classOf(classId)
    const days = taken(store, _id).filter(day => dayOf(day.createdDt) === dayOf(date))
    // The ids are narrowed in the same way as the names in `entry`; otherwise they would tell what
    // the list holds back.
    const absent = days.flatMap(day => knownAbsent(context, day))
    return {
      alist: days.map(day => entry(context, day)),
      hlist: leavesOn(store, _id, date)
        .filter(leave => mayKnow(context, _id, leave.studentID))
        .map(leave => ({
          sid: store.get('Student', leave.studentID)?.studentID ?? leave.studentID,
          sname: store.get('Student', leave.studentID)?.studentName ?? '',
          leaveNote: leave.leaveNote ?? '',
          leaveStartDate: leave.leaveStartDate,
          leaveEndDate: leave.leaveEndDate,
        })),
      aids: [...new Set(absent)],
    }
  }),

  absCheck: staff(({ store, classOf }, _school, classId, date, subject) => {
    refuseFuture(date)
    // Opened for 'staff', the same degree that mayKnow asks for, because the sheet shows the whole
    // class by name.
    const of = classOf(classId, 'staff')
    const before = taken(store, of._id, subject).find(day => dayOf(day.createdDt) === date)
    // Empty when the roll wasn't taken yet. Each student then starts from the leaves: checked
    // false and checkedN true for one on leave, the reverse for the rest. Earlier marks take
    // precedence.
    const marks = new Map(before?.marks.map(mark => [mark._id, mark]))
    const onLeave = new Set(leavesOn(store, of._id, date).map(leave => leave.studentID))
    return {
      pCheck: !!before,
      aList: onRoll(of, date).map(({ _id = '', studentID = '', studentName = '', rollNo }) => ({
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
    refuseFuture(date)
    const of = classOf(classId, 'staff')
    const roll = new Set(onRoll(of, date).map(student => student._id))
    // Finds students who are marked twice: 30 marks for 29 different ids make the set smaller than
    // the list, and the record is refused. Each repeated mark would otherwise count in the totals.
    const marked = new Set(marks.map(mark => mark._id))
    if (!marks.length || marked.size < marks.length || marks.some(mark => !roll.has(mark._id)))
      throw wrong('The students of the class have changed. Record the attendance again.')
    // The earlier record of this day and subject. Its _id makes the put below a replacement, which
    // also keeps the ids of the absence notes stable.
    const before = taken(store, of._id, subject).find(day => dayOf(day.createdDt) === date)
    // The stored day is kept because the notes need its _id, and a new record has none before the
    // put.
    const day = store.put('ClassOther', {
      _id: before?._id,
      type: 'Absence',
      schoolId: of.schoolID!,
      classId: of._id,
      createdDt: dateOf(date),
      takenAt: new Date(),
      subject,
      classType: classType,
      marks,
    })
    noteAbsences(store, day)
  }),

  clsAbs: signedIn((context, classId) => {
    const days = taken(context.store, context.classOf(classId)._id)
    if (!days.length) return { charts: [], alist: [] }
    // From the oldest day on, so that the months run forward in the chart.
    const months = groupBy(days.toReversed(), day => formatDay(day.createdDt, 'MMM YY'))
    // Sorted first, so that the groups come out in the order of the week and not in that of the
    // latest records.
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

  stdAbs: signedIn(({ store, studentOf }, id) => {
    // Newest first matters twice: the list shows the latest absences, and byMonth takes the last
    // note as the oldest.
    const absences = store.find(
      'StudentOther',
      { msgType: 'Absent', studentID: studentOf(id)._id },
      { sort: { targetDate: -1, creationDate: -1 } },
    )
    // Has to come before byMonth, which reads the date of the last note and can't do without one.
    if (!absences.length) return []
    // The chart counts every absence, while the list stops at the latest 100.
    return {
      charts: [columnChart('bar', { Absence: byMonth(absences) })],
      alist: absences.slice(0, 100).map(({ targetDate, classId = '', abs }) => ({
        cdate: formatDay(targetDate),
        classId,
        subject: chosen(abs?.subject),
        classType: chosen(abs?.classType),
      })),
    }
  }),
} satisfies Handlers

/** From the month of the first to the present one, those without any too. */
function byMonth(notes: Pick<AbsenceNote, 'targetDate'>[]) {
  // Notes and months are named by the same function, so that their keys meet when they are
  // counted.
  const named = (day: AnyDay | undefined) => formatDay(day, 'MMM YY')
  // With the oldest note in November and today in January, the months handed over are November,
  // December and January, so December has a place even without an absence.
  return countBy(notes, note => named(note.targetDate), eachMonth(notes.at(-1)!.targetDate!, today()).map(named))
}

const present = (day: ClassAbsenceDay) => day.marks.filter(mark => mark.checked).length
const presentShare = (days: ClassAbsenceDay[]) =>
  share(
    sum(days, present),
    sum(days, day => day.marks.length),
    1,
  )
/**
 * The absent of a day are its marks less those present. Days with 2 and 3 absent average 2.5.
 */
const absentADay = (days: ClassAbsenceDay[]) => average(days, day => day.marks.length - present(day), 1)

// Leave

function requestOf({ store }: Context, id: string) {
  // WrkFlw is read by id alone, so the type is checked here. An unknown id fails the same test,
  // and callers get a student leave or an error.
  const request = store.get('WrkFlw', id)
  if (request?.type !== 'studentLeave') throw wrong('This request no longer exists.')
  return request
}

/**
 * Gives the trimmed text and refuses a blank one. Used for comments and for the note of an
 * approval.
 */
function noteIn(text: string) {
  const note = text.trim()
  if (!note) throw wrong('A note is needed.')
  return note
}

const leave = {
  leaveStudentApply: signedIn(({ store, studentOf }, request) => {
    const { selectClass, leaveStartDate, leaveEndDate, leaveNote } = request
    const { _id, schoolID, currClasses = [] } = studentOf(request.studentID!)
    // The choice was made from a list that may be out of date. One class the student no longer
    // attends refuses the whole request, before anything is stored.
    if (!selectClass.every(id => currClasses.some(each => each.classId === id)))
      throw wrong('The classes of the student have changed. Choose again.')
    // Checked when both dates are given. The same day twice is fine and means a leave of one day.
    if (leaveStartDate && leaveEndDate && leaveEndDate < leaveStartDate)
      throw wrong('The leave would end before it starts.')
    // Each class gets a request of its own, with its own status, so approval in one leaves the
    // others as they are. The Set keeps a class named twice from getting two. `selectClass` still
    // carries the full choice in each of them.
    for (const cls of new Set(selectClass)) {
      const leave: StudentLeaveRequest = {
        _id: newId(),
        type: 'studentLeave',
        schoolID,
        studentID: _id,
        selectClass,
        cls,
        leaveStartDate,
        leaveEndDate,
        leaveNote,
        leaveStatus: 'applied',
        creationDate: new Date(),
      }
      store.put('WrkFlw', leave)
    }
  }),

  addCommentL: signedIn((context, id, text) => {
    const { store, asker, studentOf } = context
    const { cls, studentID } = requestOf(context, id)
    // Whoever serves the class may comment. Anybody else has to pass studentOf, which is called
    // for its check, as the result isn't used.
    if (!servesClass(asker.role, cls)) studentOf(studentID)
    const comment = {
      commentedBy: writerOf(context).name,
      comment: noteIn(text),
      commentDateTime: new Date(),
    }
    store.update('WrkFlw', id, { push: { comment } })
  }),

  stdLeaveDel: signedIn((context, id) => {
    const { studentID, leaveStatus } = requestOf(context, id)
    context.studentOf(studentID)
    // Once approved, a request stays, also for the family that made it.
    if (leaveStatus === 'approved') throw wrong('Cannot delete approved leave')
    context.store.remove('WrkFlw', id)
  }),

  approveStudLeave: staff((context, id, note) => {
    const { cls, leaveStatus } = requestOf(context, id)
    context.classOf(cls, 'staff')
    // Looked at before the update, so that a second approval doesn't replace the first one's note.
    if (leaveStatus === 'approved') throw wrong('Somebody else has approved this request.')
    // noteIn runs while the change is being put together, so a blank note leaves the request
    // unapproved.
    context.store.update('WrkFlw', id, { set: { leaveStatus: 'approved', ackNote: noteIn(note) } })
  }),
} satisfies Handlers

/**
 * Both groups share one set of names. A method added to `leave` under a name used in `attendance`
 * would replace it without a word.
 */
export const methods: Handlers = { ...attendance, ...leave }

/**
 * Each subscription narrows its records by the class or student that was looked up, not by the
 * argument as sent. studLvRqsts selects the status 'applied', so a request leaves that list once
 * it is approved.
 */
export const publications: Publishers = {
  abscls: signedIn(({ classOf }, classId) => [records(AttendanceDays, { classId: classOf(classId)._id })]),
  leaveAppsStudent: signedIn(({ studentOf }, _school, student) => [
    records(StudentLeaves, { studentID: studentOf(student)._id }),
  ]),
  studLvRqsts: staff(({ classOf }, _school, classId) => [
    records(StudentLeaves, { cls: classOf(classId, 'staff')._id, leaveStatus: 'applied' }),
  ]),
}
