import { teaching } from '../../contract/access.ts'
import {
  type Classyear,
  className,
  hasLeft,
  isOverBy,
  newClassProblem,
  type StObj,
  servingIn,
} from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type AnyDay, dateOf, daysBetween, formatDay } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { isSameId } from '../../contract/ids.ts'
import type { Meant } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { activity } from '../../contract/words.ts'
import { leads } from '../classes/classes.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { firstDay } from '../classes/members/stays.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { assertNotDearer } from '../fees/preview.ts'
import { keepFormer, type Stored } from './former.ts'
import {
  after,
  assertNotRevived,
  assertWhole,
  type Cells,
  called,
  calledIn,
  changesIn,
  employeeNumbered,
  found,
  including,
  type Row,
  read,
  type Sheets,
  studentNumbered,
  unemptied,
} from './sheets.ts'

/** The sheets of classes and of the lists in them: for the whole school, and for one class. */

type Naming = Pick<Row<'allRolls'>, 'class1' | 'section' | 'year'>

const naming = ({ school }: Context, { class1, section, year }: Naming) => ({
  schoolID: school()._id,
  year: year || school().currYear,
  class1,
  section: section || undefined,
})

function classFor(context: Context, rolls: Rolls, row: Naming) {
  const named = naming(context, row)
  const problem = newClassProblem(named)
  if (problem) throw wrong(problem)
  return rolls.named(named)
}

const classNamed = (context: Context, rolls: Rolls, row: Naming) =>
  found(classFor(context, rolls, row), `class ${[row.class1, row.section, row.year].filter(Boolean).join(' ')}`)

const isTrue = (cell: string) => cell.toLowerCase() === 'true'

export const templateCode =
  ({ store }: Context) =>
  (code: string) =>
    found(called(store, FeeTemplates, 'code', code), `fee template ${code}`).code

function categoryIn({ school }: Context, cell: string) {
  const type = cell === 'Others' ? 'Other' : cell
  const known = ['Main', 'Other', 'Extra', 'BusRoute', ...(school().masterClsCat?.split(',') ?? [])]
  return found(
    known.map(each => each.trim()).find(each => isSameId(each, type)),
    `class type ${type}`,
  )
}

function detailsIn(context: Context, row: Row<'classes'>, known: Classyear | undefined) {
  if (row.maxSeats && !/^\d+$/.test(row.maxSeats)) throw wrong('Max Seat is no whole number.')
  const [from, to] = [after<AnyDay>(row.enrolFrom, known?.enrollStDt), after<AnyDay>(row.enrolTo, known?.enrollEnDt)]
  if (from && to && daysBetween(from, to) < 0) throw wrong('The enrolment ends before it starts.')
  const [status, type] = [unemptied(row.status, 'Status'), unemptied(row.typeOfClass, 'Class Type')]
  return {
    ...(!known && { status: true, typeOfClass: 'Main' }),
    ...changesIn({
      status: read(status, cell => cell === 'Active'),
      typeOfClass: type === known?.typeOfClass ? undefined : read(type, cell => categoryIn(context, cell)),
      classDescription: row.desc,
      classDescriptionLong: row.longDesc,
      maxSeats: read(row.maxSeats, Number),
      enroll: read(row.enrol, isTrue),
      enrollAuto: read(row.autoEnrol, isTrue),
      enrollStDt: read(row.enrolFrom, dateOf),
      enrollEnDt: read(row.enrolTo, dateOf),
      feeTemplate: read(row.feeTemplate, codes => {
        const named = codes.split(',').map(code => templateCode(context)(code.trim()))
        if (known) assertNotDearer(context.store, known, named)
        return named
      }),
    }),
  }
}

/** Who has left the school may stay on a roll, but joins none. */
export function member<T extends Student | Teacher>(person: T, roll: StObj[] | undefined) {
  if (!person.status && !roll?.some(each => each._id === person._id && !hasLeft(each)))
    throw wrong(`${person._id} has left the school.`)
  return person
}

/** A list from June still names who left in September. Only a later day of joining brings them back. */
export function assertNotLeft({ _id }: Student | Teacher, roll: StObj[] | undefined, doj: string | null | undefined) {
  const line = roll?.find(each => each._id === _id)
  if (line && hasLeft(line) && !(doj && isOverBy(line, doj)))
    throw wrong(`${_id} left on ${formatDay(line.dol)}. Who comes back needs a later day of joining.`)
}

function employ(context: Context, rolls: Rolls, aClass: Classyear, { teacherID, name, doj, role }: Cells<'staff'>) {
  const employee = member(employeeNumbered(context, teacherID, name), aClass.classTeacher)
  const known = servingIn(aClass).find(each => each._id === employee._id)
  if ((role !== undefined || doj !== undefined || !known) && !leads(context, aClass))
    throw wrong('Only who is in charge of the class changes its staff.')
  const headTeacher = unemptied(role, 'Role') ?? known?.headTeacher ?? 'Teacher'
  rolls.employ(aClass._id, employee, { doj: read(doj, dateOf), headTeacher })
  return employee
}

function serve(context: Context, rolls: Rolls, aClass: Classyear, row: Cells<'staff'>) {
  assertNotLeft(employeeNumbered(context, row.teacherID, row.name), aClass.classTeacher, row.doj)
  employ(context, rolls, aClass, row)
}

const inCharge = (aClass: Classyear) => servingIn(aClass).filter(each => each.headTeacher === 'Class-Teacher')

/** Takes the place of the class teacher whom the sheet shows, who stays on as a teacher. Nobody does where it is emptied. */
function putInCharge({ store }: Context, rolls: Rolls, aClass: Classyear, teacher: Teacher | null) {
  if (teacher && inCharge(aClass).some(each => each._id === teacher._id)) return
  const former = store.get(Employees, inCharge(aClass)[0]?._id)
  if (former) rolls.employ(aClass._id, former, { headTeacher: 'Teacher' })
  if (teacher) rolls.employ(aClass._id, teacher, { headTeacher: 'Class-Teacher' })
}

/** Nobody is taught in two classes at once. Who is to leave one on a day that is noted already may join another. */
function assertTaughtHere(
  { store }: Context,
  rolls: Rolls,
  aClass: Classyear,
  { _id, studentID }: Student,
  left?: Classyear,
) {
  if (aClass.typeOfClass !== 'Main') return
  const other = store
    .find(Classes, { typeOfClass: 'Main', year: aClass.year, status: true })
    .filter(each => each._id !== aClass._id && each._id !== left?._id)
    .find(each => rolls.get(each._id)?.studentList?.some(line => line._id === _id && !line.dol))
  if (other)
    throw wrong(
      `${studentID} is in ${className(other)}. “Move Students” there leads to ${className(aClass)}; who was never there is taken off first.`,
    )
}

/** A line of a class as it was brought, and how a correction of child or class is meant. */
export interface Placed<R = Cells<'roll'>> {
  of: Classyear
  row: R
  meant: Meant
  /** Whether a row of the sheet is about this line of the class. */
  isKept: (isIt: (row: R) => boolean) => boolean
}

/** `classOf` finds the class that a row names. */
export function placedIn<R>(
  classOf: (row: R) => Classyear,
  { row, rows, meant }: { row: R; rows: readonly R[]; meant: Meant },
): Placed<R> {
  const aClass = classOf(row)
  return { of: aClass, row, meant, isKept: isIt => rows.some(each => isIt(each) && classOf(each)._id === aClass._id) }
}

/**
 * Puts somebody on the list of a class or a route, or changes the line that is there. Where a brought line now names another
 * child or class, whoever stood there was never there, or goes today or on the new day of joining; but two may also have
 * changed places in the list.
 */
export function enrol(context: Context, rolls: Rolls, aClass: Classyear, row: Cells<'roll'>, was?: Placed) {
  const student = studentNumbered(context, row.studentID, row.name)
  const former = was && studentNumbered(context, was.row.studentID)
  const isOther = !!was && former!._id !== student._id
  const isPutRight = !!was && (isOther || was.of._id !== aClass._id)
  const isSlip = isPutRight && was.meant === 'slip'
  // Asked about places, nobody has said that the fees which other rows change were wrong.
  if (isPutRight) context.isSlip = false
  const isGone = isPutRight && !(isOther && was.isKept(each => isSameId(each.studentID, former!.studentID)))
  if (isGone && isSlip) rolls.takeOff(was.of._id, former!._id, 'slip')

  const { _id, busStop, studentList } = rolls.get(aClass._id)!
  const known = studentList?.find(line => line._id === student._id)
  const joins = !row.dol && (!known || hasLeft(known))
  // The day in the row is that of whoever stood there.
  const isOthersDay = isPutRight && !isSlip && !(row.doj && row.doj > (was.row.doj ?? ''))
  const day = isOthersDay ? undefined : row.doj
  const doj = joins && !day ? firstDay(aClass, student) : read(day, dateOf)
  const stop = read(row.stop, code => found(calledIn(busStop, 'code', code), `stop ${code} on this route`))
  if (row.dol === undefined) assertNotLeft(student, studentList, row.doj)
  if (joins) assertTaughtHere(context, rolls, aClass, student, was?.of)
  assertWhole(row.rollNo, known?.rollNo)
  rolls.join(_id, row.dol ? student : member(student, studentList), {
    rollNo: row.rollNo,
    doj,
    dol: read(row.dol, dateOf),
    ...(stop !== undefined && { bstop: stop?.code ?? null, stopName: stop?.stopName ?? null }),
    feeId: read(row.feeId, templateCode(context)),
    pickDropType: row.pickDrop,
  })
  if (!isGone || isSlip) return
  if (former!._id === student._id) rolls.moveOn(was.of._id, student, _id, doj!)
  else rolls.leave(was.of._id, former!._id, doj!)
}

/** Whoever teaches a subject belongs to the staff of the class. */
function teach(
  context: Context,
  rolls: Rolls,
  aClass: Classyear,
  { teacherID, elective, ...row }: Cells<'taught'> & Pick<Cells<'allTaught'>, 'elective'>,
) {
  // A class keeps its subjects and terms when the school's list loses them.
  const known = calledIn(aClass.subList, 'subId', row.subject)
  const course = found(called(context.store, Subjects, 'code', row.subject) ?? known, `subject ${row.subject}`)
  const subId = known?.subId ?? row.subject.toUpperCase()
  const teacherId = read(
    teacherID,
    id => employ(context, rolls, aClass, { teacherID: id, name: row.teacherName }).teacherID,
  )
  const { _id, subjectCategory = '', assessmentType = '' } = course
  const taught = {
    elective: !!after(read(elective, isTrue), known?.elective),
    teacherId: after(teacherId, known?.teacherId) ?? '',
  }
  const entry = { _id, subId, subject: subjectCalled(course), subjectCategory, assessmentType, ...taught }
  rolls.change(aClass._id, { subList: including(aClass.subList ?? [], entry, each => each === known) })
}

/** Who came onto the staff only by a slip was never there. Whoever is more than a teacher without a subject stays. */
function strikeIdle(context: Context, rolls: Rolls, was: Placed<Pick<Cells<'taught'>, 'teacherID'>> | undefined) {
  const isIt = ({ teacherID }: { teacherID?: string | null | undefined }) =>
    !!teacherID && isSameId(teacherID, was?.row.teacherID ?? '')
  if (was?.meant !== 'slip' || was.isKept(isIt)) return
  const aClass = rolls.get(was.of._id)!
  const former = servingIn(aClass).find(isIt)
  const teaches = aClass.subList?.some(each => each.teacherId === former?.teacherID)
  if (former?.headTeacher === 'Teacher' && !teaches && leads(context, aClass))
    rolls.strikeEmployee(aClass._id, former._id!)
}

const staffRows = (aClass: Classyear) =>
  servingIn(aClass).map(each => ({ ...each, name: each.teacherName, role: each.headTeacher }))

const studentRows = (aClass: Classyear) =>
  (aClass.studentList ?? []).map(each => ({
    ...each,
    name: each.studentName,
    stop: each.bstop,
    pickDrop: each.pickDropType,
  }))

/** Some of what a line says, by the columns of all sheets that have such lines. */
const storedLine = ({ _id, schoolID = '' }: Classyear, line: StObj): Stored => ({
  id: `${_id}-${line._id}`,
  schoolID,
  cells: { rollNo: line.rollNo, stop: line.bstop, feeId: line.feeId, pickDrop: line.pickDropType },
})

/** The line that a row is about. */
export function lineStored(aClass: Classyear | undefined, { studentID }: Pick<Cells<'roll'>, 'studentID'>) {
  const line = aClass?.studentList?.find(each => isSameId(each.studentID, studentID))
  return line && storedLine(aClass!, line)
}

export function keepFormerLines(store: Records, aClass: Classyear | undefined, before: Classyear) {
  const lines = new Map(aClass?.studentList?.map(line => [line._id, line]))
  for (const line of before.studentList ?? []) {
    const now = lines.get(line._id)
    keepFormer(store, storedLine(before, line), now && storedLine(before, now))
  }
}

const subjectRows = (aClass: Classyear) =>
  (aClass.subList ?? []).map(({ subId, subject, elective, teacherId }) => ({
    subject: subId,
    name: subject,
    elective: elective ? 'True' : 'False',
    teacherID: teacherId,
    teacherName: aClass.classTeacher?.find(each => each.teacherID === teacherId)?.teacherName,
  }))

/** The rows of all active classes, each led by its class. */
const ofAll =
  <R>(rowsOf: (of: Classyear) => R[]) =>
  ({ store }: Context) =>
    store
      .find(Classes, { status: true })
      .flatMap(aClass =>
        rowsOf(aClass).map(row => ({ ...row, class1: aClass.class1, section: aClass.section, year: aClass.year })),
      )

const ofOne =
  <R>(rowsOf: (of: Classyear) => R[]) =>
  ({ classOf }: Context, classId: string) =>
    rowsOf(classOf(classId))

export const sheets: Sheets = {
  classes: {
    load(context, row, { rolls, was, meant }) {
      const known = (row.action === 'Update' ? classNamed : classFor)(context, rolls, row)
      if (known) assertNotRevived(row.status, className(known), known.status, was)
      const details = detailsIn(context, row, known)
      const teacher = read(row.teacherID, id =>
        member(employeeNumbered(context, id, row.teacherName), known?.classTeacher),
      )
      const { _id } = known ?? rolls.create(naming(context, row))
      rolls.change(_id, details)
      if (teacher !== undefined) putInCharge(context, rolls, rolls.get(_id)!, teacher)
      strikeIdle(context, rolls, was && placedIn(() => rolls.get(_id)!, { row: was, rows: [row], meant }))
    },
    rows: ({ store }) =>
      store.find(Classes).map(aClass => {
        const teacher = inCharge(aClass)[0]
        return {
          class1: aClass.class1,
          section: aClass.section,
          year: aClass.year,
          status: activity(aClass.status),
          desc: aClass.classDescription,
          longDesc: aClass.classDescriptionLong,
          feeTemplate: aClass.feeTemplate?.join(', '),
          enrol: aClass.enroll,
          autoEnrol: aClass.enrollAuto,
          enrolFrom: aClass.enrollStDt,
          enrolTo: aClass.enrollEnDt,
          teacherID: teacher?.teacherID,
          teacherName: teacher?.teacherName,
          maxSeats: aClass.maxSeats,
          filledSeats: aClass.currFilledSeat,
          typeOfClass: aClass.typeOfClass === 'Other' ? 'Others' : aClass.typeOfClass,
        }
      }),
  },

  allRolls: {
    corrects: ['class1', 'section', 'studentID'],
    load(context, row, { rolls, rows, was, meant }) {
      const classOf = (each: Naming) => classNamed(context, rolls, each)
      enrol(context, rolls, classOf(row), row, was && placedIn(classOf, { row: was, rows, meant }))
    },
    rows: ofAll(aClass => studentRows(aClass).filter(each => !hasLeft(each))),
    stored: (context, row, { rolls }) => lineStored(rolls.named(naming(context, row)), row),
  },

  allStaff: {
    load: (context, row, { rolls }) => serve(context, rolls, classNamed(context, rolls, row), row),
    rows: ofAll(staffRows),
  },

  allTaught: {
    load(context, row, { rolls, rows, was, meant }) {
      const classOf = (each: Naming) => classNamed(context, rolls, each)
      teach(context, rolls, classOf(row), row)
      strikeIdle(context, rolls, was && placedIn(classOf, { row: was, rows, meant }))
    },
    rows: ofAll(subjectRows),
  },

  taught: {
    who: teaching,
    load(context, row, { rolls, rows, classId, was, meant }) {
      const aClass = rolls.get(classId)!
      teach(context, rolls, aClass, row)
      strikeIdle(context, rolls, was && placedIn(() => aClass, { row: was, rows, meant }))
    },
    rows: ofOne(subjectRows),
  },

  staff: {
    who: teaching,
    load: (context, row, { rolls, classId }) => serve(context, rolls, rolls.get(classId)!, row),
    rows: ofOne(staffRows),
  },

  roll: {
    who: teaching,
    corrects: ['studentID'],
    load(context, row, { rolls, rows, classId, was, meant }) {
      const aClass = rolls.get(classId)!
      enrol(context, rolls, aClass, row, was && placedIn(() => aClass, { row: was, rows, meant }))
    },
    rows: ofOne(studentRows),
    stored: (_, row, { rolls, classId }) => lineStored(rolls.get(classId), row),
  },

  termShares: {
    who: teaching,
    load({ store }, row, { rolls, classId }) {
      const { termList = [] } = rolls.get(classId)!
      const known = calledIn(termList, 'termId', row.term)
      const termId = known?.termId ?? row.term.toUpperCase()
      const { _id, desc = termId } = found(called(store, Terms, 'code', row.term) ?? known, `term ${termId}`)
      const contribution = Number(row.share)
      if (!(contribution >= 0 && contribution <= 100)) throw wrong('The contribution is no number from 0 to 100.')
      const entry = { _id, termId, desc, contribution }
      rolls.change(classId, { termList: including(termList, entry, each => each === known) })
    },
    rows: ofOne(aClass =>
      (aClass.termList ?? []).map(each => ({ term: each.termId, desc: each.desc, share: each.contribution })),
    ),
  },
}
