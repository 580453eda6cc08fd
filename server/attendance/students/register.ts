import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { AttendanceRow, Headcount, ReportPeriod } from '../../../contract/attendance/reports.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { presentOn, wasThereOn } from '../../../contract/classes/stays.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { type Day, dayOf, formatDay, isWithin } from '../../../contract/days.ts'
import { type Gender, genderOf } from '../../../contract/people/gender.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { compare } from '../../../contract/query.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, Refused } from '../../core/rights/access.ts'
import { periodOf } from '../days.ts'
import { absences, counting } from './absence.ts'
import { absentIn, chosen, classAtWork, lessonNames } from './rollCalls.ts'

interface Counted {
  _id: string
  studentID: string
  studentName: string
  gender: Gender | undefined
}

function mainClasses({ is, store }: Context) {
  if (!is(studentOffice)) throw new Refused()
  return store.find(Classes, { typeOfClass: 'Main' }).sort((a, b) => compare(className(a), className(b)))
}

const dayCalled = ({ createdDt }: ClassAbsenceDay) => dayOf(createdDt)

const wasOpen = ({ status, closedOn }: Classyear, day: Day) => !!status || (!!closedOn && day < dayOf(closedOn))

/**
 * Who has gone up stays on last year's roll too, until that class is closed. But on one day a child is in one main class: the newest,
 * unless only an older one has called it. Answers which of some children a class has on a day.
 */
function ownChildren(classes: Classyear[], rollCalls: ClassAbsenceDay[]) {
  const lines = classes.flatMap(of => (of.studentList ?? []).map(line => ({ of, line })))
  const places = groupBy(lines, ({ line }) => line._id)
  const calling = measure(groupBy(rollCalls, dayCalled), ofDay => new Set(ofDay.map(each => each.classId)))
  return <Child extends { _id?: string }>(aClass: Classyear, day: Day, children: Child[]) => {
    const hasCalled = ({ _id }: Classyear) => !!calling.get(day)?.has(_id)
    const comesBefore = (one: Classyear, other: Classyear) =>
      hasCalled(one) === hasCalled(other) ? one.year! > other.year! : hasCalled(one)
    const isElsewhere = ({ _id }: Child) =>
      !!places.get(_id)?.some(({ of, line }) => comesBefore(of, aClass) && wasThereOn(day, line))
    return children.filter(child => !isElsewhere(child))
  }
}

/**
 * The attendance of a period, for reports to read: of one class, or for the office of all main classes. A year has a
 * million marks, so each student is looked up only once.
 */
export class Register {
  readonly period: ReportPeriod
  /** The classes in use, and former ones that were still open in the period. */
  readonly classes: Classyear[]
  /** By date, and within a date by class. */
  readonly rollCalls: ClassAbsenceDay[]
  readonly lessonOf: (rollCall: ClassAbsenceDay) => string
  readonly #store: Records
  readonly #own: ReturnType<typeof ownChildren>
  /** The earliest school year whose classes took attendance on a day. Those before are over. */
  readonly #since: Map<Day, string | undefined>
  readonly #students = new Map<string, Counted>()

  constructor(context: Context, from: Day, to: Day, classId?: string) {
    const { store } = context
    const classes = classId ? [classAtWork(context, classId)] : mainClasses(context)
    const nameOf = lessonNames(store)
    this.period = periodOf(from, to)
    const all = classes.flatMap(aClass => store.find(AttendanceDays, { classId: aClass._id }))
    const ofPeriod = all.filter(rollCall => isWithin(rollCall.createdDt, from, to))
    const open = classes.filter(each => wasOpen(each, from))
    this.#own = ownChildren(open, ofPeriod)
    this.rollCalls = counting(store, ofPeriod)
      .map(each => ({ ...each, marks: this.#own(store.need(Classes, each.classId), dayCalled(each), each.marks) }))
      .filter(({ marks }) => marks.length)
      .sort((a, b) => a.createdDt.getTime() - b.createdDt.getTime())
    this.#since = measure(this.byDate(), ofDay => ofDay.map(each => store.get(Classes, each.classId)?.year).sort()[0])
    const [days, taking] = [[...this.#since.keys()], new Set(this.rollCalls.map(each => each.classId))]
    const isMeeting = (aClass: Classyear) => days.some(day => this.isDue(aClass, day))
    this.classes = days.length ? classes.filter(each => taking.has(each._id) || isMeeting(each)) : open
    this.lessonOf = rollCall => nameOf(rollCall.subject, store.get(Classes, rollCall.classId))
    this.#store = store
  }

  absences = () => absences(this.#store, this.rollCalls)
  byDate = () => groupBy(this.rollCalls, dayCalled)

  /** Only the classes that have taken any. */
  byClass() {
    const rollCalls = groupBy(this.rollCalls, rollCall => rollCall.classId)
    return this.classes
      .filter(aClass => rollCalls.has(aClass._id))
      .map(aClass => [aClass, rollCalls.get(aClass._id)!] as const)
  }

  #expectedIn = (aClass: Classyear, day: Day) => this.#own(aClass, day, presentOn(aClass, day))

  /** Whether the class should have taken attendance on that day, when others did. */
  isDue = (aClass: Classyear, day: Day) =>
    aClass.optStdAttendence !== false &&
    aClass.year! >= (this.#since.get(day) ?? '9999') &&
    wasOpen(aClass, day) &&
    this.#expectedIn(aClass, day).length > 0

  nameOf = (aClass: Classyear) => withYear(className(aClass), aClass, this.classes)
  titleOf = (aClass: Classyear) => withYear(aClass.classDescription || className(aClass), aClass, this.classes)

  /** All who are on any of these roll calls, in the order of the latest. */
  studentsIn(rollCalls: ClassAbsenceDay[]) {
    const ids = new Set<string>()
    for (const { marks } of rollCalls.toReversed()) for (const { _id } of marks) ids.add(_id)
    return [...ids].map(id => this.#student(id))
  }

  rowOf = (rollCall: ClassAbsenceDay): AttendanceRow => ({
    ...this.headcountOf(rollCall.marks),
    Date: formatDay(rollCall.createdDt),
    className: this.titleOf(this.#store.need(Classes, rollCall.classId)),
    subject: this.lessonOf(rollCall),
    classType: chosen(rollCall.classType),
    slist: absentIn(rollCall).map(mark => this.#student(mark._id).studentName),
  })

  headcountOf(marks: Mark[]): Headcount {
    const all = this.#tally(marks)
    const absent = this.#tally(marks.filter(mark => !mark.checked))
    return {
      ...all,
      pfemale: all.female - absent.female,
      pmale: all.male - absent.male,
      pother: all.other - absent.other,
      afemale: absent.female,
      amale: absent.male,
      aother: absent.other,
      count: absent.total,
    }
  }

  /** A class that hasn't taken attendance has nobody present, and nobody absent. */
  rollOf(aClass: Classyear, day: Day): Headcount {
    return { ...this.headcountOf([]), ...this.#tally(this.#expectedIn(aClass, day)) }
  }

  #tally(students: { _id?: string }[]) {
    const tally = { total: students.length, female: 0, male: 0, other: 0, err: 0 }
    for (const { _id = '' } of students) tally[this.#student(_id).gender ?? 'err']++
    return tally
  }

  #student(_id: string): Counted {
    const known = this.#students.get(_id)
    if (known) return known
    const record = this.#store.get(Students, _id) ?? { studentID: _id, gender: undefined }
    const student = { _id, studentID: record.studentID, studentName: studentCalled(record), gender: genderOf(record) }
    this.#students.set(_id, student)
    return student
  }
}
