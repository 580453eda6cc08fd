/*
 * Works out the figures of a school and stores them as one record. `figuresOf` reads the students,
 * employees, classes and roles of the school once and derives the counts and lists of people from
 * them. The checks on classes, the work that waits and the last seven days are added by helpers,
 * the latter two with reads of their own. Lists of active people and classes pass through
 * `isHere`, and membership is compared by `_id` in sets.
 */
import { OfficeRequests, RoleRecords } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { kindOfRequest } from '../../contract/accounts/workflow.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { StudentLeaves } from '../../contract/attendance/kinds.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { hasLeft, seatsFilled, servingIn } from '../../contract/classes/stays.ts'
import { withYear } from '../../contract/classes/years.ts'
import { addDays, type Day, dayAt, dayOf, formatDay, momentOn } from '../../contract/days.ts'
import { Notices, PublishedMessages } from '../../contract/messages/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import type { SchoolFigures } from '../../contract/setup/figures.ts'
import { Figures, Schools, SmsUses } from '../../contract/setup/kinds.ts'
import type { School } from '../../contract/setup/school.ts'
import { countBy, groupBy, rounded, sum } from '../../contract/sums.ts'
import { waitingForOffice } from '../attendance/staff/leave.ts'
import { absences } from '../attendance/students/absence.ts'
import { waitingLeaves } from '../attendance/students/leave.ts'
import { mainRollCalls } from '../attendance/students/rollCalls.ts'
import { eachForItself } from '../classes/members/membership.ts'
import { isHere } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'

/** Counts what the managements see at a glance. */
export function daily(store: Records) {
  eachForItself(store, store.find(Schools), school => store.put(Figures, figuresOf(store, school)))
}

/**
 * `now` reaches `lastWeek` alone. Another moment shifts the seven days but leaves the counts of
 * people, classes and waiting work as they are.
 */
export function figuresOf(store: Records, { _id: schoolID, currYear }: School, now = new Date()): SchoolFigures {
  const students = store.find(Students, { schoolID })
  const employees = store.find(Employees, { schoolID })
  const classes = store.find(Classes, { schoolID })
  const active = <T extends Parameters<typeof isHere>[0]>(list: T[]) => list.filter(isHere)
  // Collects the ids on the given classes' lists, without those whose stay has ended. Being a set,
  // it holds a student of two classes once.
  const members = (list: 'studentList' | 'classTeacher', of = active(classes)) =>
    new Set(of.flatMap(aClass => (aClass[list] ?? []).flatMap(line => (hasLeft(line) ? [] : line._id))))
  // These cover active classes of any type and year, so an inactive student still on a club's roll
  // is found as wrongly allocated. For unallocated students `taught` is used, which is narrower.
  const [inClass, atWork] = [members('studentList'), members('classTeacher')]
  // A club or a bus makes nobody a pupil of a class, nor does last year's.
  const taught = members(
    'studentList',
    active(classes).filter(each => each.typeOfClass === 'Main' && each.year === currYear),
  )
  // Feeds `wrongallocStudents`, where a student who is both inactive and taught twice still
  // appears once, as the two conditions are joined in one filter.
  const twice = taughtTwice(active(classes))
  const users = store.find(RoleRecords, { schoolId: schoolID })
  // A role with several flags counts under each, so the figures by flag can add up to more than
  // `sklUsers`: one that is admin and employee adds 1 to both.
  const having = (flag: keyof UsrRole) => users.filter(each => each[flag]).length
  // The `_id` depends on the school alone, so a school has one figures record and not one for each
  // day.
  return {
    _id: `${schoolID}-figures`,
    type: 'B',
    schoolID,
    currYear,
    studentNos: students.length,
    activeStudentNos: active(students).length,
    unallocStudents: active(students)
      .filter(each => !taught.has(each._id))
      .map(namedStudent),
    wrongallocStudents: students
      .filter(each => (!each.status && inClass.has(each._id)) || twice.has(each._id))
      .map(namedStudent),
    teacherNos: employees.length,
    activeTeacherNos: active(employees).length,
    unallocTeachers: active(employees)
      .filter(each => !atWork.has(each._id))
      .map(namedEmployee),
    wrongallocTeachers: employees.filter(each => !each.status && atWork.has(each._id)).map(namedEmployee),
    NoOfClasses: classes.length,
    NoOfActiveClasses: active(classes).length,
    NoOfActiveMainC: active(classes).filter(each => each.typeOfClass === 'Main').length,
    NoOfActiveBusC: active(classes).filter(each => each.typeOfClass === 'BusRoute').length,
    NoOfActiveOtherC: active(classes).filter(each => !['Main', 'BusRoute'].includes(each.typeOfClass!)).length,
    ...soundness(active(classes)),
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

/** Who stands in two main classes of a year, without a day noted on which one of them ends. */
function taughtTwice(classes: readonly Classyear[]) {
  const lines = classes
    .filter(aClass => aClass.typeOfClass === 'Main')
    .flatMap(aClass => aClass.studentList?.map(line => ({ of: aClass, line })) ?? [])
  // The year is part of the key, so S1 in a class of 2025 and in one of 2026 makes two groups of
  // one line. Two classes of 2026 make one group of two, which is reported.
  const byStudent = groupBy(
    lines.filter(({ line }) => !line.dol),
    ({ of, line }) => `${of.year} ${line._id}`,
  )
  // Looking at the first two lines of a group is enough, as a third changes nothing. A group never
  // is empty, which makes `one!` sound.
  return new Set([...byStudent.values()].flatMap(([one, another]) => (another ? one!.line._id : [])))
}

const namedStudent = ({ studentID, studentName, admissionNo }: Student) => ({
  studentID,
  name: studentName,
  admissionNo,
})
const namedEmployee = ({ teacherID, empID, teacherName }: Teacher) => ({ teacherID, empID, teacherName })

/**
 * Each key is the text shown to the reader, and its test says when the fault is present. The order
 * here is the order in the message. Missing or zero `maxSeats` means no limit, and a bus driver
 * counts as staff.
 */
const faults: Record<string, (of: Classyear) => boolean> = {
  'no type': aClass => !aClass.typeOfClass,
  'no students': aClass => !seatsFilled(aClass),
  'more students than seats': aClass => seatsFilled(aClass) > (aClass.maxSeats || Infinity),
  'no staff': aClass => !servingIn(aClass).length && !aClass.busDriver?.length,
  'no class teacher': aClass =>
    aClass.typeOfClass === 'Main' && !servingIn(aClass).some(each => each.headTeacher === 'Class-Teacher'),
}

function soundness(classes: Classyear[]) {
  const lists: Pick<SchoolFigures, 'errorClass' | 'correctClass'> = { errorClass: [], correctClass: [] }
  for (const aClass of classes) {
    const named = {
      class1: withYear(className(aClass), aClass, classes),
      typeOfClass: aClass.typeOfClass,
      desc: aClass.classDescription,
    }
    const found = Object.keys(faults).filter(fault => faults[fault]!(aClass))
    // A class stands in one of the two lists and only once, with its faults joined: `Class 5: no
    // staff, no class teacher`. Without a description its name leads the text.
    if (found.length) lists.errorClass.push({ ...named, desc: `${named.desc ?? named.class1}: ${found.join(', ')}` })
    else lists.correctClass.push({ ...named, capacity: aClass.maxSeats, filled: seatsFilled(aClass) })
  }
  return lists
}

/** How many there are of each. */
const tally = (names: string[]) => Object.fromEntries(countBy(names, name => name))

function waiting(store: Records, schoolID: string): SchoolFigures['dash'] {
  const leaves = store.find(StudentLeaves, { schoolID, ...waitingLeaves(store) })
  const others = store.find(OfficeRequests, { schoolID, rst: { $ne: 'Completed' } })
  // Leaves are counted under the description of their class, or under the class id if there is
  // none. `reqSince` sorts days as text, which is by time for days such as `2026-02-03`; with
  // nothing waiting it is `undefined`.
  return {
    sleaveAppr: leaves.length,
    sleave: tally(leaves.map(each => store.get(Classes, each.cls)?.classDescription ?? each.cls)),
    eleaveAppr: waitingForOffice(store, schoolID).length,
    adm: store.find(Applications, { schoolId: schoolID, applicationStatus: 'Submitted' }).length,
    reqAppr: others.length,
    reqSince: others.map(each => dayAt(each.creationDate)).sort()[0],
    reqList: tally(others.map(kindOfRequest)),
  }
}

/** Day by day up to yesterday. */
function lastWeek(store: Records, school: string, now: Date): SchoolFigures['dash'] {
  // On 3 June this gives 27 May to 2 June, oldest first. Today is left out, since it is not over.
  const days = [7, 6, 5, 4, 3, 2, 1].map(ago => addDays(dayAt(now), -ago))
  const since = momentOn(days[0]!)
  // A message without `creationDateChg` counts as 0 and falls out here, which the `!` in the
  // grouping relies on. Messages of today pass the filter but land under a day that is never read.
  const messages = countBy(
    store.find(PublishedMessages, { school, parent: null }).filter(each => (each.creationDateChg ?? 0) >= since),
    each => dayAt(each.creationDateChg!),
  )
  // Keeps the records and not their number, because one record can stand for several texts; their
  // `count` is summed below.
  const texts = groupBy(store.find(SmsUses, { schoolId: school, at: { $gte: since } }), each => dayAt(each.at))
  // Each reader of each message has one.
  const notices = countBy(
    store.find(Notices, { schoolId: school, courier: 'inAppMsg' }).filter(each => each.timestamp >= since),
    each => dayAt(each.timestamp),
  )
  // Gives, for each day, a share per absent person. The roll calls are cut to the seven days
  // first, and the shares are added up below, so two whole shares give 2.
  const absent = absences(
    store,
    mainRollCalls(store, school).filter(rollCall => days.includes(dayOf(rollCall.createdDt))),
  )
  const named = (day: Day) => formatDay(day, 'DD-MMM')
  // Both lists run over `days`, so they have seven entries in the same order, with 0 for a day on
  // which nothing happened.
  return {
    msg: days.map(day => ({
      day: named(day),
      stat: {
        msgs: messages.get(day) ?? 0,
        sms: sum(texts.get(day) ?? [], each => each.count),
        notifications: notices.get(day) ?? 0,
      },
    })),
    abslist: days.map(day => ({
      day: named(day),
      count: rounded(sum([...(absent.get(day)?.values() ?? [])], share => share)),
    })),
  }
}
