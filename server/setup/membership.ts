import { isDeepStrictEqual } from 'node:util'
import { type AnyDay, dateOf, dayOf, formatDay, isWithin, today } from '../../contract/days.ts'
import { isId } from '../../contract/ids.ts'
import { Employees, type Teacher } from '../../contract/people/employee.ts'
import { type Student, Students } from '../../contract/people/student.ts'
import {
  Classes,
  type Classyear,
  classIdOf,
  type clTObj,
  hasLeft,
  isOverBy,
  isRoute,
  type Naming,
  newClassProblem,
  type StObj,
  seatsFilled,
} from '../../contract/setup/classyear.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { homeOf } from '../../contract/transport/busStops.ts'
import { wrong } from '../core/refusals.ts'
import { rule } from '../core/rules.ts'
import type { Records } from '../core/store.ts'
import { keepByRules } from '../core/writes.ts'
import { type Concerned, mirrorClasses } from './mirrors.ts'
import { closedOn, defined, endedOn, endOf, entered, takenOff } from './stays.ts'

/**
 * The one way in which classes, groups and bus routes and their members change. Each class is written once when the work
 * is done, and with it all that follows: its seats, the students' and employees' own lists and the role lists. So give it
 * all rows of a sheet at once; what those rows set off, such as a student's leaving, becomes part of the same change. A
 * step that throws has changed nothing, and the work may go on after it.
 */
export function changeMembership<T>(store: Records, work: (rolls: Rolls) => T): T {
  if (underWay) return work(underWay)
  const rolls = new Rolls(store)
  underWay = rolls
  try {
    const result = work(rolls)
    rolls.settle()
    return result
  } finally {
    underWay = undefined
  }
}

let underWay: Rolls | undefined

type Details = Partial<Omit<Classyear, '_id' | 'schoolID' | 'studentList' | 'classTeacher'>>
type StudentPlace = Omit<StObj, '_id' | 'studentID' | 'studentName' | 'admissionNo'>
type StaffPlace = Pick<clTObj, 'doj' | 'dol' | 'headTeacher'>
type Draft = Classyear & { studentList: StObj[]; classTeacher: clTObj[] }

export class Rolls {
  readonly #drafts = new Map<string, Draft>()
  readonly #searched = new Set<string>()
  readonly #listed = new Map<string, string[]>()
  readonly #concerned: Concerned = { schools: new Set(), students: new Set(), employees: new Set(), classes: new Set() }

  constructor(readonly store: Records) {}

  /** The class with what has been done to it so far; the store knows of that only afterwards. */
  get(classId: string): Classyear | undefined {
    return this.#drafts.get(classId) ?? this.store.get('Classyear', classId)
  }

  /** The class of this name in this year. Its id tells the year in which it was made, and that may have been changed. */
  named({ schoolID, year, class1, section }: Naming): Classyear | undefined {
    const isIt = (of: Classyear | undefined) => !!of && classIdOf(of) === id
    const id = classIdOf({ schoolID, year, class1, section })
    return isIt(this.get(id))
      ? this.get(id)
      : this.store
          .find('Classyear', { schoolID, year, class1 })
          .map(of => this.get(of._id))
          .find(isIt)
  }

  /** A new class, which is active unless it says otherwise. */
  create(given: Details & { schoolID: string }): Classyear {
    const problem = newClassProblem(given)
    if (problem) throw wrong(problem)
    const _id = classIdOf(given)
    if (!isId(_id)) throw wrong("This can't be the code of a class.")
    if (this.get(_id) || this.named(given)) throw wrong('ID already exists!')
    const made = { status: true, class1: '', ...defined(given), _id, studentList: [], classTeacher: [] }
    this.#drafts.set(_id, made)
    return made
  }

  /** Anything but the members: `{ status: false }` closes the class. What is given as undefined is removed. */
  change(classId: string, details: Details) {
    Object.assign(this.#draft(classId), details)
  }

  remove(classId: string) {
    this.#draft(classId)
    const before = this.store.get('Classyear', classId)
    if (before) keepByRules(this.store, Classes, classId, undefined)
    this.#drafts.delete(classId)
    this.classChanged(undefined, before)
  }

  /**
   * Puts a student on the roll. One who is on it keeps what `place` doesn't say; one who had left begins anew, unless
   * `place` says when. A `dol` that is named and left open takes back a leaving that was noted. Answers whether the student
   * wasn't a member before.
   */
  join(classId: string, student: Student, place: StudentPlace = {}) {
    const draft = this.#draft(classId, student)
    this.#note(student._id, classId)
    const loc = isRoute(draft) ? homeOf(student) : undefined
    const given = said({ loc, ...place, ...namesOfStudent(student) })
    return enter(draft.studentList, given, (line, known) => entered(line, known, draft))
  }

  /** The school makes its own what a teacher has entered. */
  confirm(classId: string, studentId: string) {
    const { studentList } = this.#draft(classId)
    const place = studentList.findIndex(each => each._id === studentId && each.enteredBy && !hasLeft(each))
    if (place >= 0) studentList[place] = defined({ ...studentList[place], enteredBy: undefined })
  }

  /** Puts an employee on the staff, as `join` does a student. */
  employ(classId: string, employee: Teacher, place: StaffPlace = {}) {
    const draft = this.#draft(classId, employee)
    this.#note(employee._id, classId)
    return enter(draft.classTeacher, said({ ...place, ...namesOfEmployee(employee) }))
  }

  /** A student leaves; the roll keeps the name for the days before. Answers whether the student was a member. */
  leave(classId: string, studentId: string, on: AnyDay = today()) {
    return end(this.#draft(classId).studentList, studentId, on)
  }

  /** The same for an employee, who also ceases to drive the route. */
  release(classId: string, employeeId: string, on: AnyDay = today()) {
    const draft = this.#draft(classId)
    if (hasLeft({ dol: on })) this.#stopDriving(draft, employeeId)
    return end(draft.classTeacher, employeeId, on)
  }

  /** A student is removed, which ends the stay today or undoes a slip. Answers whether there was anything to remove. */
  takeOff(classId: string, studentId: string) {
    return revise(this.#draft(classId).studentList, studentId, takenOff)
  }

  /** For a record that is deleted: the line goes, as if it had never been there. */
  strikeStudent(classId: string, studentId: string) {
    return strike(this.#draft(classId).studentList, studentId)
  }

  strikeEmployee(classId: string, employeeId: string) {
    const draft = this.#draft(classId)
    this.#stopDriving(draft, employeeId)
    return strike(draft.classTeacher, employeeId)
  }

  /** For a student who leaves the school, or whose last day is `corrected`: what ended on that day follows it. */
  leaveAll(student: Student, on: AnyDay = today(), corrected?: AnyDay) {
    for (const classId of this.#classesOf(student)) endBy(this.#draft(classId).studentList, student._id, on, corrected)
  }

  /** The same for an employee. */
  releaseAll(employee: Teacher, on: AnyDay = today(), corrected?: AnyDay) {
    const driven = this.store.find('Classyear', { schoolID: employee.schoolID, busDriver: employee.teacherID })
    for (const classId of [...driven.map(of => of._id), ...this.#classesOf(employee)]) {
      endBy(this.#draft(classId).classTeacher, employee._id, on, corrected)
      this.release(classId, employee._id, on)
    }
  }

  /** After a student's record was made or changed: name, admission number and picture reach the lists. */
  studentChanged(student: Student) {
    this.#concerned.schools.add(student.schoolID)
    this.#concerned.students.add(student._id)
  }

  employeeChanged(employee: Teacher) {
    this.#concerned.schools.add(employee.schoolID!)
    this.#concerned.employees.add(employee._id)
  }

  /** After a class was written by other means, as forms do. */
  classChanged(after: Classyear | undefined, before: Classyear | undefined) {
    const of = after ?? before
    if (!of) return
    const { schools, students, employees, classes } = this.#concerned
    const isForAll = !after || !before || mirrored.some(field => after[field] !== before[field])
    const differing = <T>(now: T[] = [], then: T[] = []) => {
      const [isNow, wasThen] = [new Set(now), new Set(then)]
      return [...now, ...then].filter(each => isForAll || !(isNow.has(each) && wasThen.has(each)))
    }
    schools.add(of.schoolID!)
    if (isForAll) classes.add(of._id)
    for (const { _id } of differing(after?.studentList, before?.studentList)) students.add(_id!)
    for (const { _id } of differing(after?.classTeacher, before?.classTeacher)) employees.add(_id!)
    for (const teacherID of differing(after?.busDriver, before?.busDriver)) employees.add(`${of.schoolID}-${teacherID}`)
  }

  settle() {
    for (const draft of this.#drafts.values()) {
      // What follows from a class may change it once more, and makes a new draft for that.
      this.#drafts.delete(draft._id)
      const before = this.store.get('Classyear', draft._id)
      const after = defined({ ...draft, currFilledSeat: seatsFilled(draft), closedOn: closedOn(draft, before) })
      if (isDeepStrictEqual(after, before)) continue
      keepByRules(this.store, Classes, after._id, after)
      this.classChanged(after, before)
    }
    this.#rename()
    mirrorClasses(this.store, this.#concerned)
  }

  #rename() {
    const { store } = this
    const { schools, students, employees } = this.#concerned
    for (const schoolID of schools)
      for (const of of store.find('Classyear', { schoolID })) {
        const studentList = renamed(of.studentList, students, id => store.get('Student', id), namesOfStudent)
        const classTeacher = renamed(of.classTeacher, employees, id => store.get('Teacher', id), namesOfEmployee)
        if (studentList || classTeacher)
          store.update('Classyear', of._id, { set: defined({ studentList, classTeacher }) })
      }
  }

  #draft(classId: string, member?: { schoolID?: string }): Draft {
    const of = this.get(classId)
    if (!of || (member && member.schoolID !== of.schoolID)) throw wrong(`There is no class or group ${classId}.`)
    if (!this.#drafts.has(classId))
      this.#drafts.set(classId, {
        ...of,
        studentList: [...(of.studentList ?? [])],
        classTeacher: [...(of.classTeacher ?? [])],
      })
    return this.#drafts.get(classId)!
  }

  /** Where somebody may be a member. The rolls are gone through once, however many leave. */
  #classesOf({ _id, schoolID = '' }: Student | Teacher) {
    if (!this.#searched.has(schoolID))
      for (const of of this.store.find('Classyear', { schoolID }))
        for (const line of [...(of.studentList ?? []), ...(of.classTeacher ?? [])]) this.#note(line._id!, of._id)
    this.#searched.add(schoolID)
    return (this.#listed.get(_id) ?? []).filter(classId => this.get(classId))
  }

  #note(member: string, classId: string) {
    this.#listed.set(member, [...(this.#listed.get(member) ?? []), classId])
  }

  #stopDriving(draft: Draft, employeeId: string) {
    const others = draft.busDriver?.filter(teacherID => `${draft.schoolID}-${teacherID}` !== employeeId)
    if (others) draft.busDriver = others
  }
}

/** What the members' own records and role lists say of a class. */
const mirrored = ['class1', 'section', 'year', 'status', 'typeOfClass', 'classDescription', 'hideClass'] as const

export const namesOfStudent = ({ _id, studentID, studentName, admissionNo }: Student) =>
  defined({ _id, studentID, studentName, admissionNo })

export const namesOfEmployee = ({ _id, teacherID, teacherName }: Teacher) => ({ _id, teacherID, teacherName })

type Line = Pick<StObj, '_id' | 'doj' | 'dol'>

const said = <T extends Line>(place: T) => ('dol' in place ? { ...defined(place), dol: place.dol } : defined(place))

function enter<T extends Line>(list: T[], given: T, asKept = (line: T, _known: T | undefined) => line) {
  const place = list.findIndex(each => each._id === given._id)
  const known = list[place]
  const isNew = !known || hasLeft(known) || isOverBy(known, given.doj)
  const wanted = {
    ...known,
    ...(isNew && !(known && given.dol) && { doj: dateOf(today()), dol: undefined }),
    ...given,
  }
  if (given.dol && !isWithin(given.dol, wanted.doj, undefined))
    throw wrong(`The day of leaving can’t be before that of joining, ${formatDay(wanted.doj)}.`)
  const line = asKept(defined(wanted), known)
  if (!known) list.push(line)
  else if (!isDeepStrictEqual(line, known)) list[place] = line
  return isNew
}

/** Puts in the place of somebody's line what is left of it. Answers whether that is anything else. */
function revise(list: Line[], id: string, rest: (line: Line) => Line | undefined) {
  const place = list.findIndex(each => each._id === id)
  const line = list[place]
  const left = line && rest(line)
  if (line) list.splice(place, 1, ...(left ? [left] : []))
  return left !== line
}

const end = (list: Line[], id: string, on: AnyDay) =>
  revise(list, id, line => (hasLeft(line) ? line : endedOn(line, on)))

/** No stay outlasts the last day at the school. */
function endBy(list: Line[], id: string, on: AnyDay, corrected: AnyDay | undefined) {
  const follows = (line: Line) => !isOverBy(line, on) || (!!corrected && dayOf(line.dol!) === endOf(line, corrected))
  revise(list, id, line => (follows(line) ? endedOn(line, on) : line))
}

const strike = (list: Line[], id: string) => revise(list, id, () => undefined)

/** The list with the names that these people have now; nothing where it has them already. */
function renamed<T extends Line, P>(
  list: T[] | undefined,
  ids: Set<string>,
  personOf: (id: string) => P | undefined,
  namesOf: (person: P) => Partial<T>,
) {
  const next = list?.map(line => {
    const person = ids.has(line._id!) && personOf(line._id!)
    const names = person ? namesOf(person) : {}
    return Object.entries(names).every(([field, value]) => line[field as keyof T] === value)
      ? line
      : { ...line, ...names }
  })
  return next?.some((line, place) => line !== list![place]) ? next : undefined
}

/** Days of leaving that were set in advance come by themselves. */
export function daily(store: Records) {
  changeMembership(store, rolls => {
    // Lists that were kept in another order are put right here.
    for (const { _id: schoolID, currYear } of store.find('School'))
      if (store.first('Classyear', { schoolID, status: true, year: { $ne: currYear } })) turnYear(store, schoolID)
    for (const of of store.find('Classyear', { status: true })) {
      for (const { _id } of of.studentList?.filter(hasLeft) ?? []) {
        const student = store.get('Student', _id)
        if (!student?.currClasses?.some(each => each.classId === of._id)) continue
        rolls.studentChanged(student)
        rolls.change(of._id, {})
      }
      for (const { _id } of of.classTeacher?.filter(hasLeft) ?? []) {
        const employee = store.get('Teacher', _id)
        if (employee) rolls.employeeChanged(employee)
      }
    }
  })
}

/** Everybody's lists begin with the running year. */
function turnYear(store: Records, schoolID: string) {
  changeMembership(store, rolls => {
    for (const of of store.find('Classyear', { schoolID, status: true })) rolls.classChanged(of, undefined)
  })
}

const differs = <T>(record: T, before: T, fields: (keyof T)[]) => fields.some(field => record[field] !== before[field])

/** What is written by the rules, from a form or a method, is followed by itself. */
export const rules = [
  rule(Classes, {
    follow: ({ everything }, record, before) =>
      changeMembership(everything, rolls => rolls.classChanged(record, before)),
  }),
  rule(Schools, {
    follow({ everything }, school, before) {
      if (school && before && school.currYear !== before.currYear) turnYear(everything, school._id)
    },
  }),
  rule(Students, {
    follow({ everything }, student, before) {
      if (student && before && differs(student, before, ['studentName', 'admissionNo', 'picture']))
        changeMembership(everything, rolls => rolls.studentChanged(student))
    },
  }),
  rule(Employees, {
    follow({ everything }, employee, before) {
      if (employee && before && differs(employee, before, ['teacherName', 'picture_url']))
        changeMembership(everything, rolls => rolls.employeeChanged(employee))
    },
  }),
]
