import dayjs from 'dayjs'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { dayOf } from '../../contract/days.ts'
import type { SchoolFigures } from '../../contract/setup/figures.ts'
import type { School } from '../../contract/setup/school.ts'
import type { Records, Store } from '../core/store.ts'

/** Counts what the managements see at a glance: now, and again every night. */
export async function keepFigures(store: Store) {
  await store.change(() => {
    for (const school of store.find('School')) store.put('AdminDash', figuresOf(store, school))
  })
  const midnight = dayjs().add(1, 'day').startOf('day')
  setTimeout(() => void keepFigures(store), midnight.diff(dayjs())).unref()
}

export function figuresOf(store: Records, { _id: schoolID, currYear }: School, now = new Date()): SchoolFigures {
  const students = store.find('Student', { schoolID })
  const employees = store.find('Teacher', { schoolID })
  const classes = store.find('Classyear', { schoolID })
  const active = <T extends { status?: boolean }>(list: T[]) => list.filter(each => each.status)
  const users = store.find('UsrRole', { schoolId: schoolID })
  const having = (flag: keyof UsrRole) => users.filter(each => each[flag]).length
  return {
    _id: `${schoolID}-figures`,
    type: 'B',
    schoolID,
    currYear,
    studentNos: students.length,
    activeStudentNos: active(students).length,
    unallocStudents: active(students)
      .filter(each => !each.currClasses?.length)
      .map(({ studentID, studentName, admissionNo }) => ({ studentID, name: studentName, admissionNo })),
    teacherNos: employees.length,
    activeTeacherNos: active(employees).length,
    unallocTeachers: active(employees)
      .filter(each => !each.clsList?.length)
      .map(({ teacherID, empID, teacherName }) => ({ teacherID, empID, teacherName })),
    NoOfClasses: classes.length,
    NoOfActiveClasses: active(classes).length,
    NoOfActiveMainC: active(classes).filter(each => each.typeOfClass === 'Main').length,
    NoOfActiveBusC: active(classes).filter(each => each.typeOfClass === 'BusRoute').length,
    sklUsers: users.length,
    sklUsersS: having('student'),
    sklUsersP: having('parent'),
    sklUsersT: having('employee'),
    sklUsersA: having('admin'),
    sklUsersSA: having('superApprover'),
    sklUsersPA: having('primaryApprover'),
    sklUsersBA: having('backupApprover'),
    dash: { ...waiting(store, schoolID), ...lastWeek(store, schoolID, now) },
  }
}

/** How many there are of each. */
function tally(names: string[]) {
  const counts: Record<string, number> = {}
  for (const name of names) counts[name] = (counts[name] ?? 0) + 1
  return counts
}

function waiting(store: Records, schoolID: string): SchoolFigures['dash'] {
  const requests = store.find('WrkFlw', { schoolID })
  const leaves = requests.flatMap(each => (each.type === 'studentLeave' && each.leaveStatus === 'applied' ? each : []))
  const others = requests.flatMap(each => (each.type === undefined && each.rst !== 'Completed' ? each : []))
  return {
    sleaveAppr: leaves.length,
    sleave: tally(leaves.map(each => store.get('Classyear', each.cls)?.classDescription ?? each.cls)),
    reqAppr: others.length,
    reqList: tally(others.map(each => each.wrkType)),
  }
}

const shortMessages = ['SMS', 'VoiceSMS', 'SMSVoice']

/** Day by day up to yesterday. */
function lastWeek(store: Records, school: string, now: Date): SchoolFigures['dash'] {
  const days = [7, 6, 5, 4, 3, 2, 1].map(ago => new Date(now.getTime() - ago * 86_400_000))
  const messages = store.find('Messages', { school, parent: null })
  const notices = store.find('Notifications', { schoolId: school, courier: 'inAppMsg' })
  const sheets = store.find('ClassOther', { schoolId: school, type: 'Absence' })
  const on = <T>(day: Date, list: T[], date: (each: T) => Date | undefined) =>
    list.filter(each => dayOf(date(each) ?? new Date(0)) === dayOf(day))
  const named = (day: Date) => dayjs(day).format('DD-MMM')
  return {
    msg: days.map(day => {
      const sent = on(day, messages, each => each.creationDateChg)
      const sms = sent.filter(each => shortMessages.includes(each.msgType ?? '')).length
      const notifications = on(day, notices, each => each.timestamp).length
      return { day: named(day), stat: { msgs: sent.length - sms, sms, notifications } }
    }),
    abslist: days.map(day => {
      const marks = on(day, sheets, each => each.createdDt).flatMap(each => each.marks)
      return { day: named(day), count: new Set(marks.filter(mark => !mark.checked).map(mark => mark._id)).size }
    }),
  }
}
