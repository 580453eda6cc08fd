import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { AttendanceRow, Headcount, ReportPeriod } from '../../../contract/attendance/reports.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { type Classyear, className, presentOn, wasThereOn } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { addDays, type Day, dateOf, dayOf, formatDay, isWithin } from '../../../contract/days.ts'
import { type Gender, genderOf } from '../../../contract/people/gender.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { compare } from '../../../contract/query.ts'
import { groupBy, measure } from '../../../contract/sums.ts'
import type { Records } from '../../core/records/records.ts'
import { type Context, Refused } from '../../core/rights/access.ts'
import { periodOf } from '../days.ts'
import { absences, counting } from './absence.ts'
import { absentIn, chosen, classAtWork, lessonNames } from './sheets.ts'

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

/** The first day without a class that is closed. Where its record doesn't say, that is the one after its last sheet. */
function endOf(store: Records, { _id: classId, closedOn }: Classyear): Day {
  if (closedOn) return dayOf(closedOn)
  const [last] = store.find(AttendanceDays, { classId }, { sort: { createdDt: -1 }, limit: 1 })
  return last ? addDays(last.createdDt, 1) : ''
}

const never: Day = '9999-12-31'

/** Next year's classes are filled long before they meet. A year begins with its first sheet, or when the one before is closed. */
function startsOf(sheets: Map<Classyear, ClassAbsenceDay[]>, ends: Map<string, Day>) {
  const classes = [...sheets.keys()]
  const years = groupBy(classes, aClass => aClass.year ?? '')
  const starts = measure(years, own => {
    const earlier = classes.filter(aClass => compare(aClass.year, own[0]!.year) < 0)
    const closings = earlier.map(aClass => ends.get(aClass._id) ?? never)
    const days = own.flatMap(aClass => sheets.get(aClass)!).map(sheet => dayOf(sheet.createdDt))
    return [...days, closings.sort().at(-1) ?? ''].sort()[0]!
  })
  return new Map(classes.map(aClass => [aClass._id, starts.get(aClass.year ?? '')!]))
}

/**
 * The attendance of a period, for reports to read: of one class, or for the office of all main classes. A year has a
 * million marks, so each student is looked up only once.
 */
export class Register {
  readonly period: ReportPeriod
  /** Those in use, and former ones that still were in the period. */
  readonly classes: Classyear[]
  /** By date, and within a date by class. */
  readonly sheets: ClassAbsenceDay[]
  readonly lessonOf: (sheet: ClassAbsenceDay) => string
  readonly #store: Records
  readonly #starts: Map<string, Day>
  readonly #ends: Map<string, Day>
  readonly #students = new Map<string, Counted>()

  constructor(context: Context, from: Day, to: Day, classId?: string) {
    const { store } = context
    const classes = classId ? [classAtWork(context, classId)] : mainClasses(context)
    const nameOf = lessonNames(store)
    this.period = periodOf(from, to)
    const all = new Map(classes.map(aClass => [aClass, store.find(AttendanceDays, { classId: aClass._id })]))
    const ofPeriod = [...all.values()].flat().filter(sheet => isWithin(sheet.createdDt, from, to))
    this.sheets = counting(store, ofPeriod).sort((a, b) => a.createdDt.getTime() - b.createdDt.getTime())
    const taking = new Set(this.sheets.map(sheet => sheet.classId))
    this.#ends = new Map(classes.filter(aClass => !aClass.status).map(aClass => [aClass._id, endOf(store, aClass)]))
    this.#starts = startsOf(all, this.#ends)
    // Last year's classes are over when the running year's have begun, also where nobody has closed them.
    const { currYear = '' } = context.school()
    const turn = this.#starts.get(classes.find(({ year }) => year === currYear)?._id ?? '')
    for (const { _id, status, year = '' } of classes) if (status && turn && year < currYear) this.#ends.set(_id, turn)
    this.classes = classes.filter(aClass => this.#isOpen(aClass, from, to) || taking.has(aClass._id))
    this.lessonOf = sheet => nameOf(sheet.subject, store.get(Classes, sheet.classId))
    this.#store = store
  }

  absences = () => absences(this.#store, this.sheets)
  byDate = () => groupBy(this.sheets, sheet => dayOf(sheet.createdDt))

  /** Only the classes that have taken any. */
  byClass() {
    const sheets = groupBy(this.sheets, sheet => sheet.classId)
    return this.classes
      .filter(aClass => sheets.has(aClass._id))
      .map(aClass => [aClass, sheets.get(aClass._id)!] as const)
  }

  /** Whether the class takes attendance, and had anybody to take it of. */
  isDue = (aClass: Classyear, day: Day) =>
    aClass.optStdAttendence !== false &&
    this.#isOpen(aClass, day) &&
    !!aClass.studentList?.some(student => wasThereOn(day, student))

  #isOpen(aClass: Classyear, from: Day, to = from) {
    return to >= this.#starts.get(aClass._id)! && from < (this.#ends.get(aClass._id) ?? never)
  }

  nameOf = (aClass: Classyear) => withYear(className(aClass), aClass, this.classes)
  titleOf = (aClass: Classyear) => withYear(aClass.classDescription || className(aClass), aClass, this.classes)

  /** All who are on any of these sheets, in the order of the latest. */
  studentsIn(sheets: ClassAbsenceDay[]) {
    const ids = new Set<string>()
    for (const { marks } of sheets.toReversed()) for (const { _id } of marks) ids.add(_id)
    return [...ids].map(id => this.#student(id))
  }

  rowOf = (sheet: ClassAbsenceDay): AttendanceRow => ({
    ...this.headcountOf(sheet.marks),
    Date: formatDay(sheet.createdDt),
    className: this.titleOf(this.#store.need(Classes, sheet.classId)),
    subject: this.lessonOf(sheet),
    classType: chosen(sheet.classType),
    slist: absentIn(sheet).map(mark => this.#student(mark._id).studentName),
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

  /** Of a class that hasn't taken attendance nobody is present, and nobody absent. */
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
