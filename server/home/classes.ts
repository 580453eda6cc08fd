/*
 * Answers questions about one class: how its students divide by gender, and what today holds in
 * leave, published messages and roll calls. Three helpers each read one part of the day from the
 * store, and `clsDash1` joins their lists once `classOf` has found the class. No state is kept
 * between calls, so an answer is worked out afresh from the records. The live list of classes at
 * the end stands apart from these methods.
 */
import { AttendanceDays } from '../../contract/attendance/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { isAwaited, remainingIn } from '../../contract/classes/stays.ts'
import { dateOf, dayAt, formatDay, isWithin, momentOn, today } from '../../contract/days.ts'
import type { ClassDay } from '../../contract/home/calls.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { type Gender, genderOf } from '../../contract/people/gender.ts'
import { Students } from '../../contract/people/kinds.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { byFields } from '../../contract/query.ts'
import { counting } from '../attendance/students/absence.ts'
import { isToldOf, leavesIn } from '../attendance/students/leaveDays.ts'
import { lessonNames } from '../attendance/students/rollCalls.ts'
import { columnPie } from '../core/outgoing/charts.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, managers, signedIn, staff } from '../core/rights/access.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/** Leave that runs today, and leave that was asked for today. */
const leaveToday = (context: Context, aClass: Classyear): ClassDay['lv'] =>
  leavesIn(context.store, aClass, today())
    .filter(leave => isToldOf(context, aClass, leave))
    .sort(byFields({ creationDate: 1 }))
    .filter(
      ({ creationDate, leaveStartDate: from, leaveEndDate: to }) =>
        dayAt(creationDate) === today() || ((from || to) && isWithin(today(), from ?? to, to ?? from)),
    )
    .flatMap(({ studentID, leaveNote = '', leaveStartDate, leaveEndDate }) => {
      // The `studentID` of a leave is the key of a student record, such as GRN-S1001, while the id
      // sent out is that record's own `studentID`, such as S1001. A leave without such a record is
      // left out.
      const student = context.store.get(Students, studentID)
      if (!student) return []
      const days = { leaveStartDate: formatDay(leaveStartDate), leaveEndDate: formatDay(leaveEndDate) }
      return { studentId: student.studentID, studentName: studentCalled(student), leaveNote, ...days }
    })

/**
 * Both filter and label: `updatesToday` drops a message whose type has no entry here.
 */
const updates: Record<string, string> = { HomeWork: 'Home Work', TodayInClass: 'Today In Class' }

/**
 * The subject is joined from the non-empty parts, so homework called Fractions reads "Home Work:
 * Fractions", and one without a subject just "Home Work", with no colon left over.
 */
const updatesToday = (store: Records, msgClass: string): ClassDay['msg'] =>
  store
    .find(
      PublishedMessages,
      { msgClass, parent: null, creationDateChg: { $gte: momentOn(today()) } },
      { sort: { creationDateChg: 1 } },
    )
    .flatMap(({ msgType = '', msgSubject, creationBy = '' }) =>
      updates[msgType] ? { subject: [updates[msgType], msgSubject].filter(Boolean).join(': '), creationBy } : [],
    )

/**
 * A mark that isn't `checked` counts as absent: five marks of which two are unchecked give a total
 * of 5 and an absence of 2.
 */
function attendanceToday(store: Records, aClass: Classyear): ClassDay['att'] {
  const nameOf = lessonNames(store)
  const rollCalls = store.find(AttendanceDays, { classId: aClass._id, createdDt: dateOf(today()) })
  return counting(store, rollCalls).map(({ subject, marks }) => ({
    subject: nameOf(subject, aClass),
    total: marks.length,
    absence: marks.filter(mark => !mark.checked).length,
  }))
}

export const methods: Handlers = {
  getGenderRatio: signedIn(({ store, classOf }, classId) => {
    const aClass = classOf(classId)
    const members = remainingIn(aClass, aClass.studentList).filter(each => !isAwaited(aClass, each))
    // A roll line without a student record falls out here, and so out of the total too.
    const students = members.flatMap(each => store.get(Students, each._id) ?? [])
    const counted = (gender: Gender) => students.filter(each => genderOf(each) === gender).length
    // A student with no gender recorded stays in the total, yet `show` turns false. The pie gets a
    // part for `other` only when that count isn't zero.
    const [male, female, other] = [counted('male'), counted('female'), counted('other')]
    return {
      show: students.every(each => each.gender),
      gender: { total: students.length, male, female, other },
      graph1: columnPie('pie', new Map(Object.entries({ male, female, ...(other && { other }) }))),
    }
  }),

  clsDash1: staff((context, classId) => {
    const { store } = context
    const aClass = context.classOf(classId, 'staff')
    return {
      lv: leaveToday(context, aClass),
      msg: updatesToday(store, aClass._id),
      att: attendanceToday(store, aClass),
    }
  }),
}

/**
 * Any kind but Main selects all classes that aren't Main.
 */
export const publications: Publishers = {
  classes1Admin: managers((_, kind, inactiveToo) => [
    records(
      Classes,
      { typeOfClass: kind === 'Main' ? kind : { $ne: 'Main' }, ...(!inactiveToo && { status: true }) },
      { fields: ['schoolID', 'class1', 'section', 'year', 'classDescription', 'typeOfClass', 'status'] },
    ),
  ]),
}
