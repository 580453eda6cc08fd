/*
 * Turns sheet rows into changes of a class, and a class back into rows. A `List` does this for a
 * single class; `ofOne` and `ofAll` wrap it as a sheet and differ in how they find the class: by
 * the id of the batch, or by the class, section and year in the row. The `put` methods look up and
 * check what a row names, then write through `batch.rolls`, from which following rows read the
 * class as it stands by then. A wrong row is thrown out, while something merely odd goes to `note`
 * and the row is kept.
 */
import { teaching, type Who } from '../../contract/access.ts'
import { type Classyear, isRoute, type RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { hasLeft, isOverBy, servingIn } from '../../contract/classes/stays.ts'
import { type AnyDay, dateOf, dayOf, formatDay, today } from '../../contract/days.ts'
import { meanings } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { leads } from '../classes/classes.ts'
import { assertMayJoin, otherPlace } from '../classes/joining.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { firstDay } from '../classes/members/stays.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { fareProblem } from '../fees/charges.ts'
import { classNamed, isTrue, type Naming, tellOfIdle, templateCode } from './classSheets.ts'
import {
  after,
  assertWhole,
  type Batch,
  type Cells,
  called,
  calledIn,
  employeeNumbered,
  found,
  type Held,
  including,
  read,
  type Sheet,
  type Sheets,
  studentNumbered,
  unemptied,
} from './sheets.ts'

/** The students, staff, subjects and terms of a class. Most have two sheets: one for a single class, and one for all. */

/** What a class holds of a kind. */
export interface List<R> {
  /**
   * `row` holds cells as text. An undefined cell wasn't given and leaves the present value alone,
   * which is different from one that was emptied.
   */
  put(context: Context, aClass: Classyear, row: R, batch: Batch<R>): void
  rows(aClass: Classyear): (Held<R> & { dol?: AnyDay | undefined })[]
}

/** The sheet of the list of one class. `classOf` answers the class, or refuses the asker. */
export const ofOne = <R>(
  list: List<R>,
  who: Who = teaching,
  classOf = (context: Context, classId: string | undefined) => context.classOf(classId, 'staff'),
): Sheet<R> => ({
  who,
  classOf,
  // The class comes from `batch.rolls` and not from the store, so a row builds on what earlier
  // rows of the same batch did to it.
  load: (context, row, batch) => list.put(context, batch.rolls.get(batch.classId)!, row, batch),
  rows: (context, classId) => list.rows(classOf(context, classId)),
})

/** The sheet of that list in all active classes. A school has thousands of lines; who has left by now is for each day to say. */
const ofAll = <R>(list: List<R>): Sheet<R & Naming> => {
  // The lines of a class get its class, section and year, which `load` needs to find the class
  // again. The test for who has left stays outside what `once` wraps, so it runs anew at each
  // reading.
  const rowsOf = once((aClass: Classyear) => {
    const { class1, section, year } = aClass
    return list.rows(aClass).map(row => ({ ...row, class1, section, year }))
  })
  return {
    load: (context, row, batch) => list.put(context, classNamed(context, batch.rolls, row), row, batch),
    rows: ({ store }) =>
      store
        .find(Classes, { status: true })
        .flatMap(rowsOf)
        .filter(row => !hasLeft(row)),
  }
}

/** A list from June still names who left in September. Only a later day of joining brings them back. */
export function assertNotLeft(
  { _id }: Student | Teacher,
  roll: RollLine[] | undefined,
  doj: string | null | undefined,
) {
  // Somebody who isn't on the roll, or hasn't left, passes. For a line that has ended, a row
  // without a day of joining is refused, and one with it passes only if the old stay is over by
  // that day.
  const line = roll?.find(each => each._id === _id)
  if (line && hasLeft(line) && !(doj && isOverBy(line, doj)))
    throw wrong(`${_id} left on ${formatDay(line.dol)}. Who comes back needs a later day of joining.`)
}

/**
 * Adds an employee to the staff or changes their role or day of joining. That takes somebody who
 * leads the class, but naming a teacher who already serves there, with neither role nor day,
 * doesn't; so `subjects.put` can call this for a known teacher. Without a role in the row the
 * present one stays, and a newcomer becomes 'Teacher'.
 */
function employ(context: Context, rolls: Rolls, aClass: Classyear, { teacherID, name, doj, role }: Cells<'staff'>) {
  const employee = employeeNumbered(context, teacherID, name)
  const known = servingIn(aClass).find(each => each._id === employee._id)
  if ((role !== undefined || doj !== undefined || !known) && !leads(context, aClass))
    throw wrong('Only who is in charge of the class changes its staff.')
  const headTeacher = unemptied(role, 'Role') ?? known?.headTeacher ?? 'Teacher'
  rolls.employ(aClass._id, employee, { doj: read(doj, dateOf), headTeacher })
  return employee
}

const staff: List<Cells<'staff'>> = {
  put(context, aClass, row, { rolls }) {
    // Has to come before `employ`, which looks just at who is serving and would take somebody who
    // left for a newcomer.
    assertNotLeft(employeeNumbered(context, row.teacherID, row.name), aClass.classTeacher, row.doj)
    employ(context, rolls, aClass, row)
  },
  rows: aClass => servingIn(aClass).map(each => ({ ...each, name: each.teacherName, role: each.headTeacher })),
}

/** Some ride out on one bus and home on another, but most have changed the bus. */
const otherBus = (here: Classyear, there: Classyear) =>
  `Some on ${className(here)} are on ${className(there)} as well. Whoever has changed the bus needs a Leaving Date there.`

/** Of a class or a route. */
export const students: List<Cells<'roll'>> = {
  put(context, aClass, cells, batch) {
    const { rolls, meant, was } = batch
    // Who has left stays so where that was seen and nobody has touched it.
    const row = { ...cells, dol: cells.dol === undefined ? was?.dol : cells.dol }
    const student = studentNumbered(context, row.studentID, row.name)
    const { _id, busStop, studentList } = rolls.get(aClass._id)!
    const known = studentList?.find(line => line._id === student._id)
    // A row with a leaving date never counts as joining, so an untouched line of somebody who left
    // doesn't bring them back. Without that date, an unknown student and one whose stay has ended
    // both join, and go through the checks below.
    const joins = !row.dol && (!known || hasLeft(known))
    const stop = read(row.stop, code => found(calledIn(busStop, 'code', code), `stop ${code} on this route`))
    if (row.dol === undefined) assertNotLeft(student, studentList, row.doj)
    if (joins) {
      // Gives the checks each class as the batch has it so far, so that an earlier row's leaving
      // date counts when a later row moves the student elsewhere.
      const now = ({ _id }: Classyear) => rolls.get(_id)
      assertMayJoin(context.store, aClass, student, read(row.doj, dateOf) ?? firstDay(aClass, student), now)
      // A second bus is allowed and only noted, since somebody may ride out on one and home on
      // another.
      const other = isRoute(aClass) && otherPlace(context.store, aClass, student._id, now)
      if (other) batch.note(otherBus(aClass, other))
    }
    assertWhole(row.rollNo, known?.rollNo)
    // `stop` has three cases: undefined leaves the stop as it is, null clears both its code and
    // its name, and a found stop sets both. Code and name are written together so that they can't
    // drift apart.
    const said = {
      rollNo: row.rollNo,
      doj: read(row.doj, dateOf),
      dol: read(row.dol, dateOf),
      ...(stop !== undefined && { bstop: stop?.code ?? null, stopName: stop?.stopName ?? null }),
      feeId: read(row.feeId, templateCode(context)),
      pickDropType: row.pickDrop,
    }
    // The meaning of a changed stop matters only to a student who has one already; a first stop
    // passes undefined.
    rolls.join(_id, student, said, known?.bstop && stop !== undefined ? meant(meanings.stop) : undefined)
    // Looked at for those who join a route, as of their day of joining or else today. A fare
    // problem becomes a note and doesn't undo the joining.
    const idle = joins && isRoute(aClass) && fareProblem(context, aClass, stop?.code, dayOf(row.doj ?? today()))
    if (idle) batch.note(idle)
  },
  rows: ({ studentList = [] }) =>
    studentList.map(each => ({ ...each, name: each.studentName, stop: each.bstop, pickDrop: each.pickDropType })),
}

const subjects: List<Cells<'taught'> & Pick<Cells<'allTaught'>, 'elective'>> = {
  put(context, aClass, { teacherID, elective, ...row }, { rolls, said, note }) {
    // A class keeps its subjects and terms when the school's list loses them.
    const known = calledIn(aClass.subList, 'subId', row.subject)
    // The school's list comes first and the class's own entry second; a subject in neither is
    // refused.
    const course = found(called(context.store, Subjects, 'code', row.subject) ?? known, `subject ${row.subject}`)
    // A known subject keeps its id as the class writes it, and a new one is put in capitals: 'eng'
    // is stored as 'ENG'.
    const subId = known?.subId ?? row.subject.toUpperCase()
    // Whoever teaches it belongs to the staff of the class.
    const teacherId = read(
      teacherID,
      id => employ(context, rolls, aClass, { teacherID: id, name: said.teacherName }).teacherID,
    )
    const { _id, subjectCategory = '', assessmentType = '' } = course
    const taught = {
      elective: !!after(read(elective, isTrue), known?.elective),
      teacherId: after(teacherId, known?.teacherId) ?? '',
    }
    const entry = { _id, subId, subject: subjectCalled(course), subjectCategory, assessmentType, ...taught }
    // The old entry is recognised by identity, so `known` and the list given here must come from
    // the same `aClass`. With a freshly read list the match could fail and the subject stand there
    // twice.
    rolls.change(aClass._id, { subList: including(aClass.subList ?? [], entry, each => each === known) })
    // Reads the class again, because whether the former teacher still has a subject shows only
    // after the change.
    tellOfIdle(rolls.get(aClass._id)!, known?.teacherId, note)
  },
  rows: ({ subList = [], classTeacher }) =>
    subList.map(({ subId, subject, elective, teacherId }) => ({
      subject: subId,
      name: subject,
      elective: elective ? 'True' : 'False',
      teacherID: teacherId,
      teacherName: classTeacher?.find(each => each.teacherID === teacherId)?.teacherName,
    })),
}

const terms: List<Cells<'termShares'>> = {
  put({ store }, { _id: classId, termList = [] }, row, { rolls }) {
    const known = calledIn(termList, 'termId', row.term)
    const termId = known?.termId ?? row.term.toUpperCase()
    const { _id, desc = termId } = found(called(store, Terms, 'code', row.term) ?? known, `term ${termId}`)
    const contribution = Number(row.share)
    // Written as a negation so that NaN is refused too: 'abc' gives NaN, for which both
    // comparisons are false. Both 0 and 100 are allowed. A '60%' in the sheet must have lost its
    // sign before it gets here, as `Number` can't read it.
    if (!(contribution >= 0 && contribution <= 100)) throw wrong('The contribution is no number from 0 to 100.')
    const entry = { _id, termId, desc, contribution }
    rolls.change(classId, { termList: including(termList, entry, each => each === known) })
  },
  rows: ({ termList = [] }) => termList.map(each => ({ term: each.termId, desc: each.desc, share: each.contribution })),
}

export const sheets: Sheets = {
  roll: ofOne(students),
  staff: ofOne(staff),
  taught: ofOne(subjects),
  termShares: ofOne(terms),
  allRolls: ofAll(students),
  allStaff: ofAll(staff),
  allTaught: ofAll(subjects),
}
