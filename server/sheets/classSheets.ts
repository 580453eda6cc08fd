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
import { meanings } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { subjectCalled } from '../../contract/people/names.ts'
import type { Student } from '../../contract/people/student.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Subjects } from '../../contract/setup/kinds.ts'
import { activity } from '../../contract/words.ts'
import { leads } from '../classes/classes.ts'
import { assertAtSchool } from '../classes/members/lines.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { firstDay } from '../classes/members/stays.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import {
  after,
  assertWhole,
  type Batch,
  type Cells,
  called,
  calledIn,
  changesIn,
  employeeNumbered,
  found,
  including,
  kept,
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
        return named
      }),
    }),
  }
}

/** A list from June still names who left in September. Only a later day of joining brings them back. */
export function assertNotLeft({ _id }: Student | Teacher, roll: StObj[] | undefined, doj: string | null | undefined) {
  const line = roll?.find(each => each._id === _id)
  if (line && hasLeft(line) && !(doj && isOverBy(line, doj)))
    throw wrong(`${_id} left on ${formatDay(line.dol)}. Who comes back needs a later day of joining.`)
}

function employ(context: Context, rolls: Rolls, aClass: Classyear, { teacherID, name, doj, role }: Cells<'staff'>) {
  const employee = employeeNumbered(context, teacherID, name)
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
function assertTaughtHere({ store }: Context, rolls: Rolls, aClass: Classyear, { _id, studentID }: Student) {
  if (aClass.typeOfClass !== 'Main') return
  const other = store
    .find(Classes, { typeOfClass: 'Main', year: aClass.year, status: true })
    .filter(each => each._id !== aClass._id)
    .find(each => rolls.get(each._id)?.studentList?.some(line => line._id === _id && !line.dol))
  if (other)
    throw wrong(
      `${studentID} is in ${className(other)}. “Move Students” there leads to ${className(aClass)}; who was never there is taken off first.`,
    )
}

/** Puts somebody on the list of a class or a route, or changes the line that is there. */
export function enrol(context: Context, aClass: Classyear, cells: Cells<'roll'>, batch: Batch<Cells<'roll'>>) {
  const { rolls, meant, was } = batch
  // Who has left stays so where that was seen and nobody has touched it.
  const row = { ...cells, dol: cells.dol === undefined ? was?.dol : cells.dol }
  const student = studentNumbered(context, row.studentID, row.name)
  const { _id, busStop, studentList } = rolls.get(aClass._id)!
  const known = studentList?.find(line => line._id === student._id)
  const joins = !row.dol && (!known || hasLeft(known))
  const doj = joins && !row.doj ? firstDay(aClass, student) : read(row.doj, dateOf)
  const stop = read(row.stop, code => found(calledIn(busStop, 'code', code), `stop ${code} on this route`))
  if (row.dol === undefined) assertNotLeft(student, studentList, row.doj)
  if (joins) assertTaughtHere(context, rolls, aClass, student)
  assertWhole(row.rollNo, known?.rollNo)
  rolls.join(_id, student, {
    rollNo: row.rollNo,
    doj,
    dol: read(row.dol, dateOf),
    ...(stop !== undefined && { bstop: stop?.code ?? null, stopName: stop?.stopName ?? null }),
    feeId: read(row.feeId, templateCode(context)),
    pickDropType: row.pickDrop,
  })
  if (known?.bstop && stop !== undefined) rolls.fees.explain(meant(meanings.stop), [{ _id }])
}

/** A list says who teaches now. Whoever did so before is still among the staff, and sees the class. */
function tellOfIdle(aClass: Classyear, teacherID: string | undefined, note: Batch['note']) {
  const former = servingIn(aClass).find(each => each.teacherID === teacherID)
  if (former?.headTeacher === 'Teacher' && !aClass.subList?.some(each => each.teacherId === teacherID))
    note(`${former.teacherName} teaches no subject in ${className(aClass)} now, and stays on its staff.`)
}

/** Whoever teaches a subject belongs to the staff of the class. */
function teach(
  context: Context,
  aClass: Classyear,
  { teacherID, elective, ...row }: Cells<'taught'> & Pick<Cells<'allTaught'>, 'elective'>,
  { rolls, note }: Pick<Batch, 'rolls' | 'note'>,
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
  tellOfIdle(rolls.get(aClass._id)!, known?.teacherId, note)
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

/** A school has thousands of these. Who has left by now is for each day to say. */
const linesIn = kept((aClass: Classyear) => {
  const { class1, section, year } = aClass
  return studentRows(aClass).map(row => ({ ...row, class1, section, year }))
})

const ofOne =
  <R>(rowsOf: (of: Classyear) => R[]) =>
  ({ classOf }: Context, classId: string) =>
    rowsOf(classOf(classId))

export const sheets: Sheets = {
  classes: {
    load(context, row, { rolls, meant, note }) {
      const known = (row.action === 'Update' ? classNamed : classFor)(context, rolls, row)
      const details = detailsIn(context, row, known)
      const teacher = read(row.teacherID, id => employeeNumbered(context, id, row.teacherName))
      const place = known?.classTeacher?.find(each => each._id === teacher?._id)
      // Before the class is changed, which would stay.
      if (teacher) assertAtSchool(teacher, {}, place)
      const { _id } = known ?? rolls.create(naming(context, row))
      rolls.change(_id, details)
      if (known?.feeTemplate?.length && row.feeTemplate !== undefined)
        rolls.fees.explain(meant(meanings.fees), [{ _id }])
      if (teacher === undefined) return
      const [former] = inCharge(rolls.get(_id)!)
      putInCharge(context, rolls, rolls.get(_id)!, teacher)
      tellOfIdle(rolls.get(_id)!, former?.teacherID, note)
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
    load: (context, row, batch) => enrol(context, classNamed(context, batch.rolls, row), row, batch),
    rows: ({ store }) =>
      store
        .find(Classes, { status: true })
        .flatMap(linesIn)
        .filter(each => !hasLeft(each)),
  },

  allStaff: {
    load: (context, row, { rolls }) => serve(context, rolls, classNamed(context, rolls, row), row),
    rows: ofAll(staffRows),
  },

  allTaught: {
    load: (context, row, batch) => teach(context, classNamed(context, batch.rolls, row), row, batch),
    rows: ofAll(subjectRows),
  },

  taught: {
    who: teaching,
    load: (context, row, batch) => teach(context, batch.rolls.get(batch.classId)!, row, batch),
    rows: ofOne(subjectRows),
  },

  staff: {
    who: teaching,
    load: (context, row, { rolls, classId }) => serve(context, rolls, rolls.get(classId)!, row),
    rows: ofOne(staffRows),
  },

  roll: {
    who: teaching,
    load: (context, row, batch) => enrol(context, batch.rolls.get(batch.classId)!, row, batch),
    rows: ofOne(studentRows),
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
