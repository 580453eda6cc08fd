import type { Mark } from '../../../contract/attendance/calls.ts'
import { AttendanceDays } from '../../../contract/attendance/kinds.ts'
import type { ClassAbsenceDay } from '../../../contract/attendance/records.ts'
import type { AttendanceRow, Headcount, ReportPeriod } from '../../../contract/attendance/reports.ts'
import { studentOffice } from '../../../contract/attendance/roles.ts'
import { belongsOn, type Day, dateOf, dayOf, formatDay, isWithin } from '../../../contract/days.ts'
import { compare } from '../../../contract/query.ts'
import { type Classyear, className } from '../../../contract/setup/classyear.ts'
import { groupBy } from '../../../contract/sums.ts'
import { type Context, Refused } from '../../core/access.ts'
import type { Records } from '../../core/store.ts'
import { periodOf } from '../days.ts'
import { absentIn, chosen, classAtWork, lessonNames } from './sheets.ts'

interface Counted {
  _id: string
  studentID: string
  studentName: string
  /** The first letter of the gender: sheets that were loaded say "F" as often as "Female". */
  gender: string | undefined
}

export const titleOf = (of: Classyear) => of.classDescription || className(of)

function mainClasses({ is, store }: Context) {
  if (!is(studentOffice)) throw new Refused()
  return store.find('Classyear', { typeOfClass: 'Main' }).sort((a, b) => compare(className(a), className(b)))
}

/**
 * The attendance of a period, for reports to read: of one class, or for the office of all main classes. A year has a
 * million marks, so each student is looked up only once.
 */
export class Register {
  readonly period: ReportPeriod
  /** Those in use, and former ones that have taken attendance in the period. */
  readonly classes: Classyear[]
  /** By date, and within a date by class. */
  readonly sheets: ClassAbsenceDay[]
  readonly lessonOf: (sheet: ClassAbsenceDay) => string
  readonly #store: Records
  readonly #students = new Map<string, Counted>()

  constructor(context: Context, from: Day, to: Day, classId?: string) {
    const { store } = context
    const classes = classId ? [classAtWork(context, classId)] : mainClasses(context)
    const nameOf = lessonNames(store)
    this.period = periodOf(from, to)
    this.sheets = classes
      .flatMap(of => store.find(AttendanceDays, { classId: of._id }))
      .filter(sheet => isWithin(sheet.createdDt, from, to))
      .sort((a, b) => a.createdDt.getTime() - b.createdDt.getTime())
    const taking = new Set(this.sheets.map(sheet => sheet.classId))
    this.classes = classes.filter(of => of.status || taking.has(of._id))
    this.lessonOf = sheet => nameOf(sheet.subject)
    this.#store = store
  }

  byDate = () => groupBy(this.sheets, sheet => dayOf(sheet.createdDt))

  /** Only the classes that have taken any. */
  byClass() {
    const sheets = groupBy(this.sheets, sheet => sheet.classId)
    return this.classes.filter(of => sheets.has(of._id)).map(of => [of, sheets.get(of._id)!] as const)
  }

  /** Whether the class had anybody to take attendance of. */
  isDue = (of: Classyear, day: Day) => !!of.status && !!of.studentList?.some(student => belongsOn(day, student))

  /** All who are on any of these sheets, in the order of the latest. */
  studentsIn(sheets: ClassAbsenceDay[]) {
    const ids = new Set<string>()
    for (const { marks } of sheets.toReversed()) for (const { _id } of marks) ids.add(_id)
    return [...ids].map(id => this.#student(id))
  }

  rowOf = (sheet: ClassAbsenceDay): AttendanceRow => ({
    ...this.headcountOf(sheet.marks),
    Date: formatDay(sheet.createdDt),
    className: titleOf(this.#store.need('Classyear', sheet.classId)),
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
      afemale: absent.female,
      amale: absent.male,
      count: absent.total,
    }
  }

  /** Of a class that hasn't taken attendance nobody is present, and nobody absent. */
  rollOf(of: Classyear, day: Day): Headcount {
    const date = dateOf(day)
    const roll = (of.studentList ?? []).filter(student => belongsOn(date, student))
    return { ...this.headcountOf([]), ...this.#tally(roll) }
  }

  #tally(students: { _id?: string }[]) {
    const tally = { total: students.length, female: 0, male: 0, err: 0 }
    for (const { _id = '' } of students) {
      const { gender } = this.#student(_id)
      if (gender === 'F') tally.female++
      else if (gender === 'M') tally.male++
      else if (!gender) tally.err++
    }
    return tally
  }

  #student(_id: string): Counted {
    const known = this.#students.get(_id)
    if (known) return known
    const { studentID = _id, studentName = _id, gender } = this.#store.get('Student', _id) ?? {}
    const student = { _id, studentID, studentName, gender: gender?.[0]?.toUpperCase() }
    this.#students.set(_id, student)
    return student
  }
}
