/*
 * Loads and shows the sheets of classes and of the students, staff, subjects and terms in them. A
 * row first finds its class, by class, section and year in the school-wide sheets, or by the id
 * that the loader passes for the sheets of one class. Its cells are then checked and turned into
 * values, and the changes go through `rolls`. Staff and subject rows of both families share the
 * same functions, so a rule changed there holds for both. A refusal is thrown, so a check has to
 * stand before the change it guards.
 */
import { teaching } from '../../contract/access.ts'
import { dateOf } from '../../contract/days.ts'
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import type { Student } from '../../contract/people/student.ts'
import { Terms } from '../../contract/results/kinds.ts'
import {
  type Classyear,
  classIdOf,
  hasLeft,
  newClassProblem,
  type StObj,
  servingIn,
} from '../../contract/setup/classyear.ts'
import { Subjects } from '../../contract/setup/masters.ts'
import { sheetLayouts } from '../../contract/setup/sheets.ts'
import { activity } from '../../contract/words.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { leads } from './classes.ts'
import type { Rolls } from './members/rolls.ts'
import { employeeNumbered, found, including, type Row, type Sheets, studentNumbered } from './sheets.ts'

/** The sheets of classes and of the lists in them: for the whole school, and for one class. */

type Naming = Record<'class1' | 'section' | 'year', string>

/**
 * An empty year means the school's current one, and an empty section becomes `undefined`, so a row
 * that leaves the year out names the same class as one that spells it out.
 */
const naming = ({ school }: Context, { class1, section, year }: Naming) => ({
  schoolID: school()._id,
  year: year || school().currYear,
  class1,
  section: section || undefined,
})

/**
 * Checks the name before it looks for the class. A sound name that no class bears gives no class,
 * which sheet 2 takes as leave to create one, while `classNamed` turns it into a refusal.
 */
function classFor(context: Context, rolls: Rolls, row: Naming) {
  const named = naming(context, row)
  const problem = newClassProblem(named)
  if (problem) throw wrong(problem)
  return rolls.named(named)
}

const classNamed = (context: Context, rolls: Rolls, row: Naming) =>
  found(classFor(context, rolls, row), `class ${[row.class1, row.section, row.year].filter(Boolean).join(' ')}`)

const dayIn = (cell: string) => (cell ? dateOf(cell) : undefined)
/**
 * An empty cell gives `undefined` and not false, so that `teach` can tell “not stated” from “no”.
 * Any text but `true`, in whatever case, is false.
 */
const truthIn = (cell: string) => (cell ? cell.toLowerCase() === 'true' : undefined)

const templateCode = ({ store }: Context, code: string) =>
  found(store.first(FeeTemplates, { code }), `fee template ${code}`).code

/**
 * Turns the sheet's word into the stored one: `Others` becomes `Other`, and an empty cell `Main`.
 * The school's own types come as one text, so `Club, Hostel` is split and trimmed before the
 * comparison, which minds upper and lower case.
 */
function categoryIn({ school }: Context, cell: string) {
  const type = cell === 'Others' ? 'Other' : cell || 'Main'
  const known = ['Main', 'Other', 'Extra', 'BusRoute', ...(school().masterClsCat?.split(',') ?? [])]
  return found(
    known.map(each => each.trim()).find(each => each === type),
    `class type ${type}`,
  )
}

function detailsIn(context: Context, row: Row<2>, known: Classyear | undefined) {
  if (!['', 'Active', 'Inactive'].includes(row.status)) throw wrong('Status is neither Active nor Inactive.')
  if (!/^\d*$/.test(row.maxSeats)) throw wrong('Max Seat is no whole number.')
  // Compares the cells as text, which is right for days written year first. An end without a start
  // passes, since no text is smaller than the empty one.
  if (row.enrolTo && row.enrolTo < row.enrolFrom) throw wrong('The enrolment ends before it starts.')
  // A type that stays as it is, or an empty cell, skips `categoryIn`, so a class can still be
  // updated after the school has dropped its type from the list. `Others` for a stored `Other`
  // does go through it and comes back as `Other`.
  const keepsType = known && [known.typeOfClass, ''].includes(row.typeOfClass)
  return {
    status: row.status ? row.status === 'Active' : (known?.status ?? true),
    typeOfClass: keepsType ? known.typeOfClass : categoryIn(context, row.typeOfClass),
    classDescription: row.desc || undefined,
    classDescriptionLong: row.longDesc || undefined,
    maxSeats: row.maxSeats ? Number(row.maxSeats) : undefined,
    enroll: truthIn(row.enrol),
    enrollAuto: truthIn(row.autoEnrol),
    enrollStDt: dayIn(row.enrolFrom),
    enrollEnDt: dayIn(row.enrolTo),
    feeTemplate: row.feeTemplate
      ? row.feeTemplate.split(',').map(code => templateCode(context, code.trim()))
      : undefined,
  }
}

/** Who has left the school may stay on a roll, but joins none. */
export function member<T extends Student | Teacher>(person: T, roll: StObj[] | undefined) {
  // Someone inactive passes only with a line on this roll that has not ended. Without a roll, as
  // for a new class, they are refused.
  if (!person.status && !roll?.some(each => each._id === person._id && !hasLeft(each)))
    throw wrong(`${person._id} has left the school.`)
  return person
}

/**
 * The choices of the role column in sheet 22 are also the rule for sheet 4, whose rows pass
 * through `employ` too.
 */
const roles: readonly string[] = sheetLayouts[22].columns.role[1]

function employ(context: Context, rolls: Rolls, of: Classyear, row: Record<'teacherID' | 'doj' | 'role', string>) {
  const employee = member(employeeNumbered(context, row.teacherID), of.classTeacher)
  if (row.role && !roles.includes(row.role)) throw wrong(`Role: “${row.role}” is none of ${roles.join(', ')}.`)
  const known = servingIn(of).find(each => each._id === employee._id)
  // Naming somebody who already serves, with no role or day, changes nothing that needs this
  // right. That lets `teach` give a subject to present staff, while a newcomer needs an asker who
  // leads the class.
  if ((row.role || row.doj || !known) && !leads(context, of))
    throw wrong('Only who is in charge of the class changes its staff.')
  // An empty role keeps the one held; a newcomer becomes `Teacher`.
  const headTeacher = row.role || (known?.headTeacher ?? 'Teacher')
  rolls.employ(of._id, employee, { doj: dayIn(row.doj), headTeacher })
}

const inCharge = (of: Classyear) => servingIn(of).filter(each => each.headTeacher === 'Class-Teacher')

/** Takes the place of the class teacher whom the sheet shows, who stays on as a teacher. */
function putInCharge({ store }: Context, rolls: Rolls, of: Classyear, teacher: Teacher) {
  if (inCharge(of).some(each => each._id === teacher._id)) return
  const former = store.get('Teacher', inCharge(of)[0]?._id)
  // The former class teacher steps back before the new one is entered. Leaving this out would keep
  // both as `Class-Teacher`, and the sheet shows just the first of them.
  if (former) rolls.employ(of._id, former, { headTeacher: 'Teacher' })
  rolls.employ(of._id, teacher, { headTeacher: 'Class-Teacher' })
}

/** Whoever teaches a subject belongs to the staff of the class. */
function teach(
  context: Context,
  rolls: Rolls,
  of: Classyear,
  row: { subject: string; teacherID: string; elective?: string },
) {
  // Codes are compared in capitals, so `mat` changes the entry of `MAT` and adds no second one.
  const subId = row.subject.toUpperCase()
  // A class keeps its subjects and terms when the school's list loses them.
  const known = of.subList?.find(each => each.subId === subId)
  const {
    _id,
    subject = '',
    subjectCategory = '',
    assessmentType = '',
  } = found(context.store.first(Subjects, { code: subId }) ?? known, `subject ${subId}`)
  // `??` lets a stated False win over a known true; `||` would bring the old value back. An empty
  // cell keeps what the class has, and a new subject is not elective.
  const elective = truthIn(row.elective ?? '') ?? !!known?.elective
  const { teacherID } = row
  // The empty day and role tell `employ` to leave an existing post as it is. It runs before the
  // subject is written, so a refused teacher leaves the subject list alone.
  if (teacherID) employ(context, rolls, of, { teacherID, doj: '', role: '' })
  const entry = { _id, subId, subject, subjectCategory, assessmentType, elective, teacherId: teacherID }
  rolls.change(of._id, { subList: including(of.subList ?? [], entry, each => each.subId === subId) })
}

const staffRows = (of: Classyear) =>
  servingIn(of).map(each => ({ ...each, name: each.teacherName, role: each.headTeacher }))

const studentRows = (of: Classyear) =>
  (of.studentList ?? []).map(each => ({
    ...each,
    name: each.studentName,
    stop: each.bstop,
    pickDrop: each.pickDropType,
  }))

/**
 * Writes the flag as the words that `truthIn` reads, so a sheet that was fetched can be loaded
 * again.
 */
const subjectRows = (of: Classyear) =>
  (of.subList ?? []).map(({ subId, subject, elective, teacherId }) => ({
    subject: subId,
    name: subject,
    elective: elective ? 'True' : 'False',
    teacherID: teacherId,
    teacherName: of.classTeacher?.find(each => each.teacherID === teacherId)?.teacherName,
  }))

/** The rows of all active classes, each led by its class. */
const ofAll =
  <R>(rowsOf: (of: Classyear) => R[]) =>
  ({ store }: Context) =>
    store
      .find('Classyear', { status: true })
      .flatMap(of => rowsOf(of).map(row => ({ ...row, class1: of.class1, section: of.section, year: of.year })))

const ofOne =
  <R>(rowsOf: (of: Classyear) => R[]) =>
  ({ classOf }: Context, classId: string) =>
    rowsOf(classOf(classId))

export const sheets: Sheets = {
  2: {
    needs: ['class1'],
    // Filling in the current year makes a row without a year meet the held row of the same class,
    // whose year is written out.
    key: (row, context) => classIdOf(naming(context, row)),
    load(context, row, { rolls }) {
      // `Update` demands that the class exists. Other actions also change a class that is already
      // there, and create it only if it is not.
      const known = (row.action === 'Update' ? classNamed : classFor)(context, rolls, row)
      // Details and teacher are both checked before `create`, so a faulty cell is refused before
      // there is a new class.
      const details = detailsIn(context, row, known)
      const teacher = row.teacherID && member(employeeNumbered(context, row.teacherID), known?.classTeacher)
      const { _id } = known ?? rolls.create(naming(context, row))
      rolls.change(_id, details)
      // Asks `rolls` for the class again, since `known` is empty for one just created.
      if (teacher) putInCharge(context, rolls, rolls.get(_id)!, teacher)
    },
    // Shows inactive classes too, unlike the lists built with `ofAll`, because their status can be
    // changed here.
    rows: ({ store }) =>
      store.find('Classyear').map(of => {
        const teacher = inCharge(of)[0]
        return {
          ...{ class1: of.class1, section: of.section, year: of.year, status: activity(of.status) },
          ...{ desc: of.classDescription, longDesc: of.classDescriptionLong, feeTemplate: of.feeTemplate?.join(', ') },
          ...{ enrol: of.enroll, autoEnrol: of.enrollAuto, enrolFrom: of.enrollStDt, enrolTo: of.enrollEnDt },
          ...{ teacherID: teacher?.teacherID, teacherName: teacher?.teacherName },
          ...{ maxSeats: of.maxSeats, filledSeats: of.currFilledSeat },
          typeOfClass: of.typeOfClass === 'Other' ? 'Others' : of.typeOfClass,
        }
      }),
  },

  3: {
    needs: ['class1', 'studentID'],
    load(context, row, { rolls }) {
      const { _id, studentList } = classNamed(context, rolls, row)
      rolls.join(_id, member(studentNumbered(context, row.studentID), studentList), {
        rollNo: row.rollNo || undefined,
        doj: dayIn(row.doj),
        feeId: row.feeId ? templateCode(context, row.feeId) : undefined,
      })
    },
    rows: ofAll(of => studentRows(of).filter(each => !hasLeft(each))),
  },

  4: {
    needs: ['class1', 'teacherID'],
    load: (context, row, { rolls }) => employ(context, rolls, classNamed(context, rolls, row), row),
    rows: ofAll(staffRows),
  },

  12: {
    needs: ['class1', 'subject'],
    load: (context, row, { rolls }) => teach(context, rolls, classNamed(context, rolls, row), row),
    rows: ofAll(subjectRows),
  },

  21: {
    who: teaching,
    needs: ['subject'],
    // The class comes from the sheet's `classId`, not from the row, and is fetched from `rolls`
    // for each row.
    load: (context, row, { rolls, classId }) => teach(context, rolls, rolls.get(classId)!, row),
    rows: ofOne(subjectRows),
  },

  22: {
    who: teaching,
    needs: ['teacherID'],
    load: (context, row, { rolls, classId }) => employ(context, rolls, rolls.get(classId)!, row),
    rows: ofOne(staffRows),
  },

  23: {
    who: teaching,
    needs: ['studentID'],
    load(context, row, { rolls, classId }) {
      // With an empty DOJ the comparison is false, so a leaving day can be given alone.
      if (row.dol && row.dol < row.doj) throw wrong('DOL is before DOJ.')
      const { busStop: stops, studentList } = rolls.get(classId)!
      const student = studentNumbered(context, row.studentID)
      // Looks among the stops of this class only, so a code from another route is refused.
      const stop = row.stop
        ? found(
            stops?.find(each => each.code === row.stop),
            `stop ${row.stop} on this route`,
          )
        : undefined
      // A row with a leaving day skips the check in `member`, so that the stay of someone who has
      // left the school can still be ended or corrected.
      rolls.join(classId, row.dol ? student : member(student, studentList), {
        rollNo: row.rollNo || undefined,
        doj: dayIn(row.doj),
        dol: dayIn(row.dol),
        bstop: stop?.code,
        stopName: stop?.stopName,
        feeId: row.feeId && templateCode(context, row.feeId),
        pickDropType: row.pickDrop || undefined,
      })
    },
    rows: ofOne(studentRows),
  },

  24: {
    who: teaching,
    needs: ['term', 'share'],
    load({ store }, row, { rolls, classId }) {
      const termId = row.term.toUpperCase()
      const { termList = [] } = rolls.get(classId)!
      const known = termList.find(each => each.termId === termId)
      // The school's list comes first and the class's own entry second, so a term dropped from the
      // list can still get a new share. The code serves as description where there is none.
      const { _id, desc = termId } = found(store.first(Terms, { code: termId }) ?? known, `term ${termId}`)
      const contribution = Number(row.share.replace(/%$/, ''))
      // `40%` has become 40 by now. Text such as `abc` gives NaN, for which both comparisons are
      // false, so the negated test refuses it, where `< 0 || > 100` would let it through.
      if (!(contribution >= 0 && contribution <= 100)) throw wrong('The contribution is no number from 0 to 100.')
      const entry = { _id, termId, desc, contribution }
      rolls.change(classId, { termList: including(termList, entry, each => each.termId === termId) })
    },
    rows: ofOne(of =>
      (of.termList ?? []).map(each => ({ term: each.termId, desc: each.desc, share: each.contribution })),
    ),
  },
}
