import { AttendanceDays, StudentLeaves } from '../../contract/attendance/kinds.ts'
import { dateOf, dayAt, formatDay, isWithin, momentOn, today } from '../../contract/days.ts'
import type { ClassDay } from '../../contract/home/calls.ts'
import { type Handlers, managers, signedIn, staff } from '../core/access.ts'
import { columnPie } from '../core/charts.ts'
import { type Publishers, records } from '../core/live.ts'
import type { Records } from '../core/store.ts'

/** Leave that runs today, and leave that was asked for today. */
const leaveToday = (store: Records, cls: string): ClassDay['lv'] =>
  store
    .find(StudentLeaves, { cls }, { sort: { creationDate: 1 } })
    .filter(
      ({ creationDate, leaveStartDate: from, leaveEndDate: to }) =>
        dayAt(creationDate) === today() || ((from || to) && isWithin(today(), from ?? to, to ?? from)),
    )
    .flatMap(({ studentID, leaveNote = '', leaveStartDate, leaveEndDate }) => {
      const student = store.get('Student', studentID)
      if (!student) return []
      const days = { leaveStartDate: formatDay(leaveStartDate), leaveEndDate: formatDay(leaveEndDate) }
      return { studentId: student.studentID, studentName: student.studentName ?? '', leaveNote, ...days }
    })

const updates: Record<string, string> = { HomeWork: 'Home Work', TodayInClass: 'Today In Class' }

const updatesToday = (store: Records, msgClass: string): ClassDay['msg'] =>
  store
    .find(
      'Messages',
      { msgClass, parent: null, creationDateChg: { $gte: momentOn(today()) } },
      { sort: { creationDateChg: 1 } },
    )
    .flatMap(({ msgType = '', msgSubject, creationBy = '' }) =>
      updates[msgType] ? { subject: [updates[msgType], msgSubject].filter(Boolean).join(': '), creationBy } : [],
    )

const attendanceToday = (store: Records, classId: string): ClassDay['att'] =>
  store.find(AttendanceDays, { classId, createdDt: dateOf(today()) }).map(({ subject, marks }) => ({
    subject,
    total: marks.length,
    absence: marks.filter(mark => !mark.checked).length,
  }))

export const methods: Handlers = {
  getGenderRatio: signedIn(({ store, classOf }, classId) => {
    const students = store.find('Student', { 'currClasses.classId': classOf(classId)._id })
    const counted = (letter: string) => students.filter(each => each.gender?.[0]?.toUpperCase() === letter).length
    const [male, female] = [counted('M'), counted('F')]
    return {
      show: students.every(each => each.gender),
      gender: { total: students.length, male, female },
      graph1: columnPie('pie', new Map(Object.entries({ male, female }))),
    }
  }),

  clsDash1: staff(({ store, classOf }, classId) => {
    const { _id } = classOf(classId, 'staff')
    return { lv: leaveToday(store, _id), msg: updatesToday(store, _id), att: attendanceToday(store, _id) }
  }),
}

export const publications: Publishers = {
  classes1Admin: managers((_, kind, inactiveToo) => [
    records(
      'Classyear',
      { typeOfClass: kind === 'Main' ? kind : { $ne: 'Main' }, ...(!inactiveToo && { status: true }) },
      { fields: ['schoolID', 'class1', 'section', 'year', 'classDescription', 'typeOfClass', 'status'] },
    ),
  ]),
}
