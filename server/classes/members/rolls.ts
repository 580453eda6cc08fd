import { isDeepStrictEqual } from 'node:util'
import {
  type Classyear,
  type EndedMembership,
  isRoute,
  type RollLine,
  type StaffRollLine,
} from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { classIdOf, className, type Naming, newClassProblem } from '../../../contract/classes/names.ts'
import { atWorkIn, hasLeft, isAwaited, seatsFilled, servingIn, staysOf } from '../../../contract/classes/stays.ts'
import { yearAfter } from '../../../contract/classes/years.ts'
import { type AnyDay, dateOf, dayOf, formatDay, isWithin, today } from '../../../contract/days.ts'
import { isId, isSameId } from '../../../contract/ids.ts'
import type { Meant } from '../../../contract/meant.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import type { Student } from '../../../contract/people/student.ts'
import { Schools } from '../../../contract/setup/kinds.ts'
import { homeOf } from '../../../contract/transport/busStops.ts'
import type { Records } from '../../core/records/records.ts'
import { wrong } from '../../core/rights/refusals.ts'
import { feeCarried } from '../../fees/charges.ts'
import { type Altered, followFees } from '../../fees/following.ts'
import { isGroup } from '../../fees/places.ts'
import { namesOfEmployee, namesOfStudent } from '../../people/names.ts'
import { end, enter, keep, restore, revise, strike } from './lines.ts'
import { type Concerned, mirrorClasses } from './mirrors.ts'
import {
  arriving,
  closedOn,
  defined,
  ended,
  entered,
  firstDay,
  isSameDay,
  isToCome,
  type Said,
  takenOff,
  undone,
} from './stays.ts'

type Details = Partial<Omit<Classyear, '_id' | 'schoolID' | 'studentList' | 'classTeacher'>>
type StudentLine = Said<Omit<RollLine, '_id' | 'studentID' | 'studentName' | 'admissionNo'>>
type StaffLine = Said<Pick<StaffRollLine, 'doj' | 'dol' | 'headTeacher'>>
type Draft = Classyear & { studentList: RollLine[]; classTeacher: StaffRollLine[] }
type Person = Student | Teacher
type Line = RollLine | StaffRollLine

const linesFor = ({ studentList = [], classTeacher = [] }: Classyear, who: Person | Line): Line[] =>
  'teacherID' in who ? classTeacher : studentList

/** A class of the next year begins with it, unless it says otherwise. */
function beginning(store: Records, { schoolID, year }: Details & { schoolID: string }) {
  const school = store.need(Schools, schoolID)
  if (year !== yearAfter(school)) return undefined
  if (year !== school.nextYear || !school.nextYearStDt)
    throw wrong(
      `When does the school year ${year} begin? Please enter it first, under “School Options”: “Next academic year begins on”.`,
    )
  return school.nextYearStDt
}

/** All classes, groups and bus routes, as far as one change has come with them. `changeMembership` hands them out. */
export class Rolls {
  readonly #drafts = new Map<string, Draft>()
  readonly #concerned: Concerned = {
    schools: new Set(),
    students: new Set(),
    employees: new Set(),
    classes: new Set(),
    never: new Map(),
  }

  /** What somebody means by a change of a class goes along with it. */
  readonly #meant = new Map<string, Meant | undefined>()
  /** The fees follow places and prices. */
  readonly fees: Altered[] = []

  constructor(readonly store: Records) {}

  /** The class with what has been done to it so far; the store knows of that only afterwards. */
  get(classId: string): Classyear | undefined {
    return this.#drafts.get(classId) ?? this.store.get(Classes, classId)
  }

  /** The class of this name in this year. Its id tells the year in which it was made, and that may have been changed. */
  named(naming: Naming): Classyear | undefined {
    const id = classIdOf(naming)
    const isIt = (aClass: Classyear | undefined) => !!aClass && isSameId(classIdOf(aClass), id)
    if (isIt(this.get(id))) return this.get(id)
    const { schoolID, year, class1 } = naming
    const kept = this.store.find(Classes, { schoolID, year, class1: { $alike: class1 } })
    return [...kept.map(aClass => this.get(aClass._id)), ...this.#drafts.values()].find(isIt)
  }

  /** A new class, which is active unless it says otherwise. */
  create(given: Details & { schoolID: string }): Classyear {
    const problem = newClassProblem(given)
    if (problem) throw wrong(problem)
    if (this.named(given)) throw wrong('ID already exists!')
    let _id = classIdOf(given)
    // Where it is taken none the less, that class was made for this year and belongs to another now.
    for (let count = 2; this.get(_id); count++) _id = `${classIdOf(given)}-${count}`
    if (!isId(_id)) throw wrong("This can't be the code of a class.")
    const start = { status: true, class1: '', validStDt: given.validStDt ?? beginning(this.store, given) }
    const made = { ...start, ...defined(given), _id, studentList: [], classTeacher: [] }
    this.#drafts.set(_id, made)
    return made
  }

  /** Anything but the members: `{ status: false }` closes the class. What is given as undefined is removed. */
  change(classId: string, details: Details, meant?: Meant) {
    Object.assign(this.#draft(classId), details)
    if (meant) this.#meant.set(classId, meant)
  }

  remove(classId: string) {
    this.#draft(classId)
    if (this.store.get(Classes, classId)) this.store.remove(Classes, classId)
    this.#drafts.delete(classId)
  }

  /**
   * Puts a student on the roll. One who is on it keeps what isn't said, and loses what is said to be `null`. One who had
   * left begins anew, unless it is said when. Answers whether the student wasn't a member before.
   */
  join(classId: string, student: Student, said: StudentLine = {}, meant?: Meant) {
    const draft = this.#draft(classId, student)
    if (meant) this.#meant.set(classId, meant)
    const loc = isRoute(draft) ? homeOf(student) : undefined
    const isKnown = draft.studentList.some(line => line._id === student._id)
    const feeId = isKnown ? undefined : this.#feeBefore(student, draft)
    const given = { loc, feeId, ...defined(said), ...namesOfStudent(student) }
    return enter(draft.studentList, student, given, firstDay(draft, student), (line, known) =>
      entered(this.store.by, draft, line, known),
    )
  }

  /** The school makes its own what a teacher has entered. */
  confirm(classId: string, studentId: string) {
    revise(this.#draft(classId).studentList, studentId, line =>
      hasLeft(line) ? line : { ...line, enteredBy: undefined },
    )
  }

  /** Puts an employee on the staff, as `join` does a student. */
  employ(classId: string, employee: Teacher, said: StaffLine = {}) {
    const draft = this.#draft(classId, employee)
    const doj = said.doj ?? undefined
    const known = atWorkIn(draft).find(each => each._id === employee._id)
    // The list has one line for each, which says what holds now. What was entered today may still be put off.
    if (known && isAwaited(draft, { doj }) && !isWithin(known.doj ?? today(), today(), undefined))
      throw wrong(
        `${employee.teacherName} is on the staff of ${className(draft)}${known.dol ? ` until ${formatDay(known.dol)}` : ''}. Please enter on ${formatDay(doj)} what begins then.`,
      )
    return enter(draft.classTeacher, employee, { ...said, ...namesOfEmployee(employee) })
  }

  /** An employee drives the route, beside those who do already. */
  drive(classId: string, { teacherID }: Pick<Teacher, 'teacherID'>) {
    const draft = this.#draft(classId)
    draft.busDriver = [...new Set([...(draft.busDriver ?? []), teacherID])]
  }

  /** A student leaves; the roll keeps the name for the days before. Answers whether the student was a member. */
  leave(classId: string, studentId: string, on: AnyDay = today()) {
    return end(this.#draft(classId).studentList, studentId, on)
  }

  /**
   * A student who has joined the next class leaves this one for it. Where that is entered late, the student came here until now, unless
   * staying on this roll was a slip.
   */
  moveOn(classId: string, student: Student, movedTo: string, on: AnyDay = today(), meant: Meant = 'change') {
    const { studentList } = this.#draft(classId)
    const { doj } = studentList.find(line => line._id === student._id) ?? {}
    const cameUntil = meant === 'change' && hasLeft({ dol: on }) ? dateOf(today()) : undefined
    revise(studentList, student._id, line => (hasLeft(line) ? line : { ...ended(line, on), movedTo, cameUntil }))
    // Without a day in this class, the student goes there straight from the one before.
    if (doj && dayOf(on) <= dayOf(doj)) this.#relink(student, { classId, day: doj }, { dol: doj, movedTo })
  }

  /** The same for an employee, who also ceases to drive the route. */
  release(classId: string, employeeId: string, on: AnyDay = today()) {
    const draft = this.#draft(classId)
    if (hasLeft({ dol: on })) this.#stopDriving(draft, employeeId)
    return end(draft.classTeacher, employeeId, on)
  }

  /** Takes back a leaving that was noted for later. */
  keep(classId: string, person: Person) {
    keep(linesFor(this.#draft(classId), person), person._id)
  }

  /** The line of a student or an employee is again what it was. */
  putBack(classId: string, line: Line) {
    restore(linesFor(this.#draft(classId), line), line)
  }

  /** Older lists may have lines that are no longer kept like that. */
  tidy(classId: string) {
    const { studentList, classTeacher } = this.#draft(classId)
    for (const line of [...studentList, ...classTeacher]) this.putBack(classId, line)
  }

  /**
   * A student is removed, which ends the stay today. One that was a slip leaves nothing, however long ago it was entered: who was
   * never there owes nothing for it and has no absences there. Answers whether there was anything to remove.
   */
  takeOff(classId: string, studentId: string, meant: Meant = 'change') {
    return revise(this.#draft(classId).studentList, studentId, meant === 'slip' ? undone : takenOff)
  }

  /** Notes on a student's line what is no part of the stay. */
  annotate(classId: string, studentId: string, notes: Pick<RollLine, 'pick' | 'drop' | 'pickDropType' | 'loc'>) {
    revise(this.#draft(classId).studentList, studentId, line => ({ ...line, ...notes }))
  }

  /** For a record that is deleted: its lines go, as if they had never been there. */
  strike(person: Person) {
    for (const classId of this.#classesOf(person)) {
      const draft = this.#draft(classId)
      if ('teacherID' in person) this.#stopDriving(draft, person._id)
      strike(linesFor(draft, person), person._id)
    }
  }

  /** For somebody who leaves the school. */
  leaveAll(person: Person, on: AnyDay = today()) {
    for (const classId of this.#classesOf(person))
      if ('teacherID' in person) this.release(classId, person._id, on)
      else this.leave(classId, person._id, on)
  }

  /** After a student's first day at the school was corrected. */
  arrive(student: Student, noted: AnyDay | undefined) {
    for (const classId of this.#classesOf(student)) {
      const draft = this.#draft(classId)
      revise(draft.studentList, student._id, line => arriving(draft, line, student, noted))
    }
  }

  /** After a record has changed: the lists of the classes repeat the name, and the accounts also the rest. */
  personChanged(person: Person) {
    const { schools, students, employees } = this.#concerned
    const [names, ids] =
      'teacherID' in person ? [namesOfEmployee(person), employees] : [namesOfStudent(person), students]
    for (const classId of this.#classesOf(person))
      revise(linesFor(this.#draft(classId), person), person._id, line => ({ ...line, ...names }))
    schools.add(person.schoolID!)
    ids.add(person._id)
  }

  /** After a class was written by other means, as forms do. */
  classChanged(
    after: Classyear | undefined,
    before: Classyear | undefined,
    isForAll = !after || !before || mirrored.some(field => after[field] !== before[field]),
  ) {
    const aClass = after ?? before
    if (!aClass) return
    const { schools, students, employees, classes, never } = this.#concerned
    const differing = <T>(now: T[] = [], then: T[] = []) => {
      const [isNow, wasThen] = [new Set(now), new Set(then)]
      return [...now, ...then].filter(each => isForAll || !(isNow.has(each) && wasThen.has(each)))
    }
    schools.add(aClass.schoolID!)
    if (isForAll) classes.add(aClass._id)
    for (const { _id = '' } of differing(after?.studentList, before?.studentList)) {
      students.add(_id)
      const lineIn = (one: Classyear | undefined) => one?.studentList?.find(line => line._id === _id)
      const [was, is] = [lineIn(before), lineIn(after)]
      // With a class that is deleted, only those go without a trace who had yet to come.
      if (was && !is && (after || isToCome(was))) never.set(_id, [...(never.get(_id) ?? []), aClass._id])
      this.#followMoves(aClass._id, was, is)
    }
    if (after && before?.validStDt && !isSameDay(after.validStDt, before.validStDt)) this.#beginWith(after, before)
    for (const { _id } of differing(after?.classTeacher, before?.classTeacher)) employees.add(_id!)
    for (const teacherID of differing(after?.busDriver, before?.busDriver))
      employees.add(`${aClass.schoolID}-${teacherID}`)
    if (after && isRoute(after)) this.#followDrivers(after, before)
  }

  /** A route names its drivers, and has them on its staff: whichever was changed, the other follows. */
  #followDrivers(route: Classyear, before: Classyear | undefined) {
    const { _id, schoolID, busDriver = [] } = route
    const staffOf = (of: Classyear | undefined) => new Map(servingIn(of).map(line => [line.teacherID, line]))
    const [staff, former, named] = [staffOf(route), staffOf(before), before?.busDriver ?? []]
    for (const [teacherID, { _id: id = '', headTeacher }] of staff) {
      if (headTeacher !== 'Driver' || busDriver.includes(teacherID)) continue
      if (named.includes(teacherID)) this.release(_id, id)
      else if (former.get(teacherID)?.headTeacher !== 'Driver') this.drive(_id, { teacherID })
    }
    for (const teacherID of busDriver.filter(id => !staff.has(id))) {
      const employee = this.store.get(Employees, `${schoolID}-${teacherID}`)
      if (former.has(teacherID)) this.#stopDriving(this.#draft(_id), `${schoolID}-${teacherID}`)
      else if (employee?.status && !named.includes(teacherID))
        // Who comes back after somebody has stood in keeps the days before.
        this.employ(_id, employee, { headTeacher: 'Driver', dol: null })
    }
  }

  settle() {
    for (const draft of this.#drafts.values()) {
      // What follows from a class may change it once more, and makes a new draft for that.
      this.#drafts.delete(draft._id)
      const before = this.store.get(Classes, draft._id)
      const after = defined({ ...draft, currFilledSeat: seatsFilled(draft), closedOn: closedOn(draft, before) })
      if (before && isDeepStrictEqual(after, defined(before))) continue
      this.store.put(Classes, after, this.#meant.get(draft._id))
    }
    mirrorClasses(this.store, this.#concerned)
    followFees(this.store, this.fees, this.#concerned.students)
  }

  #draft(classId: string, member?: { schoolID?: string }): Draft {
    const aClass = this.get(classId)
    if (!aClass || (member && member.schoolID !== aClass.schoolID))
      throw wrong(`There is no class or group ${classId}.`)
    if (!this.#drafts.has(classId))
      this.#drafts.set(classId, {
        ...aClass,
        studentList: [...(aClass.studentList ?? [])],
        classTeacher: [...(aClass.classTeacher ?? [])],
      })
    return this.#drafts.get(classId)!
  }

  /** Who was to begin with the class does so also when its first day is corrected. Nobody has begun in a year that hasn't. */
  #beginWith(aClass: Classyear, before: Classyear) {
    const { _id, schoolID, year = '', studentList = [], classTeacher = [] } = aClass
    const isYearToCome = year > this.store.need(Schools, schoolID).currYear
    for (const line of [...studentList, ...classTeacher].filter(each => isYearToCome || isToCome(each))) {
      const [kind, enteredOn] = 'teacherID' in line ? [Employees] : [Students, line.enteredOn]
      const person = this.store.get(kind, line._id) ?? {}
      if (isSameDay(line.doj, firstDay(before, person, enteredOn)))
        this.putBack(_id, { ...line, doj: firstDay(aClass, person, enteredOn) })
    }
  }

  /**
   * Who moves leaves one class on the day of joining the next, and what becomes of that stay holds for the one before, whichever
   * way it was corrected. But whoever leaves the school isn't kept in the class before, nor who left on the day of the move.
   */
  #followMoves(classId: string, before: RollLine | undefined, after: RollLine | undefined) {
    const [known = [], now = []] = [before && staysOf(before), after && staysOf(after)]
    const isIn = (stays: RollLine[], { doj }: RollLine) => stays.some(stay => isSameDay(stay.doj, doj))
    const gone = known.filter(stay => stay.doj && !isIn(now, stay))
    const student = gone.length ? this.store.get(Students, before!._id) : undefined
    if (!student?.status) return
    const corrected = now.find(stay => !isIn(known, stay))?.doj
    for (const { doj, dol, movedTo } of gone.filter(stay => isWithin(stay.doj!, undefined, student.dol)))
      this.#relink(student, { classId, day: doj! }, corrected ? { dol: corrected } : { dol, movedTo })
  }

  /** Changes how the stays ended that ended on that day for a move to this class. Who has moved back there never left. */
  #relink(
    student: Student,
    { classId, day }: { classId: string; day: AnyDay },
    ending: Pick<RollLine, 'dol' | 'movedTo'>,
  ) {
    const isMeant = (stay: RollLine) => stay.movedTo === classId && isSameDay(stay.dol, day)
    for (const id of this.#classesOf(student)) {
      const end = ending.movedTo === id ? { dol: undefined, movedTo: undefined } : ending
      const changed = (stay: RollLine) => (isMeant(stay) ? { ...stay, ...end } : stay)
      const line = this.get(id)!.studentList?.find(each => each._id === student._id)
      if (line && staysOf(line).some(isMeant))
        revise(this.#draft(id).studentList, student._id, () => ({
          ...changed(line),
          earlier: line.earlier?.map(changed),
        }))
    }
  }

  /** The lines that somebody has in the classes, as they are by now. */
  placesOf(person: Person): EndedMembership[] {
    return [...this.#classesOf(person)].flatMap(classId => {
      const line = linesFor(this.get(classId)!, person).find(each => each._id === person._id)
      return line ? { classId, line } : []
    })
  }

  /** Where somebody is a member or drives, or was one. */
  #classesOf(person: Person) {
    const { _id, schoolID } = person
    const isIn = (draft: Draft) => linesFor(draft, person).some(line => line._id === _id)
    const own =
      'teacherID' in person
        ? { $or: [{ 'classTeacher._id': _id }, { busDriver: person.teacherID }] }
        : { 'studentList._id': _id }
    const stored = this.store.find(Classes, { schoolID, ...own })
    return new Set([...stored, ...[...this.#drafts.values()].filter(isIn)].map(aClass => aClass._id))
  }

  /** Who is taken off one class and put into the next keeps the own fee, as who is moved does. A group stands for itself. */
  #feeBefore({ currClasses = [], oldClasses = [] }: Student, to: Classyear) {
    if (isGroup(to)) return undefined
    const before = [...oldClasses, ...currClasses].findLast(
      ({ classId, type, year }) => classId !== to._id && type === to.typeOfClass && year === to.year,
    )
    const from = before && this.get(before.classId!)
    return from && feeCarried(this.store, before, from, to)
  }

  #stopDriving(draft: Draft, employeeId: string) {
    const others = draft.busDriver?.filter(teacherID => `${draft.schoolID}-${teacherID}` !== employeeId)
    if (others) draft.busDriver = others
  }
}

/** What the members' own records and role lists say of a class. */
const mirrored = ['class1', 'section', 'year', 'status', 'typeOfClass', 'classDescription', 'hideClass'] as const
