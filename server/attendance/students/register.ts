import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { AttendanceRow, Headcount, ReportPeriod } from '../../../contract/attendance/reports.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { type Classyear, className, presentOn, wasThereOn } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { type Day, dateOf, dayOf, formatDay, isWithin } from '../../../contract/days.ts'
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

const wasOpen = ({ status, closedOn }: Classyear, day: Day) => !!status || (!!closedOn && day < dayOf(closedOn))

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
  /** The school years whose classes took attendance on a day: next year's are filled long before they meet. */
  readonly #years: Map<Day, Set<string | undefined>>
  readonly #students = new Map<string, Counted>()

  constructor(context: Context, from: Day, to: Day, classId?: string) {
    const { store } = context
    const classes = classId ? [classAtWork(context, classId)] : mainClasses(context)
    const nameOf = lessonNames(store)
    this.period = periodOf(from, to)
    const all = classes.flatMap(aClass => store.find(AttendanceDays, { classId: aClass._id }))
    const ofPeriod = all.filter(rollCall => isWithin(rollCall.createdDt, from, to))
    this.rollCalls = counting(store, ofPeriod).sort((a, b) => a.createdDt.getTime() - b.createdDt.getTime())
    const yearsOf = (rollCalls: ClassAbsenceDay[]) =>
      new Set(rollCalls.map(({ classId }) => store.get(Classes, classId)?.year))
    this.#years = measure(this.byDate(), yearsOf)
    const [taking, years] = [new Set(this.rollCalls.map(rollCall => rollCall.classId)), yearsOf(this.rollCalls)]
    const isMeeting = ({ year }: Classyear) => !years.size || years.has(year)
    this.classes = classes.filter(each => taking.has(each._id) || (isMeeting(each) && wasOpen(each, from)))
    this.lessonOf = rollCall => nameOf(rollCall.subject, store.get(Classes, rollCall.classId))
    this.#store = store
  }

  absences = () => absences(this.#store, this.rollCalls)
  byDate = () => groupBy(this.rollCalls, rollCall => dayOf(rollCall.createdDt))

  /** Only the classes that have taken any. */
  byClass() {
    const rollCalls = groupBy(this.rollCalls, rollCall => rollCall.classId)
    return this.classes
      .filter(aClass => rollCalls.has(aClass._id))
      .map(aClass => [aClass, rollCalls.get(aClass._id)!] as const)
  }

  /** Whether the class should have taken attendance on that day, when others of its year did. */
  isDue = (aClass: Classyear, day: Day) =>
    aClass.optStdAttendence !== false &&
    !!this.#years.get(day)?.has(aClass.year) &&
    wasOpen(aClass, day) &&
    !!aClass.studentList?.some(student => wasThereOn(day, student))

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
    return { ...this.headcountOf([]), ...this.#tally(presentOn(aClass, dateOf(day))) }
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
