/*
 * Loads and lists the classes themselves, and lends `classNamed`, `templateCode` and `tellOfIdle`
 * to the sheets of their lists. A row is first matched to a class by school, year, class and
 * section; then its details and its teacher are checked, and only after that is the class created
 * or changed and the teacher put in charge. That order keeps a refused row from leaving a new
 * class behind. Changes go through the `Rolls` of the batch, so the class is read from there again
 * after each step.
 */
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className, newClassProblem } from '../../contract/classes/names.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { type AnyDay, dateOf, daysBetween } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { isSameId } from '../../contract/ids.ts'
import { meanings } from '../../contract/meant.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { activity } from '../../contract/words.ts'
import { assertAtSchool } from '../classes/members/lines.ts'
import type { Rolls } from '../classes/members/rolls.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import {
  after,
  type Batch,
  called,
  changesIn,
  employeeNumbered,
  found,
  type Row,
  read,
  type Sheets,
  unemptied,
} from './sheets.ts'

/** The sheet of the classes themselves. Who is in them, and what is taught, is in classLists.ts. */

export type Naming = Pick<Row<'allRolls'>, 'class1' | 'section' | 'year'>

/**
 * An empty year means the school's current one. An empty section becomes undefined, so that a
 * class without a section is named in one way only.
 */
const naming = ({ school }: Context, { class1, section, year }: Naming) => ({
  schoolID: school()._id,
  year: year || school().currYear,
  class1,
  section: section || undefined,
})

/**
 * Answers nothing where the name is fine but no such class exists, which lets an Insert go on to
 * create it; `classNamed` refuses in that case.
 */
function classFor(context: Context, rolls: Rolls, row: Naming) {
  const named = naming(context, row)
  const problem = newClassProblem(named)
  if (problem) throw wrong(problem)
  return rolls.named(named)
}

export const classNamed = (context: Context, rolls: Rolls, row: Naming) =>
  found(classFor(context, rolls, row), `class ${[row.class1, row.section, row.year].filter(Boolean).join(' ')}`)

/**
 * Whatever isn't 'true' in some mix of capitals counts as false, 'yes' and '1' included.
 */
export const isTrue = (cell: string) => cell.toLowerCase() === 'true'

export const templateCode =
  ({ store }: Context) =>
  (code: string) =>
    found(called(store, FeeTemplates, 'code', code), `fee template ${code}`).code

/**
 * The sheet writes 'Others' for the stored 'Other', and `rows` turns it back. The school may add
 * types in a comma-separated list. The answer is the spelling of the list, not that of the cell.
 */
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
  // A date missing from the row is taken from the class, so that changing one end is checked
  // against the other. If the class's enrolment ends on 10 June, a row that gives just a start of
  // 12 June makes -2 days and is refused; start and end on one day make 0 and pass.
  const [from, to] = [after<AnyDay>(row.enrolFrom, known?.enrollStDt), after<AnyDay>(row.enrolTo, known?.enrollEnDt)]
  if (from && to && daysBetween(from, to) < 0) throw wrong('The enrolment ends before it starts.')
  const [status, type] = [unemptied(row.status, 'Status'), unemptied(row.typeOfClass, 'Class Type')]
  // A new class starts as active and 'Main', and cells of the row override that because they are
  // spread later. A type equal to the present one isn't looked up, so a class keeps a type that
  // the school's list has since lost.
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
      feeTemplate: read(row.feeTemplate, codes => codes.split(',').map(code => templateCode(context)(code.trim()))),
    }),
  }
}

const inCharge = (aClass: Classyear) => servingIn(aClass).filter(each => each.headTeacher === 'Class-Teacher')

/** Takes the place of the class teacher whom the sheet shows, who stays on as a teacher. Nobody does where it is emptied. */
function putInCharge({ store }: Context, rolls: Rolls, aClass: Classyear, teacher: Teacher | null) {
  // Without this, the person already in charge would be made 'Teacher' and then 'Class-Teacher'
  // again.
  if (teacher && inCharge(aClass).some(each => each._id === teacher._id)) return
  const former = store.get(Employees, inCharge(aClass)[0]?._id)
  if (former) rolls.employ(aClass._id, former, { headTeacher: 'Teacher' })
  if (teacher) rolls.employ(aClass._id, teacher, { headTeacher: 'Class-Teacher' })
}

/** A list says who teaches now. Whoever did so before is still among the staff, and sees the class. */
export function tellOfIdle(aClass: Classyear, teacherID: string | undefined, note: Batch['note']) {
  const former = servingIn(aClass).find(each => each.teacherID === teacherID)
  // A class teacher needs no subject to belong there, so only those whose role is 'Teacher' are
  // spoken of.
  if (former?.headTeacher === 'Teacher' && !aClass.subList?.some(each => each.teacherId === teacherID))
    note(`${former.teacherName} teaches no subject in ${className(aClass)} now, and stays on its staff.`)
}

export const sheets: Sheets = {
  classes: {
    load(context, row, { rolls, said, meant, note }) {
      // An Update needs an existing class. Otherwise a class of that name is taken if there is
      // one, and created below if not.
      const known = (row.action === 'Update' ? classNamed : classFor)(context, rolls, row)
      const details = detailsIn(context, row, known)
      const teacher = read(row.teacherID, id => employeeNumbered(context, id, said.teacherName))
      const place = known?.classTeacher?.find(each => each._id === teacher?._id)
      // Before the class is changed, which would stay.
      if (teacher) assertAtSchool(teacher, {}, place)
      const { _id } = known ?? rolls.create(naming(context, row))
      // True only where the class had fee templates and the row gives that cell; a first template
      // reprices nobody.
      const isRepriced = !!known?.feeTemplate?.length && row.feeTemplate !== undefined
      rolls.change(_id, details, isRepriced ? meant(meanings.fees) : undefined)
      // Undefined means that the row says nothing of a teacher. Null, an emptied cell, goes on and
      // leaves nobody in charge.
      if (teacher === undefined) return
      // Must be read before `putInCharge`, after which the new teacher would be found here.
      const [former] = inCharge(rolls.get(_id)!)
      putInCharge(context, rolls, rolls.get(_id)!, teacher)
      tellOfIdle(rolls.get(_id)!, former?.teacherID, note)
    },
    rows: ({ store }) =>
      store.find(Classes).map(aClass => {
        // Where several are in charge the sheet shows the first, the same one whom `putInCharge`
        // replaces.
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
}
